import { change, type Edit, step } from '@/core/writes/kinds';
import { formatMoney } from '@/design/format/money';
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

const PAYMENTS_CHANGED =
  'در این فاصله پرداخت‌های این اعلامیه تغییر کرده است. پرداخت‌های تازه را ببینید و دوباره تایید کنید.';
/** Also where an earlier try of one's own was carried out and the request has gone on since. */
const MOVED = 'در این فاصله وضعیت این درخواست تغییر کرده است. وضعیت تازه را ببینید.';
const REVISED = 'این درخواست در این فاصله با دلیل دیگری برای اصلاح برگشته است و در فهرست سبدهاست.';
const OFFER_CHANGED = (amount: string) =>
  `در این فاصله مبلغ این درخواست به ${amount} ریال تغییر کرده است؛ برگردانده نشد. اگر باز هم اصلاح می‌خواهید، دوباره بزنید.`;

type PaymentNotice = {
  row: TrackingRow;
  receiptId: string;
  /** The payments that the user has seen and agrees to. */
  seen: readonly NoticeLine[];
};

/** What stands on the sheet of each payment. */
const paidIn = (lines: readonly NoticeLine[]) =>
  JSON.stringify(
    lines.map(({ key, kind, share, amount, reference, note }) => [key, kind, share, amount, reference, note]),
  );

/** Whether a request stands where its row says. A row without a state is one whose payment notice waits. */
function standsAs(row: TrackingRow, state: string | null): boolean {
  const seen = orderStateOf(row) || ORDER_STATE.financialReview;
  return state === seen || (WAITING_PROFORMA.has(state) && WAITING_PROFORMA.has(seen));
}

export type Revision = { row: TrackingRow; reason: string };
/** `reason` is why the request became a draft again. */
type Revised = { state: string | null; reason?: string | null; offer?: Offer };

const AMOUNTS = ['netAmount', 'totalAssignmentAmt', 'totalAmount'] as const;
/** What the seller asks for a request. */
type Offer = Pick<TrackingRow, (typeof AMOUNTS)[number]>;

/** Read from the list in which the user saw the request. */
async function fetchOffer({ orderHeaderId, inPurchaseList, inBuyerList }: TrackingRow): Promise<Offer> {
  const isPurchase = inPurchaseList && !inBuyerList;
  const rows = isPurchase
    ? mergeTrackingRows(await fetchPurchaseTracking({ fromDate: '', toDate: '' }), [])
    : await fetchAllBuyerTracking();
  const row = rows.find((one) => one.orderHeaderId === orderHeaderId);
  return Object.fromEntries(AMOUNTS.map((name) => [name, row?.[name]]));
}

/** The amount that isn't the one that the user saw. */
function changedAmount(offer: Offer, seen: Offer): number | null | undefined {
  const name = AMOUNTS.find(
    (one) => offer[one] != null && seen[one] != null && Number(offer[one]) !== Number(seen[one]),
  );
  return name && offer[name];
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
    isDone: ({ state, payments }, { seen }) =>
      state === ORDER_STATE.awaitingSellerFinancialApproval && paidIn(payments) === paidIn(seen),
    // No second press agrees to payments that the sheet may not have shown yet: it brings those that it shows.
    isSeen: ({ state, payments }, { row, seen }) => standsAs(row, state) && paidIn(payments) === paidIn(seen),
    moved: ({ state }, { row }) => (standsAs(row, state) ? PAYMENTS_CHANGED : MOVED),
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
      if (state !== ORDER_STATE.draft) return { state, offer: await fetchOffer(row) };
      const drafts = await Promise.all([fetchBaskets('goods'), fetchBaskets('service')]);
      const draft = drafts.flat().find((basket) => basket.orderHeaderId === orderHeaderId);
      return { state, reason: draft?.editStateBackDesc?.trim() };
    },
    // A colleague may have taken it back too, for a reason of their own.
    isDone: ({ state, reason }, input) =>
      state === ORDER_STATE.draft && (!reason || reason === input.reason.trim()),
    isSeen: ({ state }, { row }) => standsAs(row, state),
    // A proforma may have been issued anew since: the user gives up what it offers.
    differs({ offer }, { row }) {
      const amount = offer && changedAmount(offer, row);
      return amount != null && OFFER_CHANGED(formatMoney(amount));
    },
    moved: ({ state }) => (state === ORDER_STATE.draft ? REVISED : MOVED),
    send: ({ row, reason }) => requestRevision(revisionBody(row, reason)),
  }),
};
