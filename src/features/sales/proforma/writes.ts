import { step } from '@/core/writes/kinds';
import { orGone } from '../../buying/ownState';
import { fetchOrderState, fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE, WAITING_PROFORMA } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import { confirmBuyerPayment, fetchPaidStanding } from '../payment/api';
import type { PaidStanding } from '../payment/records';
import { buyerConfirmBlockReason, detailsOf, paymentRow, planFacts } from '../payment/rules';
import { fetchLegacyPayments, submitEditedPayments } from './api';
import type { Corrections, LegacyPaymentRow } from './records';
import { correctedPayments, holdsCorrections, legacyFacts } from './rules';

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
  typed: Corrections;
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
    seen: ({ seen }) => planFacts(seen),
    // What was left open may have been deferred by the confirmation itself.
    facts: ({ state, plan }) =>
      PAID.has(state) ? { پرداخت: detailsOf(plan).map(paymentRow) } : planFacts(plan),
    isDone: ({ state }) => PAID.has(state),
    isSeen: ({ state, plan, offset }) =>
      WAITING_PROFORMA.has(state) && !buyerConfirmBlockReason(plan, offset),
    moved: ({ state, plan, offset }) =>
      (WAITING_PROFORMA.has(state) && buyerConfirmBlockReason(plan, offset)) || MOVED,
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
    seen: ({ seen }) => legacyFacts(seen),
    facts: ({ payments }, { seen, typed }) => legacyFacts(payments, seen, typed),
    // Payments that were confirmed as they stood tell nothing: then the order has to have moved on.
    isDone: ({ state, payments }, { seen, typed }) =>
      holdsCorrections(payments, typed) && (PAID.has(state) || !holdsCorrections(seen, typed)),
    isSeen: ({ state }) => WAITING_PROFORMA.has(state),
    moved: () => MOVED,
    send: ({ orderHeaderId, seen, typed }, { payments }) =>
      submitEditedPayments(orderHeaderId, correctedPayments(payments, seen, typed), seen.length > 0),
  }),
};
