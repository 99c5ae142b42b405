/*
 * Draws charts with the real engine and reads the SVG text that comes out. `draw` loads the
 * engine, opens a drawing and hands back its text, the list that pointing fills and the drawing
 * itself, so a test can go on to move the finger. The cases check that data leaves marks, that the
 * text keeps to tags and attributes the phone can draw, and that a position leads to the right
 * category. The last test feeds `plainSvg` by hand.
 */
import { env } from 'echarts/core';
import * as vectors from 'react-native-svg';
import { createTheme } from '../theme';
import { chartPresentation } from './colors';
import { createCorrelationDataset } from './datasets';
import { everyKindDataset } from './everyKind.fixture';
import { loadDrawing } from './loadDrawing';
import { buildChartOption } from './options';
import { presentChart } from './presentChart';
import { plainSvg } from './svgText';
import { BI_CHART_KINDS, type ChartDataset, type ChartKind, type ChartOption, type ChartSpec } from './types';

jest.mock('./engineModules');

// In Node the engine leaves every animation out by itself; on the phone it does not.
env.node = false;

const presentation = chartPresentation(createTheme('tejorix'));
const BASIC: ChartKind[] = ['area', 'line', 'column', 'bar', 'combo', 'pie', 'donut'];

const presented = (dataset: ChartDataset, spec: ChartSpec) =>
  presentChart({ dataset, spec, presentation, rtl: true, formatValue: String, wordsInChart: false });

/**
 * Without a third argument the option is the presented one. The text is taken before any pointing,
 * so it holds no pointer line, while `points` goes on filling whenever the caller uses
 * `drawing.pointAt`.
 */
async function draw(dataset: ChartDataset, spec: ChartSpec, option: ChartOption = presented(dataset, spec)) {
  const openDrawing = await loadDrawing(dataset, spec);
  const points: number[] = [];
  const drawing = openDrawing({ option, width: 360, height: 200, onPoint: (index) => points.push(index) });
  const svg = drawing.svg();
  return { svg, points, drawing };
}

/**
 * The word boundary keeps `<line` from counting `<linearGradient`. A text without marks gives no
 * match, hence the zero.
 */
const marks = (svg: string) => svg.match(/<(?:path|rect|circle|polygon|polyline|line)\b/g)?.length ?? 0;

// The engine's last frame comes after its last drawing.
afterAll(() => new Promise((done) => setTimeout(done, 50)));

test.each([...BASIC, ...BI_CHART_KINDS])('the engine draws %s in plain vectors', async (kind) => {
  const dataset =
    kind === 'heatmap'
      ? createCorrelationDataset(
          {
            categories: ['۱', '۲', '۳'],
            series: [3, 1].map((v, i) => ({ id: `${i}`, label: `${i}`, values: [v, 2, 5] })),
          },
          { value: 'r', x: 'x', y: 'y', count: 'n' },
        )
      : everyKindDataset;
  const full = await draw(dataset, { kind });
  // Axes and map regions are marks too, so the empty drawing keeps the same map and serves as the
  // count to beat.
  const empty = await draw({ categories: [], series: [], geoMap: dataset.geoMap }, { kind });
  expect(marks(full.svg)).toBeGreaterThan(marks(empty.svg));
  for (const [, tag] of full.svg.matchAll(/<([a-zA-Z]+)/g)) {
    // A tag must have a component of the same name, so `path` asks for `Path` and `linearGradient`
    // for `LinearGradient`.
    expect(vectors).toHaveProperty(tag!.charAt(0).toUpperCase() + tag!.slice(1));
  }
  expect(full.svg).not.toMatch(/NaN|Infinity| class=| style=|dominant-baseline/);
  // No word may reach the drawing: its letters would stand apart on the phone.
  const texts = Array.from(full.svg.matchAll(/<text[^>]*>([^<]*)/g), ([, text]) => text);
  // Digits of either script are not in the class of letters and pass.
  expect(texts.join('')).not.toMatch(/\p{L}/u);
  full.drawing.dispose();
  empty.drawing.dispose();
});

test.each(['dumbbell', 'violin', 'bump', 'control', 'parallel', 'geo-bubble'] as const)(
  'the option of %s can be drawn before it is presented',
  async (kind) => {
    const option = buildChartOption(everyKindDataset, { kind });
    await expect(draw(everyKindDataset, { kind }, option)).resolves.toBeDefined();
  },
);

const twoAxes: ChartDataset = {
  categories: ['1', '2', '3'],
  timestamps: ['2024-03-20', '2024-03-21', '2024-04-20'],
  series: [
    { id: 'amount', label: 'مبلغ', values: [5_000_000, 2_000_000, null] },
    { id: 'share', label: 'سهم', values: [10, 20, 30], axis: 'secondary', kind: 'line' },
  ],
};

test.each<ChartSpec>([
  { kind: 'combo' },
  { kind: 'bar' },
  { kind: 'line', axisType: 'time' },
  { kind: 'column', percentStacked: true },
])('a series on the second axis finds it: %j', async (spec) => {
  const { svg, points, drawing } = await draw(twoAxes, spec);
  expect(svg).toContain('font-family="SolvaneSansFD-Regular"');
  // Right to left, the first category lies near the right edge, at 311 of 360. Bars run sideways,
  // so there the height chooses the category and the middle of the width will do.
  if (spec.kind !== 'bar') drawing.pointAt(311, 100);
  else drawing.pointAt(180, 190 - 30);
  expect(points).toEqual([0]);
});

test('the finger finds the category under it, the first one at the right', async () => {
  const openDrawing = await loadDrawing(everyKindDataset, { kind: 'area' });
  const seen: { index: number; line: number }[] = [];
  const drawing = openDrawing({
    option: presented(everyKindDataset, { kind: 'area' }),
    width: 360,
    height: 200,
    // When this is called, the line must already stand at the new category.
    onPoint: (index) => {
      // The pointer's line is the dashed path; its first number is where it stands.
      const line = /<path d="M([\d.]+)[^>]*stroke-dasharray/.exec(drawing.svg())?.[1];
      // The categories stand about 80 apart, so rounding to 40 hides small margins without mixing
      // up neighbours.
      seen.push({ index, line: Math.round(Number(line) / 40) * 40 });
    },
  });
  // 320 and 318 fall in the same category, so four moves give three calls.
  for (const x of [320, 318, 40, 200]) drawing.pointAt(x, 100);
  expect(seen.map(({ index }) => index)).toEqual([0, 3, 1]);
  expect(seen.map(({ line }) => line)).toEqual([280, 40, 200]);
});

test('styles become attributes and the central baseline a shift', () => {
  expect(plainSvg('<text style="font: normal normal 12px F" x="1">۱</text>')).toBe(
    '<text font-size="12" font-family="F" x="1">۱</text>',
  );
  // At font size 10 the baseline moves down by 3.5, from 6 to 9.5.
  expect(
    plainSvg(
      '<text dominant-baseline="central" style="font-size:10px;font-family:F;" y="6" class="a" fill="red">۱</text><style >a{}</style>',
    ),
  ).toBe('<text y="9.5" font-size="10" font-family="F" fill="red">۱</text>');
});
