/*
 * Dresses the option from `buildChartOption` in the app's colours, font and reading direction.
 * `presentChart` takes the structure, lays the general settings over it, then lets `presentAxes`
 * replace the axes, and sends every series through `presentSlices` or `presentSeries`. These look
 * the source series up in the dataset by id, so ids must match between dataset and option.
 * `wordsInChart` runs through all of it and decides whether text or only short tick numbers reach
 * the drawing.
 */
import { formatJalaliDate } from '../format/dates';
import { bubbleSize } from './biOptions';
import { type ChartPresentation, chartSeriesColor, chartSeriesFill } from './colors';
import { buildChartOption, chartTooltipShared, isRoundKind } from './options';
import { axisScale, scaledTick } from './scale';
import {
  type ChartDataset,
  type ChartOption,
  type ChartSpec,
  finiteOrNull,
  type OptionRecord,
} from './types';

type PresentChartInput = {
  dataset: ChartDataset;
  spec: ChartSpec;
  presentation: ChartPresentation;
  rtl: boolean;
  formatValue: (value: number) => string;
  reducedMotion?: boolean;
  /** False keeps every word out of the drawing: the phone's vector text cannot join Persian letters. */
  wordsInChart?: boolean;
};

const LETTERS = /[A-Za-z\u0600-\u06FF]/;

const asList = (axis: OptionRecord | OptionRecord[] | undefined): OptionRecord[] =>
  axis === undefined ? [] : Array.isArray(axis) ? axis : [axis];

/**
 * What the numbers beside the first and the second value axis are divided by. An axis whose values all lie
 * below 1,000 shows them as they are: in the unit of the other axis they could all read 0.
 */
function tickDivisors({ series }: ChartDataset, { percentStacked }: ChartSpec): [number, number] {
  if (percentStacked) return [1, 1];
  const { divisor } = axisScale({ series });
  const secondary = series.filter(({ axis }) => axis === 'secondary');
  if (secondary.length === 0) return [divisor, divisor];
  const primary = series.filter(({ axis }) => axis !== 'secondary');
  // An axis that needs scaling takes the divisor of the whole dataset rather than its own, so two
  // scaled axes share one unit.
  const ofAxis = (own: ChartDataset['series']) => (axisScale({ series: own }).divisor === 1 ? 1 : divisor);
  return [ofAxis(primary), ofAxis(secondary)];
}

function presentAxes(input: PresentChartInput, built: ChartOption): OptionRecord {
  const { dataset, spec, presentation, rtl, formatValue, wordsInChart = true } = input;
  const { muted, border, font, size, space } = presentation;
  const label = { color: muted, fontFamily: font, fontSize: size };
  const axisLine = { lineStyle: { color: border } };
  const startSide = rtl ? 'right' : 'left';
  const divisors = tickDivisors(dataset, spec);

  // Drops the axis name and keeps the rest. Position 0 sits at the bottom or on the reading start
  // side, position 1 opposite it. A horizontal axis is mirrored for right-to-left reading; a
  // vertical one only changes sides.
  const valueAxis = ({ name, ...axis }: OptionRecord, isAcross: boolean, position: 0 | 1): OptionRecord => ({
    ...axis,
    inverse: (isAcross && rtl) || axis.inverse === true,
    position: [isAcross ? 'bottom' : startSide, isAcross ? 'top' : rtl ? 'left' : 'right'][position],
    axisLabel: {
      ...label,
      // Without words the number is divided by the divisor of its own axis, so a reader needs the
      // unit from outside the drawing.
      formatter: (value: number) =>
        wordsInChart ? formatValue(value) : scaledTick(value, divisors[position]),
    },
    splitLine: { show: position === 0, lineStyle: { color: border } },
    axisLine,
  });
  // Styles category and time axes. A time axis shows its dates even without words, but on a
  // category axis one name with letters hides the labels of all categories, since `show` applies
  // to the whole axis.
  const baseAxis = (axis: OptionRecord, isAcross: boolean): OptionRecord => ({
    ...axis,
    ...(isAcross ? { inverse: rtl } : { position: startSide }),
    axisLabel: {
      ...label,
      hideOverlap: true,
      ...(axis.type === 'time'
        ? { formatter: (value: number) => formatJalaliDate(value) }
        : { show: wordsInChart || !dataset.categories.some((category) => LETTERS.test(category)) }),
    },
    axisLine,
    axisTick: { show: false },
    splitLine: { show: false },
  });
  // The place in the list decides between primary and secondary styling, so the order from the
  // option builder must be kept. A list of one is unwrapped into a plain object.
  const present = (axes: ChartOption['xAxis'], isAcross: boolean) => {
    const list = asList(axes).map((axis, position) =>
      axis.type === 'value' ? valueAxis(axis, isAcross, position === 0 ? 0 : 1) : baseAxis(axis, isAcross),
    );
    return list.length === 1 ? list[0] : list;
  };
  // Each key appears only if the built option has that part, so a chart without axes, such as a
  // pie, gains none. `presentChart` spreads this result after the built option, so these entries
  // replace the bare ones.
  return {
    ...(built.xAxis && { xAxis: present(built.xAxis, true) }),
    ...(built.yAxis && { yAxis: present(built.yAxis, false) }),
    ...(Array.isArray(built.parallelAxis) && {
      parallel: {
        ...(built.parallel as OptionRecord),
        top: space,
        bottom: space,
        left: space,
        right: space * 3,
      },
      parallelAxis: built.parallelAxis.map(({ name, ...axis }: OptionRecord) => ({
        ...axis,
        ...(wordsInChart && { name, nameTextStyle: label }),
        axisLabel: { ...label, formatter: (value: number) => scaledTick(value, 1) },
        axisLine,
      })),
    }),
    ...(built.geo !== undefined && {
      geo: {
        ...(built.geo as OptionRecord),
        silent: true,
        itemStyle: { areaColor: border, borderColor: presentation.background },
      },
    }),
  };
}

function presentSlices(
  { dataset, presentation, spec }: PresentChartInput,
  built: OptionRecord,
): OptionRecord {
  // Without `categoryIds` the names serve as ids. Colours are looked up by id, so renaming a
  // category that has an id doesn't affect the lookup.
  const { categories, categoryIds = categories } = dataset;
  // Values come from the dataset series with the same id as the built one; if there is none, each
  // slice keeps its name and gets a null value.
  const values = dataset.series.find(({ id }) => id === built.id)?.values;
  return {
    ...built,
    radius: spec.kind === 'pie' ? '88%' : ['62%', '88%'],
    label: { show: false },
    labelLine: { show: false },
    itemStyle: { borderColor: presentation.background, borderWidth: 2 },
    data: categories.map((name, index) => ({
      name,
      value: values?.[index] ?? null,
      itemStyle: { color: chartSeriesColor(categoryIds[index] ?? name, presentation.colors, categoryIds) },
    })),
  };
}

/**
 * For these types the data are nodes rather than values of one dataset series, so `presentSeries`
 * returns early, before it looks for a source series.
 */
const NODE_TYPES: readonly unknown[] = ['tree', 'treemap', 'sunburst', 'sankey', 'graph'];

/** A point between gaps has no line to either side: without a symbol it would not be drawn at all. */
function loneSymbols({ data, hidden }: OptionRecord): OptionRecord {
  const points = Array.isArray(data) ? data : [];
  // Works for plain values and for pairs: a pair with one null part counts as a gap. Positions
  // before the start and past the end count as gaps too, so `[5, null, 7, 8]` marks only the 5 as
  // lone.
  const isPoint = (position: number) => [points[position] ?? null].flat().every((part) => part !== null);
  const lone = points.map((_, at) => isPoint(at) && !isPoint(at - 1) && !isPoint(at + 1));
  return {
    showSymbol: hidden !== true && lone.includes(true),
    showAllSymbol: true,
    // Turning symbols on affects the whole line, so the callback gives every point that has a
    // neighbour `none`.
    symbol: (_: unknown, { dataIndex }: { dataIndex: number }) => (lone[dataIndex] ? 'circle' : 'none'),
  };
}

function presentSeries(input: PresentChartInput, built: OptionRecord): OptionRecord {
  const { dataset, spec, presentation, wordsInChart = true } = input;
  if (NODE_TYPES.includes(built.type)) {
    const { text, font, size, background } = presentation;
    return {
      ...built,
      label: { show: wordsInChart, color: text, fontFamily: font, fontSize: size },
      itemStyle:
        built.type === 'tree'
          ? { color: presentation.colors[0] }
          : { borderColor: background, borderWidth: 2 },
    };
  }
  // A series derived from another one names it in `sourceSeriesId` and so takes its colour;
  // otherwise its own id is used.
  const sourceId = String(built.sourceSeriesId ?? built.id);
  const source = dataset.series.find(({ id }) => id === sourceId);
  // An id that is not in the dataset still gets a colour, picked from the palette by that id
  // alone.
  const color = source
    ? chartSeriesFill(
        source,
        dataset.series.map(({ id }) => id),
        presentation,
      )
    : chartSeriesColor(sourceId, presentation.colors);
  const colored = { ...built, itemStyle: { color }, lineStyle: { color, width: 2 } };
  switch (built.type) {
    // Later spreads win: a hidden line ends up with width 0 even if it is also a reference line.
    // `loneSymbols` reads the same `hidden` flag, so no symbol gives such a line away.
    case 'line':
      return {
        ...colored,
        ...(built.reference === true && { lineStyle: { color, width: 1, type: 'dashed' } }),
        ...(built.hidden === true && { lineStyle: { width: 0 } }),
        ...loneSymbols(built),
        smooth: spec.kind === 'smooth-line',
        ...(built.areaStyle !== undefined && { areaStyle: { color, opacity: 0.08 } }),
      };
    case 'bar':
      return { ...colored, barMaxWidth: presentation.space * 1.5 };
    case 'boxplot':
      // Replaces the common item style: the box is filled with the background and the series
      // colour moves to its border, so the lines inside stay visible.
      return {
        ...colored,
        itemStyle: { color: presentation.background, borderColor: color, borderWidth: 2 },
      };
    case 'scatter': {
      if (built.coordinateSystem !== 'geo') return colored;
      // Starts at 0, so a series with no positive values gives 0 as the largest. Bubbles are sized
      // against the maximum of their own series.
      const largest = (source?.values ?? []).reduce<number>((a, b) => Math.max(a, finiteOrNull(b) ?? 0), 0);
      return {
        ...colored,
        itemStyle: { color, opacity: 0.7 },
        // The third entry of a point is its magnitude; a point that isn't a list gets size 0.
        symbolSize: (point: unknown) => (Array.isArray(point) ? bubbleSize(Number(point[2]), largest) : 0),
      };
    }
    case 'lines':
      return {
        ...colored,
        lineStyle: { color, width: 2, opacity: 0.7, curveness: 0.2 },
        symbol: ['none', 'arrow'],
        symbolSize: 8,
        // The engine fails on a line without ends.
        data: (built.data as OptionRecord[]).filter(({ coords }) => coords !== undefined),
      };
    default:
      return colored;
  }
}

/** The chart as it is drawn: its structure in the colours, the font and the direction of the app. */
export function presentChart(input: PresentChartInput): ChartOption {
  const { dataset, spec, presentation, formatValue, reducedMotion, wordsInChart = true } = input;
  // Title and legend are taken out here, so neither reaches the engine even when the spec asks for
  // them.
  const { title, legend, ...built } = buildChartOption(dataset, spec, { reducedMotion });
  const { text, muted, border, background, font, size, space, colors } = presentation;
  const isRound = isRoundKind(spec.kind);
  // Reduced motion sets both durations to 0, so updates jump as well as the first drawing.
  const duration = reducedMotion ? 0 : presentation.duration;
  const textStyle = { color: text, fontFamily: font, fontSize: size };
  // The order of the spreads matters: the built option comes first, so the tooltip, axes and
  // series set below override its plain versions.
  return {
    ...built,
    color: colors,
    backgroundColor: 'transparent',
    textStyle,
    animationDuration: duration,
    animationDurationUpdate: duration,
    grid:
      spec.axisType === 'time'
        ? // The engine folds a mirrored time axis to nothing when it has to make room for the labels itself.
          { containLabel: false, top: space, bottom: space * 2, left: space * 3, right: space * 3 }
        : { containLabel: true, top: space, bottom: space / 2, left: space / 2, right: space / 2 },
    tooltip: {
      trigger: isRound || !chartTooltipShared(spec) ? 'item' : 'axis',
      renderMode: 'richText',
      confine: true,
      backgroundColor: background,
      borderColor: border,
      textStyle,
      // Anything that isn't a number, such as a null gap or a pair, shows as empty text, so
      // `formatValue` only ever receives numbers.
      valueFormatter: (value: unknown) => (typeof value === 'number' ? formatValue(value) : ''),
      ...(!wordsInChart && { showContent: false }),
      ...(!wordsInChart &&
        !isRound && {
          axisPointer: { type: 'line', lineStyle: { color: muted, type: 'dashed' }, label: { show: false } },
        }),
    },
    ...presentAxes(input, built as ChartOption),
    series: built.series.map((series) =>
      isRound ? presentSlices(input, series) : presentSeries(input, series),
    ),
  };
}
