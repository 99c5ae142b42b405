/** Which orders may be paid, and what amount is accepted: every way to pay passes here. */
import { randomUUID } from 'node:crypto';
import { formatRial } from '../../../src/design/format/money';
import { ORDER_STATE } from '../../../src/features/orders/orderState';
import { businessOf } from '../../access';
import { booksOf } from '../../books';
import { type Order, sellerStateOf } from '../../books/order';
import { detailsOf, dueRowsOf, type PaidDetail, standingOf } from '../../books/payments';
import { no, ok, refusal } from '../../replies';
import type { Asked } from '../../requests';

const LOCKED = 'رسید این سفارش تایید شده است؛ پرداخت‌های آن تغییر نمی‌کند.';

/**
 * Looks among the purchases first and then among the sales, so both sides of an order reach it
 * here. The business can be passed in for calls that act for someone other than the one asking.
 */
export function orderOf(c: Asked, id: unknown, by = businessOf(c)): Order | undefined {
  const { orders } = booksOf(c);
  return orders.findBought(id, by) ?? orders.findSold(id, by);
}

export function knownOrderOf(c: Asked, id: unknown, by = businessOf(c)): Order {
  const order = orderOf(c, id, by);
  if (!order) throw refusal(404);
  return order;
}

/**
 * The two sides pay at different moments: the buyer once the proforma is received, by order.state,
 * and the seller while the sale is a proforma in the seller's own view of the state.
 */
export function payableOrderOf(c: Asked, id: unknown, by = businessOf(c)): Order {
  const order = knownOrderOf(c, id, by);
  const isOpen = booksOf(c).orders.isBuyers(order, by)
    ? order.state === ORDER_STATE.proformaReceived
    : sellerStateOf(order) === ORDER_STATE.proforma;
  // A confirmed receipt gets its own message, since it explains why the order is closed.
  if (!isOpen) throw no(order.isNoticeConfirmed ? LOCKED : 'این سفارش در مرحلهٔ پرداخت نیست.');
  return order;
}

/**
 * Returns the order so that it can wrap payableOrderOf in one expression.
 */
export function unconfirmed(order: Order): Order {
  if (order.isNoticeConfirmed) throw no(LOCKED);
  return order;
}

/** A row of a plan, with what may still be paid on it. */
export function rowOf(c: Asked, id: unknown, by = businessOf(c)) {
  // The search covers orders of any business; payableOrderOf below decides whether this one may
  // touch the order that was found.
  const found = booksOf(c).orders.findWhere(
    ({ payments }) => !!payments?.rows.some((one) => one.orderPaymentId === id),
  );
  const order = payableOrderOf(c, found?.orderHeaderId, by);
  const row = order.payments?.rows.find((one) => one.orderPaymentId === id);
  const remain = dueRowsOf(order).find((one) => one.orderPaymentId === id)?.remain ?? 0;
  if (!row) throw refusal(404);
  // Credit is taken off rows without a period only. With 900 remaining and a credit of 200, such a
  // row has 700 open, while a row with a period keeps 900.
  return { order, row, open: remain - (row.period ? 0 : standingOf(order).credit) };
}

/** One payment on a row. */
export function detailOf(c: Asked, id: unknown) {
  // Finds the order by the payment's id alone, then applies the same access and state rules as
  // rowOf.
  const found = booksOf(c).orders.findWhere((order) => detailsOf(order).some((one) => one.paymentId === id));
  const order = payableOrderOf(c, found?.orderHeaderId);
  const row = order.payments?.rows.find(({ details }) => details.some((one) => one.paymentId === id));
  const detail = row?.details.find((one) => one.paymentId === id);
  if (!row || !detail) throw refusal(404);
  return { order, row, detail };
}

/**
 * Numeric text is accepted, so "500" gives 500. Zero, fractions, negative numbers and anything
 * beyond the safe integers are refused.
 */
export function paidAmount(value: unknown): number {
  const amount = Number(value);
  if (!Number.isSafeInteger(amount) || amount <= 0) throw no('مبلغ پرداخت درست نیست.');
  return amount;
}

/** Books a payment on a row. */
export function pay(
  c: Asked,
  rowId: unknown,
  value: unknown,
  detail: Partial<Omit<PaidDetail, 'amount'>>,
  by = businessOf(c),
): Response {
  // The open amount is worked out anew on each call, so payments booked earlier are counted.
  const { row, open } = rowOf(c, rowId, by);
  const amount = paidAmount(value);
  if (amount > open) {
    throw no(`مبلغ از ماندهٔ پرداخت (${formatRial(open, { mode: 'full' }).text}) بیشتر است.`);
  }
  // The amount stands last so that nothing in detail can replace the checked one; imageName is
  // only a default.
  row.details.push({ paymentId: randomUUID(), imageName: null, ...detail, amount });
  return ok();
}
