/** The plan of a payment: its terms, and what is put off. */
import { toServerDate } from '../../../src/design/format/dates';
import { addDays } from '../../../src/design/format/jalali';
import { booksOf } from '../../books';
import {
  hasPayments,
  NESIEH_MAX_DAYS,
  newPayments,
  onlyOnline,
  PAYMENT_TERMS,
  planOf,
} from '../../books/payments';
import { no, ok } from '../../replies';
import { type Asked, readBody } from '../../requests';
import { gradeOf } from '../rows';
import { knownOrderOf, paidAmount, payableOrderOf, rowOf, unconfirmed } from './acceptance';

/**
 * The grade is named only for a face-to-face request on an order that has a customer; otherwise it
 * is null.
 */
export async function listTerms(c: Asked) {
  const { orderHeaderId, isFaceToFace } = await readBody(c);
  const { customer } = knownOrderOf(c, orderHeaderId);
  return ok(
    PAYMENT_TERMS.map(({ paymentTermId, description }) => ({
      paymentTermId,
      description,
      shopGradeName: isFaceToFace && customer ? gradeOf(customer).name : null,
    })),
  );
}

/** Gives the plan, by other terms when some are named. */
export async function chooseTerms(c: Asked) {
  const { orderHeaderId, paymentTermId } = await readBody(c);
  const order = knownOrderOf(c, orderHeaderId);
  // Without a term, or with the one already in use, the plan is only read, so this works in states
  // where payment is closed.
  if (paymentTermId && paymentTermId !== order.payments?.term.paymentTermId) {
    const chosen = PAYMENT_TERMS.find((one) => one.paymentTermId === paymentTermId);
    if (!chosen) throw no('این روش پرداخت پیدا نشد.');
    // Changing terms replaces the whole plan, so the order must be payable, its receipt
    // unconfirmed and its payments removed first.
    if (hasPayments(unconfirmed(payableOrderOf(c, orderHeaderId)))) {
      throw no('برای تغییر روش پرداخت، ابتدا پرداخت‌های ثبت‌شده را حذف کنید.');
    }
    order.payments = newPayments(chosen);
  }
  return ok(planOf(order));
}

export function removeAll(c: Asked) {
  // Both checks run before the plan is touched, so a refusal leaves it whole.
  const order = unconfirmed(payableOrderOf(c, c.req.param('id')));
  order.payments = onlyOnline(order.payments);
  return ok();
}

/** Puts off what is open on a row; without a day it is due at once again. */
export async function defer(c: Asked) {
  const { orderPaymentTermId, dueDate, dueAmount } = await readBody(c);
  const { order, row, open } = rowOf(c, orderPaymentTermId);
  // Applies to clearing the day as well as to setting one.
  unconfirmed(order);
  if (!dueDate) {
    row.dueDate = null;
    return ok();
  }
  if (!order.customer || order.pull) throw no('برای این مشتری نسیه مجاز نیست.');
  // A row is put off as a whole: with 700 open, only 700 is accepted.
  if (paidAmount(dueAmount) !== open) throw no('مبلغ نسیه با ماندهٔ پرداخت برابر نیست.');
  // Keeps the date part of the text. The days are compared as strings, which works only while
  // toServerDate writes them in the same year-first layout.
  const day = String(dueDate).slice(0, 10);
  const today = new Date();
  const isInTime = day >= toServerDate(today) && day <= toServerDate(addDays(today, NESIEH_MAX_DAYS));
  // A row with a period is free of this limit on days.
  if (!row.period && !isInTime) throw no(`مهلت نسیه حداکثر ${NESIEH_MAX_DAYS} روز است.`);
  const before = row.dueDate;
  // The day is set before the credit is asked, so that reasonAgainst judges the order with this
  // row put off. A refusal puts the former day back.
  row.dueDate = String(dueDate);
  const reason = booksOf(c).credits.reasonAgainst(order);
  if (reason) {
    row.dueDate = before;
    throw no(reason);
  }
  return ok();
}
