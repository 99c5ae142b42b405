/*
 * Works out which rows of a dataset a chart shows after the reader drills into a category or
 * chooses one in a neighbouring chart. A drill path is a list of ids from the top down;
 * `chartDrillPath` trims it first, and the level and its labels are built from what remains.
 * Filtering is separate and compares keys and ids.
 */
import { chartDatasetRows, chartPointId, chartPointIds } from '../datasets';
import type { ChartDataset, ChartIssue, ChartKind, ChartSpec } from '../types';

const WHOLE_HIERARCHY_KINDS: readonly ChartKind[] = ['tree', 'treemap', 'sunburst', 'sankey', 'graph'];

/**
 * A missing list has an undefined length, which equals no count, so it fails like a list of the
 * wrong length.
 */
export function isChartDrilled({ drill, kind }: ChartSpec, dataset: ChartDataset): boolean {
  const { length } = dataset.categories;
  return (
    drill?.mode === 'hierarchy' &&
    !WHOLE_HIERARCHY_KINDS.includes(kind) &&
    dataset.parentIds?.length === length &&
    dataset.categoryIds?.length === length
  );
}

export function validateChartDrill(dataset: ChartDataset, spec: ChartSpec): ChartIssue[] {
  if (!spec.drill || isChartDrilled(spec, dataset)) return [];
  const message = WHOLE_HIERARCHY_KINDS.includes(spec.kind)
    ? `A ${spec.kind} chart draws its whole hierarchy and cannot drill.`
    : 'Drill-down needs categoryIds and parentIds aligned with the categories.';
  return [{ code: 'invalid-hierarchy', message }];
}

/** The part of the path that leads down from the top without a gap. */
export function chartDrillPath(dataset: ChartDataset, path: readonly string[]): readonly string[] {
  const parents = new Map(
    chartPointIds(dataset).map((id, index) => [id, dataset.parentIds?.[index] ?? null]),
  );
  // An unknown id yields undefined and ends the path as well. If `shz` lies under `fars`, the path
  // `ir`, `shz` is cut to `ir`.
  const end = path.findIndex((id, depth) => parents.get(id) !== (path[depth - 1] ?? null));
  return end < 0 ? path : path.slice(0, end);
}

type ChartDrillLevel = { dataset: ChartDataset; sourceIndices: number[]; drillable: Set<string> };

export function chartDrillLevel(dataset: ChartDataset, path: readonly string[]): ChartDrillLevel {
  const current = chartDrillPath(dataset, path).at(-1) ?? null;
  const parentOf = (index: number) => dataset.parentIds?.[index] ?? null;
  const positions = dataset.categories.map((_, index) => index);
  const sourceIndices = positions.filter((index) => parentOf(index) === current);
  // A row can be opened when its id is some row's parent.
  const parents = new Set(positions.map(parentOf));
  return {
    dataset: chartDatasetRows(dataset, sourceIndices),
    sourceIndices,
    drillable: new Set(
      sourceIndices.map((index) => chartPointId(dataset, index)).filter((id) => parents.has(id)),
    ),
  };
}

export function chartDrillLabels(dataset: ChartDataset, path: readonly string[]): string[] {
  const ids = chartPointIds(dataset);
  return chartDrillPath(dataset, path).map((id) => dataset.categories[ids.indexOf(id)] ?? id);
}

/** What is chosen in one chart and narrows the others that share its key. */
export type ChartCrossFilter = { key: string; sourceId: string; categoryIds: readonly string[] };

/** The rows that another chart's choice leaves; `undefined` when this chart is not filtered. */
export function chartCrossFilterRows(
  dataset: ChartDataset,
  filter: ChartCrossFilter | undefined,
  chartId: string,
  chartKey?: string,
): number[] | undefined {
  if (!filter || !chartKey || filter.key !== chartKey) return undefined;
  // The chart where the choice was made keeps all its rows, so that another category can still be
  // picked there.
  if (filter.sourceId === chartId || filter.categoryIds.length === 0) return undefined;
  const chosen = new Set(filter.categoryIds);
  // Rows follow the dataset's order, not the order of choosing.
  return chartPointIds(dataset).flatMap((id, index) => (chosen.has(id) ? [index] : []));
}
