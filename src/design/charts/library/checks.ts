/*
 * Judges a chart's settings against its dataset and serves two kinds of caller. The `validate`
 * functions turn faults into issues with a message, while functions such as `chartReferences`,
 * `chartAxisConfig` and `chartRuleMatch` pass on what can be used and leave the rest out. Both
 * sides lean on the same small tests, such as `isDrawable` and `isValidRule`, so a change to one
 * of those alters what is drawn together with what is reported.
 */
import { chartPointId, chartPointIds } from '../datasets';
import { csvText } from '../tables';
import type {
  ChartAxisSettings,
  ChartColorRule,
  ChartDataColumn,
  ChartDataset,
  ChartIssue,
  ChartReference,
  ChartSeries,
  ChartSpec,
  ChartValues,
} from '../types';
import { validateChartDrill } from './drill';

/**
 * `Number.isInteger` refuses undefined, NaN, infinities and fractions, so the comparison runs on a
 * real number.
 */
const isWholeFrom = (least: number, value: number | undefined): value is number =>
  Number.isInteger(value) && value! >= least;

/** Marks the entries whose id stood earlier in the list. */
function withRepeats<T extends { id: string }>(items: readonly T[] = []): { item: T; repeated: boolean }[] {
  // The first entry owns its id even if it is broken in another way; a sound entry that comes
  // later with that id still counts as repeated.
  const met = new Set<string>();
  return items.map((item) => {
    const repeated = met.has(item.id);
    met.add(item.id);
    return { item, repeated };
  });
}

/**
 * A line needs just its value. A band also needs a finite end that differs: 2 to 2 has no width
 * and fails, while 2 to 0.5 passes, as the order of the ends is not checked.
 */
function isDrawable({ kind = 'line', value, to }: ChartReference): boolean {
  return Number.isFinite(value) && (kind === 'line' || (Number.isFinite(to) && to !== value));
}

export function chartReferences({ references }: ChartSpec): ChartReference[] {
  return withRepeats(references).flatMap(({ item, repeated }) =>
    !repeated && isDrawable(item) ? [item] : [],
  );
}

/**
 * The filter for references is the exact opposite of the one in `chartReferences`, so a reference
 * is either kept there or reported here. Keep the two in step.
 */
export function validateChartReferences(dataset: ChartDataset, spec: ChartSpec): ChartIssue[] {
  const pointIds = new Set(chartPointIds(dataset));
  const seriesIds = new Set(dataset.series.map(({ id }) => id));
  const references = withRepeats(spec.references)
    .filter(({ item, repeated }) => repeated || !isDrawable(item))
    .map(({ item: { id } }) => ({
      code: 'invalid-reference' as const,
      message: `Reference "${id}" needs a unique id, a finite value and, for a band, a different finite end.`,
    }));
  const annotations = withRepeats(spec.annotations)
    .filter(
      ({ item, repeated }) => repeated || !pointIds.has(item.categoryId) || !seriesIds.has(item.seriesId),
    )
    .map(({ item: { id, seriesId } }) => ({
      code: 'invalid-reference' as const,
      seriesId,
      message: `Annotation "${id}" needs a unique id and an existing category and series.`,
    }));
  return [...references, ...annotations];
}

/**
 * Notes are gathered by category id and then laid out row by row. Two notes on the second of two
 * categories give `[null, 'first; second']`. If no row has a note the result is undefined, so that
 * a table gets no empty column.
 */
export function chartAnnotationColumn(
  dataset: ChartDataset,
  { annotations = [] }: ChartSpec,
  label: string,
): ChartDataColumn | undefined {
  const seriesIds = new Set(dataset.series.map(({ id }) => id));
  const notes = new Map<string, string[]>();
  for (const { categoryId, seriesId, label: note } of annotations) {
    if (seriesIds.has(seriesId)) notes.set(categoryId, [...(notes.get(categoryId) ?? []), note]);
  }
  const values = dataset.categories.map(
    (_, index) => notes.get(chartPointId(dataset, index))?.join('; ') ?? null,
  );
  return values.some((note) => note !== null) ? { id: '__notes', label, values } : undefined;
}

export function chartReferencesCsv(
  spec: ChartSpec,
  headers: { reference: string; value: string; to: string },
): string {
  const references = chartReferences(spec);
  // With nothing to list the text is empty, without even a header row.
  if (references.length === 0) return '';
  return csvText([
    [headers.reference, headers.value, headers.to],
    ...references.map(({ label, value, to }) => [label, String(value), to === undefined ? '' : String(to)]),
  ]);
}

/**
 * Checks the form alone: `IRR` passes, `irr` and a missing code do not.
 */
const isCurrencyCode = (code = '') => /^[A-Z]{3}$/.test(code);
/**
 * Gaps and values that are not finite do not count against a logarithmic axis; zero does.
 */
const isRefusedOnLog = (value: number | null) => value !== null && Number.isFinite(value) && value <= 0;

function axisIssues(axis: string, settings: ChartAxisSettings | undefined, values: ChartValues) {
  if (!settings) return [];
  const { min, max, tickCount, scale, format, currency } = settings;
  const messages: string[] = [];
  const isBroken = (bound: number | undefined) => bound !== undefined && !Number.isFinite(bound);
  // A bound left out is fine. Equal bounds are refused like reversed ones, since they leave no
  // range to draw.
  if (isBroken(min) || isBroken(max) || (min !== undefined && max !== undefined && min >= max)) {
    messages.push(`The ${axis} axis needs finite bounds with min below max.`);
  }
  if (tickCount !== undefined && !isWholeFrom(1, tickCount)) {
    messages.push(`The ${axis} axis tick count must be a positive integer.`);
  }
  if (scale === 'log' && ((min !== undefined && min <= 0) || values.some(isRefusedOnLog))) {
    messages.push(`The logarithmic ${axis} axis cannot show zero or negative values.`);
  }
  if (format === 'currency' && !isCurrencyCode(currency)) {
    messages.push(`The ${axis} axis currency format needs an ISO 4217 code.`);
  }
  return messages.map((message): ChartIssue => ({ code: 'invalid-axis', message }));
}

/**
 * Unless the caller brings its own `isColor`, any text that is not blank passes for a colour.
 */
export function validateChartAppearance(
  { series }: ChartDataset,
  spec: ChartSpec,
  { isColor = (text) => text.trim() !== '' }: { isColor?: (text: string) => boolean } = {},
): ChartIssue[] {
  // The key present tells which sort of colour it is. A tone is accepted as it stands, a slot must
  // be a whole number from 0 up, and a value goes to `isColor`.
  const hasBadColor = ({ appearance }: ChartSeries) => {
    const color = appearance?.color;
    if (!color || 'tone' in color) return false;
    return 'slot' in color ? !isWholeFrom(0, color.slot) : !isColor(color.value);
  };
  // Whatever is not `secondary` belongs to the main axis, so a series is judged on one axis and
  // not on both.
  const valuesOn = (axis: 'secondary' | undefined) =>
    series
      .filter((one) => (one.axis === 'secondary' ? 'secondary' : undefined) === axis)
      .flatMap((one) => one.values);
  const limit = spec.categoryAxis?.labelLimit;
  return [
    ...series.filter(hasBadColor).map(
      ({ id }): ChartIssue => ({
        code: 'invalid-appearance',
        seriesId: id,
        message: `Series "${id}" has an invalid color; it uses its palette slot.`,
      }),
    ),
    ...axisIssues('value', spec.valueAxis, valuesOn(undefined)),
    ...axisIssues('secondary', spec.secondaryAxis, valuesOn('secondary')),
    ...(limit !== undefined && !isWholeFrom(1, limit)
      ? [{ code: 'invalid-axis' as const, message: 'The category label limit must be a positive integer.' }]
      : []),
  ];
}

/**
 * Counts code points, not UTF-16 units, so a letter stored as two units is not cut in half. The
 * ellipsis comes on top of the limit: five letters with a limit of 4 become four and the sign. An
 * invalid limit leaves the label whole.
 */
export function truncateChartLabel(label: string, limit?: number): string {
  if (!isWholeFrom(1, limit)) return label;
  const letters = Array.from(label);
  return letters.length > limit ? `${letters.slice(0, limit).join('')}…` : label;
}

/** The part of an axis's settings that can be drawn with its values. */
export function chartAxisConfig(
  settings: ChartAxisSettings | undefined,
  values: ChartValues,
): ChartAxisSettings {
  if (!settings) return {};
  // A bound that is not finite is dropped alone, but bounds in the wrong order are dropped
  // together, as nothing tells which of them is wrong.
  const min = Number.isFinite(settings.min) ? settings.min : undefined;
  const max = Number.isFinite(settings.max) ? settings.max : undefined;
  const areOrdered = min === undefined || max === undefined || min < max;
  const { tickCount, scale, format, currency } = settings;
  const isLog = scale === 'log' && (min === undefined || min > 0) && !values.some(isRefusedOnLog);
  // A refused setting leaves its key out instead of setting it to undefined. With values 10, 0 and
  // 100, a logarithmic axis from 5 to 5 with 1.5 ticks and the currency `irr` shrinks to `{
  // currency: 'irr' }`: the code stays though its format goes.
  return {
    ...(areOrdered && min !== undefined && { min }),
    ...(areOrdered && max !== undefined && { max }),
    ...(isLog && { scale: 'log' as const }),
    ...(isWholeFrom(1, tickCount) && { tickCount }),
    ...(format && (format !== 'currency' || isCurrencyCode(currency)) && { format }),
    ...(currency && { currency }),
  };
}

/**
 * Unlike a band, a `between` rule may end where it starts and then matches that one value.
 */
function isValidRule({ label, when: { op, value, to } }: ChartColorRule): boolean {
  if (!Number.isFinite(value) || label.trim() === '') return false;
  return op !== 'between' || (Number.isFinite(to) && to! >= value);
}

/**
 * Call it after `isValidRule`, which makes sure that `between` has its end.
 */
function meetsRule(v: number, { when: { op, value, to } }: ChartColorRule): boolean {
  switch (op) {
    case 'lt':
      return v < value;
    case 'lte':
      return v <= value;
    case 'gt':
      return v > value;
    case 'gte':
      return v >= value;
    case 'between':
      return value <= v && v <= to!;
    default:
      return false;
  }
}

/**
 * The order of the rules decides. With `lt 5` before `between 5 and 9`, the value 5 misses the
 * first and takes the second. An index past the end finds no value and so no rule.
 */
export function chartRuleMatch(
  { values, rules = [] }: ChartSeries,
  index: number,
): ChartColorRule | undefined {
  const value = values[index];
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined;
  return rules.find((rule) => isValidRule(rule) && meetsRule(value, rule));
}

/**
 * Gives one issue for a series, however many of its rules are broken.
 */
export function validateChartRules({ series }: ChartDataset): ChartIssue[] {
  return series
    .filter(({ rules = [] }) => !rules.every(isValidRule))
    .map(({ id }) => ({
      code: 'invalid-appearance',
      seriesId: id,
      message: `Series "${id}" has a color rule without a finite bound, a label or an ordered range; it is ignored.`,
    }));
}

export function chartRuleColumns(
  dataset: ChartDataset,
  hiddenSeriesIds: readonly string[],
  labelOf: (seriesLabel: string) => string,
): ChartDataColumn[] {
  return dataset.series
    .filter(({ id, rules }) => rules?.length && !hiddenSeriesIds.includes(id))
    .map((series) => ({
      id: `${series.id}:status`,
      seriesId: series.id,
      label: labelOf(series.label),
      values: dataset.categories.map((_, index) => chartRuleMatch(series, index)?.label ?? null),
    }));
}

/** Every check of a chart's settings. */
export function validateChart(dataset: ChartDataset, spec: ChartSpec): ChartIssue[] {
  // No check stops the next, so one call can report faults of several sorts, in this order.
  return [
    ...validateChartReferences(dataset, spec),
    ...validateChartAppearance(dataset, spec),
    ...validateChartRules(dataset),
    ...validateChartDrill(dataset, spec),
  ];
}
