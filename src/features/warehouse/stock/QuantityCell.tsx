/*
 * Draws one labelled quantity as a tinted icon beside a caption and a figure, plus the thin line
 * that parts two of them. QuantityCell hands its icon, tone and roundness on to ToneIcon, which
 * turns the tone into a foreground and a background of the current theme. The figure arrives as
 * finished text, so no number is formatted here.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { type Tone, toneColors, useTheme } from '@/design/theme';

type ToneIconProps = { icon: MdiName; tone: Tone; size: number; round?: boolean };

/**
 * The glyph takes 0.55 of the box: the size of 32 that QuantityCell asks for gives a glyph of
 * 17.6.
 */
export function ToneIcon({ icon, tone, size, round = false }: ToneIconProps) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View
      style={[
        styles.icon,
        {
          width: size,
          height: size,
          borderRadius: theme.radius[round ? 'full' : 'md'],
          backgroundColor: bg,
        },
      ]}
    >
      <MdiIcon name={icon} size={size * 0.55} color={fg} />
    </View>
  );
}

type QuantityCellProps = { label: string; value: string; icon: MdiName; tone: Tone; round?: boolean };

/** One quantity of a stock card, beside others of the same width. */
export function QuantityCell({ label, value, icon, tone, round }: QuantityCellProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.cell, { gap: space[2] }]}>
      <ToneIcon icon={icon} tone={tone} size={32} round={round} />
      <View style={styles.texts}>
        <AppText variant="caption" tone="muted" numberOfLines={1}>
          {label}
        </AppText>
        <FigureText>{value}</FigureText>
      </View>
    </View>
  );
}

/** Between two cells. */
export const CellRule = () => (
  <View style={[styles.rule, { backgroundColor: useTheme().color.borderSubtle }]} />
);

/**
 * The rule sets no height: alignSelf stretches it to that of the row it stands in.
 */
const styles = StyleSheet.create({
  icon: { alignItems: 'center', justifyContent: 'center' },
  cell: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
  rule: { width: 1, alignSelf: 'stretch' },
});
