/** What the warehouses are at when a service starts. */
import { addDays } from '../../src/design/format/jalali';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { at } from '../../src/fixtures/values';
import { type Business, idOf } from '../accounts';
import type { Books } from '../books';
import { SUPPLIERS } from '../books/customers';
import { WAREHOUSES, type WarehouseId } from '../books/warehouses';
import { CARRIERS } from './carriers';
import type { Documents, Transfer } from './documents';
import {
  enterStage,
  KIND_TITLES,
  newLine,
  newRequisition,
  newTransport,
  type Person,
  type Requisition,
} from './requisition';
import { bringIn, depart } from './steps';

/**
 * Taken by position, so reordering the first three entries of `WAREHOUSES` changes which warehouse
 * plays which part below.
 */
const [{ warehouseId: CENTRAL }, { warehouseId: SHOP }, { warehouseId: ARCADE }] = WAREHOUSES;
const DAY_MS = 24 * 60 * 60 * 1000;
const MINUTE_MS = 60 * 1000;
/** In the fiscal year before this one, whenever the service starts. */
const DAYS_TO_LAST_YEAR = 447;

/** Orders this often: its goods are collected together. */
const REGULAR = { detailCode: 1002, days: 25 };
/**
 * Ages in days from which a past sale counts as collected and, below, as sent.
 */
const COLLECTED_AFTER_DAYS = 4;
const SENT_AFTER_DAYS = 12;

/**
 * Derived from the number alone, so the same number gives the same transport: 5 gives the bill
 * 40005 and a cost of (8 + 5) * 100,000 = 1,300,000. Costs run from 800,000 to 1,600,000.
 */
const transportOf = (number: number) =>
  newTransport({
    bill: String(40_000 + number),
    carrier: at(CARRIERS, number).fullDetailName,
    cost: (8 + (number % 9)) * 100_000,
    payer: 3,
  });

/** Brings the requisition of a past sale to where it would be by now. */
export function playPastSale(requisition: Requisition, workers: readonly Person[]): void {
  const { order, insertDate } = requisition;
  if (!order) return;
  const age = (Date.now() - Number(insertDate)) / DAY_MS;
  const isRegular = order.customer?.detailCode === REGULAR.detailCode;
  const isInvoiced = order.state !== ORDER_STATE.collectingByCounterparty;
  // A young invoiced sale is left as it is. At 10 days a sale to the regular customer is still
  // untouched, while one to somebody else is collected. At 25 days the regular one passes this and
  // the limit for sending at once. Sales that are not invoiced go on at whatever age.
  if (isInvoiced && age < (isRegular ? REGULAR.days : COLLECTED_AFTER_DAYS)) return;

  // Picked by order number and not at random, so the same order falls to the same worker while the
  // list of workers stays the same.
  const by = at(workers, order.number);
  const later = (minutes: number) => new Date(Number(insertDate) + minutes * MINUTE_MS);
  // Between 15 and 34 minutes after the sale was entered; order 1047 gives 15 + 7 = 22.
  const collected = later(15 + (order.number % 20));
  enterStage(requisition, 'shipping', by.name, null, collected);
  requisition.activities.push({ kind: 'collecting', at: collected, by });
  const isSent = isInvoiced && age >= SENT_AFTER_DAYS;
  // An invoiced sale that is too young to be sent stops here without a bill. Of those not
  // invoiced, odd numbers stop too, while even ones get a bill below but stay at `shipping`, which
  // `hasLeft` already counts as gone.
  if (!isSent && (!isInvoiced || order.number % 2)) return;

  Object.assign(requisition.transport, transportOf(order.number));
  requisition.activities.push({ kind: 'sent', at: later(180), by });
  if (!isSent) return;
  // 1500 minutes are 25 hours after the sale was entered, later than the bill at 180 minutes, so
  // the history stays in order.
  enterStage(requisition, 'sent', by.name, null, later(1500));
  requisition.activities.push({ kind: 'dispatched', at: later(1500), by });
}

/** An item by its place, what is asked of it, and what was found. */
type Entry = readonly [place: number, asked: number, qty?: number];
type Way = readonly [from: WarehouseId, to: WarehouseId];
const OUT: Way = [CENTRAL, SHOP];
/** Takes several pages. */
const LONG = Array.from({ length: 25 }, (_, place): Entry => [place + 4, 1 + (place % 5)]);
const LEAST_STOCK = 20;

export function seedDocuments(
  documents: Documents,
  { goods, orders }: Pick<Books, 'goods' | 'orders'>,
  business: Business,
): void {
  // Places in the entries below are indexes into this list, so a change to the filter changes
  // which goods the examples are about.
  const items = goods
    .offeredBy(business)
    .filter(({ kind, shelves }) => kind === 'goods' && (shelves[CENTRAL]?.onHand ?? 0) >= LEAST_STOCK);
  // `LONG` uses the places 4 to 28, so at least 30 items are required. With fewer, no documents
  // are seeded.
  if (items.length <= LONG.length + 4) return;
  const by = at(documents.workers, 1);
  const [first, second] = SUPPLIERS;
  const daysAgo = (days: number) => addDays(new Date(), -days);
  // An entry without a third number leaves `qty` undefined, and `newLine` then takes what was
  // asked: [10, 5] gives 5 of 5, [10, 5, 3] gives 3 of 5.
  const linesOf = (entries: readonly Entry[]) =>
    entries.map(([place, asked, qty]) => newLine(at(items, place), asked, qty));

  function add(
    days: number,
    entries: readonly Entry[],
    more: Pick<Requisition, 'kind' | 'stage'> & Partial<Requisition>,
  ): Requisition {
    // The number is drawn first because the reference is derived from it. `more` is spread last
    // and so wins over the defaults, including the lines made from the entries.
    const number = documents.nextNumber();
    return documents.add(
      newRequisition({
        number,
        referenceId: number % 10_000,
        insertDate: daysAgo(days),
        insertedBy: by.name,
        lines: linesOf(entries),
        ...more,
      }),
    );
  }
  function transfer(days: number, [from, to]: Way, ...entries: Entry[]): Transfer {
    const made = documents.draft(from, to, by.name, daysAgo(days));
    // Replaces the lines of the draft; a call without entries leaves it with none.
    made.sender.lines = linesOf(entries);
    return made;
  }
  function issued(stage: 'waiting' | 'collection' | 'shipping', ...rest: Parameters<typeof transfer>) {
    const made = transfer(...rest);
    made.isApproved = true;
    // Goes through the stages in order and stops after the wanted one, so the history has each
    // step: `collection` gives two changes, to `waiting` and to `collection`. The first is signed
    // by the system, the others by the worker.
    for (const next of ['waiting', 'collection', 'shipping'] as const) {
      enterStage(made.sender, next, next === 'waiting' ? 'سیستم' : by.name, null, made.insertDate);
      if (next === stage) break;
    }
    return made;
  }
  /** Its goods were bought for it the day before, so that the stock is what the catalog says. */
  function onTheWay(bill: string, days: number, ...entries: Entry[]): Transfer {
    const bought = add(days + 1, entries, {
      kind: 'purchaseReceipt',
      stage: 'received',
      to: CENTRAL,
      supplier: first,
    });
    bought.activities.push({ kind: 'receipt', at: bought.insertDate, by });
    // The purchase is booked in before `depart` is called, dated a day earlier than the transfer,
    // so the goods are there to be sent.
    bringIn(goods, bought, bought.insertDate);
    const made = issued('shipping', days, OUT, ...entries);
    // `bill` and `payer` come after the spread and replace those of `transportOf`. This has to
    // happen before `depart`, so that the requisition has its bill when it leaves.
    Object.assign(made.sender.transport, { ...transportOf(made.number), bill, payer: null });
    depart(documents, goods, made.sender, by, made.insertDate);
    return made;
  }

  // Last year too much was bought.
  const [boughtOn, returnedOn] = [daysAgo(DAYS_TO_LAST_YEAR), daysAgo(DAYS_TO_LAST_YEAR - 40)];
  // The 30 bought 447 days ago and the 30 returned 407 days ago cancel out, so up to 60 items get
  // movements on their cards without a change in what they have in total.
  for (const item of items.slice(0, 60)) {
    const deal = { warehouseId: CENTRAL, reference: '612', party: first?.nickName ?? '' };
    goods.move(item, { ...deal, at: boughtOn, qty: 30, kind: KIND_TITLES.purchaseReceipt });
    goods.move(item, { ...deal, at: returnedOn, qty: -30, kind: KIND_TITLES.returnedPurchase });
  }

  // Two transfers that left six days ago; the loop moves their receiving side on to `permanent`
  // and the sending side to `sent`, both dated a day later.
  const arrived = [onTheWay('41207', 6, ...LONG), onTheWay('41209', 6, [9, 4], [12, 2], [15, 1])];
  for (const { receiver, sender } of arrived) {
    if (receiver) enterStage(receiver, 'permanent', by.name, null, daysAgo(5));
    enterStage(sender, 'sent', by.name, null, daysAgo(5));
  }
  // Not part of `arrived`, so both sides stay as `depart` left them.
  onTheWay('4410', 2, [10, 6], [11, 3]);
  // Without a bill of lading, so `isHolding` still counts its goods as lying in the sending
  // warehouse.
  issued('shipping', 2, OUT, [14, 4]);
  // These can be collected together; of the first somebody has found less than was asked for.
  issued('collection', 1, OUT, [10, 5, 3], [13, 4]);
  issued('collection', 1, OUT, [10, 2], [16, 4]);
  issued('collection', 1, OUT, [17, 3]);
  // A part of the stock is being counted: this cannot be raised to what was asked for.
  issued('collection', 1, [SHOP, CENTRAL], [18, 8, 3]);
  issued('waiting', 0, OUT, [19, 4], [20, 3]);
  issued('waiting', 0, [CENTRAL, ARCADE], [21, 6]);
  // Not issued, so these two stay drafts; the second has no lines yet.
  transfer(0, OUT, [22, 5]);
  transfer(0, [CENTRAL, ARCADE]);

  add(
    1,
    [
      [4, 40],
      [5, 12],
    ],
    {
      kind: 'purchaseReceipt',
      stage: 'temporary',
      to: CENTRAL,
      supplier: first,
      transport: newTransport({ bill: '5520', carrier: CARRIERS[0].fullDetailName }),
    },
  );
  // Its bill of lading is still to be told.
  add(2, [[6, 10]], { kind: 'purchaseReceipt', stage: 'permanent', to: CENTRAL, supplier: second });
  add(
    4,
    [
      [7, 8],
      [8, 6],
    ],
    { kind: 'initialStock', stage: 'permanent', to: ARCADE },
  );
  add(1, [[23, 2]], { kind: 'returnedPurchase', stage: 'collection', from: CENTRAL, supplier: first });
  // The latest shipped entry in the seller's list is the one sent back. Without one, the example
  // of a returned sale is left out, which is why it comes last.
  const sale = orders.ofSeller(business).findLast(({ isShipped }) => isShipped);
  if (!sale) return;
  // The entries are empty because `more` brings its own lines: one piece of the first item of that
  // sale.
  add(3, [], {
    kind: 'returnedSale',
    stage: 'shipping',
    returnOf: sale,
    lines: sale.lines.slice(0, 1).map(({ item }) => newLine(item, 1)),
    from: SHOP,
    to: CENTRAL,
    orderHeaderReturnId: idOf(5, 9_000_000 + Number(business.shopId.slice(-12))),
  });
}
