import { chartEngine } from './engine';
import { plainSvg } from './svgText';
import type { ChartOption, OptionRecord } from './types';

type PointerPayload = { axesInfo?: { value?: unknown }[]; dataIndex?: number };

export type ChartDrawing = {
  /** The drawing as it stands, as SVG text. */
  svg: () => string;
  /** Tells the drawing where the finger is. */
  pointAt: (x: number, y: number) => void;
  dispose: () => void;
};

type ChartDrawingInput = {
  option: ChartOption;
  width: number;
  height: number;
  /** Called with the position of the category under the finger when that changes. */
  onPoint?: (index: number) => void;
};

function axisTypes({ xAxis, yAxis }: ChartOption): unknown[] {
  return [xAxis, yAxis].flat().map((axis) => axis?.type);
}

/** Needs no document: the engine writes SVG text, the same on the phone and in the browser. */
export function openDrawing({ option, width, height, onPoint }: ChartDrawingInput): ChartDrawing {
  const chart = chartEngine.init(null, null, { renderer: 'svg', ssr: true, width, height });
  // After every change the engine starts a frame loop and never ends it; a still drawing must not cost battery.
  const frames = chart.getZr().animation;
  frames.stop();
  frames.start = () => {};
  const { containLabel, ...grid } = (option.grid ?? {}) as OptionRecord;
  const tooltip = (option.tooltip ?? {}) as OptionRecord;
  chart.setOption({
    ...option,
    // The options by which this version of the engine does what `containLabel` says.
    grid: {
      ...grid,
      ...(containLabel === true
        ? { outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' }
        : { outerBoundsMode: 'none' }),
    },
    // The engine animates SVG text by a style sheet. `plainSvg` removes that, which would leave only the first frame.
    animation: false,
    // The pointer's line has an animation of its own.
    tooltip: { ...tooltip, axisPointer: { ...(tooltip.axisPointer as OptionRecord), animation: false } },
  });
  // On a category axis the pointer's value is the category's position; on others it is a measure.
  const hasCategoryAxis = axisTypes(option).filter((type) => type === 'category').length === 1;
  let pointed: number | undefined;
  chart.on('updateAxisPointer', (payload) => {
    const { axesInfo, dataIndex } = payload as PointerPayload;
    const index = hasCategoryAxis ? axesInfo?.[0]?.value : dataIndex;
    // A mirrored axis gives its first category as minus zero.
    if (typeof index === 'number') pointed = index || 0;
  });
  return {
    svg: () => plainSvg(chart.renderToSVGString()),
    pointAt: (x, y) => {
      const before = pointed;
      chart.dispatchAction({ type: 'updateAxisPointer', x, y });
      // Called here, not in the event: that comes before the engine has moved its line.
      if (pointed !== undefined && pointed !== before) onPoint?.(pointed);
    },
    dispose: () => chart.dispose(),
  };
}
