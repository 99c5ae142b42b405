// The parts of the engine that only the kinds beyond the basic ones need. They run with the first chart of such a kind.
import './engineHelpers';
import 'echarts/lib/chart/boxplot';
import 'echarts/lib/chart/custom';
import 'echarts/lib/chart/graph';
import 'echarts/lib/chart/lines';
import 'echarts/lib/chart/parallel';
import 'echarts/lib/chart/sankey';
import 'echarts/lib/chart/scatter';
import 'echarts/lib/chart/sunburst';
import 'echarts/lib/chart/tree';
import 'echarts/lib/chart/treemap';
import 'echarts/lib/component/geo';
import 'echarts/lib/component/parallel';
import { registerMap } from 'echarts/core';
import { chartGeoMapName, validChartGeoMap } from './datasets';
import type { ChartGeoMap } from './types';

export function registerGeoMap(map: ChartGeoMap | undefined): void {
  if (!validChartGeoMap(map)) return;
  registerMap(chartGeoMapName(map), map.geoJson as unknown as Parameters<typeof registerMap>[1]);
}
