import { toPersianDigits } from '@/core/text/digits';
import type { FactRow, Facts } from '@/core/writes/facts';
import { formatJalaliDate, parseServerDate, toServerDate, toServerDayStart } from '@/design/format/dates';
import { addDays } from '@/design/format/jalali';
import { formatCode, formatMoney, MISSING } from '@/design/format/money';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import {
  hasImage,
  type OrderPayment,
  type PaymentDetail,
  type PaymentPlan,
  type PaymentShare,
  paidAmountOf,
} from '../../orders/payments';
import type { CustomerCreditOffset, DirectInvoiceGate } from './records';

/** The seller's payment of a sale, or the buyer's of a proforma: they differ in their server paths. */
export type PaymentChannel = 'faceToFace' | 'buyer';

/** No later year is one of the Jalali calendar. */
const LAST_JALALI_YEAR = 1600;

export const NESIEH_DEFAULT_MAX_DAYS = 3;
export const CHEQUE_IMAGE_SLOTS = [
  { slot: 1, title: 'روی چک' },
  { slot: 2, title: 'پشت چک' },
] as const;

export const GATE_CHECKING_TEXT = 'در حال بررسی پرداخت‌های رسید…';
export const GATE_FAILED_TEXT = 'بررسی پرداخت‌های رسید انجام نشد؛ صفحه را تازه کنید.';
export const MISSING_IMAGE_MESSAGE = 'لطفا تصویر تمام پرداختی های خود را ضمیمه کنید';
export const NESIEH_NOT_ALLOWED_MESSAGE = 'نسیه برای شما مجاز نیست.';
export const CUSTOMER_NESIEH_NOT_ALLOWED_MESSAGE = 'برای این مشتری نسیه مجاز نیست.';

const NO_TERM = 'ابتدا روش پرداخت را انتخاب کنید.';
const CASH_OPEN = 'ماندهٔ پرداخت نقدی هنوز صفر نشده است.';
const CREDIT_OPEN = 'ماندهٔ پرداخت اعتباری هنوز صفر نشده است.';

type Plan = PaymentPlan | null | undefined;
type Share = PaymentShare | null | undefined;
type Offset = CustomerCreditOffset | null | undefined;
type Details = readonly PaymentDetail[] | null | undefined;

// Server paths

const PATHS = {
  buyer: { payments: 'orderPayment', deletion: 'orderPayment/delete/withDetails' },
  faceToFace: {
    payments: 'orderPayment/faceToFace',
    deletion: 'orderPayment/delete/faceToFace/withDetails',
  },
} as const satisfies Record<PaymentChannel, object>;

export const orderPaymentPath = (channel: PaymentChannel, action: 'createHeader' | 'nesieh') =>
  `${PATHS[channel].payments}/${action}`;

export const uploadUrlOf = (channel: PaymentChannel) => `${PATHS[channel].payments}/upload`;

export const deletionPathOf = (channel: PaymentChannel, orderHeaderId: string) =>
  `${PATHS[channel].deletion}/${encodeURIComponent(orderHeaderId)}`;

// Amounts

/** What is open of a share or of a row; a deferred amount is not. */
export function effectiveRemain(share: Pick<PaymentShare, 'dueDate' | 'remain'> | null | undefined) {
  if (!share) return null;
  return share.dueDate ? 0 : (share.remain ?? null);
}

export function cashRemainOf(cash: Share, offset: Offset): number {
  if (cash && !cash.dueDate && offset) return offset.netPayable;
  return effectiveRemain(cash) ?? 0;
}

/** What was deferred of the cash share, or would be. */
export const deferredOf = (cash: Share, offset: Offset): number =>
  (offset && !cash?.dueDate ? offset.netPayable : cash?.remain) ?? 0;

export function creditRemainOf(credit: Share): number {
  const settled = (credit?.list ?? []).filter(({ dueDate }) => dueDate);
  return settled.reduce((open, { remain }) => open - (remain ?? 0), credit?.remain ?? 0);
}

export function groupPaymentDetails(details: Details): Map<string, PaymentDetail[]> {
  const groups = new Map<string, PaymentDetail[]>();
  for (const detail of details ?? []) {
    const type = detail.paymentType ?? '';
    const group = groups.get(type);
    if (group) group.push(detail);
    else groups.set(type, [detail]);
  }
  return groups;
}

export const sectionTotal = (details: Details): number | null =>
  details?.length ? details.reduce((total, { amount }) => total + paidAmountOf(amount), 0) : null;

/** What the other side took or paid of the cash share, which has no section on this side's screen. */
export function paidElsewhere(cash: Share, channel: PaymentChannel): number {
  const details = groupPaymentDetails(cash?.list?.[0]?.paymentDetailList);
  if (channel === 'faceToFace') return sectionTotal(details.get('online')) ?? 0;
  return (sectionTotal(details.get('pos')) ?? 0) + paidAmountOf(cash?.cash?.amount);
}

export const rialText = (amount: number | string | null | undefined) =>
  amount == null || amount === '' ? MISSING : `${formatMoney(paidAmountOf(amount))} ریال`;

/** What an amount that was left empty becomes. */
export const defaultAmountOf = (remain: number) => (remain > 0 ? String(Math.round(remain)) : '0');

// Days, as "yyyy-MM-dd"

export const toServerDateTime = (day: string) => (day ? toServerDayStart(day) : '');

export function nesiehDayRange(maxDays?: number | null, today = new Date()): { min: string; max: string } {
  return {
    min: toServerDate(today),
    max: toServerDate(addDays(today, maxDays ?? NESIEH_DEFAULT_MAX_DAYS)),
  };
}

export function isNesiehDayAllowed(day: string, maxDays?: number | null, today?: Date): boolean {
  const { min, max } = nesiehDayRange(maxDays, today);
  const date = day.slice(0, 10);
  return !!date && min <= date && date <= max;
}

export const nesiehLimitHint = (maxDays: number, source?: string | null) =>
  `حداکثر مهلت نسیه: ${toPersianDigits(maxDays)} روز${source ? ` (منبع: ${source})` : ''}`;

/** A day as the server writes it for display, or one that it sends as its own date. */
export const dayText = (day: string | null | undefined) =>
  (parseServerDate(day)?.getFullYear() ?? 0) > LAST_JALALI_YEAR ? formatJalaliDate(day) : formatCode(day);

// Registered payments

export const rowsOf = (plan: Plan): readonly OrderPayment[] => [
  ...(plan?.cash?.list ?? []),
  ...(plan?.credit?.list ?? []),
];

export const detailsOf = (plan: Plan): readonly PaymentDetail[] =>
  rowsOf(plan).flatMap(({ paymentDetailList }) => paymentDetailList ?? []);

export const rowOf = (plan: Plan, orderPaymentId: string) =>
  rowsOf(plan).find((row) => row.orderPaymentId === orderPaymentId);

/** A further payment waits for the picture of the last one. */
export function canAddRow(hasDraft: boolean, rows: readonly PaymentDetail[], needsImage: boolean): boolean {
  const last = rows.at(-1);
  return !hasDraft && (!needsImage || !last || hasImage(last));
}

/** The gateway itself reports an online payment, and the seller has the slip of a card payment. */
const WITHOUT_IMAGE: ReadonlySet<string | null | undefined> = new Set(['online', 'pos']);

const lacksImage = ({ paymentDetailList }: OrderPayment) =>
  !!paymentDetailList?.some(({ paymentType, imageName }) => !WITHOUT_IMAGE.has(paymentType) && !imageName);

/** Whether the buyer still owes the picture of a payment. */
export const hasMissingImage = (plan: Plan) => rowsOf(plan).some(lacksImage);

/** The stored pictures of a payment: one, or the front and the back of a cheque. */
export const picturesOf = ({ paymentType, imageName, imageNames }: PaymentDetail) =>
  paymentType === 'cheque' ? [imageNames?.[0] || imageName, imageNames?.[1]] : [imageName];

// What is agreed to, in the words of the payment screens

type Rows = Readonly<Record<string, readonly FactRow[]>>;

const PAYMENT_TYPES: Readonly<Record<string, string>> = {
  pos: 'کارتخوان',
  voucher: 'حواله',
  cheque: 'چک',
  online: 'آنلاین',
};

export const paymentRow = ({ paymentId, paymentType, amount }: PaymentDetail): FactRow => ({
  id: paymentId,
  name: PAYMENT_TYPES[paymentType ?? ''] ?? '',
  value: rialText(amount),
});

/** The money alone, whatever is deferred or open. */
export function paidFacts(plan: Plan): Rows {
  const inCash = paidAmountOf(plan?.cash?.cash?.amount);
  return {
    'نقدی (صندوق)': inCash ? [{ id: 'cashBox', name: '', value: rialText(inCash) }] : [],
    پرداخت: detailsOf(plan).map(paymentRow),
  };
}

const deferredFacts = (plan: Plan): Rows => ({
  نسیه: [{ ...plan?.cash, orderPaymentId: 'cash' }, ...(plan?.credit?.list ?? [])].flatMap(
    ({ orderPaymentId, dueDate, remain }) =>
      // One that was paid since goes by itself.
      dueDate && remain && remain > 0
        ? [{ id: orderPaymentId, name: '', value: `${rialText(remain)} تا ${formatJalaliDate(dueDate)}` }]
        : [],
  ),
});

/** What somebody who moves the order on agrees to. */
export const planFacts = (plan: Plan): Facts => ({
  مبلغ: rialText(paidAmountOf(plan?.cash?.amount) + paidAmountOf(plan?.credit?.amount)),
  ...paidFacts(plan),
  ...deferredFacts(plan),
});

/** All that goes when the payments are removed. What was paid through a gateway stays. */
export const removableFacts = (plan: Plan): Rows => ({
  ...paidFacts(plan),
  ...deferredFacts(plan),
  پرداخت: detailsOf(plan)
    .filter(({ paymentType }) => paymentType !== 'online')
    .map(paymentRow),
});

export const hasRemovablePayments = (plan: Plan): boolean =>
  Object.values(removableFacts(plan)).some(({ length }) => length > 0);

/** The service gives an empty plan for an order without a term. */
export const isPlanned = (plan: Plan): boolean => !!(plan?.paymentTermId || plan?.cash || plan?.credit);

/** For whoever gives payments up: one that is gone already is no loss. */
export function lossIn(now: Rows, seen: Rows): Rows {
  const entries = Object.entries(now).map(([name, rows]) => {
    const there = new Set(rows.map(({ id }) => id));
    return [name, [...rows, ...(seen[name] ?? []).filter(({ id }) => !there.has(id))]] as const;
  });
  return Object.fromEntries(entries);
}

// What still stands in the way of the confirmation

export function confirmBlockReason(plan: Plan, offset: Offset): string | null {
  if (!plan?.cash && !plan?.credit) return NO_TERM;
  if (cashRemainOf(plan.cash, offset) > 0) return CASH_OPEN;
  return creditRemainOf(plan.credit) > 0 ? CREDIT_OPEN : null;
}

type GateState = {
  status: DirectInvoiceGate | null | undefined;
  fetching: boolean;
  failed: boolean;
};

export const appliedGate = (gate: DirectInvoiceGate | null | undefined) => (gate?.applies ? gate : null);

/** For the seller's final registration. */
export function paymentBlockReason(
  plan: Plan,
  { status, fetching, failed }: GateState,
  offset: Offset,
): string | null {
  const reason = confirmBlockReason(plan, offset);
  if (reason) return reason;
  if (fetching) return GATE_CHECKING_TEXT;
  if (failed) return GATE_FAILED_TEXT;
  return appliedGate(status)?.message || null;
}

/** For the buyer, whose credit periods all need their cheques. */
export function buyerConfirmBlockReason(plan: Plan, offset: Offset): string | null {
  if (!plan?.cash && !plan?.credit) return NO_TERM;
  if (cashRemainOf(plan.cash, offset) > 0) return CASH_OPEN;
  if ((plan.credit?.remain ?? 0) > 0) return CREDIT_OPEN;
  return hasMissingImage(plan) ? MISSING_IMAGE_MESSAGE : null;
}

// Request bodies; what is undefined is not sent

type Optional = string | null | undefined;

export const paymentHeaderBody = (
  orderHeaderId: string,
  paymentTermId?: Optional,
  shopGradeId?: Optional,
) => ({
  orderHeaderId,
  paymentTermId: paymentTermId || null,
  shopGradeId: shopGradeId ?? undefined,
});

export const paymentTermsBody = (
  orderHeaderId: string,
  shopGradeId?: Optional,
  channel: PaymentChannel = 'faceToFace',
) => ({
  orderHeaderId,
  shopGradeId: shopGradeId ?? undefined,
  isFaceToFace: channel === 'buyer' ? undefined : true,
});

/** 0 without a cash box takes the payment back. */
export const cashBoxBody = (orderHeaderId: string, cash: string | 0, receiptCashDetailId?: Optional) => ({
  cash,
  receiptCashDetailId: receiptCashDetailId ?? undefined,
  orderHeaderId,
});

export type GatewayStart = {
  orderPaymentId: string;
  orderHeaderId: string;
  /** The seller's own order for the same purchase, which the money is booked on. */
  counterpartyOrderHeaderId?: string | null;
  gatewayId: string;
  amount: number;
};

export const gatewayBody = (start: GatewayStart) => ({
  orderPaymentId: start.orderPaymentId,
  orderHeaderId: start.counterpartyOrderHeaderId || start.orderHeaderId,
  gatewayId: start.gatewayId,
  amount: start.amount,
});

export const buyerConfirmBody = (orderHeaderId: string, currentState?: Optional): OrderStateChangeBody => ({
  orderHeaderId,
  stateForward: true,
  currentState: currentState ?? undefined,
});

// Pictures

type FormField = readonly [name: string, value: string];

export const attachmentFields = (orderHeaderId: string, id: string, slot = 0): FormField[] => [
  ['orderHeaderId', orderHeaderId],
  ['id', id],
  // Spelled as the server has it.
  ['isCreatPaymentDetail', 'false'],
  ...(slot ? ([['slot', String(slot)]] as const) : []),
];

const GUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;

/** The first id that the server would not know, as of a payment that was not saved. */
export const invalidIdField = (fields: readonly FormField[]): string | undefined =>
  fields.find(([name, value]) => /id$/i.test(name) && !GUID.test(value))?.[0];

export function uploadFileName(mimeType: string): string {
  if (mimeType === 'image/png') return 'receipt.png';
  return mimeType === 'image/gif' ? 'receipt.gif' : 'receipt.jpg';
}
