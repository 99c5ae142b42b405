import { joinedText, rowsWithText } from '../../matchesText';
import type { RequisitionDetail } from '../../requisitions/records';

/** A line to gather: one of a requisition, or several that were merged. */
export type PickLine = Pick<
  RequisitionDetail,
  'requisitionDetailId' | 'partNumber' | 'itemName' | 'sourceName' | 'omsbiLocation' | 'assignmentQty' | 'qty'
>;

/** The lines whose goods are in hand. */
type TickedIds = ReadonlySet<string>;

/** What a line came to when its goods were gathered; `round`: after how many changes of its requisition. */
type PickedQuantity = { asked: number | null; qty: number; round?: number };
/** By the id of the requisition's line; a merged line holds several. */
export type PickedQuantities = Readonly<Record<string, PickedQuantity>>;

type Amounts = Pick<RequisitionDetail, 'assignmentQty' | 'qty'>;

export const pickedQuantityOf = ({ assignmentQty, qty }: Amounts, round?: number): PickedQuantity => ({
  asked: assignmentQty ?? null,
  qty: qty ?? 0,
  round,
});

/** Whether the goods that were gathered are the ones that are asked for now. */
export function isPickedAs(picked: PickedQuantity | undefined, line: Amounts, round?: number): boolean {
  const now = pickedQuantityOf(line, round);
  const isOfRound = picked?.round === undefined || round === undefined || round <= picked.round;
  return !!picked && picked.asked === now.asked && picked.qty === now.qty && isOfRound;
}

/** Between warehouses less may be collected than asked for, and only what was collected counts. */
export type PickMode = 'requested' | 'collected';

export type PickProgress = {
  itemsDone: number;
  itemsTotal: number;
  unitsDone: number;
  unitsTotal: number;
  percent: number;
};

const requestedQtyOf = ({ assignmentQty, qty }: PickLine) => assignmentQty ?? qty ?? 0;

export function pickProgress(
  lines: readonly PickLine[],
  ticked: TickedIds,
  mode: PickMode = 'requested',
): PickProgress {
  let itemsDone = 0;
  let unitsDone = 0;
  let unitsTotal = 0;
  for (const line of lines) {
    unitsTotal += requestedQtyOf(line);
    if (!ticked.has(line.requisitionDetailId)) continue;
    itemsDone += 1;
    unitsDone += mode === 'collected' ? (line.qty ?? 0) : requestedQtyOf(line);
  }
  const itemsTotal = lines.length;
  const percent =
    unitsTotal > 0
      ? Math.min(100, Math.round((unitsDone / unitsTotal) * 100))
      : itemsTotal > 0 && itemsDone === itemsTotal
        ? 100
        : 0;
  return { itemsDone, itemsTotal, unitsDone, unitsTotal, percent };
}

export const allPicked = (lines: readonly PickLine[], ticked: TickedIds): boolean =>
  lines.length > 0 && lines.every(({ requisitionDetailId }) => ticked.has(requisitionDetailId));

const searchTextOf = ({ partNumber, itemName, sourceName, omsbiLocation }: PickLine) =>
  joinedText([partNumber, itemName, sourceName, omsbiLocation]);

/** The lines that hold the search as one piece; while `pendingOnly`, those not yet ticked. */
export function filterPickItems<Line extends PickLine>(
  lines: readonly Line[],
  search: string,
  pendingOnly: boolean,
  ticked: TickedIds,
): Line[] {
  return rowsWithText(lines, searchTextOf, search).filter(
    (line) => !(pendingOnly && ticked.has(line.requisitionDetailId)),
  );
}

/** Reads stored ticks; those of lines that are gone are dropped. */
export function parsePicked(stored: string | null, lines: readonly PickLine[]): Set<string> {
  if (!stored) return new Set();
  let ids: unknown;
  try {
    ids = JSON.parse(stored);
  } catch {
    return new Set();
  }
  const present = new Set<unknown>(lines.map(({ requisitionDetailId }) => requisitionDetailId));
  return new Set(Array.isArray(ids) ? ids.filter((id): id is string => present.has(id)) : []);
}
