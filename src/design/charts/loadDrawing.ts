import { importAdvancedEngine, importDrawing } from './engineModules';
import { isBiChartKind } from './options';
import type { ChartDataset, ChartSpec } from './types';

/** Brings in the chart engine when the first chart is drawn, and its larger half for the kinds that need it. */
export async function loadDrawing({ geoMap }: ChartDataset, { kind }: ChartSpec) {
  const [{ openDrawing }, advanced] = await Promise.all([
    importDrawing(),
    isBiChartKind(kind) ? importAdvancedEngine() : undefined,
  ]);
  advanced?.registerGeoMap(geoMap);
  return openDrawing;
}
