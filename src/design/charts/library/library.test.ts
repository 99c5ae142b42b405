/*
 * Checks the chart library's plain functions by what they return; nothing is drawn. `seriesOf` and
 * `datasetOf` turn a list of numbers into the smallest input that will do, and the shared fixture
 * serves the kinds that need more. The groups go from colours and options over derived datasets to
 * the checks, the drill path and the view state. Many expected values are small enough to work out
 * by hand, and the odd inputs among them (gaps, NaN, zero totals, ids that do not exist) fix what
 * happens at the edges.
 */
import { createTheme } from '../../theme';
import { chartPresentation, chartSeriesColor, chartSeriesFill } from '../colors';
import {
  chartDatasetRows,
  chartDrawingKey,
  createCohortDataset,
  createCorrelationDataset,
  createHistogramDataset,
  createParetoDataset,
  createViolinDataset,
  estimateChartDensity,
  normalizeStackDataset,
} from '../datasets';
import { everyKindDataset } from '../everyKind.fixture';
import { buildChartOption, chartLegendPosition } from '../options';
import { presentChart } from '../presentChart';
import { axisScale, scaledTick } from '../scale';
import { chartDataColumns, toTextTable } from '../tables';
import type {
  ChartAnnotation,
  ChartColor,
  ChartDataset,
  ChartSeries,
  ChartSpec,
  OptionRecord,
} from '../types';
import {
  chartAnnotationColumn,
  chartAxisConfig,
  chartReferences,
  chartReferencesCsv,
  chartRuleColumns,
  truncateChartLabel,
  validateChart,
  validateChartAppearance,
  validateChartReferences,
  validateChartRules,
} from './checks';
import {
  chartCrossFilterRows,
  chartDrillLabels,
  chartDrillLevel,
  chartDrillPath,
  validateChartDrill,
} from './drill';
import { CHART_VIEW_INITIAL, chartViewIndices, chartViewReducer } from './viewState';

const presentation = chartPresentation(createTheme('tejorix'));

/**
 * `more` is spread last, so it can replace the id and label too.
 */
const seriesOf = (values: (number | null)[], more: Partial<ChartSeries> = {}): ChartSeries => ({
  id: 'a',
  label: 'A',
  values,
  ...more,
});
/**
 * The dataset has no ids of its own; the tests below reach its points by the category texts `c0`,
 * `c1` and so on.
 */
const datasetOf = (values: (number | null)[], more: Partial<ChartSeries> = {}): ChartDataset => ({
  categories: values.map((_, index) => `c${index}`),
  series: [seriesOf(values, more)],
});

describe('colours and scale', () => {
  test('a colour follows its setting, else its position, else its name', () => {
    const { tones, colors } = presentation;
    // The series `a` stands second in the order, so its colour by position is `colors[1]`.
    const fill = (color?: ChartColor) =>
      chartSeriesFill(seriesOf([], { appearance: { color } }), ['b', 'a'], presentation);
    expect(fill({ tone: 'danger' })).toBe(tones.danger);
    // A slot beyond the palette comes round again: with five colours, 7 leaves 2.
    expect(fill({ slot: 7 })).toBe(colors[2]);
    expect(fill({ value: ' red' })).toBe(' red');
    // A negative slot, a fraction and a blank value all give way to the position.
    for (const broken of [{ slot: -1 }, { slot: 0.5 }, { value: ' ' }, undefined]) {
      expect(fill(broken)).toBe(colors[1]);
    }
    // No order is passed here, so the colour hangs on the name alone. An empty palette gives an
    // empty text, not undefined.
    expect(chartSeriesColor('receipt', colors)).toBe(colors[4]);
    expect(chartSeriesColor('receipt', [])).toBe('');
  });

  // The greatest size sets the unit and the sign does not matter, so -2,000,000 beside 10 counts
  // in millions. One NaN among the values leaves the axis without a unit.
  test.each([
    [[999], undefined],
    [[999_999], 'هزار'],
    [[-2_000_000, 10, null], 'میلیون'],
    [[2_500_000_000], 'میلیارد'],
    [[3e12], 'هزار میلیارد'],
    [[Number.NaN, 5e6], undefined],
    [[], undefined],
  ])('the unit of %j', (values, label) => expect(axisScale(datasetOf(values)).label).toBe(label));

  // 2.5 keeps its decimal, 12.6 is rounded to 13, and 1.04 becomes 1 without a trailing zero.
  test.each([
    [2_500_000, 1e6, '۲٫۵'],
    [12_600_000, 1e6, '۱۳'],
    [1_040, 1e3, '۱'],
    [-1_500, 1e3, '-۱٫۵'],
    [0, 1, '۰'],
  ])('the tick of %d by %d', (value, divisor, text) => expect(scaledTick(value, divisor)).toBe(text));
});

describe('options', () => {
  test('series stack by kind and axis, and points take the side of the axis', () => {
    const dataset: ChartDataset = {
      categories: ['x'],
      timestamps: [5],
      series: [seriesOf([1]), seriesOf([Number.NaN], { id: 'b', kind: 'line', axis: 'secondary' })],
    };
    const series = (spec: ChartSpec) => buildChartOption(dataset, spec).series;
    // Bars and lines stack apart, and so do the two axes: the stack's name carries both. NaN
    // becomes null, which leaves a gap.
    expect(series({ kind: 'combo', stacked: true })).toMatchObject([
      { type: 'bar', stack: 'total-column', data: [1] },
      { type: 'line', stack: 'total-line-secondary', yAxisIndex: 1, data: [null] },
    ]);
    // Bars lie on their side, so the pair is value first and time second, and the second value
    // axis is an x axis.
    expect(series({ kind: 'bar', stacked: true, axisType: 'time' })).toMatchObject([
      { stack: 'total', data: [[1, 5]] },
      { stack: 'total-secondary', xAxisIndex: 1, data: [[null, 5]] },
    ]);
    // A pie without series still gets one, with a null for the category, and an empty title is
    // kept.
    expect(buildChartOption({ categories: ['x'], series: [] }, { kind: 'pie', title: '' })).toEqual({
      title: { text: '' },
      tooltip: { trigger: 'item' },
      series: [{ id: 'series', name: '', type: 'pie', data: [{ name: 'x', value: null }], radius: '70%' }],
    });
    // One series needs no legend; two bring it in at the bottom.
    expect([1, 2].map((count) => chartLegendPosition({ kind: 'line' }, count))).toEqual([
      undefined,
      'bottom',
    ]);
  });

  test('a chart is mirrored and keeps words out', () => {
    // The title is passed in each time so that its absence from the result proves something.
    const present = (categories: string[], kind: ChartSpec['kind'], rtl = true) =>
      presentChart({
        dataset: { categories, series: [seriesOf([1_500_000])] },
        spec: { kind, title: 'x' },
        presentation,
        rtl,
        formatValue: String,
        wordsInChart: false,
      });
    // A single point has no line to show it, so its symbol must be on. The time runs from right to
    // left and the values stand at the right.
    const area = present(['1403/01'], 'area');
    expect(area).toMatchObject({
      xAxis: { inverse: true, axisLabel: { show: true } },
      yAxis: { inverse: false, position: 'right' },
      series: [{ showSymbol: true, smooth: false, areaStyle: { opacity: 0.08 } }],
    });
    expect(area).not.toHaveProperty('title');
    const { formatter } = (area.yAxis as OptionRecord).axisLabel as { formatter: (value: number) => string };
    // The greatest value is 1,500,000, so ticks count in millions.
    expect(formatter(1_500_000)).toBe('۱٫۵');
    // The second category, written in Persian digits, is the one difference from the case above,
    // and it turns the labels off for the whole axis.
    expect(present(['1403/01', '۱۴۰۳/۰۲'], 'area')).toMatchObject({ xAxis: { axisLabel: { show: false } } });
    // With bars the roles change: the value axis is the mirrored one and the categories move to
    // the right.
    expect(present(['1'], 'bar')).toMatchObject({
      xAxis: { type: 'value', inverse: true, position: 'bottom' },
      yAxis: { type: 'category', position: 'right' },
    });
    expect(present(['1'], 'area', false)).toMatchObject({
      xAxis: { inverse: false },
      yAxis: { position: 'left' },
    });
  });

  test('a point between gaps is drawn, as no line leads to it', () => {
    const [line] = presentChart({
      dataset: { categories: ['1', '2', '3', '4', '5'], series: [seriesOf([1, null, 2, 3, null])] },
      spec: { kind: 'line' },
      presentation,
      rtl: true,
      formatValue: String,
    }).series;
    // The symbol is chosen point by point. Point 0 has a gap after it and gets a circle, point 1
    // is itself a gap, and points 2 and 3 are joined by a line.
    const symbolOf = line?.symbol as (value: unknown, point: { dataIndex: number }) => string;
    expect(line?.showSymbol).toBe(true);
    expect([0, 1, 2, 3].map((dataIndex) => symbolOf(null, { dataIndex }))).toEqual([
      'circle',
      'none',
      'none',
      'none',
    ]);
  });

  test('advanced points say what their kind needs', () => {
    const points = (kind: ChartSpec['kind'], dataset = everyKindDataset, more = {}) =>
      buildChartOption(dataset, { kind, ...more }).series.map(({ data }) =>
        (data as OptionRecord[]).map(({ value }) => value),
      );
    // Value less target: 3 - 2, 1 - 2, 4 - 3 and 2 - 3.
    expect(points('deviation')).toEqual([[1, -1, 1, -1]]);
    // Row 2 ends with its target 3 and its value 4.
    expect(points('dumbbell')[0]?.[2]).toEqual([2, 3, 4]);
    // Row 1 ends with its low 0.5 and its high 4.
    expect(points('range-bar')[0]?.[1]).toEqual([1, 0.5, 4]);
    // The value 3 comes first, then the two metrics, 10 and 7.
    expect(points('parallel')[0]?.[0]).toEqual([3, 10, 7]);
    // One point is too few to work out limits, so the other three series hold null.
    expect(points('control', datasetOf([1]))).toEqual([[1], [null], [null], [null]]);
    // Ranks begin at 1 at the top, so the minimum asked for, 5, is passed over while the maximum,
    // 9, is kept.
    expect(buildChartOption(everyKindDataset, { kind: 'bump', min: 5, max: 9 }).yAxis).toEqual({
      type: 'value',
      inverse: true,
      min: 1,
      max: 9,
      minInterval: 1,
    });
    const lossy = {
      ...everyKindDataset,
      series: everyKindDataset.series.map((one) => ({ ...one, values: [-1, null, 2, 3] })),
    };
    // A bubble needs a size, so both the negative value and the gap lose their place on the map;
    // the other two keep x, y and value.
    expect(points('geo-bubble', lossy)).toEqual([[null, null, [53, 29, 2], [59, 36, 3]]]);
    // A flow is different: the first row has a null value and still runs from its own point to its
    // target.
    const [flow] = buildChartOption(lossy, { kind: 'geo-flow' }).series;
    expect(flow?.data).toMatchObject([
      {
        value: null,
        coords: [
          [51, 35],
          [59, 36],
        ],
      },
      {},
      {},
      {},
    ]);
    // The last row has no target point, so there is no line to draw.
    expect((flow!.data as OptionRecord[])[3]).not.toHaveProperty('coords');
    // Without a map there is nothing to lay the flows on, and the series go too.
    const { geo, series } = buildChartOption({ ...lossy, geoMap: undefined }, { kind: 'geo-flow' });
    expect([geo, series]).toEqual([undefined, []]);
  });
});

describe('datasets', () => {
  test('the density is a curve around the samples', () => {
    const same = estimateChartDensity([5, 5, 5]);
    expect(same).toHaveLength(48);
    // Equal samples have no spread, so a spread of 1 takes its place: the curve starts three
    // bandwidths below 5, at about 2.45.
    expect(same[0]![0]).toBeCloseTo(5 - 3 * 1.06 * 3 ** -0.2);
    // The mean of three times 0.1 is not exactly 0.1 in floating point, which leaves a tiny
    // spread. It must count as none, or the curve would shrink to a needle at 0.1.
    expect(estimateChartDensity([0.1, 0.1, 0.1])[0]![0]).toBeLessThan(-2);
    const one = estimateChartDensity([200]);
    // For 200 the spread that takes over is 2, so it grows with the size of the samples. The curve
    // ends at about 206.36.
    expect(one.at(-1)![0]).toBeCloseTo(200 + 3 * 1.06 * 2);
    const curve = estimateChartDensity([1, 4, 9, 10], 200);
    const step = curve[1]![0] - curve[0]![0];
    // The steps are even, so the sum of density times step is the area, which must be near 1.
    expect(curve.reduce((area, [, density]) => area + density * step, 0)).toBeCloseTo(1, 1);
    expect(estimateChartDensity([Number.POSITIVE_INFINITY])).toEqual([]);
    // The number of points is held between 8 and 200, and NaN falls back to the usual 48.
    expect([3, 1000, Number.NaN].map((count) => estimateChartDensity([1, 2], count).length)).toEqual([
      8, 200, 48,
    ]);
  });

  test('cohorts and correlations leave out what cannot be worked out', () => {
    const cohorts = createCohortDataset(
      [
        { id: 'far', label: 'فروردین', size: 20, retained: [20, 5] },
        { id: 'ord', label: 'اردیبهشت', size: 0, retained: [0] },
      ],
      ['۱', '۲'],
      { value: 'ماندگاری', x: 'دوره', y: 'گروه', count: 'تعداد' },
    );
    expect(cohorts.categoryIds).toEqual(['far:0', 'far:1', 'ord:0', 'ord:1']);
    expect(cohorts.categories[1]).toBe('فروردین · ۲');
    // 20 and 5 of 20 are 100 and 25 percent. A group of size 0 has no share, so its cells are null
    // and not zero.
    expect(cohorts.series[0]?.values).toEqual([100, 25, null, null]);

    const labels = { value: 'r', x: 'x', y: 'y', count: 'n' };
    const series = [
      seriesOf([1, 2, 4]),
      seriesOf([-2, -4, null], { id: 'b' }),
      seriesOf([0.1, 0.1, 0.1], { id: 'c' }),
    ];
    const cells = createCorrelationDataset({ categories: [], series }, labels).series[0]!;
    // `a` and `b` share two rows, which run in opposite directions and give -1. `c` never changes,
    // so it has no correlation, not even with itself. Rounding removes floating point noise, and
    // null passes through untouched.
    expect(cells.values.map((value) => value && Math.round(value * 1e9) / 1e9)).toEqual([
      1,
      -1,
      null,
      -1,
      1,
      null,
      null,
      null,
      null,
    ]);
    // The count is of rows where both series have a value: `b` lacks its third, so pairs with it
    // count 2.
    expect(cells.dimensions?.[2]?.values).toEqual([3, 2, 3, 2, 2, 2, 3, 2, 3]);
  });

  test('rows, shares and summaries', () => {
    // Rows come in the order asked for, and index 9, which does not exist, gives an empty row
    // instead of an error.
    const rows = chartDatasetRows(everyKindDataset, [2, 0, 9]);
    expect(rows.categories).toEqual(['شیراز', 'تهران', '']);
    expect(rows.series[0]).toMatchObject({
      values: [4, 3, null],
      samples: [[4, 5, 9, 12], [1, 2, 3, 4, 9], []],
    });
    const shares = normalizeStackDataset(
      { categories: ['x', 'y'], series: [seriesOf([1, 0]), seriesOf([3, null], { id: 'b' })] },
      'Source value',
    );
    // In the first column 1 and 3 of 4 make 25 and 75. The second adds up to 0, where a plain
    // division would give NaN; its zero stays zero and its gap stays a gap.
    expect(shares.series.map(({ values }) => values)).toEqual([
      [25, 0],
      [75, null],
    ]);
    // Two bins over 0 to 10 are 5 wide. The value 10 stands on the upper edge and must still be
    // counted, in the last bin.
    expect(createHistogramDataset([0, 1, 2, 10], 'n', 2).series[0]?.values).toEqual([3, 1]);
    expect(createHistogramDataset([], 'n').categories).toEqual([]);
    const pareto = createParetoDataset(datasetOf([1, 3]), '%');
    // The categories are sorted by size, 3 before 1, and the line adds up their shares: 3 of 4,
    // then all.
    expect([pareto.categories, pareto.series[1]?.values]).toEqual([
      ['c1', 'c0'],
      [75, 100],
    ]);
    const violins = createViolinDataset([{ values: [3, 1, Number.NaN, 2] }], 'قیمت');
    // NaN is left out, the other samples keep their order, and the value is the middle one, 2.
    expect(violins.series[0]).toMatchObject({ values: [2], samples: [[3, 1, 2]], sampleLabel: 'قیمت' });
  });

  test('long series are thinned, lines by the width that they have', () => {
    const key = (
      plot: 'line' | 'bar' | 'other',
      points: number,
      width: number,
      spec: Partial<ChartSpec> = {},
    ) => chartDrawingKey({ kind: 'line', ...spec }, [{ plot, points }], width);
    // 1,500 points are too many at a width of 400 but not at 900. 1,000 points stay whole even at
    // width 0, so a low count is never thinned for lack of width.
    expect([key('line', 1500, 400), key('line', 1500, 900), key('line', 1000, 0)]).toEqual(['lttb', '', '']);
    // For bars the width plays no part here: 2,000 is the last count drawn in the usual way.
    expect([key('bar', 2000, 400), key('bar', 2001, 400), key('other', 9999, 1)]).toEqual(['', 'L', '']);
    // A sampling set by hand holds even for three points.
    expect(key('line', 3, 400, { performance: { sampling: 'average' } })).toBe('average');
  });

  test('a text table has every column and no cell that is no number', () => {
    const table = toTextTable(
      {
        categories: ['x', 'y'],
        parentIds: [null, 'x'],
        series: [
          seriesOf([1, Number.POSITIVE_INFINITY], {
            samples: [[7], []],
            dimensions: [{ role: 'target', label: 'هدف', values: [2, null] }],
          }),
        ],
      },
      (value) => `#${value}`,
    );
    // Samples get as many columns as the longest list has entries, here one, so the second row has
    // a blank there. The infinite value is blank too.
    expect(table.headers).toEqual(['', 'A', 'A · هدف', 'A · 1', 'Parent ID']);
    expect(table.rows).toEqual([
      ['x', '#1', '#2', '#7', ''],
      ['y', '', '', '', 'x'],
    ]);
    // Hiding the one series removes its columns, but the parents and links belong to no series and
    // stay.
    expect(chartDataColumns(everyKindDataset, ['sales']).map(({ id }) => id)).toEqual([
      '__parent',
      '__source',
      '__target',
    ]);
  });
});

describe('checks', () => {
  test('references and notes', () => {
    const note = (id: string, seriesId = 'a'): ChartAnnotation => ({
      id,
      categoryId: 'c1',
      seriesId,
      label: id,
    });
    const spec: ChartSpec = {
      kind: 'line',
      references: [
        { id: 'goal', value: 5, label: 'هدف, "الف"' },
        { id: 'goal', value: 6, label: 'دوم' },
        { id: 'band', kind: 'band', value: 2, to: 2, label: 'بی‌پهنا' },
        { id: 'band', value: 3, label: 'پس از خراب' },
        { id: 'ok', kind: 'band', value: 0.5, to: 2, label: 'بازه' },
      ],
      annotations: [note('یک'), note('دو'), note('سه', 'gone')],
    };
    const dataset = datasetOf([1, 2]);
    // The second `goal` repeats an id. The first `band` has no width, yet it holds the id, so the
    // sound entry after it is refused as well.
    expect(chartReferences(spec).map(({ label }) => label)).toEqual(['هدف, "الف"', 'بازه']);
    expect(validateChartReferences(dataset, spec).map(({ message }) => message)).toEqual([
      'Reference "goal" needs a unique id, a finite value and, for a band, a different finite end.',
      'Reference "band" needs a unique id, a finite value and, for a band, a different finite end.',
      'Reference "band" needs a unique id, a finite value and, for a band, a different finite end.',
      'Annotation "سه" needs a unique id and an existing category and series.',
    ]);
    expect(chartAnnotationColumn(dataset, spec, 'یادداشت')?.values).toEqual([null, 'یک; دو']);
    // Quotes inside a cell are doubled and the cell is quoted. A line has no end, so its third
    // cell is empty.
    expect(chartReferencesCsv(spec, { reference: 'r', value: 'v', to: 't' })).toBe(
      'r,v,t\r\n"هدف, ""الف""",5,\r\nبازه,0.5,2',
    );
  });

  test('axes, colours and labels', () => {
    const dataset = datasetOf([10, 0, 100], { appearance: { color: { slot: -1 } } });
    // Breaks the rules for bounds, ticks, scale, format and label limit at once; the zero in the
    // dataset is what refuses the logarithmic scale.
    const spec: ChartSpec = {
      kind: 'line',
      valueAxis: { scale: 'log', min: 5, max: 5, tickCount: 1.5, format: 'currency', currency: 'irr' },
      categoryAxis: { labelLimit: 0 },
    };
    expect(validateChartAppearance(dataset, spec).map(({ message }) => message)).toEqual([
      'Series "a" has an invalid color; it uses its palette slot.',
      'The value axis needs finite bounds with min below max.',
      'The value axis tick count must be a positive integer.',
      'The logarithmic value axis cannot show zero or negative values.',
      'The value axis currency format needs an ISO 4217 code.',
      'The category label limit must be a positive integer.',
    ]);
    expect(chartAxisConfig(spec.valueAxis, [10, 0, 100])).toEqual({ currency: 'irr' });
    // The null does not stand in the way of the logarithmic scale.
    expect(chartAxisConfig({ scale: 'log', min: 1, tickCount: 4 }, [10, null])).toEqual({
      scale: 'log',
      min: 1,
      tickCount: 4,
    });
    // The label has five letters: 4 cuts it, 6 has room for it, and 0 and 2.5 are no limits.
    expect([4, 6, 0, 2.5].map((limit) => truncateChartLabel('فروشگ', limit))).toEqual([
      'فروش…',
      'فروشگ',
      'فروشگ',
      'فروشگ',
    ]);
  });

  test('the first valid rule names the value', () => {
    const dataset = datasetOf([1, 5, 9, null], {
      rules: [
        { label: 'وارونه', when: { op: 'between', value: 9, to: 1 } },
        { label: 'کم', when: { op: 'lt', value: 5 } },
        { label: 'میانه', when: { op: 'between', value: 5, to: 9 } },
        { label: ' ', when: { op: 'gt', value: 0 } },
      ],
    });
    // The reversed range would come first and the blank label would match all three numbers, but
    // both rules are invalid and skipped. 5 is not below 5, so it falls to the range from 5 to 9,
    // which includes both ends.
    expect(chartRuleColumns(dataset, [], (label) => `${label}!`)).toEqual([
      { id: 'a:status', seriesId: 'a', label: 'A!', values: ['کم', 'میانه', 'میانه', null] },
    ]);
    expect(chartRuleColumns(dataset, ['a'], String)).toEqual([]);
    // Two broken rules in one series make one issue.
    expect(validateChartRules(dataset)).toHaveLength(1);
    // The second issue is the drill, as this dataset has neither ids nor parents.
    expect(validateChart(dataset, { kind: 'line', drill: { mode: 'hierarchy' } })).toHaveLength(2);
  });
});

describe('drilling, filtering and view state', () => {
  // `ir` is the top, with `fars` and `thr` below it, and `shz` lies below `fars`.
  const tree: ChartDataset = {
    categories: ['ایران', 'فارس', 'شیراز', 'تهران'],
    categoryIds: ['ir', 'fars', 'shz', 'thr'],
    parentIds: [null, 'ir', 'fars', 'ir'],
    series: [seriesOf([4, 3, 2, 1])],
  };

  test('a path is followed as far as it leads down', () => {
    expect(chartDrillPath(tree, ['ir', 'shz'])).toEqual(['ir']);
    // A path must begin at the top, and `fars` has a parent.
    expect(chartDrillPath(tree, ['fars'])).toEqual([]);
    expect(chartDrillLabels(tree, ['ir', 'fars'])).toEqual(['ایران', 'فارس']);
    const level = chartDrillLevel(tree, ['ir']);
    // Under `ir` stand rows 1 and 3. Only `fars` is some row's parent, so `thr` cannot be opened.
    expect([level.sourceIndices, [...level.drillable]]).toEqual([[1, 3], ['fars']]);
    expect(level.dataset.series[0]?.values).toEqual([3, 1]);
    const drill = { mode: 'hierarchy' } as const;
    expect(validateChartDrill(tree, { kind: 'column', drill })).toEqual([]);
    expect(validateChartDrill(tree, { kind: 'treemap', drill })[0]?.message).toBe(
      'A treemap chart draws its whole hierarchy and cannot drill.',
    );
  });

  test('a choice narrows the other charts of its key', () => {
    const filter = { key: 'k', sourceId: 'one', categoryIds: ['thr', 'ir'] };
    expect(chartCrossFilterRows(tree, filter, 'two', 'k')).toEqual([0, 3]);
    // An empty list means that the filter applies and leaves no row; undefined below means that it
    // does not apply.
    expect(chartCrossFilterRows(tree, { ...filter, categoryIds: ['gone'] }, 'two', 'k')).toEqual([]);
    expect(chartCrossFilterRows(tree, filter, 'one', 'k')).toBeUndefined();
    expect(chartCrossFilterRows(tree, filter, 'two')).toBeUndefined();
  });

  test('the view state', () => {
    const deep = { ...CHART_VIEW_INITIAL, drillPath: ['ir', 'fars'], range: { start: 10, end: 20 } };
    const up = (depth: number) => chartViewReducer(deep, { type: 'drillUp', depth });
    // Depth 1.9 is cut to 1, and both -3 and NaN lead back to the top.
    expect([1.9, -3, Number.NaN].map((depth) => up(depth).drillPath)).toEqual([['ir'], [], []]);
    // A zoom belongs to the level where it was made, so a change of level opens the whole range.
    expect(up(1).range).toEqual({ start: 0, end: 100 });
    // `toBe` compares identity: an action that changes nothing must return the same state object,
    // not a copy.
    expect(up(5)).toBe(deep);
    expect(chartViewReducer(deep, { type: 'drillDown', id: 'fars' })).toBe(deep);
    const top = chartViewReducer(CHART_VIEW_INITIAL, { type: 'drillDown', id: 'ir' });
    expect(top.range).toBe(CHART_VIEW_INITIAL.range);

    const chosen = { ...CHART_VIEW_INITIAL, selectedIds: ['a', 'stale', 'b'] };
    const select = (id: string) => chartViewReducer(chosen, { type: 'select', id, known: ['a', 'b', 'c'] });
    // Choosing `a` again takes it out, choosing `c` adds it, and `stale` drops out in both cases
    // because it is not among the known ids.
    expect([select('a').selectedIds, select('c').selectedIds]).toEqual([['b'], ['a', 'b', 'c']]);

    // 150 is brought down to 100 and the ends are put in order, which gives 50 to 100.
    const zoomed = chartViewReducer(CHART_VIEW_INITIAL, { type: 'zoom', range: { start: 150, end: 50 } });
    expect(zoomed.range).toEqual({ start: 50, end: 100 });
    const hidden = chartViewReducer(zoomed, { type: 'toggleCategory', id: 'thr' });
    // Hiding comes before zooming. Without `thr` three rows are left, and the upper half of them
    // takes in rows 1 and 2; half of all four rows would have begun at row 2.
    expect(chartViewIndices(tree, hidden)).toEqual([1, 2]);
  });
});
