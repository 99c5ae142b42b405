/*
 * Flattens a chart's dataset into columns, then into rows of text, then into CSV. Each step builds
 * on the one before: `chartToCsv` calls `toTextTable`, which takes its columns from
 * `chartDataColumns` and reads them by category index.
 */
import type { ChartDataColumn, ChartDataset } from './types';

const COLUMN_LABELS = { parent: 'Parent ID', source: 'Source', target: 'Target' };

export function chartDataColumns(
  dataset: ChartDataset,
  hiddenSeriesIds: readonly string[] = [],
  labels: typeof COLUMN_LABELS = COLUMN_LABELS,
): ChartDataColumn[] {
  const columns: ChartDataColumn[] = [];
  for (const series of dataset.series) {
    if (hiddenSeriesIds.includes(series.id)) continue;
    const { id: seriesId, label, samples = [] } = series;
    columns.push({ id: seriesId, seriesId, label, values: series.values });
    // The column id uses the role when there is no key, so two dimensions of one role need keys to
    // keep their ids apart.
    for (const { key, role, label: name, values } of series.dimensions ?? []) {
      columns.push({ id: `${seriesId}:${key ?? role}`, seriesId, label: `${label} · ${name}`, values });
    }
    // Categories may hold different numbers of samples. The longest list sets the column count and
    // shorter ones are filled with null: lengths 2 and 3 give three columns, the last null for the
    // first category.
    const sampleCount = samples.reduce((most, { length }) => Math.max(most, length), 0);
    for (let position = 0; position < sampleCount; position += 1) {
      columns.push({
        id: `${seriesId}:sample:${position}`,
        seriesId,
        label: `${series.sampleLabel ?? label} · ${position + 1}`,
        values: dataset.categories.map((_, index) => samples[index]?.[position] ?? null),
      });
    }
  }
  const { parentIds, links } = dataset;
  if (parentIds) columns.push({ id: '__parent', label: labels.parent, values: parentIds });
  if (links) {
    columns.push({ id: '__source', label: labels.source, values: links.map(({ source }) => source) });
    columns.push({ id: '__target', label: labels.target, values: links.map(({ target }) => target) });
  }
  return columns;
}

type ChartTextTable = { headers: string[]; rows: string[][] };

export function toTextTable(
  dataset: ChartDataset,
  formatNumber: (value: number) => string,
  firstHeader = '',
): ChartTextTable {
  // No hidden ids are passed, so the text table holds every series.
  const columns = chartDataColumns(dataset);
  const cell = (value: number | string | null | undefined) => {
    if (typeof value === 'string') return value;
    // Null, NaN, infinities and a column shorter than the categories all give an empty cell; a
    // zero is still formatted.
    return typeof value === 'number' && Number.isFinite(value) ? formatNumber(value) : '';
  };
  return {
    headers: [firstHeader, ...columns.map(({ label }) => label)],
    rows: dataset.categories.map((category, index) => [
      category,
      ...columns.map(({ values }) => cell(values[index])),
    ]),
  };
}

/** One cell by RFC 4180. */
export function csvCell(text: string): string {
  // Quotes are doubled inside a quoted cell: a"b becomes "a""b".
  return /[",\r\n]/.test(text) ? `"${text.replace(/"/g, '""')}"` : text;
}

export const csvText = (rows: readonly (readonly string[])[]): string =>
  rows.map((row) => row.map(csvCell).join(',')).join('\r\n');

export function chartToCsv(dataset: ChartDataset, firstHeader = ''): string {
  // `String` writes plain digits without grouping, so numbers bring no commas of their own into
  // the cells.
  const { headers, rows } = toTextTable(dataset, String, firstHeader);
  return csvText([headers, ...rows]);
}
