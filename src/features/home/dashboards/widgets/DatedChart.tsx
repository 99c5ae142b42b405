/*
 * Turns dated records into the parallel arrays of a line chart, one label for each day and one
 * list of values for each series.
 */
import { arrayOf } from '@/core/http/replies';
import { LineChart } from '@/design/charts/LineChart';
import type { Tone } from '@/design/theme';
import type { DatedValues } from '../records';

type DatedChartProps<Id extends string> = {
  points: readonly DatedValues<Id>[] | null | undefined;
  series: readonly { id: Id; name: string; tone?: Tone }[];
  formatValue: (value: number) => string;
};

/** Several series over the same days. A day without a value counts as zero. */
export function DatedChart<Id extends string>({ points, series, formatValue }: DatedChartProps<Id>) {
  // Labels and values are both mapped from this one list, so each value stays at the index of its
  // day.
  const days = arrayOf<DatedValues<Id>>(points);
  return (
    <LineChart
      labels={days.map(({ dateStr }) => dateStr)}
      series={series.map((one) => ({ ...one, values: days.map(({ values }) => values?.[one.id] ?? 0) }))}
      formatValue={formatValue}
    />
  );
}
