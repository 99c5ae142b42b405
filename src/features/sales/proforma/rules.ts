import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import type { Facts } from '@/core/writes/facts';
import { isAlike } from '@/core/writes/same';
import { amountViewOf, MISSING } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import type { ConfirmedOrderRow } from '../records';
import type {
  CorrectedField,
  Corrections,
  EditedPaymentRow,
  LegacyPaymentRow,
  ProformaItem,
} from './records';

export const BUYER_PROFORMA_STATE_ID = ORDER_STATE.proforma;

export const PROFORMA_TABS = [
  { value: 'underReview', label: 'در حال بررسی', isRejected: false },
  { value: 'rejected', label: 'بازگشت خورده', isRejected: true },
] as const;

export const TRACKING_NUMBER_MAX = 20;
export const EDIT_PAYMENTS_PROMPT = 'به درخواست فروشنده باید مقادیر پرداخت خود را اصلاح فرمایید.';
export const IMAGE_REQUIRED = 'تصویر پرداخت را پیوست کنید.';

/** How much of the requested quantity the seller confirmed. */
type ConfirmedState = 'full' | 'partial' | 'none' | 'unknown';

export const CONFIRMED_TITLE: Readonly<Record<ConfirmedState, string>> = {
  full: 'کل مقدار درخواستی تایید شد',
  partial: 'بخشی از مقدار درخواستی تایید شد',
  none: 'هیچ مقداری تایید نشد',
  unknown: 'مقدار تایید شده فروشنده',
};

export const CONFIRMED_TONE: Readonly<Record<ConfirmedState, Tone>> = {
  full: 'success',
  partial: 'warning',
  none: 'danger',
  unknown: 'neutral',
};

/** Columns of the item list that are never shown. */
export const PROFORMA_ITEM_HIDDEN: ReadonlySet<string> = new Set([
  'action',
  'actions',
  'checkbox',
  'rowNumber',
]);

export const sellerNameOf = (row: ConfirmedOrderRow) =>
  row.sellerBusinessName || row.ownerBusinessName || null;

/** Why the seller sent the proforma back. */
export const sellerNoteOf = ({ editStateBackDesc }: ConfirmedOrderRow) =>
  editStateBackDesc ? `توضیح فروشنده: ${editStateBackDesc}` : null;

export const payableOf = (row: ConfirmedOrderRow) =>
  row.totalNetAssignmentPayableAmt ?? row.totalNetAssignmentAmt ?? 0;

export function proformaPaymentRoute(row: ConfirmedOrderRow) {
  return {
    pathname: '/buyer-proforma-payment/[id]',
    params: {
      id: row.orderHeaderId,
      shopGradeId: row.ownerGradeId ?? '',
      ownerNetworkId: row.ownerNetworkId ?? '',
      poNo: String(row.poNo ?? ''),
      sellerName: row.sellerBusinessName ?? '',
      state: row.orderStateId ?? '',
    },
  } as const;
}

export type PaymentRouteParams = Partial<ReturnType<typeof proformaPaymentRoute>['params']>;

/** The proforma that a payment screen was opened for: from the route at first, then from the server. */
export function paidProformaOf(route: PaymentRouteParams, row: ConfirmedOrderRow | null | undefined) {
  return {
    shopGradeId: route.shopGradeId || row?.ownerGradeId || null,
    payeeOwnerNetworkId: row?.ownerNetworkId || route.ownerNetworkId || null,
    sellerName: row?.sellerBusinessName || route.sellerName || null,
    number: toPersianDigits(route.poNo || (row?.poNo ?? '')),
    state: row?.orderStateId || route.state || null,
  };
}

/** Whether the order is paid by a payment plan rather than in the older form. */
export const hasPaymentTree = (tree: PaymentPlan | null) => !!tree?.cash || !!tree?.credit;

/** Quantities come as numbers or as texts for display. */
function quantityOf(value: unknown): number | null {
  const text = toLatinDigits(String(value ?? '')).replace(/[,٬]/g, '');
  const quantity = Number(text);
  return text.trim() && Number.isFinite(quantity) ? quantity : null;
}

export function confirmedStateOf(confirmed: number, ordered: number | null): ConfirmedState {
  if (ordered === null || ordered <= 0) return 'unknown';
  if (confirmed >= ordered) return 'full';
  return confirmed > 0 ? 'partial' : 'none';
}

export function confirmedOf(line: ProformaItem): { text: string; state: ConfirmedState } | null {
  const { sumAssignment, sumAssignmentStr, orderQty, orderQtyStr } = line;
  const confirmed = quantityOf(sumAssignment ?? sumAssignmentStr);
  if (confirmed === null) return null;
  return {
    text: typeof sumAssignmentStr === 'string' && sumAssignmentStr ? sumAssignmentStr : String(confirmed),
    state: confirmedStateOf(confirmed, quantityOf(orderQty ?? orderQtyStr)),
  };
}

export function confirmedCounts(lines: readonly ProformaItem[]): Record<ConfirmedState, number> {
  const counts = { full: 0, partial: 0, none: 0, unknown: 0 };
  for (const line of lines) {
    const confirmed = confirmedOf(line);
    if (confirmed) counts[confirmed.state] += 1;
  }
  return counts;
}

/** Some amounts come as texts, with their currency. One that cannot be read is shown as it came. */
export function amountText(amount: LegacyPaymentRow['amount']): string {
  if (amount == null || amount === '') return MISSING;
  const number = typeof amount === 'string' ? toLatinDigits(amount).replace(/[^0-9.-]/g, '') : amount;
  return amountViewOf(number)?.full ?? toPersianDigits(amount);
}

export function legacyPaymentError(row: LegacyPaymentRow): string | null {
  // Some rows bring the number as a number.
  const { length } = String(row.trackingNumber ?? '').trim();
  if (!length) return 'شماره مستندات پرداخت الزامی است.';
  if (length > TRACKING_NUMBER_MAX)
    return `حداکثر ${toPersianDigits(TRACKING_NUMBER_MAX)} کاراکتر باید باشد.`;
  return row.imageName ? null : IMAGE_REQUIRED;
}

/** Payments that the order had are corrected, changed rows alone; otherwise all of them are new. */
export function editedPaymentsRequest(rows: readonly EditedPaymentRow[], hadPrevious: boolean) {
  const sent = hadPrevious ? rows.filter(({ dirty }) => dirty) : rows;
  return {
    method: hadPrevious ? 'put' : 'post',
    body: sent.map(({ dirty, ...row }): LegacyPaymentRow => row),
  } as const;
}

const textIn = (row: LegacyPaymentRow | undefined, field: CorrectedField) => String(row?.[field] ?? '');
const paymentIn = (rows: readonly LegacyPaymentRow[], id: string) =>
  rows.find(({ orderPaymentId }) => orderPaymentId === id);

/** Whether the stored payments are as they were corrected to. */
export const holdsCorrections = (stored: readonly LegacyPaymentRow[], typed: Corrections): boolean =>
  Object.entries(typed).every(([id, fields]) =>
    (Object.keys(fields) as CorrectedField[]).every((field) =>
      isAlike(textIn(paymentIn(stored, id), field), fields[field] ?? ''),
    ),
  );

/** Whoever hands payments in agrees to all of them. What they have typed themselves counts as it was `seen`. */
export function legacyFacts(
  rows: readonly LegacyPaymentRow[],
  seen: readonly LegacyPaymentRow[] = rows,
  typed: Corrections = {},
): Facts {
  const factOf = (textOf: (row: LegacyPaymentRow) => string) =>
    rows.map((row) => ({ id: row.orderPaymentId, name: row.title?.trim() ?? '', value: textOf(row) }));
  const corrected = (field: CorrectedField) =>
    factOf((row) => {
      const { orderPaymentId: id } = row;
      const own = typed[id] ?? {};
      const isOwn = field in own && isAlike(textIn(row, field), own[field]);
      return textIn(isOwn ? paymentIn(seen, id) : row, field);
    });
  return {
    مبلغ: factOf(({ amount }) => amountText(amount)),
    'شماره مستندات': corrected('trackingNumber'),
    تصویر: corrected('imageName'),
  };
}

/** The payments as they are stored by now, with the corrections in them. */
export const correctedPayments = (
  stored: readonly LegacyPaymentRow[],
  seen: readonly LegacyPaymentRow[],
  typed: Corrections,
): EditedPaymentRow[] =>
  seen.map((row) => {
    const { orderPaymentId: id } = row;
    return { ...(paymentIn(stored, id) ?? row), ...typed[id], dirty: id in typed };
  });
