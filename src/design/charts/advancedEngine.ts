import {
  BoxplotChart,
  CustomChart,
  GraphChart,
  LinesChart,
  ParallelChart,
  SankeyChart,
  ScatterChart,
  SunburstChart,
  TreeChart,
  TreemapChart,
} from 'echarts/charts';
import { GeoComponent, ParallelComponent } from 'echarts/components';
import { use as register, registerMap } from 'echarts/core';
import { chartGeoMapName, validChartGeoMap } from './datasets';
import type { ChartGeoMap } from './types';

// What the chart library draws beyond the basic kinds; loaded with the first chart of such a kind.
register([
  BoxplotChart,
  CustomChart,
  GraphChart,
  LinesChart,
  ParallelChart,
  SankeyChart,
  ScatterChart,
  SunburstChart,
  TreeChart,
  TreemapChart,
  GeoComponent,
  ParallelComponent,
]);

export function registerGeoMap(map: ChartGeoMap | undefined): void {
  if (!validChartGeoMap(map)) return;
  registerMap(chartGeoMapName(map), map.geoJson as unknown as Parameters<typeof registerMap>[1]);
}
