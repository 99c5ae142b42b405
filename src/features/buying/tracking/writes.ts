import { type Facts, factsOfFigures } from '@/core/writes/facts';
import { change, type Edit, step } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE, PAID_STATES, WAITING_PROFORMA } from '../../orders/orderState';
import { fetchBaskets } from '../baskets/api';
import type { BasketRow } from '../baskets/records';
import { type NoticeLine, noticeLinesOf, revisionBody } from './actions';
import {
  confirmPaymentNotice,
  fetchAllBuyerTracking,
  fetchBuyerTracking,
  fetchPurchaseTracking,
  fetchReceivingWarehouse,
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

/** The list in which the user saw a request. */
async function readListOf({ inBuyerList, inPurchaseList }: TrackingRow): Promise<TrackingRow[]> {
  if (inBuyerList) return fetchAllBuyerTracking();
  if (!inPurchaseList) return fetchBuyerTracking();
  return mergeTrackingRows(await fetchPurchaseTracking({ fromDate: '', toDate: '' }), []);
}

/** A request as its list has it now; undefined once it has left that list. */
const readRow = async (seen: TrackingRow): Promise<TrackingRow | undefined> =>
  (await readListOf(seen)).find(({ orderHeaderId }) => orderHeaderId === seen.orderHeaderId);

function standsAs(seen: TrackingRow, now: TrackingRow): boolean {
  const [before, after] = [orderStateOf(seen), orderStateOf(now)];
  return before === after || (WAITING_PROFORMA.has(before) && WAITING_PROFORMA.has(after));
}

export type Revision = { row: TrackingRow; reason: string };
/** A request is sent back as a draft, with the reason; until then its list has it. */
type Revised = { row?: TrackingRow; draft?: BasketRow };

type MirrorWarehouse = Edit<{ warehouseId: string | null }> & {
  orderHeaderId: string;
  choices: readonly { value: string; label: string }[];
};
/** Stands for a warehouse of which only is known that it was chosen. */
const UNTOLD = 'untold';

export const trackingWrites = {
  confirmNotice: step<PaymentNotice, { row: TrackingRow | undefined; payments: NoticeLine[] }, unknown>({
    record: ({ row, receiptId }) => ['proforma', row.orderHeaderId, 'request', 'notice', receiptId],
    async read({ row }) {
      const [now, plan] = await Promise.all([
        readRow(row),
        fetchPaymentPlan(row.orderHeaderId, row.ownerGradeId ?? ''),
      ]);
      return { row: now, payments: noticeLinesOf(plan) };
    },
    seen: ({ seen }) => paymentFacts(seen),
    facts: ({ payments }) => paymentFacts(payments),
    // The request may also stay where it was, and no longer wait for the buyer.
    isDone: ({ row: now }, { row }) =>
      !!now &&
      (orderStateOf(now) === ORDER_STATE.awaitingSellerFinancialApproval ||
        (!now.needsBuyerAction && (standsAs(row, now) || PAID_STATES.has(orderStateOf(now))))),
    canStart: ({ row: now }, { row }) => !!now?.needsBuyerAction && standsAs(row, now),
    moved: () => MOVED,
    send: ({ receiptId }) => confirmPaymentNotice(receiptId),
  }),

  setWarehouse: change<
    MirrorWarehouse,
    { warehouseId: string | null },
    { warehouseId: string | null; name: string },
    unknown
  >({
    record: ({ orderHeaderId }) => ['proforma', orderHeaderId, 'request', 'warehouse'],
    async read({ orderHeaderId, choices }) {
      const { warehouseId = UNTOLD } = await fetchReceivingWarehouse(orderHeaderId);
      const name = choices.find(({ value }) => value === warehouseId)?.label;
      return { warehouseId, name: name || 'انبار دیگری' };
    },
    valuesOf: ({ warehouseId }) => ({ warehouseId }),
    names: { warehouseId: 'انبار دریافت' },
    textOf: (_, __, { name }) => name,
    send: ({ warehouseId }, { orderHeaderId }) =>
      setMirrorWarehouse({ orderHeaderId, warehouseId: warehouseId ?? '' }),
  }),

  revise: step<Revision, Revised, { hadMessage: boolean }>({
    record: ({ row }) => ['proforma', row.orderHeaderId, 'request'],
    async read({ row: seen }) {
      const row = await readRow(seen);
      if (row && orderStateOf(row) !== ORDER_STATE.draft) return { row };
      const drafts = await Promise.all([fetchBaskets('goods'), fetchBaskets('service')]);
      return {
        draft: drafts.flat().find(({ orderHeaderId }) => orderHeaderId === seen.orderHeaderId),
      };
    },
    // A proforma may have been issued anew since: the user gives up what it offers.
    seen: ({ row }) => requestFacts(row),
    facts: ({ row: now }, { row }) => (now ? requestFacts({ ...row, ...now }) : {}),
    // A colleague may have taken it back too, for a reason of their own.
    isDone: ({ draft }, { reason }) =>
      !!draft && (!draft.editStateBackDesc?.trim() || isAlike(draft.editStateBackDesc, reason)),
    canStart: ({ row: now }, { row }) => !!now && standsAs(row, now),
    moved: ({ draft }) => (draft ? REVISED : MOVED),
    send: ({ row, reason }) => requestRevision(revisionBody(row, reason)),
  }),
};
