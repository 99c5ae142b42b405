import { ApiError } from '@/core/http/envelope';
import { sharedBatchId } from '../../requisitions/groups';
import type { RequisitionDetail, RequisitionHeader } from '../../requisitions/records';
import { isWarehouseTransfer } from '../../requisitions/rules';
import { type PickedQuantities, type PickLine, pickedQuantityOf } from '../picking/rules';

/** What one requisition asks for of a merged line. */
export type LineOrigin = {
  requisitionHeaderId: string;
  factorId: string | number | null;
  requisitionDetailId: string;
  assignmentQty: number | null;
  qty: number;
  /** Between warehouses less may be collected than asked for. */
  editable: boolean;
};

/** The same goods of the same supplier at the same place, for all requisitions that ask for them. */
export type MergedCollectionLine = {
  key: string;
  partNumber: string | null;
  itemName: string | null;
  sourceName: string | null;
  location: string | null;
  assignmentQty: number;
  qty: number;
  origins: LineOrigin[];
};

/** Without a part number only the name tells goods apart. */
function collectionLineKey({ partNumber, itemName, sourceName, omsbiLocation }: RequisitionDetail) {
  const parts = [partNumber, sourceName, omsbiLocation];
  if (!partNumber?.trim()) parts.push(itemName);
  return parts.map((part) => (part ?? '').trim().toLowerCase()).join('|');
}

type Group = { requisition: RequisitionHeader; items: readonly RequisitionDetail[] };

export function mergeCollectionLines(groups: readonly Group[]): MergedCollectionLine[] {
  const lines = new Map<string, MergedCollectionLine>();
  for (const { requisition, items } of groups) {
    const editable = isWarehouseTransfer(requisition);
    for (const item of items) {
      const key = collectionLineKey(item);
      let line = lines.get(key);
      if (!line) {
        line = {
          key,
          partNumber: item.partNumber ?? null,
          itemName: item.itemName ?? null,
          sourceName: item.sourceName ?? null,
          location: item.omsbiLocation ?? null,
          assignmentQty: 0,
          qty: 0,
          origins: [],
        };
        lines.set(key, line);
      }
      line.assignmentQty += item.assignmentQty ?? 0;
      line.qty += item.qty ?? 0;
      line.origins.push({
        requisitionHeaderId: requisition.requisitionHeaderId,
        factorId: requisition.factorId ?? null,
        requisitionDetailId: item.requisitionDetailId,
        assignmentQty: item.assignmentQty ?? null,
        qty: item.qty ?? 0,
        editable,
      });
    }
  }
  return [...lines.values()];
}

const isShort = ({ assignmentQty, qty }: LineOrigin) => assignmentQty !== null && qty < assignmentQty;

export const isReducedLine = ({ origins }: MergedCollectionLine): boolean => origins.some(isShort);

export const restorableOrigins = (lines: readonly MergedCollectionLine[]): LineOrigin[] =>
  lines.flatMap(({ origins }) => origins.filter((origin) => origin.editable && isShort(origin)));

export const lineAsPickItem = (line: MergedCollectionLine): PickLine => ({
  requisitionDetailId: line.key,
  partNumber: line.partNumber,
  itemName: line.itemName,
  sourceName: line.sourceName,
  omsbiLocation: line.location,
  assignmentQty: line.assignmentQty,
  qty: line.qty,
});

/** What was gathered for a merged line is ticked for each of its requisitions. */
export const partsOf = (
  { origins }: MergedCollectionLine,
  members: readonly RequisitionHeader[],
  rounds: readonly (number | undefined)[],
): PickedQuantities =>
  Object.fromEntries(
    origins.map((origin) => {
      const place = members.findIndex((row) => row.requisitionHeaderId === origin.requisitionHeaderId);
      return [origin.requisitionDetailId, pickedQuantityOf(origin, rounds[place])];
    }),
  );

export const gatheredByMember = (
  members: readonly RequisitionHeader[],
  lines: readonly MergedCollectionLine[],
  picked: PickedQuantities,
): { row: RequisitionHeader; picked: PickedQuantities }[] =>
  members.map((row) => ({
    row,
    picked: Object.fromEntries(
      lines
        .flatMap(({ origins }) => origins)
        .filter(({ requisitionHeaderId }) => requisitionHeaderId === row.requisitionHeaderId)
        .flatMap(({ requisitionDetailId: id }) => (picked[id] ? [[id, picked[id]]] : [])),
    ),
  }));

/**
 * The requisitions that were asked for, as far as they still wait. The server confirms a batch whole: so the others
 * of theirs belong to them.
 */
export function membersOf(rows: readonly RequisitionHeader[], ids: readonly string[]): RequisitionHeader[] {
  const byId = new Map(rows.map((row) => [row.requisitionHeaderId, row]));
  const members = [...new Set(ids)].flatMap((id) => byId.get(id) ?? []);
  const batchId = sharedBatchId(members);
  if (!batchId) return members;
  return [...members, ...rows.filter((row) => row.collectionBatchId === batchId && !members.includes(row))];
}

type Numbered = Pick<RequisitionHeader, 'requisitionHeaderId' | 'factorId'>;
export type ConfirmFailure = {
  requisitionHeaderId: string;
  factorId: string | number | null;
  message: string;
  /** Of one that may have been confirmed after all: resolves when that can be known. */
  known?: Promise<void>;
};
export type ConfirmResult = { confirmed: string[]; failed: ConfirmFailure[] };

/** One after another; a failure does not keep the others from being confirmed. */
export async function confirmEach(
  rows: readonly Numbered[],
  confirmOne: (requisitionHeaderId: string) => Promise<unknown>,
  describe: (error: unknown) => Pick<ConfirmFailure, 'message' | 'known'>,
): Promise<ConfirmResult> {
  const result: ConfirmResult = { confirmed: [], failed: [] };
  for (const { requisitionHeaderId, factorId = null } of rows) {
    try {
      await confirmOne(requisitionHeaderId);
      result.confirmed.push(requisitionHeaderId);
    } catch (error) {
      result.failed.push({ requisitionHeaderId, factorId, ...describe(error) });
    }
  }
  return result;
}

/** What the user has to know of a group. It outlives the group, whose members may all be gone by then. */
export type GroupProblems = {
  /** Why some were not confirmed. */
  failures: readonly ConfirmFailure[];
  /** Why nothing was done with the whole. `batchId`: the batch that they were then. */
  batch: { text: string; batchId: string | null; isUnknown: boolean } | null;
};

export const NO_PROBLEMS: GroupProblems = { failures: [], batch: null };

/** That nobody knew what became of it is over once it is seen to have been done. */
export const batchErrorOf = ({ batch }: GroupProblems, batchId: string | null): string | null =>
  batch && !(batch.isUnknown && batch.batchId !== batchId) ? batch.text : null;

/** Of one that has left the list it isn't said that it wasn't confirmed, where nobody knew. */
export const failuresOf = (
  { failures }: GroupProblems,
  members: readonly RequisitionHeader[],
): readonly ConfirmFailure[] =>
  failures.filter(
    ({ known, requisitionHeaderId: id }) => !known || members.some((row) => row.requisitionHeaderId === id),
  );

const NOT_ENABLED = 'هنوز روی این محیط فعال نشده';

/** The server knows no batches. */
export const isBatchUnavailable = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 404 || error.message.includes(NOT_ENABLED));
