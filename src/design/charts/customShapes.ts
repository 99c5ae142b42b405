/*
 * Draws the shapes that ECharts has no series type for: dumbbells, range bars, violins and matrix
 * cells. Each exported function takes what is known for the whole series and returns the renderer
 * that ECharts calls point by point. The renderers turn data values into pixels through `api`, and
 * return null for a point that can't be drawn. The order of the dimensions in a point's value must
 * match what the option builders write.
 */
import type { CustomSeriesOption } from 'echarts/charts';

/** Draws one point of a custom series; the colours are the series' own. */
type DrawPoint = NonNullable<CustomSeriesOption['renderItem']>;

/** Several series at one category stand side by side. */
type Lane = { position: number; count: number };

type Api = Parameters<DrawPoint>[1];

/**
 * The limit in pixels for the height of a range bar.
 */
const THICKEST = 24;

/**
 * The lanes share 70% of the category's band, and the rest is the gap to its neighbours. A band of
 * 100 with two lanes gives a width of 35 each and offsets of -17.5 and 17.5 from the middle.
 * `axis` is the one the categories lie on: 0 for x, 1 for y.
 */
function laneOf(api: Api, axis: 0 | 1, { position, count }: Lane) {
  const size = api.size?.([1, 1]);
  const band = Math.abs((Array.isArray(size) ? size[axis] : size) ?? 0) * 0.7;
  const width = band / count;
  return { width, offset: (position + 0.5) * width - band / 2 };
}

/** The two ends of a point whose value is (category, start, end), lying along the value axis. */
function spanOf(api: Api, lane: Lane) {
  const [category, start, end] = [0, 1, 2].map((dimension) => Number(api.value(dimension)));
  if (![category, start, end].every(Number.isFinite)) return undefined;
  const { width, offset } = laneOf(api, 1, lane);
  // These charts lie on their side, so the value goes in as x and the category as y. Both ends
  // share a category, so one y serves both.
  const [from, to] = [api.coord([start!, category!]), api.coord([end!, category!])];
  return { from: from[0]!, to: to[0]!, y: from[1]! + offset, width };
}

const colorOf = (api: Api) => api.visual('color') as string;

export const drawDumbbell =
  (lane: Lane): DrawPoint =>
  (_, api) => {
    const span = spanOf(api, lane);
    if (!span) return null;
    const { from, to, y } = span;
    const color = colorOf(api);
    // Children are painted in order: the circles come after the line and cover its ends.
    return {
      type: 'group',
      children: [
        { type: 'line', shape: { x1: from, y1: y, x2: to, y2: y }, style: { stroke: color, lineWidth: 2 } },
        // The target is a hollow circle, the value a full one.
        {
          type: 'circle',
          shape: { cx: from, cy: y, r: 4 },
          style: { fill: '#fff', stroke: color, lineWidth: 2 },
        },
        { type: 'circle', shape: { cx: to, cy: y, r: 5 }, style: { fill: color } },
      ],
    };
  };

export const drawRangeBar =
  (lane: Lane): DrawPoint =>
  (_, api) => {
    const span = spanOf(api, lane);
    if (!span) return null;
    // Few categories would give very thick bars, hence the limit. The width is at least 1 pixel so
    // that a range with equal ends still shows, and taking the smaller end as x allows a low that
    // lies above its high.
    const height = Math.min(THICKEST, span.width);
    return {
      type: 'rect',
      shape: {
        x: Math.min(span.from, span.to),
        y: span.y - height / 2,
        width: Math.max(1, Math.abs(span.to - span.from)),
        height,
      },
      style: { fill: colorOf(api) },
    };
  };

type DensityCurve = readonly (readonly [x: number, density: number])[];

export const drawViolin =
  (lane: Lane, curves: readonly DensityCurve[]): DrawPoint =>
  ({ dataIndex }, api) => {
    // The point's value has only the ends of the curve, so the curve itself is fetched by index.
    const curve = curves[dataIndex] ?? [];
    if (curve.length === 0) return null;
    const { width, offset } = laneOf(api, 0, lane);
    // Each violin is scaled to its own peak and fills its lane there, so widths can't be compared
    // between violins.
    const widest = curve.reduce((most, [, density]) => Math.max(most, density), 0);
    // One side runs up the curve and the other comes back down it, which is why the second is
    // reversed: otherwise the outline would cross itself. At half the peak density in a lane of
    // 35, each side lies 8.75 pixels from the middle.
    const side = (sign: 1 | -1) =>
      curve.map(([value, density]) => {
        const [x, y] = api.coord([dataIndex, value]);
        return [x! + offset + (sign * density * width) / (2 * widest), y!];
      });
    const color = colorOf(api);
    return {
      type: 'polygon',
      shape: { points: [...side(1), ...side(-1).reverse()] },
      style: { fill: color, fillOpacity: 0.2, stroke: color, lineWidth: 2 },
    };
  };

/** A matrix cell: the stronger its value, the fuller its colour; below zero only the outline is drawn. */
export const drawCell =
  (strongest: number): DrawPoint =>
  (_, api) => {
    const [x, y, value] = [0, 1, 2].map((dimension) => Number(api.value(dimension)));
    if (![x, y, value].every(Number.isFinite)) return null;
    const [cx, cy] = api.coord([x!, y!]);
    const size = api.size?.([1, 1]);
    // Four pixels less than the full cell leave a gap between neighbours, and tiny cells keep at
    // least 1 pixel.
    const [width, height] = (Array.isArray(size) ? size : [size, size]).map((length) =>
      Math.max(1, Math.abs(length ?? 0) - 4),
    );
    const color = colorOf(api);
    // Runs from 0.08, so that a zero cell can still be seen, up to 1. With a strongest value of
    // 0.8, a value of -0.4 gives 0.08 + 0.46 = 0.54.
    const strength = 0.08 + (0.92 * Math.abs(value!)) / (strongest || 1);
    return {
      type: 'rect',
      shape: { x: cx! - width! / 2, y: cy! - height! / 2, width: width!, height: height!, r: 2 },
      style:
        value! < 0
          ? { fill: 'none', stroke: color, lineWidth: 2, strokeOpacity: strength }
          : { fill: color, fillOpacity: strength },
    };
  };
