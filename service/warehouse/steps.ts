/** What moves a requisition on or back, and the stock with it. */

import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { RequisitionStateChange } from '../../src/features/warehouse/requisitions/records';
import { hasBillNumber } from '../../src/features/warehouse/requisitions/rules';
import type { Business } from '../accounts';
import type { Books } from '../books';
import type { Goods } from '../books/goods';
import { isWarehouse, warehouseNameOf } from '../books/warehouses';
import { no } from '../replies';
import { codeOf, textOf } from '../requests';
import type { Discrepancies } from './discrepancies';
import type { Documents } from './documents';
import {
  type Activity,
  enterStage,
  hasLeft,
  KIND_TITLES,
  newLine,
  newRequisition,
  type Person,
  qtyOf,
  type Requisition,
  type Stage,
} from './requisition';
import { STAGE_IDS } from './rows';

/**
 * Limits the reason for a return, counted after textOf; the shorter limit below is for notes on
 * the way forward, counted on the raw text of the request.
 */
const RETURN_DESCRIPTION_MAX = 500;
const DESCRIPTION_MAX = 255;
/**
 * The other side as seen from one warehouse. A supplier's nickname comes first; otherwise the
 * source is shown the destination, and the destination is shown the source.
 */
const partyOf = ({ supplier, from, to }: Requisition, warehouseId: string) =>
  supplier?.nickName ?? warehouseNameOf((warehouseId === from ? to : from) ?? '');

/**
 * Records who did what, without touching the stage. depart passes its own moment so that the
 * activity and the stock movements carry the same time.
 */
const work = (requisition: Requisition, kind: Activity['kind'], by: Person, at = new Date()) =>
  requisition.activities.push({ kind, at, by });

/** The goods leave with their bill of lading. Those of a sale have left the books with its invoice. */
export function depart(
  documents: Documents,
  goods: Goods,
  sender: Requisition,
  by: Person,
  at = new Date(),
): void {
  // Recorded before the early return, so a sale gets its activity too, though no stock moves for
  // it here.
  work(sender, 'sent', by, at);
  const { kind, from, to, lines, transport, referenceId } = sender;
  if (kind === 'sale' || !from) return;
  for (const { item, qty } of lines) {
    goods.move(item, {
      at,
      warehouseId: from,
      qty: -qty,
      kind: KIND_TITLES[kind],
      reference: String(referenceId),
      party: partyOf(sender, from),
    });
  }
  // Without a destination warehouse nobody here has to receive the goods, so no second requisition
  // is made.
  if (!to) return;
  // The receiver is given the sender's own transport object, because nextStageOf finds the sender
  // by comparing that very object. Lines with nothing collected are dropped: 4 of one item and 0
  // of another give a receiver with one line of 4.
  const receiver = documents.add(
    newRequisition({
      kind,
      stage: 'temporary',
      number: documents.nextNumber(),
      referenceId,
      from,
      to,
      transport,
      insertDate: at,
      insertedBy: by.name,
      lines: lines.flatMap(({ item, qty }) => (qty ? newLine(item, qty) : [])),
      history: [{ from: null, to: 'temporary', at, by: 'سیستم', reason: null }],
    }),
  );
  // Ties both sides together for the transfer list and the shared history. A requisition that
  // belongs to no transfer is left as it is.
  const transfer = documents.transfers.find((one) => one.sender === sender);
  if (transfer) transfer.receiver = receiver;
}

/**
 * The counterpart of depart: the counted quantities are added at the destination, so a line
 * counted as 3 puts 3 on the shelf there, whatever the sender wrote.
 */
export function bringIn(goods: Goods, receiver: Requisition, at = new Date()): void {
  const { kind, to, lines, referenceId } = receiver;
  if (!to) return;
  for (const { item, qty } of lines) {
    goods.move(item, {
      at,
      warehouseId: to,
      qty,
      kind: KIND_TITLES[kind],
      reference: String(referenceId),
      party: partyOf(receiver, to),
    });
  }
}

type Step = {
  documents: Documents;
  books: Books;
  discrepancies: Discrepancies;
  business: Business;
  by: Person;
  body: Partial<RequisitionStateChange>;
};

/**
 * Everything that can be refused here comes before the first stock movement, so a missing bill
 * leaves the stock as it was. The stage is entered afterwards by stepForward.
 */
function arrive(receiver: Requisition, { books, discrepancies, business, by, body }: Step): void {
  const { kind, transport } = receiver;
  if (kind !== 'initialStock') {
    // A bill that is already there is kept, even if the request brings another one. Opening stock
    // comes without transport and needs none.
    if (!hasBillNumber(transport.bill)) {
      if (!hasBillNumber(body.billOfLanding)) throw no('شماره بارنامه الزامی است.');
      transport.bill = codeOf(body.billOfLanding);
    }
    // What is left out stays.
    if (body.transporterCompanyName !== undefined) transport.carrier = textOf(body.transporterCompanyName);
    // A cost of 0 is accepted as a value; only null or a missing cost keeps the old one.
    transport.cost = body.transportationCost ?? transport.cost;
  }
  bringIn(books.goods, receiver);
  discrepancies.note(business, receiver);
  work(receiver, 'receipt', by);
}

/**
 * Does the work that belongs to leaving the present stage and returns the next one, which
 * stepForward then enters. A refusal therefore leaves this requisition in its stage.
 */
function nextStageOf(requisition: Requisition, step: Step): Stage {
  const { documents, by, body } = step;
  switch (requisition.stage) {
    case 'waiting':
      return 'collection';
    case 'collection':
      if (!qtyOf(requisition)) throw no('هیچ کالایی از این درخواست جمع‌آوری نشده است.');
      work(requisition, 'collecting', by);
      return 'shipping';
    case 'shipping':
      if (!hasBillNumber(requisition.transport.bill)) throw no('بارنامهٔ این درخواست ثبت نشده است.');
      work(requisition, 'dispatched', by);
      return 'sent';
    case 'temporary': {
      // The goods of a transfer may be accepted while their sender is still in shipping. The
      // sender is recognised by sharing the same transport object, not by its numbers.
      const sender = [...documents.requisitions.values()].find(
        ({ stage, transport }) => stage === 'shipping' && transport === requisition.transport,
      );
      if (sender) {
        enterStage(sender, 'sent', by.name);
        work(sender, 'dispatched', by);
      }
      requisition.description = textOf(body.description);
      return 'permanent';
    }
    case 'permanent':
      arrive(requisition, step);
      return 'received';
    default:
      throw no('این درخواست دیگر در این مرحله نیست.');
  }
}

/**
 * currentState is what the caller last saw. If two users both send a waiting requisition on, the
 * first brings it to collection and the second is refused instead of moving it on to shipping.
 */
export function stepForward(requisition: Requisition, step: Step): void {
  const { currentState, description } = step.body;
  if (currentState && currentState !== STAGE_IDS[requisition.stage]) {
    throw no('این درخواست در این فاصله جابه‌جا شده است؛ فهرست را تازه کنید.');
  }
  if ((description ?? '').length > DESCRIPTION_MAX) throw no('توضیحات بلند است.');
  // nextStageOf runs before enterStage is called, so its checks and stock movements come before
  // the change of stage.
  enterStage(requisition, nextStageOf(requisition, step), step.by.name, textOf(description) || null);
}

export function stepBack(requisition: Requisition, step: Step): void {
  const { documents, books, business, by, body } = step;
  const { stage, kind, order } = requisition;
  const reason = textOf(body.description);
  if (stage !== 'collection' && stage !== 'permanent') throw no('این درخواست از این مرحله برنمی‌گردد.');
  if (!reason) throw no('توضیحات برگشت الزامی است.');
  if (reason.length > RETURN_DESCRIPTION_MAX) throw no('توضیحات برگشت بلند است.');
  if (stage === 'permanent') {
    // No stock has to be taken back here: goods enter the books only in arrive, when the
    // requisition leaves this stage forwards. Opening stock ends as returned, other kinds go one
    // stage back.
    enterStage(requisition, kind === 'initialStock' ? 'returned' : 'temporary', by.name, reason);
  } else if (order) {
    // One order can have several requisitions. Once one of them has left, the order cannot go back
    // as a whole, and only the part of this warehouse is taken back.
    const hasPartLeft = [...documents.requisitions.values()].some(
      (one) => one.order === order && hasLeft(one),
    );
    // Else the seller works on the whole sale again; the goods are back in the books.
    if (hasPartLeft) books.orders.takeBack(order, requisition.from ?? '', business, reason);
    else books.orders.enterState(order, ORDER_STATE.proformaReceived, business, reason);
    enterStage(requisition, 'returned', by.name, reason);
  } else {
    // A transfer to one of the known warehouses waits to be collected again; everything else
    // without an order ends as returned.
    const isOwn = kind === 'warehouseTransfer' && isWarehouse(requisition.to);
    enterStage(requisition, isOwn ? 'waiting' : 'returned', by.name, reason);
  }
}
