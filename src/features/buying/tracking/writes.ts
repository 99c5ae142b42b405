import { change, type Edit, step } from '@/core/writes/kinds';
import { fetchOrderState, fetchPaymentPlan } from '../../orders/api';
import { ORDER_STATE } from '../../orders/orderState';
import { fetchBasketHeader, fetchBaskets } from '../baskets/api';
import { type NoticeLine, noticeLinesOf, revisionBody } from './actions';
import { confirmPaymentNotice, requestRevision, setMirrorWarehouse } from './api';
import type { TrackingRow } from './records';
import { orderStateOf } from './rows';

const PAYMENTS_CHANGED =
  'در این فاصله پرداخت‌های این اعلامیه تغییر کرده است. پرداخت‌های تازه را ببینید و دوباره تایید کنید.';
/** Also where an earlier try of one's own was carried out and the request has gone on since. */
const MOVED = 'در این فاصله وضعیت این درخواست تغییر کرده است. وضعیت تازه را ببینید.';
const REVISED = 'این درخواست در این فاصله با دلیل دیگری برای اصلاح برگشته است و در فهرست سبدهاست.';

type PaymentNotice = {
  row: TrackingRow;
  receiptId: string;
  /** The payments that the user has seen and agrees to. */
  seen: readonly NoticeLine[];
};

const sumsOf = (lines: readonly NoticeLine[]) =>
  JSON.stringify(lines.map(({ key, amount, note }) => [key, amount, note]));

export type Revision = { row: TrackingRow; reason: string };
/** `reason` is why the request became a draft again. */
type Revised = { state: string | null; reason?: string | null };

type MirrorWarehouse = Edit<{ warehouseId: string | null }> & {
  orderHeaderId: string;
  choices: readonly { value: string; label: string }[];
};
type ReceivingWarehouse = { warehouseId: string | null; name?: string };

export const trackingWrites = {
  confirmNotice: step<PaymentNotice, { state: string | null; payments: NoticeLine[] }, unknown>({
    record: ({ receiptId }) => ['paymentNotice', receiptId],
    async read({ row: { orderHeaderId, ownerGradeId } }) {
      const [state, plan] = await Promise.all([
        fetchOrderState(orderHeaderId),
        fetchPaymentPlan(orderHeaderId, ownerGradeId ?? ''),
      ]);
      return { state, payments: noticeLinesOf(plan) };
    },
    isDone: ({ state, payments }, { seen }) =>
      state === ORDER_STATE.awaitingSellerFinancialApproval && sumsOf(payments) === sumsOf(seen),
    // No second press agrees to payments that the sheet may not have shown yet: it brings those that it shows.
    isSeen: ({ state, payments }, { row, seen }) =>
      state === orderStateOf(row) && sumsOf(payments) === sumsOf(seen),
    moved: ({ state }, { row }) => (state === orderStateOf(row) ? PAYMENTS_CHANGED : MOVED),
    send: ({ receiptId }) => confirmPaymentNotice(receiptId),
  }),

  setWarehouse: change<MirrorWarehouse, { warehouseId: string | null }, ReceivingWarehouse, unknown>({
    record: ({ orderHeaderId }) => ['orderWarehouse', orderHeaderId],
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
    record: ({ row }) => ['revision', row.orderHeaderId],
    async read({ row: { orderHeaderId } }) {
      const state = await fetchOrderState(orderHeaderId);
      if (state !== ORDER_STATE.draft) return { state };
      const drafts = await Promise.all([fetchBaskets('goods'), fetchBaskets('service')]);
      const draft = drafts.flat().find((basket) => basket.orderHeaderId === orderHeaderId);
      return { state, reason: draft?.editStateBackDesc };
    },
    // A colleague may have taken it back too, for a reason of their own.
    isDone: ({ state, reason }, input) =>
      state === ORDER_STATE.draft && reason?.trim() === input.reason.trim(),
    isSeen: ({ state }, { row }) => state === orderStateOf(row),
    moved: ({ state }) => (state === ORDER_STATE.draft ? REVISED : MOVED),
    send: ({ row, reason }) => requestRevision(revisionBody(row, reason)),
  }),
};
