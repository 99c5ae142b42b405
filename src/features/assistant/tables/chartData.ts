/*
 * Turns a table and its chart spec into categories and series, and decides which kinds of chart
 * can draw them. Each series carries numbers for drawing and a function that gives the table's own
 * text for the same cell.
 */
import type { ChartSpec, StructuredTableData, TableColumn, TableRow } from '../protocol/records';
import { formatCell, numberIn } from './cells';

export const CHART_LABELS = {
  line: 'خطی',
  area: 'ناحیه‌ای',
  bar: 'میله‌ای',
  stacked_bar: 'انباشته',
  pie: 'دایره‌ای',
  radar: 'رادار',
} as const;
export type ChartKind = keyof typeof CHART_LABELS;

export type ChartSeries = {
  key: string;
  label: string;
  /** null where there is no number. */
  values: readonly (number | null)[];
  /** The value as the table shows it. */
  textAt: (category: number) => string;
};
export type AnswerChartData = { categories: readonly string[]; series: readonly ChartSeries[] };

export function chartDataOf(
  { columns }: Pick<StructuredTableData, 'columns'>,
  rows: readonly TableRow[],
  { x, series }: ChartSpec,
): AnswerChartData {
  // A series whose column is not found is formatted as a number.
  const columnOf = (key: string): Pick<TableColumn, 'type'> =>
    columns.find((column) => column.key === key) ?? { type: 'number' };
  // Categories are formatted without a type, so a numeric one such as a year is not treated as an
  // amount.
  return {
    categories: rows.map((row) => formatCell({}, row[x])),
    series: series.map(({ key, label }) => ({
      key,
      label,
      values: rows.map((row) => numberIn(row[key])),
      textAt: (category) => formatCell(columnOf(key), rows[category]?.[key]),
    })),
  };
}

const MOST_ROUND = 12;
/**
 * `hasOwn` keeps inherited names such as "toString" from passing as a kind.
 */
const isKind = (kind: unknown): kind is ChartKind =>
  typeof kind === 'string' && Object.hasOwn(CHART_LABELS, kind);

/** The kinds that can draw the data; the first one is shown until another is chosen. */
export function chartModesOf(
  { type, types }: ChartSpec,
  { categories, series }: AnswerChartData,
): ChartKind[] {
  const { length: count } = categories;
  const fits = (kind: ChartKind) => {
    switch (kind) {
      case 'pie':
        return (
          series.length === 1 &&
          count <= MOST_ROUND &&
          series.every(({ values }) => values.every((value) => (value ?? 0) >= 0))
        );
      case 'radar':
        return count >= 3 && count <= MOST_ROUND;
      case 'stacked_bar':
        return series.length > 1;
      default:
        return true;
    }
  };
  // The set drops repeats but keeps the order: type "bar" with types "line" and "bar" gives bar,
  // line. The result can be empty.
  return [...new Set([type, ...(types ?? [])])].filter(isKind).filter(fits);
}
