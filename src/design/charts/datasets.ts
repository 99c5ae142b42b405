/*
 * Reads, reshapes and creates chart datasets, and decides how long series are thinned out for
 * drawing. In a dataset the categories, ids, values, dimensions and samples are parallel lists
 * joined by index, and the functions here keep them in step. The `create…` functions compute
 * statistics from raw numbers and store the supporting figures as dimensions under a role, from
 * which the option builders fetch them. Inputs aren't changed; a new dataset is returned.
 */
import {
  type ChartDataset,
  type ChartDimension,
  type ChartGeoMap,
  type ChartSeries,
  type ChartSpec,
  type ChartTimestamp,
  type ChartValues,
  finiteOrNull,
} from './types';

/** The stable name of a category: drill paths, filters and notes are compared with it. */
export function chartPointId({ categories, categoryIds }: ChartDataset, index: number): string {
  return categoryIds?.[index] ?? categories[index] ?? '';
}

export const chartPointIds = (dataset: ChartDataset): string[] =>
  dataset.categories.map((_, index) => chartPointId(dataset, index));

/**
 * The first dimension with the role wins. A role that may occur several times, such as `metric`,
 * has to be filtered for instead.
 */
export const chartDimension = ({ dimensions }: ChartSeries, role: string): ChartDimension | undefined =>
  dimensions?.find((dimension) => dimension.role === role);

/**
 * Null stands alike for a missing dimension and a missing number, so callers need only one check.
 */
export function chartDimensionValue(series: ChartSeries, role: string, index: number): number | null {
  return finiteOrNull(chartDimension(series, role)?.values[index]);
}

export function isChartTimestamp(value: unknown): value is ChartTimestamp {
  if (typeof value === 'number') return Number.isFinite(value);
  // `Date.parse` is only fully specified for ISO strings; whether other spellings pass depends on
  // the JavaScript engine.
  if (typeof value === 'string') return value.trim() !== '' && !Number.isNaN(Date.parse(value));
  return value instanceof Date && !Number.isNaN(value.getTime());
}

/** Longitude and latitude in degrees. */
export function isChartCoordinate(x: number | null, y: number | null): boolean {
  // The limits themselves are valid, so 180 and -90 pass.
  return finiteOrNull(x) !== null && finiteOrNull(y) !== null && Math.abs(x!) <= 180 && Math.abs(y!) <= 90;
}

export function validChartGeoMap(map: ChartGeoMap | undefined): map is ChartGeoMap {
  // The shape is checked at run time, beyond what the type promises. One feature without a
  // coordinates array, such as one with a null geometry, makes the whole map invalid.
  const features = map?.geoJson?.features;
  return (
    typeof map?.name === 'string' &&
    map.name.trim() !== '' &&
    map.geoJson?.type === 'FeatureCollection' &&
    Array.isArray(features) &&
    features.length > 0 &&
    features.every(({ geometry }) => Array.isArray(geometry?.coordinates))
  );
}

/**
 * The name is trimmed here, so the map has to be registered with ECharts under the trimmed name as
 * well.
 */
export const chartGeoMapName = (map: ChartGeoMap): string => map.name.trim();

/** The dataset reduced to the categories at the given positions, in that order. */
export function chartDatasetRows(dataset: ChartDataset, indices: readonly number[]): ChartDataset {
  const { categoryIds, timestamps, parentIds, links } = dataset;
  // A position outside the list gives null instead of shortening the result, so the lists stay
  // equally long.
  const numbers = (values: ChartValues) => indices.map((index) => values[index] ?? null);
  // Optional lists are only filled when the dataset has them. A missing link becomes one with
  // blank ends, which `networkOf` leaves out. A position given twice repeats its row.
  return {
    ...dataset,
    categories: indices.map((index) => dataset.categories[index] ?? ''),
    ...(categoryIds && { categoryIds: indices.map((index) => categoryIds[index] ?? '') }),
    ...(timestamps && { timestamps: indices.map((index) => timestamps[index] ?? null) }),
    ...(parentIds && { parentIds: indices.map((index) => parentIds[index] ?? null) }),
    ...(links && { links: indices.map((index) => links[index] ?? { source: '', target: '' }) }),
    series: dataset.series.map((series) => ({
      ...series,
      values: numbers(series.values),
      ...(series.dimensions && {
        dimensions: series.dimensions.map((dimension) => ({
          ...dimension,
          values: numbers(dimension.values),
        })),
      }),
      ...(series.samples && { samples: indices.map((index) => series.samples?.[index] ?? []) }),
    })),
  };
}

/** Each category's values as percentages of their sum; the dimension `raw` keeps the values themselves. */
export function normalizeStackDataset(dataset: ChartDataset, sourceLabel: string): ChartDataset {
  // Absolute values are summed so that opposite signs can't cancel out: 30 and -10 have a total of
  // 40 and become 75 and -25.
  const totals = dataset.categories.map((_, index) =>
    dataset.series.reduce((sum, { values }) => sum + Math.abs(finiteOrNull(values[index]) ?? 0), 0),
  );
  return {
    ...dataset,
    // Shares have one scale, so no series keeps an axis of its own.
    series: dataset.series.map(({ axis: _axis, ...series }) => ({
      ...series,
      values: dataset.categories.map((_, index) => {
        const value = finiteOrNull(series.values[index]);
        // Zero is handled before the division, because a category of zeros has a total of 0 and
        // would give NaN. Any other value makes its total greater than 0.
        return value === null ? null : value === 0 ? 0 : (value / totals[index]!) * 100;
      }),
      dimensions: [...(series.dimensions ?? []), { role: 'raw', label: sourceLabel, values: series.values }],
    })),
  };
}

const SMALLEST_GRID = 8;
const LARGEST_GRID = 200;
const DEFAULT_GRID = 48;

/** Compares the values, not their deviation: the mean of equal fractions can differ slightly from them. */
const isConstant = (values: readonly number[]): boolean => values.every((value) => value === values[0]);

/** A Gaussian kernel density estimate, with Silverman's rule of thumb for the bandwidth. */
export function estimateChartDensity(
  samples: readonly number[],
  pointCount: number = DEFAULT_GRID,
): [x: number, density: number][] {
  // Infinite and NaN samples would spoil every sum below, so they go first.
  const finite = samples.filter(Number.isFinite);
  const n = finite.length;
  if (n === 0) return [];
  const mean = finite.reduce((sum, sample) => sum + sample, 0) / n;
  const squares = finite.reduce((sum, sample) => sum + (sample - mean) ** 2, 0);
  // Equal samples have no deviation, and a bandwidth of 0 can't be divided by. They get 1% of
  // their mean, but at least 1: samples of 500 get 5, samples of 0 get 1. Otherwise this is the
  // sample deviation, with n - 1.
  const deviation = isConstant(finite)
    ? Math.max(1, Math.abs(mean) * 0.01)
    : Math.sqrt(squares / Math.max(1, n - 1));
  // For 32 samples with a deviation of 10 this is 1.06 × 10 × 0.5 = 5.3: more samples give a finer
  // curve.
  const bandwidth = 1.06 * deviation * n ** -0.2;
  // Huge samples can overflow the sums; no curve is better than one full of NaN.
  if (!Number.isFinite(bandwidth) || bandwidth <= 0) return [];

  // A count of 3 becomes 8 and 1000 becomes 200. The lower limit also keeps `count - 1` above 0 in
  // the division below.
  const count = Number.isFinite(pointCount)
    ? Math.min(LARGEST_GRID, Math.max(SMALLEST_GRID, Math.floor(pointCount)))
    : DEFAULT_GRID;
  // Three bandwidths past the outermost samples the curve has nearly fallen to zero, so it isn't
  // cut off visibly. `reduce` is used because spreading a long list into `Math.min` can exceed the
  // limit on arguments.
  const lowest = finite.reduce((a, b) => Math.min(a, b)) - 3 * bandwidth;
  const highest = finite.reduce((a, b) => Math.max(a, b)) + 3 * bandwidth;
  // Dividing by this makes the area under the full curve 1, whatever the number of samples.
  const weight = n * bandwidth * Math.sqrt(2 * Math.PI);
  return Array.from({ length: count }, (_, position) => {
    // The first position falls on `lowest` and the last on `highest`. Each grid point sums over
    // all samples, so the work grows with both counts.
    const x = lowest + ((highest - lowest) * position) / (count - 1);
    const density = finite.reduce((sum, sample) => sum + Math.exp(-0.5 * ((x - sample) / bandwidth) ** 2), 0);
    return [x, density / weight];
  });
}

type ChartGroup = { id?: string; label?: string; values: readonly number[] };

/**
 * Expects ascending values and interpolates between the two neighbours. For 1, 2, 3, 4 and a share
 * of 0.25 the position is 0.75, which gives 1 + 1 × 0.75 = 1.75. At a whole position both
 * neighbours are the same value.
 */
function quantile(sorted: readonly number[], share: number): number | null {
  if (sorted.length === 0) return null;
  const position = (sorted.length - 1) * share;
  const below = sorted[Math.floor(position)]!;
  return below + (sorted[Math.ceil(position)]! - below) * (position % 1);
}

/** Lower bound, first quartile, median, third quartile and upper bound: the order that a box is drawn in. */
export const BOX_ROLES = ['low', 'q1', 'median', 'q3', 'high'] as const;

export function createBoxplotDataset(groups: readonly ChartGroup[], valueLabel: string): ChartDataset {
  // `filter` makes a new list, so sorting it leaves the caller's values in their order.
  const sorted = groups.map(({ values }) => values.filter(Number.isFinite).sort((a, b) => a - b));
  // The position in `BOX_ROLES` sets the share: 0, 0.25, 0.5, 0.75 and 1. Adding or moving a role
  // would change what the others mean. The bounds are the smallest and largest values; no outliers
  // are set apart.
  const summary = BOX_ROLES.map((role, position) => ({
    role,
    label: role,
    values: sorted.map((values) => quantile(values, position / 4)),
  }));
  const categories = groups.map(({ label, id }, index) => label ?? id ?? String(index + 1));
  // The median, third in the summary, doubles as the value of the series. A group without finite
  // values gets null throughout.
  return {
    categories,
    categoryIds: groups.map(({ id }, index) => id ?? categories[index]!),
    series: [{ id: 'value', label: valueLabel, values: summary[2]!.values, dimensions: summary }],
  };
}

export function createViolinDataset(
  groups: readonly ChartGroup[],
  valueLabel: string,
  sampleLabel: string = valueLabel,
): ChartDataset {
  // The box figures stay available as dimensions beside the samples. Both follow the order of
  // `groups`, so the samples at an index belong to the category there.
  const boxes = createBoxplotDataset(groups, valueLabel);
  const samples = groups.map(({ values }) => values.filter(Number.isFinite));
  return { ...boxes, series: boxes.series.map((series) => ({ ...series, sampleLabel, samples })) };
}

/** How many values fall into each of a number of equally wide bins. */
export function createHistogramDataset(
  values: readonly number[],
  valueLabel: string,
  binCount = 10,
  formatBound: (value: number) => string = String,
): ChartDataset {
  const finite = values.filter(Number.isFinite);
  // A count of 0 becomes 1 and 2.7 becomes 2; only a count that isn't finite falls back to 10.
  const bins = Number.isFinite(binCount) ? Math.max(1, Math.floor(binCount)) : 10;
  const lowest = finite.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY);
  const highest = finite.reduce((a, b) => Math.max(a, b), Number.NEGATIVE_INFINITY);
  // This is 0 when all values are equal and negative infinity when there are none, so `width > 0`
  // below means that real bins exist.
  const width = (highest - lowest) / bins;
  // No values give no bins, and equal values give a single one that is labelled with the value
  // alone.
  const counts = new Array<number>(finite.length === 0 ? 0 : width > 0 ? bins : 1).fill(0);
  for (const value of finite) {
    // A value on a bound belongs to the bin above it, except the highest, which would land one
    // past the end. From 0 to 10 in 5 bins, 4 goes to bin 2, and 10 is moved from 5 to 4.
    const bin = width > 0 ? Math.min(bins - 1, Math.floor((value - lowest) / width)) : 0;
    counts[bin]! += 1;
  }
  return {
    categories: counts.map((_, bin) =>
      width > 0
        ? `${formatBound(lowest + bin * width)} – ${formatBound(lowest + (bin + 1) * width)}`
        : formatBound(lowest),
    ),
    series: [{ id: 'count', label: valueLabel, values: counts }],
  };
}

/** The categories by falling value, with the running share of the whole as a line (a combo chart). */
export function createParetoDataset(dataset: ChartDataset, shareLabel: string): ChartDataset {
  const source = dataset.series[0];
  if (!source) return { ...dataset, series: [] };
  // Missing and negative values count as 0, so the running share never falls.
  const valueAt = (index: number) => Math.max(0, finiteOrNull(source.values[index]) ?? 0);
  // Positions are sorted instead of values, so that the other lists can follow the same order.
  // Equal values keep their original order, as the sort is stable.
  const order = dataset.categories.map((_, index) => index).sort((a, b) => valueAt(b) - valueAt(a));
  const total = order.reduce((sum, index) => sum + valueAt(index), 0);
  let reached = 0;
  // The sum grows from one call to the next. Values of 50, 30 and 20 give 50, 80 and 100; a total
  // of 0 has no shares, hence null.
  const shares = order.map((index) => {
    reached += valueAt(index);
    return total === 0 ? null : (reached / total) * 100;
  });
  // Ids, timestamps and dimensions move along with the categories, and match the shares because
  // both use `order`.
  const sorted = chartDatasetRows({ ...dataset, series: [source] }, order);
  return {
    ...sorted,
    series: [
      { ...sorted.series[0]!, kind: 'column' },
      { id: `${source.id}:share`, label: shareLabel, values: shares, kind: 'line', axis: 'secondary' },
    ],
  };
}

type ChartCohort = {
  id: string;
  label: string;
  size: number;
  /**
   * One count per period, by position; a list that is shorter than the periods leaves the later
   * cells null.
   */
  retained: readonly (number | null | undefined)[];
};

export function createCohortDataset(
  cohorts: readonly ChartCohort[],
  periods: readonly string[],
  labels: { value: string; x: string; y: string; count: string; denominator?: string },
): ChartDataset {
  // The cells run row by row: with 6 periods, the cell of cohort 2 and period 3 is at 2 × 6 + 3 =
  // 15.
  const cells = cohorts.flatMap((cohort, y) =>
    periods.map((period, x) => ({ cohort, period, x, y, count: finiteOrNull(cohort.retained[x]) })),
  );
  // The ids use the position of the period, so periods with equal names keep separate ids. 30
  // retained out of 120 gives 25; a missing count or a size that isn't above 0 gives null. The
  // count and the size remain as `raw` and `target`, so a percentage can be explained.
  return {
    categories: cells.map(({ cohort, period }) => `${cohort.label} · ${period}`),
    categoryIds: cells.map(({ cohort, x }) => `${cohort.id}:${x}`),
    series: [
      {
        id: 'retention',
        label: labels.value,
        values: cells.map(({ cohort: { size }, count }) =>
          count !== null && Number.isFinite(size) && size > 0 ? (count / size) * 100 : null,
        ),
        dimensions: [
          { role: 'x', label: labels.x, values: cells.map(({ x }) => x) },
          { role: 'y', label: labels.y, values: cells.map(({ y }) => y) },
          { role: 'raw', label: labels.count, values: cells.map(({ count }) => count) },
          {
            role: 'target',
            label: labels.denominator ?? labels.count,
            values: cells.map(({ cohort }) => cohort.size),
          },
        ],
      },
    ],
  };
}

function correlationOf(a: ChartSeries, b: ChartSeries): { count: number; value: number | null } {
  // Only positions where both series have a number count, so the cells of one matrix can rest on
  // different numbers of pairs. That is why `count` is returned too.
  const pairs = a.values.flatMap((value, index) => {
    const [x, y] = [finiteOrNull(value), finiteOrNull(b.values[index])];
    return x === null || y === null ? [] : [[x, y] as const];
  });
  const count = pairs.length;
  // A correlation needs two pairs and some variation on both sides; a constant side would mean
  // dividing by 0.
  if (count < 2 || isConstant(pairs.map(([x]) => x)) || isConstant(pairs.map(([, y]) => y))) {
    return { count, value: null };
  }
  const meanX = pairs.reduce((sum, [x]) => sum + x, 0) / count;
  const meanY = pairs.reduce((sum, [, y]) => sum + y, 0) / count;
  let products = 0;
  let squaresX = 0;
  let squaresY = 0;
  for (const [x, y] of pairs) {
    products += (x - meanX) * (y - meanY);
    squaresX += (x - meanX) ** 2;
    squaresY += (y - meanY) ** 2;
  }
  // Taking the roots separately avoids overflow in the product of two large sums.
  const value = finiteOrNull(products / (Math.sqrt(squaresX) * Math.sqrt(squaresY)));
  // Rounding can push a perfect correlation slightly past 1, so the result is held within -1 and
  // 1.
  return { count, value: value === null ? null : Math.min(1, Math.max(-1, value)) };
}

export function createCorrelationDataset(
  { series }: ChartDataset,
  labels: { value: string; x: string; y: string; count: string },
): ChartDataset {
  // Each series is paired with every series, itself included, so 4 series give 16 cells and both
  // halves of the matrix are filled.
  const cells = series.flatMap((a, y) => series.map((b, x) => ({ a, b, x, y, ...correlationOf(a, b) })));
  return {
    categories: cells.map(({ a, b }) => `${a.label} · ${b.label}`),
    categoryIds: cells.map(({ a, b }) => `${a.id}:${b.id}`),
    series: [
      {
        id: 'correlation',
        label: labels.value,
        values: cells.map(({ value }) => value),
        dimensions: [
          { role: 'x', label: labels.x, values: cells.map(({ x }) => x) },
          { role: 'y', label: labels.y, values: cells.map(({ y }) => y) },
          { role: 'count', label: labels.count, values: cells.map(({ count }) => count) },
        ],
      },
    ],
  };
}

type PlotFamily = 'line' | 'bar' | 'scatter' | 'other';

/**
 * Kinds that aren't listed count as `other` and are drawn in full. `combo` is missing because its
 * family depends on the series.
 */
const PLOTS: Partial<Record<ChartSpec['kind'], PlotFamily>> = {
  line: 'line',
  area: 'line',
  'step-line': 'line',
  'smooth-line': 'line',
  sparkline: 'line',
  'range-area': 'line',
  column: 'bar',
  bar: 'bar',
  scatter: 'scatter',
  bubble: 'scatter',
};

export const CHART_SAMPLING_FLOOR = 1000;
export const CHART_LARGE_THRESHOLD = 2000;

export function chartSeriesPlot({ kind }: ChartSpec, series: ChartSeries): PlotFamily {
  // A combo series without a kind of its own counts as a bar.
  if (kind === 'combo') return series.kind === 'line' || series.kind === 'area' ? 'line' : 'bar';
  return PLOTS[kind] ?? 'other';
}

/** How a long series is made light enough to draw. */
export function chartSeriesDrawing(
  spec: ChartSpec,
  plot: PlotFamily,
  points: number,
  plotWidth: number,
): { sampling?: 'lttb' | 'average'; large?: true } {
  const sampling = spec.performance?.sampling ?? 'auto';
  if (sampling === 'none' || plot === 'other') return {};
  // Bars and points aren't sampled but switch to the engine's large mode, from 2001 points on,
  // whichever sampling method is named.
  if (plot !== 'line') return points > CHART_LARGE_THRESHOLD ? { large: true } : {};
  // A method named in the spec applies to a line of any length; the thresholds below are for
  // `auto`.
  if (sampling === 'lttb' || sampling === 'average') return { sampling };
  const width = Number.isFinite(plotWidth) && plotWidth > 0 ? plotWidth : 0;
  // Up to two points per pixel are kept: at a width of 800 sampling starts above 1600 points. An
  // unknown width counts as 0, which leaves the floor of 1000.
  return points > Math.max(CHART_SAMPLING_FLOOR, 2 * width) ? { sampling: 'lttb' } : {};
}

/**
 * Sums up the drawing decisions as text: a sampled line, a large bar series and an untouched one
 * give "lttb|L|". Widths that lead to the same decisions give the same key, so comparing keys
 * shows whether a resize changes any of them.
 */
export function chartDrawingKey(
  spec: ChartSpec,
  entries: readonly { plot: PlotFamily; points: number }[],
  plotWidth: number,
): string {
  return entries
    .map(({ plot, points }) => {
      const { sampling = '', large } = chartSeriesDrawing(spec, plot, points, plotWidth);
      return sampling + (large ? 'L' : '');
    })
    .join('|');
}
