/*
 * Translates a dataset into an ECharts option for the kinds that need drawn shapes, a map,
 * parallel axes or reference lines. The exported builder sends each dataset series through
 * `buildSeries`, which gives back one or more engine series, and then adds the axes or the map
 * that suit the kind. Points come from `chartPoints`, so a point's place in its data is also its
 * category index, and the custom shapes and point ids rely on that.
 */
import { drawDumbbell, drawRangeBar, drawViolin } from './customShapes';
import {
  chartDimension,
  chartDimensionValue,
  chartGeoMapName,
  chartPointId,
  estimateChartDensity,
  isChartCoordinate,
  validChartGeoMap,
} from './datasets';
import {
  type ChartDataset,
  type ChartOption,
  type ChartSeries,
  type ChartSpec,
  finiteOrNull,
  type OptionRecord,
} from './types';

/** One data point per category, with the fields that its kind adds. */
export function chartPoints(
  dataset: ChartDataset,
  fieldsOf: (index: number) => { value: unknown } & OptionRecord,
): OptionRecord[] {
  // The fields of the kind are spread last, so a `name` or `id` among them would replace the one
  // set here.
  return dataset.categories.map((name, index) => ({
    name,
    id: chartPointId(dataset, index),
    svCategoryIndex: index,
    ...fieldsOf(index),
  }));
}

const REFERENCE_ROLES = ['low', 'target', 'high'] as const;

function buildSeries(
  dataset: ChartDataset,
  { kind }: ChartSpec,
  series: ChartSeries,
  position: number,
): OptionRecord[] {
  // The lane counts the series of the whole dataset: the second of two gets position 1 of 2.
  const lane = { position, count: dataset.series.length };
  const v = (index: number) => finiteOrNull(series.values[index]);
  const d = (role: string, index: number) => chartDimensionValue(series, role, index);
  const points = (valueAt: (index: number) => unknown) =>
    chartPoints(dataset, (index) => ({ value: valueAt(index) }));
  const own = { id: series.id, name: series.label };
  // The engine reads the extent of the value axis from the dimensions named here.
  const alongValueAxis = { encode: { x: [1, 2], y: 0 } };

  switch (kind) {
    case 'deviation': {
      const distance = (index: number) => {
        // Value 80 against target 100 gives a bar of -20. With either of them missing there is no
        // bar, since a zero would read as "on target".
        const [value, target] = [v(index), d('target', index)];
        return value === null || target === null ? null : value - target;
      };
      return [{ ...own, type: 'bar', data: points(distance) }];
    }
    case 'control':
      // The three reference lines are made even when the series lacks a role; their points are
      // then null and the role serves as the name. The suffix keeps the ids apart, as in
      // `sales:low`, and `sourceSeriesId` leads back to the series that they belong to.
      return [
        { ...own, type: 'line', data: points(v) },
        ...REFERENCE_ROLES.map((role) => ({
          id: `${series.id}:${role}`,
          sourceSeriesId: series.id,
          name: chartDimension(series, role)?.label ?? role,
          type: 'line',
          silent: true,
          reference: true,
          data: points((index) => d(role, index)),
        })),
      ];
    case 'dumbbell':
      // The order (category, start, end) is what `spanOf` reads. The target is the start, so it
      // gets the hollow circle.
      return [
        {
          ...own,
          type: 'custom',
          ...alongValueAxis,
          renderItem: drawDumbbell(lane),
          data: points((index) => [index, d('target', index), v(index)]),
        },
      ];
    case 'range-bar':
      return [
        {
          ...own,
          type: 'custom',
          ...alongValueAxis,
          renderItem: drawRangeBar(lane),
          data: points((index) => [index, d('low', index), d('high', index)]),
        },
      ];
    case 'violin': {
      // The curves are computed once here and shared by the points and the renderer, which finds
      // its curve by the index of the point.
      const curves = dataset.categories.map((_, index) =>
        estimateChartDensity(series.samples?.[index] ?? []),
      );
      const data = chartPoints(dataset, (index) => {
        const density = curves[index]!;
        // The value holds the two ends of the curve, not of the samples, so that the value axis
        // has room for the tails. Without a curve the point is null.
        return { value: density.length ? [index, density[0]![0], density.at(-1)![0]] : null, density };
      });
      // A violin stands upright, so the category lies on x and the two ends on y, the reverse of
      // `alongValueAxis`.
      const encode = { x: 0, y: [1, 2] };
      return [{ ...own, type: 'custom', encode, renderItem: drawViolin(lane, curves), data }];
    }
    case 'parallel': {
      // The value is dimension 0 and the metrics follow in their own order. The axes are named
      // after the first series, so further series need the same metrics in the same order.
      const metrics = series.dimensions?.filter(({ role }) => role === 'metric') ?? [];
      const data = points((index) => [v(index), ...metrics.map(({ values }) => values[index] ?? null)]);
      return [{ ...own, type: 'parallel', data }];
    }
    case 'geo-bubble': {
      const data = points((index) => {
        const [x, y, value] = [d('x', index), d('y', index), v(index)];
        // Zero is a valid size, but a negative value or a place outside the degree ranges makes
        // the point null.
        return isChartCoordinate(x, y) && value !== null && value >= 0 ? [x, y, value] : null;
      });
      return [{ ...own, type: 'scatter', coordinateSystem: 'geo', data }];
    }
    case 'geo-flow': {
      const data = chartPoints(dataset, (index) => {
        const [x, y, toX, toY] = ['x', 'y', 'to-x', 'to-y'].map((role) => d(role, index));
        // `coords` is added only when both ends are valid coordinates; the value is checked
        // separately.
        const isDrawable = isChartCoordinate(x!, y!) && isChartCoordinate(toX!, toY!);
        const value = v(index);
        return {
          value: value !== null && value >= 0 ? value : null,
          ...(isDrawable && {
            coords: [
              [x, y],
              [toX, toY],
            ],
          }),
        };
      });
      return [{ ...own, type: 'lines', coordinateSystem: 'geo', data }];
    }
    default:
      return [{ ...own, type: 'line', data: points(v) }];
  }
}

export function buildAdvancedChartOption(
  dataset: ChartDataset,
  spec: ChartSpec,
  reducedMotion: boolean,
): ChartOption {
  const { kind, min, max } = spec;
  const common = { animation: !reducedMotion, tooltip: { trigger: 'item' } };
  const series = dataset.series.flatMap((one, position) => buildSeries(dataset, spec, one, position));

  if (kind === 'parallel') {
    const [first] = dataset.series;
    const metrics = first?.dimensions?.filter(({ role }) => role === 'metric') ?? [];
    const names = [first?.label ?? '', ...metrics.map(({ label }) => label)];
    // `dim` is the position inside a point's value, so these names must follow the order in which
    // `buildSeries` lists them.
    const parallelAxis = names.map((name, dim) => ({ name, dim }));
    return { ...common, parallel: { layout: 'horizontal' }, parallelAxis, series };
  }
  if (kind === 'geo-bubble' || kind === 'geo-flow') {
    const { geoMap } = dataset;
    // The series refer to the `geo` component, which needs a usable map, so without one they are
    // dropped too.
    if (!validChartGeoMap(geoMap)) return { ...common, series: [] };
    return { ...common, geo: { map: chartGeoMapName(geoMap), roam: false }, series };
  }
  const categoryAxis = { type: 'category', data: [...dataset.categories] };
  // The bump settings are spread last and win over the spec: a `min` of 0 still becomes 1, while
  // `max` is kept.
  const valueAxis = {
    type: 'value',
    ...(min !== undefined && { min }),
    ...(max !== undefined && { max }),
    // Ranks: the first stands at the top.
    ...(kind === 'bump' && { inverse: true, min: 1, minInterval: 1 }),
  };
  // These two kinds encode the category as y, so the axes must change places along with them.
  const isHorizontal = kind === 'dumbbell' || kind === 'range-bar';
  return {
    ...common,
    series,
    xAxis: isHorizontal ? valueAxis : categoryAxis,
    yAxis: isHorizontal ? categoryAxis : valueAxis,
  };
}
