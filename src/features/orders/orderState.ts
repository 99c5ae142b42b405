import { toPersianDigits } from '@/core/text/digits';
import type { Tone } from '@/design/theme';

/** The workflow states of an order, as the server names them. Their labels come with each order. */
export const ORDER_STATE = {
  draft: '8ecc3937-670b-4506-9583-34ffe6d70f3e',
  purchaseRequest: 'cffbae99-da3e-4e85-8a5b-140427497fa6',
  proforma: '85a0e0f3-6c58-4bd2-9625-1debdbc3f477',
  proformaUnderReview: '3c9d1f74-58ab-4e0d-9f3a-6b2e41d78c05',
  financialReview: 'bbd1ba6e-c33f-4166-8e45-353d2c0f849b',
  collecting: '9fae675c-bac9-4ee0-bd97-1607aefa49bd',
  goodsReceived: 'b8931455-028a-404c-b5bb-50ef97fba560',
  canceled: '81d7f3c8-c1e3-4bc2-ad45-99ddf6c178f9',
  invoiceCanceled: '1e1dda9f-c38b-4503-8170-28fc4f7ee475',
  invoice: 'a7c52c26-bf61-47df-896d-b58587ed5e88',
  proformaReceived: '6d2f8b41-93ac-4e57-8f26-1c05a7d3e948',
  awaitingSellerFinancialApproval: '19e0e819-0e92-4977-bcac-f5571b04755c',
  collectingByCounterparty: '7a2b5c35-f95b-4da3-9b51-2ec77fe7f490',
} as const;

/** A proforma that waits for its buyer: the service has two names for it. */
export const WAITING_PROFORMA: ReadonlySet<string | null> = new Set([
  ORDER_STATE.proformaReceived,
  ORDER_STATE.proforma,
]);

/** A paid order goes on: its payment notice is confirmed, its goods are collected, it is invoiced. */
export const PAID_STATES: ReadonlySet<string | null> = new Set([
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collecting,
  ORDER_STATE.collectingByCounterparty,
  ORDER_STATE.invoice,
  ORDER_STATE.goodsReceived,
]);

/** Two states that the app treats alike and never names. */
export const NAMELESS_STATES = [
  '93ff1016-cbf0-4083-8f08-63e2853ebb75',
  '140999bd-8ea7-4c73-8070-2563cfa74080',
] as const;

export type OrderStateKey = keyof typeof ORDER_STATE;
export type OrderPrintDocument = 'proforma' | 'invoice';

const TONES: Readonly<Record<OrderStateKey, Tone>> = {
  draft: 'neutral',
  purchaseRequest: 'warning',
  proforma: 'accent',
  proformaUnderReview: 'warning',
  financialReview: 'info',
  collecting: 'info',
  goodsReceived: 'success',
  canceled: 'danger',
  invoiceCanceled: 'danger',
  invoice: 'success',
  proformaReceived: 'warning',
  awaitingSellerFinancialApproval: 'info',
  collectingByCounterparty: 'neutral',
};

const TONE_OF_STATE: ReadonlyMap<string, Tone> = new Map(
  (Object.keys(ORDER_STATE) as OrderStateKey[]).map((key) => [ORDER_STATE[key], TONES[key]]),
);

const PROFORMA_PRINT_STATES: ReadonlySet<string> = new Set([
  ORDER_STATE.proforma,
  ORDER_STATE.proformaUnderReview,
  ORDER_STATE.financialReview,
  ORDER_STATE.collecting,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collectingByCounterparty,
  ...NAMELESS_STATES,
  ORDER_STATE.goodsReceived,
]);

/** A request that has stayed longer than this in one state counts as stuck. */
export const STUCK_DAYS = 5;
const SLOW_DAYS = 2;

export function stateTone(stateId: string | null | undefined): Tone {
  return TONE_OF_STATE.get((stateId ?? '').toLowerCase()) ?? 'neutral';
}

export function daysInStateView(order: {
  isOpen?: boolean | null;
  daysInCurrentState?: number | null;
  daysInCurrentStateStr?: string | null;
}): { text: string; tone: Tone } | null {
  if (order.isOpen === false || order.daysInCurrentStateStr == null) return null;
  const days = order.daysInCurrentState ?? 0;
  const tone = days > STUCK_DAYS ? 'danger' : days >= SLOW_DAYS ? 'warning' : 'neutral';
  return { text: toPersianDigits(order.daysInCurrentStateStr), tone };
}

export function originTone(originType: string | null | undefined): Tone {
  if (originType === 'Mirrored') return 'info';
  return originType === 'Pull' ? 'warning' : 'neutral';
}

/** The document that a sale order prints in its state. */
export function printDocumentOf(stateId: string | null | undefined): OrderPrintDocument | null {
  const id = (stateId ?? '').toLowerCase();
  if (id === ORDER_STATE.invoice) return 'invoice';
  return PROFORMA_PRINT_STATES.has(id) ? 'proforma' : null;
}
