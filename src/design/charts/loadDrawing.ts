import { importEngine } from './engineModules';
import { isBiChartKind } from './options';
import type { ChartDataset, ChartSpec } from './types';

/** Brings in the chart engine when the first chart is drawn, and runs its larger half for the kinds that need it. */
export async function loadDrawing({ geoMap }: ChartDataset, { kind }: ChartSpec) {
  const engine = await importEngine();
  if (isBiChartKind(kind)) engine.registerGeoMap(geoMap);
  return engine.openDrawing;
}
