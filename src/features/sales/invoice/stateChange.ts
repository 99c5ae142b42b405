import { ApiError } from '@/core/http/envelope';
import { markShown } from '@/core/writes/failures';
import { step } from '@/core/writes/kinds';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import type { PaymentPlan } from '../../orders/payments';
import { fetchPaidStanding } from '../payment/api';
import type { PaidStanding } from '../payment/records';
import {
  agreedOf,
  confirmBlockReason,
  hasUnseenPayments,
  isPaidAlike,
  paidSumOf,
  planInWords,
  rialText,
} from '../payment/rules';
import { changeState, fetchInvoiceHeader, fetchInvoiceLines } from './api';
import { changedRowsOf } from './lines/changedRows';
import type { InvoiceLine } from './records';

/** A sale that is registered, taken back or deleted, with what the user saw of it and agrees to. */
export type StateChange = {
  /** Its `currentState` is the state that they saw. */
  body: OrderStateChangeBody;
  /** The lines that are deleted with it. */
  lines?: readonly InvoiceLine[];
  /** Asked about where money may have been taken. The plan is the one that the user saw last, if any. */
  payment?: { plan: PaymentPlan | null; shopGradeId: string | null | undefined };
};

type Standing = {
  orderState: string | null | undefined;
  lines?: readonly InvoiceLine[];
  /** Absent where the service doesn't tell it. */
  payment?: PaidStanding;
};

/** The states of a sale that is registered; the goods may have been received by the time that one looks. */
export const REGISTERED: readonly string[] = [ORDER_STATE.invoice, ORDER_STATE.goodsReceived];

/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
export const MOVED =
  'در این فاصله وضعیت این سفارش تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';
const LINES_CHANGED = (rows: string) =>
  `در این فاصله ${rows} تغییر کرده است. اگر باز هم می‌خواهید حذف شود، دوباره بزنید.`;
const HAS_PAYMENTS = (amount: string) =>
  `برای این سفارش ${amount} پرداخت ثبت شده است. اگر با این حال ادامه می‌دهید، دوباره بزنید.`;
const PAYMENT_CHANGED = (plan: string) =>
  `در این فاصله مبلغ یا پرداخت‌های این فاکتور تغییر کرده است. اکنون: ${plan}. اگر درست است، دوباره بزنید.`;
const PAYMENT_OPEN = (reason: string) => `در این فاصله پرداخت‌های این فاکتور تغییر کرده است. ${reason}`;

const isRegistration = ({ stateForward, doCancel }: OrderStateChangeBody) => !!stateForward && !doCancel;

function targetsOf(body: OrderStateChangeBody): readonly string[] {
  if (body.doCancel) return [ORDER_STATE.canceled, ORDER_STATE.invoiceCanceled];
  return isRegistration(body) ? REGISTERED : [ORDER_STATE.draft];
}

const isWhereSeen = (orderState: Standing['orderState'], { currentState }: OrderStateChangeBody) =>
  !currentState || orderState === currentState;

async function readStanding({ body, lines, payment }: StateChange): Promise<Standing> {
  const { orderHeaderId } = body;
  const { orderState } = await fetchInvoiceHeader(orderHeaderId);
  const isOpen = isWhereSeen(orderState, body);
  const paid = () =>
    fetchPaidStanding(orderHeaderId, payment?.shopGradeId).catch((error) => {
      // Nothing is registered unseen. Elsewhere an order may have no plan to tell of.
      if ((isOpen && isRegistration(body)) || !(error instanceof ApiError) || error.isRetryable) throw error;
      markShown(error);
      return undefined;
    });
  return {
    orderState,
    lines: lines && isOpen ? (await fetchInvoiceLines(orderHeaderId)).rows : undefined,
    payment: payment && (isOpen || isRegistration(body)) ? await paid() : undefined,
  };
}

/** Why it can't be registered any more as it is paid by now. */
const openReasonOf = ({ payment }: Standing, { body }: StateChange) =>
  isRegistration(body) && payment ? confirmBlockReason(payment.plan, payment.offset) : null;

function differenceOf(now: Standing, { body, lines, payment }: StateChange): string | null {
  const rows = lines && now.lines && changedRowsOf(now.lines, lines);
  if (rows) return LINES_CHANGED(rows);
  if (!payment || !now.payment) return null;
  const { plan } = now.payment;
  if (isRegistration(body)) {
    return agreedOf(plan) === agreedOf(payment.plan) ? null : PAYMENT_CHANGED(planInWords(plan));
  }
  return hasUnseenPayments(plan, payment.plan) ? HAS_PAYMENTS(rialText(paidSumOf(plan))) : null;
}

export const changeSaleState = step<StateChange, Standing, void>({
  record: ({ body }) => ['invoice', body.orderHeaderId],
  read: readStanding,
  isDone({ orderState, payment }, { body, payment: seen }, agreed) {
    if (!targetsOf(body).includes(orderState ?? '')) return false;
    // A colleague may have registered it for another sum.
    if (!isRegistration(body) || !payment || !seen) return true;
    return [seen, agreed?.payment].some((known) => !!known && isPaidAlike(payment.plan, known.plan));
  },
  isSeen: (now, change) => isWhereSeen(now.orderState, change.body) && !openReasonOf(now, change),
  moved(now, change) {
    const reason = isWhereSeen(now.orderState, change.body) && openReasonOf(now, change);
    return reason ? PAYMENT_OPEN(reason) : MOVED;
  },
  differs: differenceOf,
  send: ({ body }) => changeState(body),
});
