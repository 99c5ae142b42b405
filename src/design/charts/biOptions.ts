/*
 * Chooses by kind how a dataset becomes an ECharts option. Trees and networks become one series
 * without axes, a heatmap gets two category axes, and points, lines and boxes share a category or
 * value axis pair; the remaining kinds are handed to `buildAdvancedChartOption`. Where points are
 * built from categories they carry the category index and id, so that a drawn item can be traced
 * back to its row. Trees, networks and heatmaps read the first series alone.
 */
import { buildAdvancedChartOption, chartPoints } from './advancedOptions';
import { drawCell } from './customShapes';
import { BOX_ROLES, chartDimension, chartDimensionValue, chartPointId } from './datasets';
import {
  type ChartDataset,
  type ChartLink,
  type ChartOption,
  type ChartSeries,
  type ChartSpec,
  finiteOrNull,
  type OptionRecord,
} from './types';

type TreeNode = {
  name: string;
  id: string;
  svCategoryIndex: number;
  value: number | null;
  children: TreeNode[];
};

/** The categories as trees, from those without a parent down. Rings, and what has an unknown parent, are left out. */
function forestOf(dataset: ChartDataset): TreeNode[] {
  // Positions grouped by the id of their parent, with null for the tops. Grouping first spares the
  // walk a search through the categories at each node.
  const below = new Map<string | null, number[]>();
  dataset.categories.forEach((_, index) => {
    const parent = dataset.parentIds?.[index] ?? null;
    below.set(parent, [...(below.get(parent) ?? []), index]);
  });
  // The walk starts at null and only goes down. In a ring where a hangs under b and b under a,
  // neither has null as its parent, so neither is reached; the same goes for a category whose
  // parent id belongs to nobody.
  const nodesUnder = (parent: string | null): TreeNode[] => {
    const indices = below.get(parent) ?? [];
    // Each parent gives its children once: with a repeated id this would otherwise never end.
    below.delete(parent);
    return indices.map((index) => {
      const id = chartPointId(dataset, index);
      const value = finiteOrNull(dataset.series[0]?.values[index]);
      // Children are looked up by id, depth first: if two categories share an id, the one reached
      // first gets the children and the other stays a leaf.
      return {
        name: dataset.categories[index]!,
        id,
        svCategoryIndex: index,
        value,
        children: nodesUnder(id),
      };
    });
  };
  return nodesUnder(null);
}

/** Leaves out each link that would close a ring: a Sankey chart can't be drawn with one. */
function linksWithoutRings<T extends ChartLink>(links: readonly T[]): T[] {
  // Holds only the links accepted so far, which therefore never contain a ring.
  const onward = new Map<string, string[]>();
  // Searches the accepted links from `from` onward. Ids are marked when they are queued, so one
  // that is reached by several paths is followed once. Equal ends count as reached at once, which
  // rules out a link from a node to itself.
  const leadsTo = (from: string, to: string) => {
    const seen = new Set([from]);
    const waiting = [from];
    for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
      if (id === to) return true;
      for (const next of onward.get(id) ?? []) {
        if (!seen.has(next)) waiting.push(next);
        seen.add(next);
      }
    }
    return false;
  };
  // A link closes a ring exactly when its target already leads to its source. The order of the
  // links decides which one goes: of a→b, b→c and c→a, the last is dropped. The callback fills
  // `onward` as it runs, so the links must be tested one after another.
  return links.filter(({ source, target }) => {
    if (leadsTo(target, source)) return false;
    onward.set(source, [...(onward.get(source) ?? []), target]);
    return true;
  });
}

function networkOf(dataset: ChartDataset, isFlow: boolean): OptionRecord {
  // Link and value belong together by position, so the value is read before any link is left out.
  // A missing or negative value counts as 0.
  const links = (dataset.links ?? []).flatMap((link, index) => {
    const value = finiteOrNull(dataset.series[0]?.values[index]);
    return link.source && link.target ? [{ ...link, value: value === null ? 0 : Math.max(0, value) }] : [];
  });
  // The nodes are gathered before rings are removed, so a node stays in the chart even if its only
  // link is dropped.
  const names = new Set(links.flatMap(({ source, target }) => [source, target]));
  return {
    data: [...names].map((name) => ({ name, id: name })),
    links: isFlow ? linksWithoutRings(links) : links,
  };
}

function hierarchySeries(dataset: ChartDataset, kind: ChartSpec['kind']): OptionRecord {
  const [first] = dataset.series;
  // `kind` serves as the series type directly, because these kinds bear the names of ECharts
  // series types.
  const own = { id: first?.id ?? 'series', name: first?.label ?? '', type: kind };
  switch (kind) {
    case 'sankey':
      return { ...own, ...networkOf(dataset, true) };
    case 'graph':
      return { ...own, layout: 'circular', ...networkOf(dataset, false) };
    case 'tree': {
      // A tree series is drawn from one root, so several tops are hung under a nameless one. A
      // depth of -1 opens all levels from the start.
      const tops = forestOf(dataset);
      return {
        ...own,
        initialTreeDepth: -1,
        data: tops.length === 1 ? tops : [{ name: '', children: tops }],
      };
    }
    case 'treemap':
      return {
        ...own,
        roam: false,
        nodeClick: false,
        breadcrumb: { show: false },
        left: 0,
        top: 0,
        width: '100%',
        height: '100%',
        data: forestOf(dataset),
      };
    default:
      // In the calls from `buildBiChartOption` only `sunburst` gets here.
      return { ...own, radius: ['0%', '88%'], nodeClick: false, data: forestOf(dataset) };
  }
}

/** The categories are cells, named "row · column" as by `createCohortDataset` and `createCorrelationDataset`. */
function matrixOption(dataset: ChartDataset): Omit<ChartOption, 'series'> & { series: OptionRecord[] } {
  const [cells] = dataset.series;
  const labels = { x: [] as string[], y: [] as string[] };
  const places = dataset.categories.map((category, index) => {
    // Without the dimension `x` each cell takes a column of its own, and without `y` all cells
    // share row 0.
    const x = cells ? (chartDimensionValue(cells, 'x', index) ?? index) : index;
    const y = cells ? (chartDimensionValue(cells, 'y', index) ?? 0) : 0;
    // A category without the separator names both its row and its column: "Mon" gives "Mon" twice.
    const [row = '', column = row] = category.split(' · ');
    // The first cell in a column or row names it; later cells there leave the label alone.
    labels.x[x] ??= column;
    labels.y[y] ??= row;
    return { x, y };
  });
  // The largest absolute value sets the scale of the colours: -0.9 and 0.4 give 0.9. With no
  // usable value it is 0, which `drawCell` allows for.
  const strongest = (cells?.values ?? []).reduce<number>(
    (most, value) => Math.max(most, Math.abs(finiteOrNull(value) ?? 0)),
    0,
  );
  const data = chartPoints(dataset, (index) => {
    const value = finiteOrNull(cells?.values[index]);
    return { value: value === null ? null : [places[index]!.x, places[index]!.y, value] };
  });
  // `Array.from` also visits the holes that skipped positions leave in the labels, which `map`
  // would pass over, so they become blank labels. The y axis is inverted to put row 0 at the top.
  return {
    xAxis: { type: 'category', data: Array.from(labels.x, (label) => label ?? '') },
    yAxis: { type: 'category', data: Array.from(labels.y, (label) => label ?? ''), inverse: true },
    series: cells
      ? [
          {
            id: cells.id,
            name: cells.label,
            type: 'custom',
            encode: { x: 0, y: 1 },
            renderItem: drawCell(strongest),
            data,
          },
        ]
      : [],
  };
}

const LARGEST_BUBBLE = 40;
const SMALLEST_BUBBLE = 6;

/** The area of a bubble, not its width, follows the value. */
export function bubbleSize(value: number, largest: number): number {
  // With a largest value of 100, a value of 25 gives 40 × √0.25 = 20: half the width, a quarter of
  // the area. A value of 1 would give 4 and is raised to 6, so small, zero and negative values
  // stay visible. If the largest is 0, dividing by 1 avoids NaN.
  return Math.max(SMALLEST_BUBBLE, LARGEST_BUBBLE * Math.sqrt(Math.max(0, value) / (largest || 1)));
}

function scatterSeries(dataset: ChartDataset, { kind }: ChartSpec, series: ChartSeries, isPlane: boolean) {
  const data = chartPoints(dataset, (index) => {
    const value = finiteOrNull(series.values[index]);
    // Off the plane, the point stands at its category and its height is the value itself.
    if (!isPlane) return { value };
    const [x, y] = [chartDimensionValue(series, 'x', index), chartDimensionValue(series, 'y', index)];
    // A point needs both coordinates. A missing value doesn't remove it: it keeps its place, and
    // in a bubble chart it gets the smallest size.
    return { value: x === null || y === null ? null : [x, y, value] };
  });
  const sizes = series.values.map((value) => finiteOrNull(value) ?? 0);
  const largest = sizes.reduce((a, b) => Math.max(a, b), 0);
  // The size is looked up by index, because the value handed in is a single number or a triple
  // depending on `isPlane`.
  const symbolSize = (_: unknown, { dataIndex }: { dataIndex: number }) =>
    bubbleSize(sizes[dataIndex] ?? 0, largest);
  return {
    id: series.id,
    name: series.label,
    type: 'scatter',
    data,
    ...(kind === 'bubble' && { symbolSize }),
  };
}

function cartesianSeries(dataset: ChartDataset, { kind }: ChartSpec, series: ChartSeries): OptionRecord[] {
  const own = { id: series.id, name: series.label };
  const points = (valueAt: (index: number) => unknown) =>
    chartPoints(dataset, (index) => ({ value: valueAt(index) }));
  const line = { ...own, type: 'line', data: points((index) => finiteOrNull(series.values[index])) };
  const d = (role: string, index: number) => chartDimensionValue(series, role, index);
  // With `end`, a value holds until the next category and changes there.
  if (kind === 'step-line') return [{ ...line, step: 'end' }];
  if (kind === 'boxplot') {
    // `BOX_ROLES` has the order that ECharts expects in a box. One missing figure makes the whole
    // box null, since a box can't be drawn from four.
    const box = (index: number) => BOX_ROLES.map((role) => d(role, index));
    const boxes = points((index) => (box(index).includes(null) ? null : box(index)));
    return [{ ...own, type: 'boxplot', data: boxes }];
  }
  if (kind !== 'range-area') return [line];
  // The band is a filled line stacked on an invisible one.
  const band = { sourceSeriesId: series.id, type: 'line', stack: `${series.id}:band`, stackStrategy: 'all' };
  // Stacking adds the band to the low line, so its value is a height: low 20 and high 35 give 15.
  // With low -5 and high 3 the height is 8, and `stackStrategy: 'all'` is what lets it start at
  // -5; by default only values of the same sign are stacked.
  const height = (index: number) => {
    const [low, high] = [d('low', index), d('high', index)];
    return low === null || high === null ? null : high - low;
  };
  // The low line must come before the band, because stacking follows the order of the series. The
  // value line has no stack and keeps its real height. The stack is named after the series, so the
  // bands of two series don't pile up.
  return [
    { ...band, id: `${series.id}:low`, silent: true, hidden: true, data: points((index) => d('low', index)) },
    { ...band, id: `${series.id}:band`, silent: true, hidden: true, areaStyle: {}, data: points(height) },
    line,
  ];
}

/** Builds every kind that isn't basic; `buildChartOption` builds the others. */
export function buildBiChartOption(
  dataset: ChartDataset,
  spec: ChartSpec,
  reducedMotion: boolean,
): ChartOption {
  const { kind, min, max } = spec;
  const common = { animation: !reducedMotion, tooltip: { trigger: 'item' } };
  const categoryAxis = { type: 'category', data: [...dataset.categories] };
  const valueAxis = {
    type: 'value',
    ...(min !== undefined && { min }),
    ...(max !== undefined && { max }),
  };
  switch (kind) {
    case 'tree':
    case 'treemap':
    case 'sunburst':
    case 'sankey':
    case 'graph':
      return { ...common, series: [hierarchySeries(dataset, kind)] };
    case 'heatmap':
      return { ...common, ...matrixOption(dataset) };
    case 'scatter':
    case 'bubble': {
      // One series without coordinates puts the whole chart on categories, as the series share
      // their axes. The length is checked because `every` is true for an empty list.
      const isPlane =
        dataset.series.length > 0 &&
        dataset.series.every((series) => chartDimension(series, 'x') && chartDimension(series, 'y'));
      return {
        ...common,
        // The axes needn't begin at zero: they span the points alone.
        xAxis: isPlane ? { type: 'value', scale: true } : categoryAxis,
        yAxis: { ...valueAxis, scale: isPlane },
        series: dataset.series.map((series) => scatterSeries(dataset, spec, series, isPlane)),
      };
    }
    case 'step-line':
    case 'smooth-line':
    case 'sparkline':
    case 'range-area':
    case 'boxplot': {
      // A sparkline only hides its axes; `min` and `max` still shape the line.
      const shown = kind === 'sparkline' ? { show: false } : {};
      return {
        ...common,
        xAxis: { ...categoryAxis, ...shown },
        yAxis: { ...valueAxis, ...shown },
        series: dataset.series.flatMap((series) => cartesianSeries(dataset, spec, series)),
      };
    }
    default:
      return buildAdvancedChartOption(dataset, spec, reducedMotion);
  }
}
