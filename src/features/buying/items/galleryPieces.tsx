/*
 * Small building blocks for showing items in the gallery: the add button, the pills for code and
 * brand, the lines of uses, the basket badges and the texts that go with them. They keep no state
 * and fetch nothing; what they show comes from props and the theme. Those with nothing to say
 * return null, so a caller can place them without checking first.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { ItemUseRow } from '@/design/text/ItemUseRow';
import { Marquee } from '@/design/text/Marquee';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import type { ItemUses } from '../../orders/items/uses';
import type { GalleryItem } from '../catalog/records';

type AddItemButtonProps = {
  /**
   * The button shows just an icon, so this label is its only text for a screen reader.
   */
  accessibilityLabel: string;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
};

/**
 * Disabling acts in three places: the press is blocked, the state is announced and the button
 * fades to half opacity. `hitSlop` widens the touch area of the 36-point square to 48 points, 6 on
 * each side.
 */
export function AddItemButton({ accessibilityLabel, disabled = false, onPress, testID }: AddItemButtonProps) {
  const { color, radius } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled }}
      disabled={disabled}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [
        styles.add,
        {
          borderRadius: radius.md,
          backgroundColor: pressed ? color.accentActive : color.accentDefault,
          opacity: disabled ? 0.5 : 1,
        },
      ]}
    >
      <MdiIcon name="cart-plus" size={20} color={color.textOnAccent} />
    </Pressable>
  );
}

type CodeAndBrandProps = {
  code: string | null | undefined;
  brand: string | null | undefined;
  codeTestID?: string;
  brandTestID?: string;
};

/**
 * The code is set left to right, so that right-to-left surroundings don't reorder its digits and
 * dashes. The brand follows the direction of the page.
 */
export function CodeAndBrand({ code, brand, codeTestID, brandTestID }: CodeAndBrandProps) {
  const { color, space } = useTheme();
  // An empty string counts as missing, here and for each pill. Without this check an item with
  // neither would leave an empty row that still takes up a gap in the parent.
  if (!code && !brand) return null;
  return (
    <View style={[styles.wrap, { gap: space[1] }]}>
      {!!code && (
        <Pill background={color.bgSurfaceSunken}>
          <AppText
            testID={codeTestID}
            variant="caption"
            tone="secondary"
            numberOfLines={1}
            {...DIRECTION.ltr}
            style={styles.figures}
          >
            {code}
          </AppText>
        </Pill>
      )}
      {!!brand && (
        <Pill background={color.accentSubtle}>
          <AppText testID={brandTestID} variant="caption" tone="accent" numberOfLines={1}>
            {brand}
          </AppText>
        </Pill>
      )}
    </View>
  );
}

/**
 * The width limit keeps a long code or brand inside the row, where its single line is cut short
 * instead of running over the edge.
 */
function Pill({ background, children }: { background: string; children: ReactNode }) {
  const { radius, space } = useTheme();
  return (
    <View
      style={{
        maxWidth: '100%',
        paddingHorizontal: space[2],
        borderRadius: radius.full,
        backgroundColor: background,
      }}
    >
      {children}
    </View>
  );
}

type ItemUseRowsProps = {
  uses: ItemUses | undefined;
  /** Shown while the uses are not known. */
  categories: string | null | undefined;
  /**
   * A prefix: the kind is appended, so 'x' becomes 'x-vehicles' and 'x-places'.
   */
  usesTestID: string;
  categoriesTestID: string;
};

/** What an item fits and where it belongs, a line for each. */
export function ItemUseRows({ uses, categories, usesTestID, categoriesTestID }: ItemUseRowsProps) {
  const { space } = useTheme();
  // Known uses win over the categories text, even when both lists are empty; the rows are then
  // drawn without titles. Undefined is what leads to the fallback.
  if (uses) {
    return (
      <View style={{ gap: space[1] }}>
        {(['vehicles', 'places'] as const).map((kind) => (
          <ItemUseRow
            key={kind}
            kind={kind}
            titles={uses[kind].map(({ title }) => title)}
            testID={`${usesTestID}-${kind}`}
          />
        ))}
      </View>
    );
  }
  // While the uses are unknown, the categories stand in as one line of text that doesn't start
  // moving by itself.
  if (!categories) return null;
  return (
    <Marquee
      plain
      muted
      autoPlay={false}
      textVariant="caption"
      testID={categoriesTestID}
      items={[{ id: 'categories', label: categories }]}
    />
  );
}

type AddedBadgesProps = {
  qty: number;
  isInCampaign: boolean;
  qtyTestID: string;
  campaignTestID: string;
  style?: ViewStyle;
};

/** Says how many of an item lie in open baskets. */
export function AddedBadges({ qty, isInCampaign, qtyTestID, campaignTestID, style }: AddedBadgesProps) {
  const { space } = useTheme();
  // The campaign badge depends on the quantity as well: with none in a basket, neither badge
  // appears, whatever `isInCampaign` says.
  if (qty <= 0) return null;
  return (
    <View style={[styles.wrap, { gap: space[1] }, style]}>
      <Badge tone="success" testID={qtyTestID} label={`${toPersianDigits(qty)} عدد در سبد`} />
      {isInCampaign && <Badge tone="success" testID={campaignTestID} label="در طرح" />}
    </View>
  );
}

/**
 * `flexShrink: 0` keeps the add button at its full width beside a long title, and tabular figures
 * give the digits of a code equal widths.
 */
const styles = StyleSheet.create({
  add: { width: 36, height: 36, flexShrink: 0, alignItems: 'center', justifyContent: 'center' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap' },
  figures: { fontVariant: ['tabular-nums'] },
});

/** What a row and a card of the gallery both say of an item. */
export function galleryTextsOf(item: GalleryItem) {
  // `||` rather than `??`, so an empty title also gets the placeholder, which then appears in both
  // labels too. Code and picture work the same way: an empty `partNumber` gives way to
  // `oemPartNumber`, and an empty cover to the first of the item's pictures.
  const title = item.title || MISSING;
  return {
    title,
    infoLabel: `اطلاعات ${title}`,
    addLabel: `افزودن ${title} به سبد خرید`,
    code: item.partNumber || item.oemPartNumber,
    picture: item.coverImagePath || item.imagePaths?.[0],
  };
}
