import { type Facts, factsOfFigures } from '@/core/writes/facts';
import { change, type Edit, step } from '@/core/writes/kinds';
import { fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE, WAITING_PROFORMA } from '../../orders/orderState';
import { fetchBasketHeader, fetchBaskets } from '../baskets/api';
import { fetchOwnState } from '../ownState';
import { type NoticeLine, noticeLinesOf, revisionBody } from './actions';
import {
  confirmPaymentNotice,
  fetchAllBuyerTracking,
  fetchPurchaseTracking,
  requestRevision,
  setMirrorWarehouse,
} from './api';
import type { TrackingRow } from './records';
import { mergeTrackingRows, orderStateOf } from './rows';
import { figuresOf, paymentTextsOf } from './shownFacts';

/** Also where an earlier try of one's own was carried out and the request has gone on since. */
const MOVED = 'در این فاصله وضعیت این درخواست تغییر کرده است. وضعیت تازه را ببینید.';
const REVISED = 'این درخواست در این فاصله با دلیل دیگری برای اصلاح برگشته است و در فهرست سبدهاست.';

type PaymentNotice = {
  row: TrackingRow;
  receiptId: string;
  /** The payments that the user has seen and agrees to. */
  seen: readonly NoticeLine[];
};

const paymentFacts = (lines: readonly NoticeLine[]): Facts => ({
  پرداخت: lines.map((line) => {
    const { name, amount, details } = paymentTextsOf(line);
    return { id: line.key, name, value: [amount, details].filter(Boolean).join(' · ') };
  }),
});
const requestFacts = (row: TrackingRow) => factsOfFigures(figuresOf(row));

/** Whether a request stands where its row says. A row without a state is one whose payment notice waits. */
function standsAs(row: TrackingRow, state: string | null): boolean {
  const seen = orderStateOf(row) || ORDER_STATE.financialReview;
  return state === seen || (WAITING_PROFORMA.has(state) && WAITING_PROFORMA.has(seen));
}

export type Revision = { row: TrackingRow; reason: string };
/** `reason` is why the request became a draft again; until then `row` is what its card shows. */
type Revised = { state: string | null; reason?: string | null; row?: TrackingRow };

/** From the list in which the user saw the request. */
async function readRow(seen: TrackingRow): Promise<TrackingRow> {
  const rows =
    seen.inPurchaseList && !seen.inBuyerList
      ? mergeTrackingRows(await fetchPurchaseTracking({ fromDate: '', toDate: '' }), [])
      : await fetchAllBuyerTracking();
  return { ...seen, ...rows.find(({ orderHeaderId }) => orderHeaderId === seen.orderHeaderId) };
}

type MirrorWarehouse = Edit<{ warehouseId: string | null }> & {
  orderHeaderId: string;
  choices: readonly { value: string; label: string }[];
};
type ReceivingWarehouse = { warehouseId: string | null; name?: string };

export const trackingWrites = {
  confirmNotice: step<PaymentNotice, { state: string | null; payments: NoticeLine[] }, unknown>({
    record: ({ row, receiptId }) => ['proforma', row.orderHeaderId, 'request', 'notice', receiptId],
    async read({ row: { orderHeaderId, ownerGradeId } }) {
      const [state, plan] = await Promise.all([
        fetchOwnState(orderHeaderId),
        fetchPaymentPlan(orderHeaderId, ownerGradeId ?? ''),
      ]);
      return { state, payments: noticeLinesOf(plan) };
    },
    seen: ({ seen }) => paymentFacts(seen),
    facts: ({ payments }) => paymentFacts(payments),
    isDone: ({ state }) => state === ORDER_STATE.awaitingSellerFinancialApproval,
    isSeen: ({ state }, { row }) => standsAs(row, state),
    moved: () => MOVED,
    send: ({ receiptId }) => confirmPaymentNotice(receiptId),
  }),

  setWarehouse: change<MirrorWarehouse, { warehouseId: string | null }, ReceivingWarehouse, unknown>({
    record: ({ orderHeaderId }) => ['proforma', orderHeaderId, 'request', 'warehouse'],
    async read({ orderHeaderId, choices }) {
      const { warehouseId = null } = await fetchBasketHeader(orderHeaderId);
      return { warehouseId, name: choices.find(({ value }) => value === warehouseId)?.label };
    },
    valuesOf: ({ warehouseId }) => ({ warehouseId }),
    names: { warehouseId: 'انبار دریافت' },
    textOf: (_, __, { name }) => name,
    send: ({ warehouseId }, { orderHeaderId }) =>
      setMirrorWarehouse({ orderHeaderId, warehouseId: warehouseId ?? '' }),
  }),

  revise: step<Revision, Revised, { hadMessage: boolean }>({
    record: ({ row }) => ['proforma', row.orderHeaderId, 'request'],
    async read({ row }) {
      const { orderHeaderId } = row;
      const state = await fetchOwnState(orderHeaderId);
      if (state !== ORDER_STATE.draft) return { state, row: await readRow(row) };
      const drafts = await Promise.all([fetchBaskets('goods'), fetchBaskets('service')]);
      const draft = drafts.flat().find((basket) => basket.orderHeaderId === orderHeaderId);
      return { state, reason: draft?.editStateBackDesc?.trim() };
    },
    // A proforma may have been issued anew since: the user gives up what it offers.
    seen: ({ row }) => requestFacts(row),
    facts: ({ row }) => (row ? requestFacts(row) : {}),
    // A colleague may have taken it back too, for a reason of their own.
    isDone: ({ state, reason }, input) =>
      state === ORDER_STATE.draft && (!reason || reason === input.reason.trim()),
    isSeen: ({ state }, { row }) => standsAs(row, state),
    moved: ({ state }) => (state === ORDER_STATE.draft ? REVISED : MOVED),
    send: ({ row, reason }) => requestRevision(revisionBody(row, reason)),
  }),
};
