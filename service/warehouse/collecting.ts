/** Requisitions on their way out, collected alone or together. */
import { randomUUID } from 'node:crypto';
import { collectionGroupKey } from '../../src/features/warehouse/requisitions/groups';
import type { RequisitionStateChange } from '../../src/features/warehouse/requisitions/records';
import { businessOf } from '../access';
import { booksOf } from '../books';
import { no, ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { personOf } from './access';
import { createDiscrepancies } from './discrepancies';
import { createLocations } from './locations';
import { documentsOf, ownWarehousesOf, requisitionOf } from './ownRequisitions';
import { hasLeft, type Requisition } from './requisition';
import { headerRowsOf, lineRowsOf, STAGE_IDS } from './rows';
import { stepBack, stepForward } from './steps';

/**
 * What stepForward and stepBack both take besides the requisition. changeState passes the request
 * body on, while confirmBatch passes an empty one.
 */
const stepOf = (c: Asked, body: Partial<RequisitionStateChange>) => ({
  documents: documentsOf(c),
  books: booksOf(c),
  discrepancies: c.get('service').use(createDiscrepancies),
  business: businessOf(c),
  by: personOf(c),
  body,
});

export function listRequisitions(c: Asked) {
  const { requisitions } = documentsOf(c);
  const warehouses = ownWarehousesOf(c);
  // A user without any warehouse gets a flag instead of an empty list, so the two cases can be
  // told apart.
  if (!warehouses.size) return ok({ noWarehouseAccess: true });
  const { rStateId, showHistory } = c.req.query();
  // Rows are picked by the warehouse they leave. History shows what has left and ignores rStateId;
  // otherwise a missing rStateId matches nothing. Newest come first.
  const rows = [...requisitions.values()]
    .filter(
      (one) =>
        warehouses.has(one.from ?? '') &&
        (showHistory === 'true' ? hasLeft(one) : !!rStateId && STAGE_IDS[one.stage] === rStateId),
    )
    .sort((a, b) => Number(b.insertDate) - Number(a.insertDate));
  return ok({ list: headerRowsOf(rows, requisitions.values()) });
}

export function listLines(c: Asked) {
  const requisition = requisitionOf(c, c.req.param('id'));
  const warehouseId = c.req.query('warehouseId') ?? requisition.from;
  const locations = c.get('service').use(createLocations)(businessOf(c));
  return ok({ list: lineRowsOf(requisition, warehouseId, locations) });
}

/** What is collected can be raised again as far as there is stock; what arrives is counted, and never more than sent. */
export async function countLine(c: Asked) {
  const { requisitionDetailId: id, qty } = await readBody(c);
  // Zero is allowed and means that nothing of this line was collected; confirmBatch refuses a
  // requisition whose lines are all at zero.
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
  // The request names just the line, so the requisitions of the business are searched until one
  // holds it.
  for (const known of documentsOf(c).requisitions.values()) {
    const line = known.lines.find(({ requisitionDetailId }) => requisitionDetailId === id);
    if (!line) continue;
    // The search covers the whole business, so the hit is fetched again through requisitionOf,
    // which throws unless the user works in the warehouse concerned.
    const { stage, kind, from } = requisitionOf(c, known.requisitionHeaderId);
    if (stage === 'collection' && kind === 'warehouseTransfer') {
      // The line's own quantity is added to the free stock, as the line already has that much.
      // With 10 asked, 4 collected and 3 free, a wish for 9 gives min(9, 10, 7) = 7.
      line.qty = Math.min(qty, line.asked, line.qty + booksOf(c).orders.freeOf(line.item, from ?? ''));
    } else if (stage === 'permanent') {
      // With 5 asked and 7 counted, a transfer stores 5, while the other kinds store 7 as counted.
      line.qty = kind === 'warehouseTransfer' ? Math.min(qty, line.asked) : qty;
    } else {
      throw no('تعداد این قلم در این مرحله تغییر نمی‌کند.');
    }
    // The stored quantity is returned because it may be lower than the one sent.
    return ok({ qty: line.qty });
  }
  throw no('این قلم پیدا نشد.');
}

export async function changeState(c: Asked) {
  const body = await readBody<RequisitionStateChange>(c);
  const requisition = requisitionOf(c, body.requisitionHeaderId);
  // Both directions take the same arguments; a body without stateForward steps back.
  (body.stateForward ? stepForward : stepBack)(requisition, stepOf(c, body));
  return ok();
}

export async function callOff(c: Asked) {
  const requisition = requisitionOf(c, (await readBody(c)).requisitionHeaderId);
  if (requisition.kind !== 'initialStock' || requisition.stage !== 'permanent') {
    throw no('فقط رسید موجودی اولیه، پیش از رسید دائم، لغو می‌شود.');
  }
  // The requisition is removed rather than moved to another stage, so its id is no longer found
  // afterwards.
  documentsOf(c).requisitions.delete(requisition.requisitionHeaderId);
  return ok();
}

// Batches: all of them or none

async function batchOf(c: Asked): Promise<Requisition[]> {
  const { collectionBatchId: id } = await readBody(c);
  // Without the test of id, a null id would match the requisitions whose batch was dissolved,
  // since dissolveBatch sets theirs to null.
  const members = [...documentsOf(c).requisitions.values()].filter(
    (one) => id && one.collectionBatchId === id,
  );
  if (!members.length) throw no('این دسته دیگر نیست؛ فهرست را تازه کنید.');
  // One member outside the user's warehouses makes requisitionOf throw, so the callers get the
  // whole batch or nothing.
  return members.map(({ requisitionHeaderId }) => requisitionOf(c, requisitionHeaderId));
}

export async function formBatch(c: Asked) {
  const { requisitionHeaderIds: ids = [] } = await readBody<{ requisitionHeaderIds: string[] }>(c);
  // Duplicates are dropped first, so one id sent twice counts as one member and falls short of the
  // two that a batch needs.
  const members = [...new Set(ids)].map((id) => requisitionOf(c, id));
  const keys = new Set(headerRowsOf(members, []).map(collectionGroupKey));
  if (members.length < 2 || keys.size > 1) throw no('این درخواست‌ها هم‌مبدا و هم‌مقصد نیستند.');
  if (members.some(({ stage, collectionBatchId }) => stage !== 'collection' || collectionBatchId)) {
    throw no('یکی از درخواست‌ها دیگر آمادهٔ جمع‌آوری نیست یا در دستهٔ دیگری است.');
  }
  // Made after all checks, so a refused request marks no member.
  const collectionBatchId = randomUUID();
  for (const member of members) member.collectionBatchId = collectionBatchId;
  return ok({ collectionBatchId });
}

export async function confirmBatch(c: Asked) {
  const members = await batchOf(c);
  // Every member is looked at before the first one steps forward. One line with a quantity above
  // zero is enough for a member to pass.
  const empty = members.find(({ lines }) => !lines.some(({ qty }) => qty));
  if (empty) throw no(`دسته تائید نشد.\nدرخواست ${empty.referenceId}: هیچ کالایی جمع‌آوری نشده است.`);
  for (const member of members) stepForward(member, stepOf(c, {}));
  return ok();
}

export async function dissolveBatch(c: Asked) {
  for (const member of await batchOf(c)) member.collectionBatchId = null;
  return ok();
}
