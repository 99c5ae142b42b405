/*
 * Translates a dataset and its spec into the chart engine's option structure, without colours or
 * fonts. `buildChartOption` first turns a percent stack into shares, then hands kinds outside the
 * basic list to `buildBiChartOption`, and builds round charts and axis charts itself. The small
 * helpers read the legend, tooltip and zoom settings with their defaults, so that callers don't
 * repeat them.
 */
import { buildBiChartOption } from './biOptions';
import { isChartTimestamp, normalizeStackDataset } from './datasets';
import {
  type ChartDataset,
  type ChartKind,
  type ChartLegendPosition,
  type ChartOption,
  type ChartSeries,
  type ChartSpec,
  finiteOrNull,
  type OptionRecord,
} from './types';

const BASIC_KINDS: readonly ChartKind[] = ['area', 'line', 'column', 'bar', 'combo', 'pie', 'donut'];

/** True for every kind that isn't basic, also for an unknown one: it would otherwise be drawn as columns. */
export const isBiChartKind = (kind: ChartKind): boolean => !BASIC_KINDS.includes(kind);

export const isRoundKind = (kind: ChartKind): boolean => kind === 'pie' || kind === 'donut';

/**
 * Without a legend setting, a single series gets none and several get one at the bottom; `true`,
 * or an object without a position, also means the bottom.
 */
export function chartLegendPosition(
  { legend }: ChartSpec,
  seriesCount: number,
): ChartLegendPosition | undefined {
  if (legend === undefined) return seriesCount > 1 ? 'bottom' : undefined;
  if (typeof legend === 'boolean') return legend ? 'bottom' : undefined;
  return legend.position ?? 'bottom';
}

export const chartTooltipShared = ({ tooltip }: ChartSpec): boolean => tooltip?.shared !== false;
export const chartZoomEnabled = ({ zoom }: ChartSpec): boolean => zoom !== undefined && zoom !== false;
/**
 * An empty zoom object turns zooming on, but the slider still needs an explicit `slider: true`.
 */
export const chartZoomSlider = ({ zoom }: ChartSpec): boolean =>
  typeof zoom === 'object' && zoom.slider === true;

function drawnKind({ kind }: ChartSpec, series: ChartSeries): 'line' | 'area' | 'bar' | 'column' {
  // Only a combo chart lets a series pick its own kind; elsewhere `series.kind` is ignored.
  // Anything but line, area or bar falls back to column.
  const drawn = kind === 'combo' ? (series.kind ?? 'column') : kind;
  return drawn === 'line' || drawn === 'area' || drawn === 'bar' ? drawn : 'column';
}

function buildSeries(dataset: ChartDataset, spec: ChartSpec, series: ChartSeries): OptionRecord {
  const drawn = drawnKind(spec, series);
  const isBar = spec.kind === 'bar';
  const isSecondary = series.axis === 'secondary';
  // Points follow the category positions, so a series with fewer values still yields one entry per
  // category. On a time axis each point is a pair in x, y order, which is why a bar chart, whose
  // time runs along y, puts the value first.
  const data = dataset.categories.map((_, index) => {
    const value = finiteOrNull(series.values[index]);
    if (spec.axisType !== 'time') return value;
    const entry = dataset.timestamps?.[index];
    const timestamp = isChartTimestamp(entry) ? entry : null;
    return isBar ? [value, timestamp] : [timestamp, value];
  });
  // Series with the same stack name are piled up together. In a combo, a line on the secondary
  // axis gets `total-line-secondary`, so it adds up neither with columns nor with values on the
  // primary axis.
  const stack = ['total', ...(spec.kind === 'combo' ? [drawn] : []), ...(isSecondary ? ['secondary'] : [])];
  return {
    id: series.id,
    name: series.label,
    data,
    ...(spec.stacked === true && { stack: stack.join('-') }),
    ...(isSecondary && { [isBar ? 'xAxisIndex' : 'yAxisIndex']: 1 }),
    ...(drawn === 'area' ? { type: 'line', areaStyle: {} } : { type: drawn === 'line' ? 'line' : 'bar' }),
  };
}

/** The structure of a chart in the engine's vocabulary; `presentChart` gives it its looks. */
export function buildChartOption(
  dataset: ChartDataset,
  spec: ChartSpec,
  options: { reducedMotion?: boolean } = {},
): ChartOption {
  // The call repeats with `percentStacked` off, which ends the recursion, and `stacked` on, so the
  // shares pile up. It comes before the choice of kind and so applies to all kinds.
  if (spec.percentStacked) {
    const shares = normalizeStackDataset(dataset, 'Source value');
    return buildChartOption(shares, { ...spec, percentStacked: false, stacked: true }, options);
  }
  if (isBiChartKind(spec.kind)) return buildBiChartOption(dataset, spec, options.reducedMotion === true);

  const common: OptionRecord = {
    ...(spec.title !== undefined && { title: { text: spec.title } }),
    ...(chartLegendPosition(spec, dataset.series.length) && { legend: { show: true } }),
    ...(options.reducedMotion && { animation: false }),
  };
  // A round chart draws the first series only, with one slice per category. Without any series it
  // still gets an id and a name.
  if (isRoundKind(spec.kind)) {
    const [first] = dataset.series;
    const slices = {
      id: first?.id ?? 'series',
      name: first?.label ?? '',
      type: 'pie',
      data: dataset.categories.map((name, index) => ({ name, value: finiteOrNull(first?.values[index]) })),
      radius: spec.kind === 'pie' ? '70%' : ['40%', '70%'],
    };
    return { ...common, tooltip: { trigger: 'item' }, series: [slices] };
  }

  const valueAxisNamed = (name?: string) => ({ type: 'value', ...(name && { name }) });
  const hasSecondary = dataset.series.some(({ axis }) => axis === 'secondary');
  const first = valueAxisNamed(spec.valueAxisLabel);
  // The primary axis must come first: `buildSeries` points secondary series at index 1. Without a
  // secondary series this is a single object, not a list.
  const valueAxis = hasSecondary ? [first, valueAxisNamed(spec.secondaryAxisLabel)] : first;
  const categoryAxis =
    spec.axisType === 'time' ? { type: 'time' } : { type: 'category', data: [...dataset.categories] };
  const isBar = spec.kind === 'bar';
  return {
    ...common,
    tooltip: { trigger: 'axis' },
    xAxis: isBar ? valueAxis : categoryAxis,
    yAxis: isBar ? categoryAxis : valueAxis,
    series: dataset.series.map((series) => buildSeries(dataset, spec, series)),
  };
}
