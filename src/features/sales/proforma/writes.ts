import { step } from '@/core/writes/kinds';
import { fetchOrderState, fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import { confirmBuyerPayment, createPaymentHeader } from '../payment/api';
import { agreedOf, hasMissingImage, MISSING_IMAGE_MESSAGE } from '../payment/rules';
import { fetchLegacyPayments, submitEditedPayments } from './api';
import type { EditedPaymentRow, LegacyPaymentRow } from './records';
import { correctedByOthers, correctedPayments, holdsEdits, paidDetailsOf } from './rules';

export const PLAN_CHANGED =
  'پرداخت‌های این پیش فاکتور تغییر کرده است. مبلغ‌های تازه را ببینید و دوباره ثبت نهایی را بزنید.';
/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
const MOVED =
  'در این فاصله وضعیت این پیش فاکتور تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';

/** The state in which the buyer pays, as the two sides name it. */
const WAITING: ReadonlySet<string | null> = new Set([ORDER_STATE.proformaReceived, ORDER_STATE.proforma]);
/** A paid order goes on: its payment notice is confirmed, its goods are collected, it is invoiced. */
const PAID: ReadonlySet<string | null> = new Set([
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collecting,
  ORDER_STATE.collectingByCounterparty,
  ORDER_STATE.invoice,
  ORDER_STATE.goodsReceived,
]);

type ProformaPayment = {
  orderHeaderId: string;
  shopGradeId: string | null;
  state: string | null;
  /** The plan that the buyer has seen and agrees to. */
  seen: PaymentPlan | null;
};

type Correction = {
  orderHeaderId: string;
  /** As they stood when the buyer began. */
  seen: readonly LegacyPaymentRow[];
  rows: readonly EditedPaymentRow[];
};

export const proformaWrites = {
  /** Hands the payments of a proforma to the seller, if they are still those that the buyer has seen. */
  confirm: step<ProformaPayment, { state: string | null; plan: PaymentPlan | null }, unknown>({
    record: ({ orderHeaderId }) => ['buyerPayment', orderHeaderId],
    async read({ orderHeaderId, shopGradeId }) {
      const state = await fetchOrderState(orderHeaderId);
      const plan = WAITING.has(state)
        ? await createPaymentHeader(orderHeaderId, null, shopGradeId, 'buyer')
        : await fetchPaymentPlan(orderHeaderId, shopGradeId);
      return { state, plan };
    },
    // What is left open may have been deferred by the confirmation itself.
    isDone: ({ state, plan }, { seen }) => PAID.has(state) && paidDetailsOf(plan) === paidDetailsOf(seen),
    isSeen: ({ state, plan }, { seen }) =>
      WAITING.has(state) && !hasMissingImage(plan) && agreedOf(plan) === agreedOf(seen),
    moved({ state, plan }) {
      if (!WAITING.has(state)) return MOVED;
      return hasMissingImage(plan) ? MISSING_IMAGE_MESSAGE : PLAN_CHANGED;
    },
    send: ({ orderHeaderId, state }) => confirmBuyerPayment(orderHeaderId, state),
  }),

  /** Corrects the payments of a proforma that the seller has sent back. */
  correct: step<Correction, { state: string | null; payments: LegacyPaymentRow[] }, unknown>({
    record: ({ orderHeaderId }) => ['olderPayments', orderHeaderId],
    async read({ orderHeaderId }) {
      const [state, payments] = await Promise.all([
        fetchOrderState(orderHeaderId),
        fetchLegacyPayments(orderHeaderId),
      ]);
      return { state, payments };
    },
    // Payments that were confirmed as they stood tell nothing: then the order has to have moved on.
    isDone: ({ state, payments }, { seen, rows }) =>
      (PAID.has(state) || rows.some(({ dirty }) => dirty)) && holdsEdits(payments, seen, rows),
    isSeen: ({ state }) => WAITING.has(state),
    differs: ({ payments }, { seen, rows }) => correctedByOthers(payments, seen, rows),
    moved: () => MOVED,
    send: ({ orderHeaderId, seen, rows }, { payments }) =>
      submitEditedPayments(orderHeaderId, correctedPayments(payments, seen, rows), seen.length > 0),
  }),
};
