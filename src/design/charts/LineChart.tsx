/*
 * Adapts plain labels and series to the dataset and spec that `SolvaneChart` draws, as an area
 * chart unless another kind is given.
 */
import { useMemo } from 'react';
import type { Tone } from '../theme';
import { SolvaneChart } from './SolvaneChart';
import type { ChartDataset, ChartKind, ChartSpec } from './types';

export type LineChartSeries = {
  id: string;
  name: string;
  /**
   * One value per label, in the same order; null is a gap, which the readout shows as a dash.
   */
  values: readonly (number | null)[];
  tone?: Tone;
};

export type LineChartProps = {
  labels: readonly string[];
  /**
   * An array written inline is new on each render, which defeats the memo and redraws the chart.
   * The same goes for `labels` and `formatValue`.
   */
  series: readonly LineChartSeries[];
  formatValue: (value: number) => string;
  kind?: ChartKind;
  height?: number;
  testID?: string;
};

export function LineChart({ labels, series, kind = 'area', ...rest }: LineChartProps) {
  // A new `dataset` or `spec` object redraws the whole chart, so both are memoised.
  const dataset = useMemo<ChartDataset>(
    () => ({
      categories: labels,
      series: series.map(({ id, name, values, tone }) => ({
        id,
        label: name,
        values,
        ...(tone && { appearance: { color: { tone } } }),
      })),
    }),
    [labels, series],
  );
  const spec = useMemo<ChartSpec>(() => ({ kind }), [kind]);
  return <SolvaneChart dataset={dataset} spec={spec} {...rest} />;
}
