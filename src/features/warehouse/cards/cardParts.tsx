import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDateTime, type ServerDateValue } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';

/** While several rows are being chosen. */
export type CardSelection = {
  selected: boolean;
  /** It cannot be chosen together with the others. */
  faded?: boolean;
};

type SelectableCardProps = {
  selection?: CardSelection;
  onPress?: () => void;
  accessibilityLabel: string;
  testID: string;
  children: ReactNode;
};

/** A card that opens its row, or chooses it. */
export function SelectableCard({ selection, onPress, children, ...named }: SelectableCardProps) {
  const { color, component, space } = useTheme();
  const isSelected = selection?.selected ?? false;
  return (
    <Pressable
      {...named}
      accessibilityRole={selection ? 'checkbox' : 'button'}
      accessibilityState={selection && { checked: isSelected }}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => ({
        gap: space[3],
        // The wider border takes its room from the inside, so that nothing moves.
        padding: space[3] - (isSelected ? 1 : 0),
        borderWidth: isSelected ? 2 : 1,
        borderRadius: component.cardRadius,
        borderColor: isSelected ? color.accentDefault : color.borderSubtle,
        backgroundColor: isSelected || pressed ? color.accentSubtle : color.bgSurface,
        opacity: selection?.faded ? 0.45 : 1,
      })}
    >
      {children}
    </Pressable>
  );
}

type CardLeadProps = { icon: MdiName; size: number; selection?: CardSelection };

/** Where a card begins: its icon, or its tick while rows are being chosen. */
export function CardLead({ icon, size, selection }: CardLeadProps) {
  const { color, radius } = useTheme();
  if (selection) {
    return (
      <MdiIcon
        name={selection.selected ? 'checkbox-marked' : 'checkbox-blank-outline'}
        size={24}
        color={selection.selected ? color.accentDefault : color.textSecondary}
      />
    );
  }
  const tile = { width: size, height: size, borderRadius: radius.md, backgroundColor: color.accentSubtle };
  return (
    <View style={[styles.tile, tile]}>
      <MdiIcon name={icon} size={22} color={color.accentDefault} />
    </View>
  );
}

/** The date of a card, and below it the time. */
export function CardMoment({ at }: { at: ServerDateValue }) {
  const { date, time } = formatJalaliDateTime(at);
  return (
    <View>
      <AppText variant="caption" tone="muted">
        {date}
      </AppText>
      {!!time && (
        <AppText variant="caption" tone="muted" side="end">
          {time}
        </AppText>
      )}
    </View>
  );
}

type CardWayProps = { from: string | null | undefined; to: string | null | undefined };

/** From which warehouse goods go to which. */
export function CardWay({ from, to }: CardWayProps) {
  const { color, space } = useTheme();
  if (!from && !to) return null;
  return (
    <View style={[styles.wrap, { gap: space[2] }]}>
      <MdiIcon name="warehouse" size={16} color={color.textSecondary} />
      <AppText variant="caption" style={styles.shrink}>
        {from || MISSING}
      </AppText>
      {!!to && (
        <>
          <MdiIcon name="arrow-left" size={16} color={color.textMuted} />
          <AppText variant="caption" style={styles.shrink}>
            {to}
          </AppText>
        </>
      )}
    </View>
  );
}

type CardFigureProps = { label: string; values: readonly string[] };

/** What a card counts, beside others of the same width. */
export const CardFigure = ({ label, values }: CardFigureProps) => (
  <View style={styles.fill}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    {values.map((value, index) => (
      <AppText key={index} {...DIRECTION.ltr} variant="label" side="start" style={styles.figure}>
        {value}
      </AppText>
    ))}
  </View>
);

type LineQuantityProps = { label: string; color?: string; children: ReactNode };

/** A quantity of a line, or what changes it. */
export const LineQuantity = ({ label, color, children }: LineQuantityProps) => (
  <View style={styles.quantity}>
    <AppText variant="caption" tone="muted" style={color ? { color } : undefined}>
      {label}
    </AppText>
    {children}
  </View>
);

/** The place of a line in its document. */
export function LineNumber({ index }: { index: number }) {
  const { color, radius } = useTheme();
  return (
    <View style={[styles.number, { borderRadius: radius.full, backgroundColor: color.accentSubtle }]}>
      <AppText variant="caption" tone="accent">
        {toPersianDigits(index + 1)}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', justifyContent: 'center' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  shrink: { flexShrink: 1 },
  fill: { flex: 1, minWidth: 0 },
  // Written left to right, but at the start of its line like all the rest.
  figure: { alignSelf: 'flex-start' },
  quantity: { gap: 2 },
  number: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
});
