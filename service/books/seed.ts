/*
 * Fills the books with orders to start from: what a business has bought, what a seller has written
 * for its customers, and one order that is ready in the warehouse. They are opened through
 * orders.open with ids computed from the shop and dates counted back from now. An order then gets
 * its state either directly or by playing the steps up to it. The three functions share one range
 * of ids per shop, so their counters must stay apart.
 */
import { randomUUID } from 'node:crypto';
import { formatJalaliDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { LegacyPaymentRow } from '../../src/features/sales/proforma/records';
import { CASH_BOX_ID } from '../../src/fixtures/salePayment';
import { amountText } from '../../src/fixtures/values';
import { type Business, idOf } from '../accounts';
import type { Store } from './catalog';
import { SUPPLIERS } from './customers';
import { partOf } from './figures';
import type { Goods } from './goods';
import { newLine, nextState, type Order, RESTRICTED_CAMPAIGN, SALES_CAMPAIGN } from './order';
import type { Orders } from './orders';
import { payableOf, payInEveryWay } from './payments';
import { WAREHOUSES } from './warehouses';

type Seeded = Pick<Orders, 'customers' | 'open' | 'play' | 'allocate'>;

const daysAgo = (days: number) => addDays(new Date(), -days);

/**
 * Purchases count from 1, sales from 51, and the order awaiting its invoice takes 99. A shop whose
 * id ends in 3 thus has 301 to 399. More than 50 purchases or 48 sales would run into ids that are
 * already given.
 */
const ORDERS_OF_BUSINESS = 100;
/** The n-th order that a business finds when it first comes. */
export const seededOrderId = ({ shopId }: Pick<Business, 'shopId'>, n: number) =>
  idOf(5, Number(shopId.slice(-12)) * ORDERS_OF_BUSINESS + n);

/**
 * A place is an index into the items of the store. One that doesn't exist is skipped, so a small
 * store gets fewer lines, perhaps none.
 */
const linesOf = (store: Store, ...entries: [place: number, qty: number][]) =>
  entries.flatMap(([place, qty]) => (store.items[place] ? newLine(store.items[place], qty) : []));

/** Two payments that make up the order; the second lacks its number and its picture. */
function olderPaymentsOf(order: Order): LegacyPaymentRow[] {
  const payable = payableOf(order);
  // The second payment is the remainder and not a share of its own, so the two add up to the
  // payable amount however the first is rounded.
  const first = partOf(payable, 60);
  const row = { paymentDate: formatJalaliDate(order.insertDate), trackingNumber: '', imageName: null };
  return [
    {
      ...row,
      orderPaymentId: randomUUID(),
      title: 'نقدی',
      amount: amountText(first),
      trackingNumber: '448812',
      imageName: 'payments/older.jpg',
    },
    { ...row, orderPaymentId: randomUUID(), title: 'چک یک‌ماهه', amount: amountText(payable - first) },
  ];
}

/** What a business finds when it first comes: baskets, and requests in the states that its screens tell apart. */
export function seedOrders(orders: Seeded, goods: Goods, buyer: Business): void {
  const [store] = goods.storesFor(buyer);
  if (!store) return;
  const campaign = store.masterOwnerId === 'dev-owner' ? SALES_CAMPAIGN : null;
  const lines = (...entries: [place: number, qty: number][]) => linesOf(store, ...entries);
  let count = 0;
  // Ids follow the order of the calls, so a call put in between shifts the ids of those after it.
  // The spread comes last, so that an entry can replace the defaults, as the received order does
  // with its warehouse.
  const add = (days: number, state: string, more: Partial<Order>) => {
    const order = orders.open(buyer, store, {
      orderHeaderId: seededOrderId(buyer, ++count),
      insertDate: daysAgo(days),
      warehouseId: state === ORDER_STATE.draft ? null : WAREHOUSES[0].warehouseId,
      ...more,
    });
    // The order passes through the states one by one. Where nextState gives none, the wanted state
    // is played directly. The loop ends only if play changes the state of the order.
    while (order.state !== state) {
      orders.play(order, nextState(order) ?? state, buyer, null, daysAgo(days));
    }
    return order;
  };
  add(2, ORDER_STATE.financialReview, { title: 'خرید فوری', lines: lines([3, 3]) });
  add(1, ORDER_STATE.draft, { kind: 'service', lines: lines([5, 1]) });
  add(2, ORDER_STATE.draft, {
    title: campaign?.title ?? 'خرید فصل',
    campaign,
    lines: lines([0, 12], [2, 0], [3, 1]),
  });
  add(3, ORDER_STATE.draft, {
    title: 'خرید ماهانه',
    lines: lines([3, 1]),
    isRejected: true,
    editStateBackDesc: 'موجودی کالا کافی نیست.',
  });
  add(4, ORDER_STATE.proformaReceived, { campaign, lines: lines([0, 12], [2, 10]) });
  add(6, ORDER_STATE.purchaseRequest, { lines: lines([3, 1], [1, 4]) });
  const weekly = add(10, ORDER_STATE.invoice, { title: 'خرید هفتگی', lines: lines([3, 2]) });
  payInEveryWay(weekly, CASH_BOX_ID);
  // An order from an external seller holds nothing in the warehouses: the promises skip it, and
  // shipping it moves no goods.
  add(15, ORDER_STATE.invoice, { externalSeller: 'ابزارفروشی محله', lines: lines([3, 5]) });
  add(40, ORDER_STATE.goodsReceived, { warehouseId: null, lines: lines([3, 4]) });

  // Its payments are in the older form, and one of them needs a number and a picture.
  const returned = add(5, ORDER_STATE.proformaReceived, { lines: lines([3, 10]) });
  returned.isRejected = true;
  returned.editStateBackDesc = 'شماره حوالهٔ پرداخت دوم با تصویر آن یکی نیست؛ لطفاً اصلاح کنید.';
  // The payments are computed from the lines and the date of the order, so they can be set only
  // once it is open.
  returned.olderPayments = olderPaymentsOf(returned);
}

/** What a seller has written for its own customers. */
export function seedSales(orders: Seeded, goods: Goods, seller: Business): void {
  const store = goods.storeOf(seller);
  if (!store) return;
  const customers = orders.customers.filter((one) => one.store === store && one.isActive);
  // Without a match the customer stays undefined, and the orders below are opened all the same.
  const person = customers.find(({ business }) => !business);
  const company = customers.find(({ business }) => business);
  const hasCampaigns = store.masterOwnerId === 'dev-owner';
  const lines = (...entries: [place: number, qty: number][]) => linesOf(store, ...entries);
  let count = ORDERS_OF_BUSINESS / 2;
  // Unlike the purchases, these have no buyer account by default and start in their state at once,
  // without playing the steps before it.
  const add = (days: number, more: Partial<Order>) =>
    orders.open(null, store, {
      orderHeaderId: seededOrderId(seller, ++count),
      insertDate: daysAgo(days),
      state: ORDER_STATE.purchaseRequest,
      isFaceToFace: true,
      ...more,
    });
  const walkIn = (fullName: string, tel: string) => ({
    contact: { fullName, tel, address: 'خیابان آزادی، کوچهٔ سوم' },
  });
  const started = add(0, { ...walkIn('ناصر قاسمی', '09350000011'), lines: lines([3, 4], [2, 10]) });
  // Asks for 3 pieces per line where 4 and 10 are ordered. Since allocate gives no more than what
  // is wanted, free and needed, both lines stay partly open.
  for (const line of started.lines) orders.allocate(line, WAREHOUSES[0].warehouseId, 3);
  add(1, {
    customer: person,
    lines: lines([0, 2], [2, 10], [3, 1]),
    campaign: hasCampaigns ? SALES_CAMPAIGN : null,
  });
  add(2, {
    customer: company,
    buyer: company?.business,
    lines: lines([3, 2], [1, 4]),
    campaign: hasCampaigns ? RESTRICTED_CAMPAIGN : null,
  });
  add(3, {
    customer: person,
    lines: lines([4, 6]),
    pull: SUPPLIERS[0] ? { source: SUPPLIERS[0], isProcured: false } : null,
  });
  add(4, { ...walkIn('پریسا کاظمی', '09350000012'), kind: 'service', lines: lines([5, 1]) });
}

/** Sold and paid, but without its invoice: the warehouse has it ready. */
export function seedAwaitingInvoice(orders: Seeded, store: Store, seller: Business): void {
  const customer = orders.customers.find((one) => one.store === store && one.isActive && !one.business);
  const lines = linesOf(store, [10, 2]);
  // A store without an item at place 10 gets no line, and then no order is opened.
  if (!customer || !lines.length) return;
  const order = orders.open(null, store, {
    orderHeaderId: seededOrderId(seller, ORDERS_OF_BUSINESS - 1),
    insertDate: daysAgo(1),
    state: ORDER_STATE.purchaseRequest,
    isFaceToFace: true,
    customer,
    lines,
  });
  // One step leads straight from the request to the collecting, not through nextState as with the
  // purchases.
  orders.play(order, ORDER_STATE.collectingByCounterparty, seller, null, daysAgo(1));
}
