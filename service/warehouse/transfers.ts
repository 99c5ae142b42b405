/** Transfers between the warehouses of a business. */
import { sum } from '../../src/fixtures/values';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu, requireRole } from '../access';
import { booksOf } from '../books';
import { isWarehouse, WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import type { Area } from '../context';
import { changeTextsOf, momentOf } from '../orders/rows';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody } from '../requests';
import { personOf } from './access';
import { createDocuments, type Documents, type Transfer } from './documents';
import { documentsOf, ownWarehousesOf } from './ownRequisitions';
import { enterStage, newLine, type Requisition, STAGES } from './requisition';
import { requisitionNoOf } from './rows';

/**
 * Asked for by finalize alone, on top of what draftOf checks; drafts can be made and edited
 * without it.
 */
const FINALIZE_ROLE = 'FinalizeWarehouseTransfer';

/**
 * The side becomes part of the field names, so one function serves both. Without a requisition the
 * id and number are null and only the bare prefix is left.
 */
const numbersOf = (side: 'sender' | 'receiver', requisition: Requisition | null) => ({
  [`${side}RequisitionHeaderId`]: requisition?.requisitionHeaderId ?? null,
  [`${side}RequisitionNo`]: requisition?.number ?? null,
  [`${side}RequisitionNoStr`]: requisition ? requisitionNoOf(requisition) : 'RH-',
});

/** What was collected is sent; before that, what was asked for counts. */
const sentOf = ({ stage, lines }: Requisition) =>
  lines.map(({ item, asked, qty }) => ({
    item,
    qty: stage === 'shipping' || stage === 'sent' ? qty : asked,
  }));

/**
 * The warehouses are read from the sender, because there is no receiver before the goods depart.
 * The spread for drafts has to stay after the numbers of the sender, since it overwrites two of
 * them with empty ones.
 */
const rowOf = ({ sender, receiver, number, insertDate, ...transfer }: Transfer) => ({
  transferBetweenWarehouseId: transfer.transferBetweenWarehouseId,
  transferBetweenWarehouseNo: number,
  senderWarehouseId: sender.from,
  senderWarehouseName: warehouseNameOf(sender.from ?? ''),
  receiverWarehouseId: sender.to,
  receiverWarehouseName: warehouseNameOf(sender.to ?? ''),
  isApproved: transfer.isApproved,
  insertDate: momentOf(insertDate),
  insertUser: transfer.insertedBy,
  itemCount: sender.lines.length,
  totalItems: sum(sentOf(sender), ({ qty }) => qty),
  ...numbersOf('sender', sender),
  // A draft has its requisition, but no number yet.
  ...(!transfer.isApproved && { senderRequisitionNo: null, senderRequisitionNoStr: 'RH-' }),
  ...numbersOf('receiver', receiver),
});

/** The way of a transfer on both sides. */
const historyOf = ({ transfers }: Documents, requisition: Requisition) => {
  // Either side leads to the same transfer, so both requisitions show the same history. A
  // requisition outside any transfer shows just its own.
  const transfer = transfers.find(
    ({ sender, receiver }) => sender === requisition || receiver === requisition,
  );
  const sides = transfer ? [transfer.sender, transfer.receiver] : [requisition];
  // A receiver that does not exist yet is skipped. Each change keeps its side, so that after
  // sorting by time a row still knows its requisition. Changes of the same moment stay in order,
  // the sender's first, and rows are numbered after the sort.
  return sides
    .flatMap((side) => (side ? side.history.map((change) => ({ ...change, side })) : []))
    .sort((a, b) => Number(a.at) - Number(b.at))
    .map(({ from, to, at, by, reason, side }, index) => ({
      rowNumber: index + 1,
      stage: side === transfer?.receiver ? 'رسید' : 'حواله',
      referenceTitle: requisitionNoOf(side),
      fromState: from && STAGES[from],
      toState: STAGES[to],
      ...changeTextsOf(at),
      actorText: by,
      reason,
    }));
};

/**
 * Also read by handlers that need the transfer id alone, so the item and the quantity may be
 * missing. The type does not check the quantity; qtyFrom does.
 */
type Item = { transferBetweenWarehouseId: string; ownerMarketSourceBaseItemId: string; qty: number };

/**
 * The menu is checked here, so whoever reaches the transfers through this function needs no check
 * of their own.
 */
function ownDocumentsOf(c: Asked): Documents {
  requireMenu(c, MENU_PATHS.warehouseTransfer);
  return c.get('service').use(createDocuments)(businessOf(c));
}

/**
 * The common gate for changing a draft: it must exist in this business, not be finalized, and
 * leave from a warehouse the user works in. The lines returned are the live array of the sender,
 * so a change to them changes the draft.
 */
async function draftOf(c: Asked) {
  const body = await readBody<Item>(c);
  const transfer = ownDocumentsOf(c).transfers.find(
    (one) => one.transferBetweenWarehouseId === body.transferBetweenWarehouseId,
  );
  if (!transfer) throw no('این حواله دیگر نیست.');
  if (transfer.isApproved) throw no('حوالهٔ نهایی‌شده تغییر نمی‌کند.');
  if (!ownWarehousesOf(c).has(transfer.sender.from ?? '')) throw refusal(403);
  return { transfer, body, lines: transfer.sender.lines, from: transfer.sender.from ?? '' };
}

/**
 * Nothing is rounded or converted: 2.5, "3" and 0 are all refused. To get rid of an item,
 * removeItem is used, not a quantity of 0.
 */
function qtyFrom(qty: unknown): number {
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 1) {
    throw no('مقدار معتبری جهت انتقال وارد کنید.');
  }
  return qty;
}

async function listTransfers(c: Asked) {
  const { transferBetweenWarehousesDto: asked = {} } = await readBody<{
    transferBetweenWarehousesDto: { isApproved?: boolean | null; transferBetweenWarehouseId?: string };
  }>(c);
  const { transferBetweenWarehouseId: id, isApproved } = asked;
  // Without isApproved each transfer is compared with its own value, which lets drafts and
  // finalized ones through. A given true or false picks one sort.
  const found = ownDocumentsOf(c).transfers.filter(
    (transfer) =>
      (isApproved ?? transfer.isApproved) === transfer.isApproved &&
      (!id || transfer.transferBetweenWarehouseId === id),
  );
  return ok({ list: found.map(rowOf) });
}

async function openTransfer(c: Asked) {
  const { senderWarehouseId: from, receiverWarehouseId: to } = await readBody(c);
  // Checked before the right to the source, so a transfer to the same warehouse is refused for
  // everybody.
  if (!isWarehouse(from) || !isWarehouse(to) || from === to) throw no('انبار مبدا و مقصد درست نیست.');
  // Only the sending side is checked; the user need not work in the warehouse that receives.
  if (!ownWarehousesOf(c).has(from)) throw no('شما مجوز ثبت درخواست انتقال از این انبار را ندارید.');
  const { transferBetweenWarehouseId, number } = ownDocumentsOf(c).draft(from, to, personOf(c).name);
  return ok({ transferBetweenWarehouseId, transferBetweenWarehouseNo: number });
}

async function removeTransfer(c: Asked) {
  const { transfer } = await draftOf(c);
  const { transfers, requisitions } = ownDocumentsOf(c);
  // The draft is kept in two places. Removing just the transfer would leave its requisition behind
  // without one.
  transfers.splice(transfers.indexOf(transfer), 1);
  requisitions.delete(transfer.sender.requisitionHeaderId);
  return ok(true);
}

async function finalize(c: Asked) {
  // Asked first, so whoever lacks the role is refused before the draft is even looked up.
  requireRole(c, FINALIZE_ROLE);
  const { transfer, lines } = await draftOf(c);
  if (!lines.length) throw no('برای نهایی‌کردن ابتدا کالا اضافه کنید.');
  // From here on draftOf refuses changes, and the requisition waits for collection like any other
  // that stepForward moves.
  transfer.isApproved = true;
  enterStage(transfer.sender, 'waiting', personOf(c).name);
  return ok();
}

// Its items

async function listItems(c: Asked) {
  const { transferBetweenWarehouseId: id } = await readBody<Item>(c);
  // An unknown transfer gives an empty list, not an error. Finalized transfers can be read here
  // too, since draftOf is not involved.
  const sender = ownDocumentsOf(c).transfers.find((one) => one.transferBetweenWarehouseId === id)?.sender;
  return ok({
    list: (sender ? sentOf(sender) : []).map(({ item, qty }) => ({
      senderRequisitionHeaderId: sender?.requisitionHeaderId,
      ownerMarketSourceBaseItemId: item.itemId,
      partNumber: item.partNumber,
      baseItemName: item.title,
      qty,
    })),
  });
}

/** What is not there is not added; the app reads the items again and tells. */
async function addItem(c: Asked) {
  const { body, lines, from } = await draftOf(c);
  const wanted = qtyFrom(body.qty);
  const { goods, orders } = booksOf(c);
  const item = goods
    .offeredBy(businessOf(c))
    .find(({ itemId }) => itemId === body.ownerMarketSourceBaseItemId);
  // Also catches an item that was not found, since its kind is then undefined.
  if (item?.kind !== 'goods') throw no('این کالا در انبار مبدا نیست.');
  // May be less than was asked for, down to 0. With 2 free, a request for 5 adds 2 and still
  // answers true.
  const qty = Math.min(wanted, orders.freeOf(item, from));
  const known = lines.find((line) => line.item === item);
  // One item keeps one line. In a draft both quantities grow together, as nothing has been
  // collected yet; an item with nothing free gets no empty line.
  if (known) Object.assign(known, { asked: known.asked + qty, qty: known.qty + qty });
  else if (qty) lines.push(newLine(item, qty));
  return ok(true);
}

async function setItemQty(c: Asked) {
  const { body, lines, from } = await draftOf(c);
  const wanted = qtyFrom(body.qty);
  const line = lines.find(({ item }) => item.itemId === body.ownerMarketSourceBaseItemId);
  if (!line) throw no('این کالا دیگر در حواله نیست.');
  // The quantity on the line already counts as taken, so it is added back before capping. With 8
  // in stock and 3 on the line, 5 are free, and a wish for 9999 gives 5 + 3 = 8. Without the
  // addition the line could not even keep a quantity above 5.
  line.asked = Math.min(wanted, booksOf(c).orders.freeOf(line.item, from) + line.qty);
  line.qty = line.asked;
  // The answer is the quantity that was really set, which can be lower than the one sent.
  return ok(line.qty);
}

async function removeItem(c: Asked) {
  const { transfer, body, lines } = await draftOf(c);
  // Builds a new array and hands it to the sender. If its length has not changed, the item was not
  // there.
  const rest = lines.filter(({ item }) => item.itemId !== body.ownerMarketSourceBaseItemId);
  if (rest.length === lines.length) throw no('این کالا دیگر در حواله نیست.');
  transfer.sender.lines = rest;
  return ok(true);
}

export const transferRoutes: Area = ({ area }) => {
  const inv = area('inv');

  // Only those that the user works in send goods.
  inv.get('warehouse', (c, next) =>
    c.req.query('ForTransferRequest') === 'true'
      ? ok(WAREHOUSES.filter(({ warehouseId }) => ownWarehousesOf(c).has(warehouseId)))
      : next(),
  );
  inv.post('transferbetweenwarehouses/list', listTransfers);
  inv.post('transferbetweenwarehousesDetails/list', listItems);
  inv.post('transferbetweenwarehouses', openTransfer);
  // This one removes the whole draft; the similar path ending in del further down removes a single
  // item.
  inv.post('transferbetweenwarehousesHeader/del', removeTransfer);
  inv.put('updatetransferbetweenwarehouses', finalize);
  // The same path with two methods: POST adds to the quantity on the line, PUT replaces it.
  inv.post('transferbetweenwarehousesdetails', addItem);
  inv.put('transferbetweenwarehousesdetails', setItemQty);
  inv.post('transferbetweenwarehouses/del', removeItem);

  inv.get('requisition/stateHistory/:id', (c) => {
    const documents = documentsOf(c);
    const requisition = documents.requisitions.get(c.req.param('id'));
    // An id that is not found gives an empty history instead of a 404.
    return ok({ list: requisition ? historyOf(documents, requisition) : [] });
  });
};
