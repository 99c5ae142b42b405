import { step } from '@/core/writes/kinds';
import { unlessRefused } from '@/core/writes/write';
import { fetchListedState, orGone } from '../../buying/ownState';
import { fetchOrderState } from '../../orders/api';
import { ORDER_STATE, PAID_STATES, WAITING_PROFORMA } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import { confirmBuyerPayment, createPaymentHeader, fetchPaidStanding } from '../payment/api';
import type { PaidStanding } from '../payment/records';
import { buyerConfirmBlockReason, detailsOf, paymentRow, planFacts } from '../payment/rules';
import { fetchLegacyPayments, fetchProformaList, submitEditedPayments } from './api';
import type { Corrections, LegacyPaymentRow } from './records';
import { correctedPayments, holdsCorrections, legacyFacts } from './rules';

/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
const MOVED =
  'در این فاصله وضعیت این پیش فاکتور تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';

/**
 * Where a proforma stands by now; null once it is gone. Its header says it at once, but not to every buyer, and some
 * tell the state of another record: only that it waits or is paid is taken from there, all else from the buyer's lists.
 */
async function fetchProformaState(orderHeaderId: string): Promise<string | null> {
  const state = (await unlessRefused(fetchOrderState(orderHeaderId))) ?? null;
  if (WAITING_PROFORMA.has(state) || PAID_STATES.has(state)) return state;
  const proformas = await Promise.all(
    [false, true].map((isRejected) => unlessRefused(fetchProformaList(isRejected))),
  );
  const isWaiting = proformas.flat().some((row) => row?.orderHeaderId === orderHeaderId);
  return isWaiting ? ORDER_STATE.proforma : fetchListedState(orderHeaderId);
}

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
      const state = await fetchProformaState(orderHeaderId);
      if (WAITING_PROFORMA.has(state)) {
        return { state, ...(await fetchPaidStanding(orderHeaderId, shopGradeId, 'buyer')) };
      }
      const plan = PAID_STATES.has(state)
        ? await unlessRefused(createPaymentHeader(orderHeaderId, null, shopGradeId, 'buyer'))
        : null;
      return { state, plan: plan ?? null, offset: null };
    },
    seen: ({ seen }) => planFacts(seen),
    // What was left open may have been deferred by the confirmation itself.
    facts({ state, plan }) {
      if (!plan) return {};
      return PAID_STATES.has(state) ? { پرداخت: detailsOf(plan).map(paymentRow) } : planFacts(plan);
    },
    isDone: ({ state }) => PAID_STATES.has(state),
    canStart: ({ state, plan, offset }) =>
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
        fetchProformaState(orderHeaderId),
        orGone(fetchLegacyPayments(orderHeaderId)),
      ]);
      return { state, payments: payments ?? [] };
    },
    seen: ({ seen }) => legacyFacts(seen),
    facts: ({ payments }, { seen, typed }) => legacyFacts(payments, seen, typed),
    // What stood there before says nothing, as a picture that is stored when it is uploaded: then the order has to have
    // moved on.
    isDone: ({ state, payments }, { typed }, lost) =>
      holdsCorrections(payments, typed) &&
      (PAID_STATES.has(state) || (!!lost?.before && !holdsCorrections(lost.before.payments, typed))),
    canStart: ({ state }) => WAITING_PROFORMA.has(state),
    moved: () => MOVED,
    send: ({ orderHeaderId, seen, typed }, { payments }) =>
      submitEditedPayments(orderHeaderId, correctedPayments(payments, seen, typed), seen.length > 0),
  }),
};
