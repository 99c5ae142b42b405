import type { RequisitionHeader } from './records';

export type KeyOf = (row: RequisitionHeader) => string;

const placeOf = (row: RequisitionHeader, warehouseId: string | null | undefined) =>
  warehouseId || row.ownerSourceId || row.detailOwnerBusinessId || `solo:${row.requisitionHeaderId}`;

/** Goods are collected together that go from one warehouse to one place. */
export const collectionGroupKey: KeyOf = (row) =>
  `${placeOf(row, row.toWarehouseId)}|${row.fromWarehouseId ?? ''}`;

/** Goods are received together that come from one place into one warehouse. */
export const receiptGroupKey: KeyOf = (row) =>
  `${placeOf(row, row.fromWarehouseId)}|${row.toWarehouseId ?? ''}`;

export function groupSizes(rows: readonly RequisitionHeader[], keyOf: KeyOf): Map<string, number> {
  const sizes = new Map<string, number>();
  for (const row of rows) sizes.set(keyOf(row), (sizes.get(keyOf(row)) ?? 0) + 1);
  return sizes;
}

/** Those that share their group with another one, group by group. */
export function batchableRows(rows: readonly RequisitionHeader[], keyOf: KeyOf): RequisitionHeader[] {
  const groups = new Map<string, RequisitionHeader[]>();
  for (const row of rows) {
    const group = groups.get(keyOf(row));
    if (group) group.push(row);
    else groups.set(keyOf(row), [row]);
  }
  return [...groups.values()].filter((group) => group.length > 1).flat();
}

// Batches: requisitions that the server confirms together or not at all

type Batched = Pick<RequisitionHeader, 'requisitionHeaderId' | 'collectionBatchId'>;

/** The batch that all rows belong to. */
export function sharedBatchId(rows: readonly Batched[]): string | null {
  const id = rows[0]?.collectionBatchId;
  return id && rows.every(({ collectionBatchId }) => collectionBatchId === id) ? id : null;
}

export const batchMemberIds = (rows: readonly Batched[], batchId: string): string[] =>
  rows
    .filter(({ collectionBatchId }) => collectionBatchId === batchId)
    .map(({ requisitionHeaderId }) => requisitionHeaderId);

/** Requisitions chosen from one group, in the order of the choice. */
type RequisitionSelection = {
  ids: readonly string[];
  /** The key of their group; null while nothing is chosen. */
  anchor: string | null;
};

export const EMPTY_SELECTION: RequisitionSelection = { ids: [], anchor: null };

export const isOutsideGroup = ({ anchor }: RequisitionSelection, key: string): boolean =>
  anchor !== null && anchor !== key;

const selectionOf = (ids: readonly string[], anchor: string | null): RequisitionSelection =>
  ids.length ? { ids, anchor } : EMPTY_SELECTION;

/** Adds or takes away a row; one of another group is rejected. */
export function toggleInGroup(
  selection: RequisitionSelection,
  id: string,
  key: string,
): { selection: RequisitionSelection; rejected: boolean } {
  if (selection.ids.includes(id)) {
    const rest = selection.ids.filter((chosen) => chosen !== id);
    return { selection: selectionOf(rest, selection.anchor), rejected: false };
  }
  if (isOutsideGroup(selection, key)) return { selection, rejected: true };
  return { selection: { ids: [...selection.ids, id], anchor: key }, rejected: false };
}

/** What is left of a selection when the list has changed; the very same one if nothing went. */
export function keepExisting(
  selection: RequisitionSelection,
  presentIds: Iterable<string>,
): RequisitionSelection {
  const present = new Set(presentIds);
  const kept = selection.ids.filter((id) => present.has(id));
  return kept.length === selection.ids.length ? selection : selectionOf(kept, selection.anchor);
}
