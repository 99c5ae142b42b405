/*
 * Shows the settings for how amounts are displayed and for which pages fill the changeable places
 * of the bottom bar. Both settings are read through hooks and written through imported setters, so
 * no save step exists: a choice takes effect when it is pressed. The one piece of local state is
 * the index of the place being edited. Pressing a row sets it, which opens the sheet; picking an
 * option there writes the new slots and clears it, which closes the sheet.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import type { AmountDisplayMode } from '@/design/format/money';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import {
  type BarOption,
  chooseSlot,
  SLOT_COUNT,
  setBottomBarSlots,
  useBottomBar,
} from '../navigation/bottomBar';
import { groupMenuItems } from '../navigation/menuCatalogue';
import { setAmountDisplay, useAmountDisplayStored } from './amountDisplay';
import { IconTile } from './IconTile';

const TEXTS = {
  amounts: 'نمایش مبلغ‌ها',
  amountsPlace: 'در گزارش‌ها و داشبوردها',
  amountsHint:
    'فشرده: مثل «۱٫۳ میلیارد». دقیق: مبلغ کامل به ریال. در حالت فشرده با لمس عدد، مبلغ کامل نشان داده می‌شود.',
  bar: 'چیدمان نوار پایین',
  barPlaces: `حداکثر ${toPersianDigits(SLOT_COUNT)} جای قابل تغییر`,
  reset: 'بازگردانی چیدمان پیش‌فرض',
  allowedOnly: 'فقط منوهایی نمایش داده می‌شوند که نقش شما اجازهٔ باز کردنشان را دارد.',
  current: 'جای فعلی',
  // Places are counted from zero in code and from one on screen: index 0 reads «جای ۱».
  slot: (index: number) => `جای ${toPersianDigits(index + 1)}`,
  inSlot: (index: number) => `در جای ${toPersianDigits(index + 1)}`,
  choose: (index: number) => `انتخاب صفحه برای جای ${toPersianDigits(index + 1)}`,
} as const;

const AMOUNT_MODES: readonly { value: AmountDisplayMode; label: string }[] = [
  { value: 'compact', label: 'فشرده' },
  { value: 'exact', label: 'دقیق' },
];

export function LayoutSettings() {
  const { space } = useTheme();
  const { mode } = useAmountDisplayStored();
  const { slots, available, chosen } = useBottomBar();
  // Null means that no place is being edited. Index 0 is a real place, so compare with null
  // instead of testing for truthiness.
  const [editedSlot, setEditedSlot] = useState<number | null>(null);
  // Keeps the order of the bar, so the position of an id in this list is the index of its place.
  // The sheet relies on that to mark where a page already stands.
  const slotIds = slots.map(({ id }) => id);
  // The negative margin around the rows cancels the bottom padding of the last one, which is the
  // same space[3]. Rows are keyed by page id, so an id must not fill two places at once. Reset
  // writes null, hence it is disabled and dimmed while `chosen` is null already.
  return (
    <>
      <Card testID="card-amount-display" title={TEXTS.amounts} subtitle={TEXTS.amountsPlace}>
        <SegmentedControl
          testID="amount-display-mode"
          accessibilityLabel={TEXTS.amounts}
          options={AMOUNT_MODES}
          value={mode}
          onChange={setAmountDisplay}
        />
        <AppText variant="caption" tone="muted">
          {TEXTS.amountsHint}
        </AppText>
      </Card>
      <Card testID="card-bottom-bar" title={TEXTS.bar} subtitle={TEXTS.barPlaces}>
        <View style={{ marginBottom: -space[3] }}>
          {slots.map(({ id, title, icon }, index) => (
            <SlotRow
              key={id}
              index={index}
              title={title}
              icon={icon}
              first={index === 0}
              onPress={() => setEditedSlot(index)}
            />
          ))}
        </View>
      </Card>
      <Pressable
        testID="btn-bottom-bar-reset"
        accessibilityRole="button"
        accessibilityState={{ disabled: chosen === null }}
        disabled={chosen === null}
        onPress={() => setBottomBarSlots(null)}
        style={[styles.reset, chosen === null && styles.dimmed]}
      >
        <AppText variant="label" tone="accent">
          {TEXTS.reset}
        </AppText>
      </Pressable>
      <AppText variant="caption" tone="muted" style={styles.centred}>
        {TEXTS.allowedOnly}
      </AppText>
      <SlotSheet
        index={editedSlot}
        slotIds={slotIds}
        chosen={chosen}
        available={available}
        onClose={() => setEditedSlot(null)}
      />
    </>
  );
}

type SlotRowProps = { index: number; title: string; icon: MdiName; first: boolean; onPress: () => void };

/**
 * The test id counts from one like the visible text, so index 1 gives `bottom-bar-slot-2`. The
 * border colour is set on each row but shows only where `ruled` gives it a width, so no line is
 * drawn above the first.
 */
export function SlotRow({ index, title, icon, first, onPress }: SlotRowProps) {
  const { color, space } = useTheme();
  return (
    <Pressable
      testID={`bottom-bar-slot-${index + 1}`}
      accessibilityRole="button"
      accessibilityLabel={`${TEXTS.slot(index)}: ${title}`}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        { gap: space[3], paddingVertical: space[3], borderColor: color.borderSubtle },
        !first && styles.ruled,
        pressed && styles.pressed,
      ]}
    >
      <AppText variant="caption" tone="muted" style={styles.place}>
        {TEXTS.slot(index)}
      </AppText>
      <IconTile icon={icon} />
      <AppText variant="label" numberOfLines={1} style={styles.title}>
        {title}
      </AppText>
      <MdiIcon name="chevron-left" size={22} color={color.textMuted} />
    </Pressable>
  );
}

type SlotSheetProps = {
  /** The place that is being filled; null while the sheet is closed. */
  index: number | null;
  slotIds: readonly string[];
  /**
   * Null while the default layout applies; this is also the value that the reset button writes.
   */
  chosen: readonly string[] | null;
  available: readonly BarOption[];
  onClose: () => void;
};

/**
 * Stays mounted while closed, with `index` deciding its visibility, so everything in it must cope
 * with a null index.
 */
function SlotSheet({ index, slotIds, chosen, available, onClose }: SlotSheetProps) {
  const { space } = useTheme();
  // Caption for an option that already stands in the bar, or null for none. With slotIds a, b, c
  // and index 1, b gets the text for the current place, c gets «در جای ۳» and d gets nothing.
  const placeOf = (id: string): string | null => {
    const slot = slotIds.indexOf(id);
    if (slot < 0) return null;
    return slot === index ? TEXTS.current : TEXTS.inSlot(slot);
  };
  // The null check narrows the type and keeps a press without an edited place from writing
  // anything; the sheet is closed either way. An option that already stands in another place can
  // be pressed too, and chooseSlot works out the resulting list.
  const choose = (id: string) => {
    if (index !== null) setBottomBarSlots(chooseSlot(chosen, slotIds, index, id));
    onClose();
  };
  // The title needs a number even while the sheet is closed, so it falls back to place 0 then.
  return (
    <BottomSheet
      testID="sheet-bottom-bar-slot"
      visible={index !== null}
      title={TEXTS.choose(index ?? 0)}
      onClose={onClose}
    >
      {groupMenuItems(available, ({ group }) => group).map(({ group, items }) => (
        <View key={group.id} style={{ gap: space[2] }}>
          <AppText variant="label" tone="accent">
            {group.title}
          </AppText>
          {items.map((option) => (
            <OptionRow
              key={option.id}
              option={option}
              place={placeOf(option.id)}
              selected={index !== null && slotIds[index] === option.id}
              onPress={() => choose(option.id)}
            />
          ))}
        </View>
      ))}
    </BottomSheet>
  );
}

type OptionRowProps = { option: BarOption; place: string | null; selected: boolean; onPress: () => void };

/**
 * Selection changes the border colour but not its width, so the row keeps its size;
 * accessibilityState tells screen readers the same. Pressing changes the background here, where
 * SlotRow fades instead.
 */
function OptionRow({ option: { id, title, icon }, place, selected, onPress }: OptionRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={`bottom-bar-option-${id}`}
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        styles.option,
        {
          gap: space[3],
          minHeight: controlHeight.lg,
          paddingHorizontal: space[3],
          borderRadius: radius.lg,
          borderColor: selected ? color.accentDefault : color.borderSubtle,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={icon} size={22} color={color.accentDefault} />
      <AppText variant="label" numberOfLines={1} style={styles.title}>
        {title}
      </AppText>
      {place && (
        <AppText variant="caption" tone="muted">
          {place}
        </AppText>
      )}
    </Pressable>
  );
}

/**
 * The fixed width of `place` lines up the icons of all slot rows whatever their number. `title`
 * takes the width that remains, which pushes the chevron or the caption to the end of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  ruled: { borderTopWidth: StyleSheet.hairlineWidth },
  pressed: { opacity: 0.7 },
  place: { width: 52 },
  title: { flex: 1 },
  reset: { alignSelf: 'center', minHeight: 40, justifyContent: 'center' },
  dimmed: { opacity: 0.5 },
  centred: { textAlign: 'center' },
  option: { borderWidth: 1 },
});
