import { importEngine } from './engineModules';
import { isBiChartKind } from './options';
import type { ChartDataset, ChartSpec } from './types';

/** Loads the chart engine with the first chart, and runs `advancedEngine` for the kinds that need it. */
export async function loadDrawing({ geoMap }: ChartDataset, { kind }: ChartSpec) {
  const engine = await importEngine();
  if (isBiChartKind(kind)) engine.registerGeoMap(geoMap);
  return engine.openDrawing;
}
