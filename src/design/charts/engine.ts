// Reached by `import()` only: the engine must stay out of the start-up script. Each part is named by its
// own file, since the engine's index files bring in every part that there is.
import './engineHelpers';
import 'echarts/lib/chart/bar';
import 'echarts/lib/chart/line';
import 'echarts/lib/chart/pie';
import 'echarts/lib/component/grid';
import 'echarts/lib/component/tooltip';
import { init, use as register, setPlatformAPI } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';

register([SVGRenderer]);

const DIGIT_WIDTH = 0.6;
const MARK_WIDTH = 0.3;

/**
 * Without a canvas the engine takes every Persian digit for as wide as it is high, and leaves wide margins.
 * The texts in a drawing are numbers, so it is enough to know the widths of the design font's digits and marks.
 */
function measureText(text: string, font?: string): { width: number } {
  const size = Number.parseFloat(/([\d.]+)px/.exec(font ?? '')?.[1] ?? '12');
  const letters = Array.from(text ?? '');
  return {
    width: letters.reduce(
      (width, letter) => width + size * (/[\s.,:٫٬]/.test(letter) ? MARK_WIDTH : DIGIT_WIDTH),
      0,
    ),
  };
}
setPlatformAPI({ measureText: measureText as (text: string, font?: string) => TextMetrics });

/** The chart engine with what the app's own charts need, and nothing else. */
export const chartEngine = { init };
