/*
 * Turns chart data, a width and the chosen category into SVG paths, places for the category
 * numbers and a function that maps a press back to a category. `drawChart` picks the routine for
 * the kind; nothing is rendered or stored here. Values become heights through one range per chart,
 * so all its series share a scale. A shape's colour is the place of its series, except in a pie,
 * where it is the place of the category.
 */
import type { AnswerChartData, ChartKind, ChartSeries } from './chartData';

/** All of it runs from left to right, whatever the direction of the app. */

export const CHART_HEIGHT = 220;
const MARGIN = 12;
/**
 * Leaves 28 under the plot for the numbers. Values thus run from y = 192 up to y = 12, a height of
 * 180.
 */
const FLOOR = CHART_HEIGHT - 28;
const TALLEST = FLOOR - MARGIN;
const MIDDLE = CHART_HEIGHT / 2;
const NUMBERS_Y = CHART_HEIGHT - 4;
const DOT = 3.5;
const CHOSEN_DOT = 6;
/** Nearer to each other, dots would hide their line. */
const DOT_ROOM = 10;
const DIGIT_WIDTH = 7;
const FAINT = 0.18;
const DIMMED = 0.35;

/** Colours by their place in the palette; "line" stands for rules and grids. */
type Color = number | 'line';
export type Shape = {
  path: string;
  fill?: Color;
  stroke?: Color;
  strokeWidth?: number;
  opacity?: number;
};
type ChartDrawing = {
  shapes: readonly Shape[];
  /** Where the numbers of the categories stand. */
  numbers: readonly { category: number; x: number; y: number }[];
  /** What was pressed; null where there is nothing. */
  categoryAt: (x: number, y: number) => number | null;
};

type Point = { x: number; y: number };
type Plot = AnswerChartData & { width: number; chosen: number | null };

/**
 * A single point yields a move without a line, which draws nothing; `lines` gives such points a
 * dot.
 */
const lineThrough = (points: readonly Point[]) => `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`;
const bar = (x: number, y: number, width: number, height: number) =>
  `M${x} ${y}h${width}v${height}h${-width}z`;
/**
 * Made of two half circles, because an arc that ends where it starts is not drawn.
 */
const disc = ({ x, y }: Point, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0z`;

/**
 * The range always includes 0 and reaches at least 1, so the division below cannot be by zero,
 * even with no values. With values 50 and -50, zero stands halfway, at 192 - 0.5 * 180 = 102.
 */
function rangeOf(series: readonly Pick<ChartSeries, 'values'>[]) {
  let top = 1;
  let bottom = 0;
  for (const { values } of series) {
    for (const value of values) {
      top = Math.max(top, value ?? 0);
      bottom = Math.min(bottom, value ?? 0);
    }
  }
  return { top, heightOf: (value: number) => FLOOR - ((value - bottom) / (top - bottom)) * TALLEST };
}

/** The stretches without a gap. */
function runsOf(points: readonly (Point | null)[]): Point[][] {
  // Each null opens a new run; the empty ones left by gaps at an end or side by side are filtered
  // out.
  const runs: Point[][] = [[]];
  for (const point of points) {
    if (point) runs.at(-1)?.push(point);
    else runs.push([]);
  }
  return runs.filter((run) => run.length > 0);
}

/** As many numbers as find room beside each other. */
function numbersAt(count: number, xOf: (category: number) => number, room: number) {
  // Room is reckoned for the longest number and one more digit. With 31 categories 10 apart, 3 * 7
  // = 21 needs a step of 3, so places 0, 3, 6 and so on up to 30 are numbered.
  const step = Math.max(1, Math.ceil(((String(count).length + 1) * DIGIT_WIDTH) / room));
  return Array.from({ length: Math.ceil(count / step) }, (_, place) => {
    const category = place * step;
    return { category, x: xOf(category), y: NUMBERS_Y };
  });
}

/**
 * A press in the margin counts for the first or last category; without categories there is none.
 */
const nearest = (place: number, count: number) => (count ? Math.min(count - 1, Math.max(0, place)) : null);

function lines({ categories, series, width, chosen }: Plot, isFilled: boolean): ChartDrawing {
  const { length: count } = categories;
  // Counting at least two avoids a division by zero; a single category stands at the left margin.
  const step = (width - 2 * MARGIN) / (Math.max(count, 2) - 1);
  const xOf = (category: number) => MARGIN + category * step;
  const { heightOf } = rangeOf(series);
  const zero = heightOf(0);
  const shapes = series.flatMap(({ values }, color): Shape[] => {
    const points = values.map((value, category) =>
      value === null ? null : { x: xOf(category), y: heightOf(value) },
    );
    const runs = runsOf(points);
    // Each run is closed on the line of zero and not on the floor, so negative values are filled
    // from zero downwards.
    const area = runs.map((run) => `${lineThrough(run)}V${zero}H${run[0]?.x}z`).join('');
    // Beyond either end the lookup is undefined, which counts as a gap like null does.
    const isAlone = (category: number) => !points[category - 1] && !points[category + 1];
    const dots = points.map((point, category) => {
      if (!point) return '';
      if (category === chosen) return disc(point, CHOSEN_DOT);
      // Dots appear when the points have room. In a crowded chart only points without neighbours
      // get one, as they would otherwise be invisible.
      return step >= DOT_ROOM || isAlone(category) ? disc(point, DOT) : '';
    });
    return [
      ...(isFilled ? [{ path: area, fill: color, opacity: FAINT }] : []),
      { path: runs.map(lineThrough).join(''), stroke: color, strokeWidth: 2.5 },
      { path: dots.join(''), fill: color },
    ];
  });
  return {
    shapes,
    numbers: numbersAt(count, xOf, step),
    // Rounds, because the points stand on the steps; bars fill their slots and use floor.
    categoryAt: (x) => nearest(Math.round((x - MARGIN) / step), count),
  };
}

/** Where the bars of a series begin and end, in values. */
function stackedOf(series: readonly ChartSeries[]) {
  // Positive and negative values pile up separately, away from zero. For 5, -3 and 4 in one
  // category the spans are 0 to 5, 0 to -3 and 5 to 9.
  const above: number[] = [];
  const below: number[] = [];
  return series.map(({ values }) =>
    values.map((value, category) => {
      const side = (value ?? 0) < 0 ? below : above;
      const from = side[category] ?? 0;
      side[category] = from + (value ?? 0);
      return { from, to: from + (value ?? 0) };
    }),
  );
}

function bars({ categories, series, width, chosen }: Plot, isStacked: boolean): ChartDrawing {
  const { length: count } = categories;
  const slot = (width - 2 * MARGIN) / Math.max(count, 1);
  const spans = isStacked
    ? stackedOf(series)
    : series.map(({ values }) => values.map((value) => ({ from: 0, to: value ?? 0 })));
  // The ends are enough for the range: each span begins at 0 or where an earlier one ended.
  const { heightOf } = rangeOf(spans.map((own) => ({ values: own.map(({ to }) => to) })));
  // Bars take 0.7 of a slot, with 0.15 free on each side. In a slot of 60, two series side by side
  // get 21 each.
  const thickness = (0.7 * slot) / (isStacked ? 1 : Math.max(series.length, 1));
  const shapes = spans.flatMap((own, color): Shape[] => {
    const paths = own.map(({ from, to }, category) => {
      // Zero and missing values draw nothing but keep an empty path, so that places in the list
      // still match the categories.
      if (from === to) return '';
      const x = MARGIN + (category + 0.15) * slot + (isStacked ? 0 : color * thickness);
      // y grows downwards, so the larger value gives the top edge and the height stays positive
      // for negative bars too.
      const top = heightOf(Math.max(from, to));
      return bar(x, top, thickness, heightOf(Math.min(from, to)) - top);
    });
    if (chosen === null) return [{ path: paths.join(''), fill: color }];
    return [
      { path: paths.filter((_, category) => category !== chosen).join(''), fill: color, opacity: DIMMED },
      { path: paths[chosen] ?? '', fill: color },
    ];
  });
  const rule: Shape = {
    path: `M${MARGIN} ${heightOf(0)}H${width - MARGIN}`,
    stroke: 'line',
    strokeWidth: 1,
    opacity: 0.2,
  };
  // The rule comes last, to lie over the bars.
  return {
    shapes: [...shapes, rule],
    numbers: numbersAt(count, (category) => MARGIN + (category + 0.5) * slot, slot),
    categoryAt: (x) => nearest(Math.floor((x - MARGIN) / slot), count),
  };
}

/** A place around the middle, clockwise from the top; `turn` is a part of the whole way round. */
const around = (width: number, radius: number, turn: number): Point => ({
  x: width / 2 + radius * Math.sin(2 * Math.PI * turn),
  y: MIDDLE - radius * Math.cos(2 * Math.PI * turn),
});

function pie({ series, width, chosen }: Plot): ChartDrawing {
  const centre = { x: width / 2, y: MIDDLE };
  const radius = Math.min(width, CHART_HEIGHT) / 2 - MARGIN;
  const values = (series[0]?.values ?? []).map((value) => Math.max(0, value ?? 0));
  const total = values.reduce((sum, value) => sum + value, 0);
  // Without a positive value there are no parts to divide, so a faint disc is drawn and no press
  // finds a category.
  if (!total) {
    const empty: Shape = { path: disc(centre, radius), fill: 'line', opacity: 0.06 };
    return { shapes: [empty], numbers: [], categoryAt: () => null };
  }
  // Each slice begins where the last one ended, as parts of a whole turn: values 1 and 3 give 0 to
  // 0.25 and 0.25 to 1.
  let end = 0;
  const slices = values.map((value, category) => {
    const start = end;
    end += value / total;
    return { category, start, end, part: value / total };
  });
  const pathOf = ({ start, end: last, part }: (typeof slices)[number]) => {
    // A lone slice would begin and end at the same point, and its arc would vanish.
    if (part === 1) return disc(centre, radius);
    const [from, to] = [around(width, radius, start), around(width, radius, last)];
    // Two arcs join the same points; past half a turn the longer one has to be asked for.
    const isLarge = part > 0.5 ? 1 : 0;
    return `M${centre.x} ${centre.y}L${from.x} ${from.y}A${radius} ${radius} 0 ${isLarge} 1 ${to.x} ${to.y}z`;
  };
  return {
    shapes: slices
      .filter(({ part }) => part > 0)
      .map((slice) => ({
        path: pathOf(slice),
        fill: slice.category,
        opacity: chosen === null || chosen === slice.category ? 1 : DIMMED,
      })),
    numbers: [],
    categoryAt(x, y) {
      const [right, up] = [x - centre.x, centre.y - y];
      if (Math.hypot(right, up) > radius) return null;
      // With `right` before `up` the angle runs clockwise from the top, as in `around`. Adding 1
      // and taking the remainder lifts negative turns: straight left is -0.25 and becomes 0.75.
      const turn = (Math.atan2(right, up) / (2 * Math.PI) + 1) % 1;
      return slices.find(({ start, end: last }) => turn >= start && turn < last)?.category ?? null;
    },
  };
}

function radar({ categories, series, width }: Plot): ChartDrawing {
  const { length: count } = categories;
  // The double margin leaves room for the numbers, which stand at 1.18 of the radius. A width of
  // 300 gives a radius of 86 and numbers about 101 from the middle, within the 110 there is.
  const radius = Math.min(width, CHART_HEIGHT) / 2 - 2 * MARGIN;
  const { top } = rangeOf(series);
  const spokes = categories.map((_, category) => category);
  const at = (category: number, part: number) => around(width, radius * part, category / count);
  const rings = [0.25, 0.5, 0.75, 1].map(
    (part): Shape => ({
      path: `${lineThrough(spokes.map((category) => at(category, part)))}z`,
      stroke: 'line',
      strokeWidth: 1,
      opacity: 0.12,
    }),
  );
  const shapes = series.flatMap(({ values }, color): Shape[] => {
    // Negative values are drawn at the middle, since a spoke has no length below zero.
    const points = values.map((value, category) =>
      value === null ? null : at(category, Math.max(0, value) / top),
    );
    // A line that begins after a gap does not break where the circle closes.
    const gap = points.indexOf(null);
    // Begins just after the first gap and goes round to it. Values 4, null, 6, 7 become 6, 7, 4,
    // null, which is one run across the closing point. Without a gap the order is unchanged and
    // the path is closed with z.
    const runs = runsOf([...points.slice(gap + 1), ...points.slice(0, gap + 1)]);
    const path = runs.map(lineThrough).join('') + (gap < 0 ? 'z' : '');
    return [
      { path, fill: color, opacity: FAINT },
      { path, stroke: color, strokeWidth: 2 },
    ];
  });
  return {
    shapes: [...rings, ...shapes],
    numbers: spokes.map((category) => {
      const { x, y } = at(category, 1.18);
      return { category, x, y: y + 4 };
    }),
    // Its spokes are too thin to be pressed; the list under it does that.
    categoryAt: () => null,
  };
}

/**
 * Line and area share the default branch and differ only in the fill. The radar does not use the
 * chosen category.
 */
export function drawChart(kind: ChartKind, plot: Plot): ChartDrawing {
  switch (kind) {
    case 'pie':
      return pie(plot);
    case 'radar':
      return radar(plot);
    case 'bar':
    case 'stacked_bar':
      return bars(plot, kind === 'stacked_bar');
    default:
      return lines(plot, kind === 'area');
  }
}
