import { step } from '@/core/writes/kinds';
import { orGone } from '../../buying/ownState';
import { fetchOrderState, fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE, WAITING_PROFORMA } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import { confirmBuyerPayment, fetchPaidStanding } from '../payment/api';
import type { PaidStanding } from '../payment/records';
import { agreedOf, buyerConfirmBlockReason, MISSING_IMAGE_MESSAGE } from '../payment/rules';
import { fetchLegacyPayments, submitEditedPayments } from './api';
import type { EditedPaymentRow, LegacyPaymentRow } from './records';
import { correctedByOthers, correctedPayments, holdsEdits, paidDetailsOf } from './rules';

export const PLAN_CHANGED =
  'پرداخت‌های این پیش فاکتور تغییر کرده است. مبلغ‌های تازه را ببینید و دوباره ثبت نهایی را بزنید.';
/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
const MOVED =
  'در این فاصله وضعیت این پیش فاکتور تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';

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
  confirm: step<ProformaPayment, PaidStanding & { state: string | null }, unknown>({
    record: ({ orderHeaderId }) => ['proforma', orderHeaderId],
    async read({ orderHeaderId, shopGradeId }) {
      // An order that its seller has taken back is no longer the buyer's to see.
      const state = await orGone(fetchOrderState(orderHeaderId));
      if (!state) return { state, plan: null, offset: null };
      const standing = WAITING_PROFORMA.has(state)
        ? await fetchPaidStanding(orderHeaderId, shopGradeId, 'buyer')
        : { plan: await fetchPaymentPlan(orderHeaderId, shopGradeId), offset: null };
      return { state, ...standing };
    },
    // What is left open may have been deferred by the confirmation itself.
    isDone: ({ state, plan }, { seen }) => PAID.has(state) && paidDetailsOf(plan) === paidDetailsOf(seen),
    isSeen: ({ state, plan, offset }, { seen }) =>
      WAITING_PROFORMA.has(state) &&
      !buyerConfirmBlockReason(plan, offset) &&
      agreedOf(plan) === agreedOf(seen),
    moved({ state, plan, offset }, { seen }) {
      if (!WAITING_PROFORMA.has(state)) return MOVED;
      const reason = buyerConfirmBlockReason(plan, offset);
      const isAsSeen = agreedOf(plan) === agreedOf(seen);
      return reason && (isAsSeen || reason === MISSING_IMAGE_MESSAGE) ? reason : PLAN_CHANGED;
    },
    send: ({ orderHeaderId, state }) => confirmBuyerPayment(orderHeaderId, state),
  }),

  /** Corrects the payments of a proforma that the seller has sent back. */
  correct: step<Correction, { state: string | null; payments: LegacyPaymentRow[] }, unknown>({
    record: ({ orderHeaderId }) => ['proforma', orderHeaderId, 'olderPayments'],
    async read({ orderHeaderId }) {
      const [state, payments] = await Promise.all([
        orGone(fetchOrderState(orderHeaderId)),
        orGone(fetchLegacyPayments(orderHeaderId)),
      ]);
      return { state, payments: payments ?? [] };
    },
    // Payments that were confirmed as they stood tell nothing: then the order has to have moved on.
    isDone: ({ state, payments }, { seen, rows }) =>
      (PAID.has(state) || rows.some(({ dirty }) => dirty)) && holdsEdits(payments, seen, rows),
    isSeen: ({ state }) => WAITING_PROFORMA.has(state),
    differs: ({ payments }, { seen, rows }) => correctedByOthers(payments, seen, rows),
    moved: () => MOVED,
    send: ({ orderHeaderId, seen, rows }, { payments }) =>
      submitEditedPayments(orderHeaderId, correctedPayments(payments, seen, rows), seen.length > 0),
  }),
};
