/** The requisitions and transfers of each business. Those of sales follow from its orders. */
import { randomUUID } from 'node:crypto';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { type Business, placesOf } from '../accounts';
import { createBooks } from '../books';
import { isFrom, type Order } from '../books/order';
import { WAREHOUSES, type WarehouseId } from '../books/warehouses';
import type { ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { pastWorkersOf } from './people';
import { enterStage, isHolding, newRequisition, type Person, type Requisition } from './requisition';
import { playPastSale, seedDocuments } from './seed';

/** The items of a transfer are the lines of its sender's requisition. */
export type Transfer = {
  transferBetweenWarehouseId: string;
  number: number;
  isApproved: boolean;
  insertDate: Date;
  insertedBy: string;
  sender: Requisition;
  /** The other side; made when the goods are on their way. */
  receiver: Requisition | null;
};

export type Documents = {
  requisitions: Map<string, Requisition>;
  transfers: Transfer[];
  /** Who has done what was done already. */
  workers: readonly Person[];
  nextNumber: () => number;
  add: (requisition: Requisition) => Requisition;
  /** A transfer in draft. */
  draft: (from: WarehouseId, to: WarehouseId, by: string, insertDate?: Date) => Transfer;
};

const FIRST_REQUISITION = 140_500_000;
const FIRST_TRANSFER = 1000;

/** The same at every start, so that a requisition is found by the same address. */
const saleRequisitionIdOf = ({ orderHeaderId }: Order, place: number) =>
  `bbbbbbb${place}${orderHeaderId.slice(8)}`;

function newDocuments(workers: readonly Person[]): Documents {
  const requisitions = new Map<string, Requisition>();
  const transfers: Transfer[] = [];
  // Raised before it is handed out, so the first number is 140500001.
  let lastNumber = FIRST_REQUISITION;
  const made: Documents = {
    requisitions,
    transfers,
    workers,
    nextNumber: () => ++lastNumber,
    add(requisition) {
      requisitions.set(requisition.requisitionHeaderId, requisition);
      return requisition;
    },
    draft(from, to, by, insertDate = new Date()) {
      // transfers[0] is the newest, as new ones go to the front. After 1004 this gives 1000 + (4 +
      // 1) = 1005; with none yet, 1001.
      const number = FIRST_TRANSFER + (transfers[0] ? transfers[0].number - FIRST_TRANSFER + 1 : 1);
      // The sender's requisition is registered at once, so a draft is found among the requisitions
      // before the transfer is approved.
      const sender = made.add(
        newRequisition({
          kind: 'warehouseTransfer',
          stage: 'draft',
          number: made.nextNumber(),
          referenceId: number,
          from,
          to,
          insertDate,
          insertedBy: by,
        }),
      );
      const transfer: Transfer = {
        transferBetweenWarehouseId: randomUUID(),
        number,
        isApproved: false,
        insertDate,
        insertedBy: by,
        sender,
        receiver: null,
      };
      // Must go to the front, since the next number is read from the first entry.
      transfers.unshift(transfer);
      return transfer;
    },
  };
  return made;
}

export function createDocuments({ state, use }: Pick<ServiceContext, 'state' | 'use'>) {
  const { goods, orders } = use(createBooks);

  /** What is sold is collected; what was called off or sent back to the seller is not. */
  function followSales(
    business: Business,
    { requisitions, workers, add, nextNumber }: Documents,
    isPast = false,
  ) {
    // First pass: requisitions already made from orders are brought in line or dropped. The second
    // pass, over the orders, makes those still lacking. Deleting from a Map during its own
    // iteration is allowed.
    for (const [id, requisition] of requisitions) {
      const { order, stage } = requisition;
      // Transfers and receipts have no order and are left alone.
      if (!order) continue;
      // One that was sent back waits for its sale, and keeps what has happened to it.
      if (stage === 'returned') continue;
      if (!isFrom(order, ORDER_STATE.collectingByCounterparty)) requisitions.delete(id);
      else if (order.state === ORDER_STATE.goodsReceived && stage !== 'sent') {
        // The stage test above keeps this from being entered again on each later call.
        enterStage(requisition, 'sent', order.contact.fullName);
      }
    }
    for (const order of orders.ofSeller(business)) {
      if (order.kind !== 'goods' || !isFrom(order, ORDER_STATE.collectingByCounterparty)) continue;
      // An order gets one requisition per warehouse that has a share in it. The position in
      // WAREHOUSES becomes part of the ids, so reordering that list would tie known ids to other
      // warehouses.
      for (const [place, { warehouseId }] of WAREHOUSES.entries()) {
        const requisitionHeaderId = saleRequisitionIdOf(order, place);
        const known = requisitions.get(requisitionHeaderId);
        // This makes repeated calls harmless: a requisition under way is neither doubled nor has
        // its collected quantities reset. Only a returned one is taken up again.
        if (known && known.stage !== 'returned') continue;
        const lines = order.lines.flatMap(({ orderDetailId, item, allocation }) => {
          const qty = allocation[warehouseId];
          // Seven letters and a one-digit place replace the first eight characters, so the id
          // keeps its length and differs per warehouse.
          const requisitionDetailId = `ccccccc${place}${orderDetailId.slice(8)}`;
          // A line with nothing allocated to this warehouse is dropped. The others start with the
          // full quantity as both asked and collected.
          return qty ? [{ requisitionDetailId, item, asked: qty, qty }] : [];
        });
        if (!lines.length) continue;
        if (known) {
          // A returned requisition goes back to collection under its old id and number, with lines
          // taken afresh from the order's present allocation.
          known.lines = lines;
          enterStage(known, 'collection', order.history.at(-1)?.changeUserName ?? 'سیستم');
          continue;
        }
        const requisition = add(
          newRequisition({
            requisitionHeaderId,
            kind: 'sale',
            stage: 'collection',
            number: nextNumber(),
            referenceId: order.number,
            from: warehouseId,
            order,
            lines,
            insertDate: order.invoicedAt ?? new Date(),
            insertedBy: order.history.at(-1)?.changeUserName ?? 'سیستم',
          }),
        );
        // Only the first run for a business plays sales forward; orders that appear later start in
        // collection and wait there.
        if (isPast) playPastSale(requisition, workers);
      }
    }
  }

  const known = perBusiness((business: Business) => {
    const documents = newDocuments(pastWorkersOf(state.accounts, business));
    // A generator over the live map, so requisitions added later are counted whenever the holders
    // are read. Those without a source warehouse hold nothing.
    orders.holders.push(function* holdsOf() {
      for (const requisition of documents.requisitions.values()) {
        if (!isHolding(requisition) || !requisition.from) continue;
        for (const { item, qty } of requisition.lines) yield { item, qty, warehouseId: requisition.from };
      }
    });
    // Runs with isPast set, this once, before the seeds are added.
    followSales(business, documents, true);
    seedDocuments(documents, { goods, orders }, business);
    return documents;
  });
  // What they hold counts from the start, whoever asks first.
  for (const { business } of placesOf(state.accounts)) if (goods.storeOf(business)) known(business);

  // Orders do not announce their changes here, so each access follows the sales again. A caller
  // that keeps a Documents object for long may miss newer orders.
  return (business: Business): Documents => {
    const documents = known(business);
    followSales(business, documents);
    return documents;
  };
}
