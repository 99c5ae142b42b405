/** What the sellers had sold when a service starts: a year of invoices, paid in every way, some of them open. */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { minOrderQtyOf } from '../../src/features/buying/quantity/orderUnits';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { BANKS } from '../../src/fixtures/bankDefinitions';
import { CASH_BOX_ID } from '../../src/fixtures/salePayment';
import { at } from '../../src/fixtures/values';
import { idOf } from '../accounts';
import type { Store } from './catalog';
import { type Customer, salespersonOf } from './customers';
import type { Goods } from './goods';
import { newLine, noteChange, type Order, receiptIdOf } from './order';
import type { Orders } from './orders';
import {
  bankAccountIdOf,
  CASH_TERM,
  MAIN_ACCOUNT,
  newPayments,
  type PaidDetail,
  payableOf,
} from './payments';
import { WAREHOUSES } from './warehouses';

type Seeded = Pick<Orders, 'customers' | 'open' | 'ship'>;

/** Of the businesses that trade here these have bought before, by their codes. */
const BUSINESSES = [1002, 1003];
/** Buys so often that its account is a long one. */
const REGULAR = { detailCode: 1002, sales: 26, days: 9 };
const DAYS_BETWEEN = 55;
/** What is older has been paid. */
const OPEN_DAYS = 100;
const [CENTRAL] = WAREHOUSES;

/** The n-th past sale to a customer, the latest first. */
export const pastSaleIdOf = ({ shopNetworkId }: Pick<Customer, 'shopNetworkId'>, n: number) =>
  idOf(5, 1_000_000 + Number(shopNetworkId.slice(-12)) * 100 + n);

/**
 * Picked by customer code plus sale number, so successive sales of one customer are paid in
 * different ways.
 */
const WAYS = ['voucher', 'pos', 'cash', 'cheque', 'credit'] as const;

/** What has become of a cheque, before its day and after it. */
const OPEN_OUTCOMES = [null, null, 'atBank', null, 'endorsed'] as const;
const PAST_OUTCOMES = ['returned', 'collected', 'collected', 'collected', 'collected'] as const;

/**
 * Settles the order with a single payment over the full amount, except for recent credit sales.
 * The lines must already be on the order, since the amount comes from them.
 */
function pay(order: Order, way: (typeof WAYS)[number], age: number): void {
  const amount = payableOf(order);
  const payments = newPayments(CASH_TERM);
  order.payments = payments;
  const [row] = payments.rows;
  if (!row) return;
  // The payment id is the order's with its first 8 characters replaced. That is unique only while
  // an order has no more than one such detail.
  const detail = (more: Partial<PaidDetail>) =>
    row.details.push({
      paymentId: `dddddddd${order.orderHeaderId.slice(8)}`,
      amount,
      imageName: 'payments/slip.jpg',
      ...more,
    });
  const { number, insertDate } = order;
  if (way === 'cash') payments.cashBox = { amount, receiptCashDetailId: CASH_BOX_ID };
  else if (way === 'pos') detail({ paymentType: 'pos', trackingNumber: String(500_000 + number) });
  else if (way === 'cheque') {
    // Decides which list the outcome comes from: a cheque for a sale 40 days ago is due in 20 days
    // and still open, one for a sale 119 days ago is past its day.
    const due = addDays(insertDate, 60);
    detail({
      paymentType: 'cheque',
      chequeSeries: 'ب/۰۷',
      chequeSerial: String(610_000 + number),
      chequeSayadi: `25510000${String(number).padStart(8, '0')}`,
      chequeDateTime: `${toServerDate(due)}T00:00:00`,
      chequeOutcome: at(due < new Date() ? PAST_OUTCOMES : OPEN_OUTCOMES, number),
      bankNameId: BANKS[0]?.bankNameId,
      branchName: 'مرکزی',
      branchCode: '101',
    });
  } else if (way === 'credit' && age <= OPEN_DAYS) {
    // No payment detail is added, so the amount stays owed. Sales between 30 and 100 days old are
    // thus past their due date.
    row.dueDate = `${toServerDate(addDays(insertDate, 30))}T00:00:00`;
  } else {
    // Also takes credit sales older than `OPEN_DAYS`, which then count as paid by voucher.
    detail({
      paymentType: 'voucher',
      voucherDesc: String(770_000 + number),
      accountId: bankAccountIdOf(order.store.sellerShopId ?? '', MAIN_ACCOUNT),
    });
  }
}

export function seedPastSales(orders: Seeded, goods: Goods, store: Store): void {
  // Goods without a price are left out, as a past invoice needs one. A store with nothing to offer
  // gets no history.
  const offered = store.items.filter(({ kind, price }) => kind === 'goods' && price).slice(0, 60);
  if (!offered.length) return;

  function sell(customer: Customer, n: number, age: number): void {
    const { detailCode, business, shopName, mobileNumber, address } = customer;
    const now = new Date();
    // `setHours` returns a number of milliseconds, which `Math.min` below can compare with the
    // present. Sales fall between 8:00 and 11:59.
    const inTheMorning = addDays(now, -age).setHours(8 + (n % 4), (detailCode * 7) % 60);
    // Before the shop opens, today's sales are from just now: nothing is newer than what somebody does next.
    const insertDate = new Date(Math.min(inTheMorning, Number(now)));
    // One to three lines. The step of 11 puts them on different items when 60 are on offer.
    const lines = Array.from({ length: 1 + ((detailCode + n) % 3) }, (_, place) => {
      const item = at(offered, detailCode * 3 + n * 5 + place * 11);
      const line = newLine(item, minOrderQtyOf(item) * (1 + ((detailCode + n + place) % 2)));
      // It had come in for this sale, so that the stock is what the catalog says.
      const { warehouseId } = CENTRAL;
      // Dated a day before the sale, so that the pieces arrive before they leave.
      const came = { at: addDays(insertDate, -1), kind: 'رسید خرید', reference: String(800 + n), party: '' };
      goods.move(item, { ...came, warehouseId, qty: line.qty });
      // The price is fixed on the line, so a later change of the item's price leaves this invoice
      // as it was.
      return { ...line, unitPrice: item.price ?? 0, allocation: { [warehouseId]: line.qty } };
    });
    const order = orders.open(business, store, {
      orderHeaderId: pastSaleIdOf(customer, n),
      customer,
      contact: { fullName: shopName, tel: mobileNumber, address },
      isFaceToFace: true,
      state: ORDER_STATE.invoice,
      insertDate,
      sentDate: insertDate,
      invoicedAt: insertDate,
      warehouseId: CENTRAL.warehouseId,
      lines,
      appliedCredit: 0,
      isNoticeConfirmed: true,
    });
    // Needs the opened order, as the receipt id is made from it.
    order.noticeReceiptId = receiptIdOf(order);
    noteChange(order, ORDER_STATE.proformaReceived, ORDER_STATE.invoice, salespersonOf(customer), insertDate);
    pay(order, at(WAYS, detailCode + n), age);
    orders.ship(order, true, insertDate);
  }

  for (const customer of orders.customers) {
    const { detailCode, business, isActive } = customer;
    // Compares objects, not ids: `store` must be the very one the customers were created with.
    if (customer.store !== store || !isActive) continue;
    // Codes start anew in each store, so each store that has goods to offer can have its own
    // regular.
    const isRegular = detailCode === REGULAR.detailCode;
    if (business && !BUSINESSES.includes(detailCode)) continue;
    const sales = isRegular ? REGULAR.sales : 1 + (detailCode % 4);
    // Must stay below 100 sales, because `pastSaleIdOf` leaves two digits for `n` and ids would
    // run into the next customer's.
    for (let n = 0; n < sales; n++) {
      // Ages in days, growing with `n`. The regular bought 3, 12, 21 and up to 228 days ago; a
      // customer with code 2007 has four sales, 9, 64, 119 and 174 days old.
      sell(customer, n, isRegular ? 3 + n * REGULAR.days : ((detailCode * 7) % 40) + n * DAYS_BETWEEN);
    }
  }
}
