/*
 * Shows slices as a ring with optional texts in its hole and a list of labels and percentages
 * beside it. `prepareSlices` runs first, and the ring, the total and the list all read its result,
 * so they agree on the slices and their order. The ring is drawn by `SolvaneChart` with its own
 * legend turned off, since the list takes that role.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { FigureText, widestNumber } from '../format/FigureText';
import { useTheme } from '../theme';
import { ChartDot } from './ChartDot';
import { chartPresentation, chartSeriesColor } from './colors';
import { SolvaneChart } from './SolvaneChart';
import { type DonutSlice, prepareSlices } from './slices';
import type { ChartDataset, ChartSpec } from './types';

const TEXTS = { value: 'مقدار', percent: ' درصد' } as const;
/** The share of the chart's width that texts in the hole may take; the hole itself takes 0.62. */
const TEXTS_WIDTH = 0.54;
/**
 * Multiplied by the result of `widestNumber` to estimate the least width the label needs. At the
 * default size of 150 the texts may take 150 × 0.54 = 81, so a result of up to 9 fits the hole and
 * a larger one moves the texts below the ring.
 */
const SMALLEST_TYPE = 9;
/**
 * Kept outside the component so that each render passes the same object; a new one would redraw
 * the chart.
 */
const SPEC: ChartSpec = { kind: 'donut' };

export type DonutChartProps = {
  /**
   * Pass the same array while the data is unchanged: a new one renews `shown` and `dataset`, and
   * the ring is drawn again.
   */
  slices: readonly DonutSlice[];
  /**
   * Keep this function stable between renders too, because the chart's option is rebuilt when it
   * changes.
   */
  formatValue: (value: number) => string;
  centerLabel?: string;
  centerCaption?: string;
  size?: number;
  testID?: string;
};

export function DonutChart({
  slices,
  formatValue,
  centerLabel,
  centerCaption,
  size = 150,
  testID,
}: DonutChartProps) {
  const theme = useTheme();
  const { colors } = chartPresentation(theme);
  const shown = useMemo(() => prepareSlices(slices), [slices]);
  // A new `dataset` object redraws the whole chart, so it is memoised.
  const dataset = useMemo<ChartDataset>(
    () => ({
      categories: shown.map(({ label }) => label),
      categoryIds: shown.map(({ key }) => key),
      series: [{ id: 'value', label: TEXTS.value, values: shown.map(({ value }) => value) }],
    }),
    [shown],
  );
  const keys = shown.map(({ key }) => key);
  const total = shown.reduce((sum, { value }) => sum + value, 0);
  // A long exact amount could not be read in the hole: it stands under the ring.
  const fitsHole = widestNumber(centerLabel ?? '') * SMALLEST_TYPE <= size * TEXTS_WIDTH;
  return (
    <View testID={testID} style={[styles.row, { gap: theme.space[4] }]}>
      <View style={{ width: size }}>
        <SolvaneChart dataset={dataset} spec={SPEC} formatValue={formatValue} height={size} legend={false} />
        <View
          style={[
            styles.texts,
            fitsHole && [styles.hole, { paddingHorizontal: (size * (1 - TEXTS_WIDTH)) / 2 }],
          ]}
        >
          {!!centerLabel && <FigureText style={styles.text}>{centerLabel}</FigureText>}
          {!!centerCaption && (
            <AppText variant="caption" tone="muted" style={styles.text}>
              {centerCaption}
            </AppText>
          )}
        </View>
      </View>
      <View style={[styles.fill, { gap: theme.space[2] }]}>
        {shown.map(({ key, label, value }, position) => {
          // The check for a zero total avoids dividing 0 by 0, which would print NaN. Each share
          // is rounded by itself, so the list need not add up to 100: three equal slices show 33
          // each.
          const percent = total === 0 ? 0 : Math.round((value / total) * 100);
          // The position in the key keeps rows distinct even if two slices share a key. The row is
          // a single accessible element that speaks the exact value, which the visible text leaves
          // out.
          return (
            <View
              key={`${position}-${key}`}
              accessible
              aria-label={`${label}، ${formatValue(value)}، ${percent}${TEXTS.percent}`}
              style={[styles.row, { gap: theme.space[2] }]}
            >
              <ChartDot color={chartSeriesColor(key, colors, keys)} />
              <AppText variant="caption" numberOfLines={1} style={styles.fill}>
                {label}
              </AppText>
              <AppText variant="caption" tone="muted">
                {`${toPersianDigits(percent)}٪`}
              </AppText>
            </View>
          );
        })}
      </View>
    </View>
  );
}

/**
 * `hole` lays the texts over the ring and centres them; without it they follow the ring in normal
 * flow. The texts ignore touches.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  text: { textAlign: 'center' },
  texts: { alignItems: 'center', pointerEvents: 'none' },
  hole: { ...StyleSheet.absoluteFill, justifyContent: 'center' },
});
