/*
 * Holds the rules of a tracked request: which actions its state allows, and how its payments,
 * totals and ship cities turn into lines to display. The functions are pure and take rows or raw
 * replies, so screens can call them on each render. Order states go through orderStateOf before
 * they are looked up in the sets below, and a state outside a set simply refuses the action.
 * Values of an unexpected shape are mostly read as empty or 0 rather than raised as errors.
 */
import { arrayOf } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { percentText, withoutRial } from '@/design/format/texts';
import { NAMELESS_STATES, ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import {
  hasImage,
  type OrderPayment,
  type PaymentDetail,
  type PaymentPlan,
  type PaymentShare,
  paidAmountOf,
} from '../../orders/payments';
import type { ShipCitySummary, TrackingRow, TrackingTotals } from './records';
import { orderStateOf } from './rows';

export const PAY_STEP = 'پرداخت';
export const NOTICE_STEP = 'اعلامیه پرداخت';
/** Whoever holds this role may confirm a payment notice. */
export const NOTICE_FINALIZE_ROLE = 'AccountingOutgoingReceiptFinalize';
export const REVISION_PAYMENT_LOCK_REASON = 'پس از ثبت پرداخت، درخواست اصلاح امکان‌پذیر نیست.';
export const REVISION_REASON_MAX = 255;
export const SALES_INVOICE_UNAVAILABLE = 'فاکتور فروش در دسترس نیست';
export const MIRROR_WAREHOUSE_FALLBACK_ERROR = 'ثبت انبار دریافت انجام نشد.';
export const MIRROR_WAREHOUSE_WARNING = 'انبار دریافت تعیین نشده است؛ تا تعیین انبار، چاپ خرید اقلام ندارد.';
/**
 * Stands among city names in the choices of the filter, so it must differ from any real city name.
 */
export const UNASSIGNED_CITY = '__unassigned__';
export const UNASSIGNED_LABEL = 'تخصیص نشده';

const REVISION_STATES: ReadonlySet<string> = new Set([
  ORDER_STATE.purchaseRequest,
  ORDER_STATE.proformaReceived,
]);
/**
 * The nameless states are included, so an order in one of them can still print its invoice.
 */
const INVOICE_PRINT_STATES: ReadonlySet<string> = new Set([
  ORDER_STATE.invoice,
  ORDER_STATE.goodsReceived,
  ...NAMELESS_STATES,
]);
const PROFORMA_PRINT_STATES: ReadonlySet<string> = new Set([
  ORDER_STATE.proformaReceived,
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collectingByCounterparty,
  ORDER_STATE.goodsReceived,
]);

/**
 * A type that is not listed here is shown under its raw name.
 */
const PAYMENT_KINDS: Readonly<Record<string, string>> = {
  cheque: 'چک',
  voucher: 'حواله',
  online: 'پرداخت آنلاین',
  pos: 'کارتخوان',
  cash: 'نقد',
};

/** One payment of a payment notice. */
export type NoticeLine = {
  key: string;
  share: 'نقدی' | 'اعتباری';
  kind: string;
  amount: number;
  reference: string | null;
  hasImage: boolean;
  /** A date text. */
  note: string | null;
};

export type TotalLine = { label: string; value: string; strong?: boolean };
export type PayableLine = { label: string; amount: number };

/**
 * The received proforma wins over a registered receipt: a row with both gets the payment step. In
 * any other state the notice step needs a receipt to open.
 */
export function buyerPaymentStepLabel(row: TrackingRow): typeof PAY_STEP | typeof NOTICE_STEP | null {
  if (!row.needsBuyerAction) return null;
  if (orderStateOf(row) === ORDER_STATE.proformaReceived) return PAY_STEP;
  return row.noticeReceiptId ? NOTICE_STEP : null;
}

/**
 * Parameters of a route travel as text, so null becomes an empty string and a numeric poNo is
 * converted. The state is passed on as the row has it, not normalized.
 */
export function trackingPaymentRoute(row: TrackingRow) {
  return {
    pathname: '/buyer-proforma-payment/[id]',
    params: {
      id: row.orderHeaderId,
      shopGradeId: row.ownerGradeId ?? '',
      ownerNetworkId: row.ownerNetworkId ?? '',
      poNo: row.poNoStr || String(row.poNo ?? ''),
      sellerName: row.sellerBusinessName ?? '',
      state: row.orderState ?? '',
    },
  } as const;
}

/**
 * Flattens a share into one line per payment detail. A cash share with a due date adds a line for
 * the deferred part in front. That happens for cash alone, so its fixed key occurs at most once in
 * a notice.
 */
function linesOfShare(share: PaymentShare | null | undefined, isCredit: boolean): NoticeLine[] {
  if (!share) return [];
  const title = isCredit ? 'اعتباری' : 'نقدی';
  const lines: NoticeLine[] = [];
  if (!isCredit && share.dueDate) {
    lines.push({
      key: 'nesieh',
      share: title,
      kind: 'نسیه',
      // A part of the share may have been paid before the rest was deferred.
      amount: paidAmountOf(share.remain ?? share.amount),
      reference: null,
      hasImage: true,
      note: share.dueDate,
    });
  }
  for (const payment of arrayOf<OrderPayment>(share.list)) {
    for (const detail of arrayOf<PaymentDetail>(payment.paymentDetailList)) {
      const type = detail.paymentType;
      // The first of the three that is not null is used; a blank one ends up as null after the
      // trim.
      const reference = detail.chequeSayadi ?? detail.voucherDesc ?? detail.trackingNumber;
      lines.push({
        key: detail.paymentId,
        share: title,
        kind: type ? (PAYMENT_KINDS[type] ?? type) : '—',
        amount: paidAmountOf(detail.amount),
        reference: String(reference ?? '').trim() || null,
        hasImage: hasImage(detail),
        note: (isCredit && payment.paymentDate) || detail.chequeDateTime || null,
      });
    }
  }
  return lines;
}

/**
 * Cash comes first regardless of the plan's own key order, and a missing plan gives an empty list.
 */
export const noticeLinesOf = (plan: PaymentPlan | null | undefined): NoticeLine[] => [
  ...linesOfShare(plan?.cash, false),
  ...linesOfShare(plan?.credit, true),
];

/**
 * The strict comparison with 0 leaves out rows without an orderType, unlike
 * mayNeedMirrorWarehouse.
 */
export const isRevisionCandidate = (row: TrackingRow) =>
  row.orderType === 0 && !!row.counterpartyOrderHeaderId && REVISION_STATES.has(orderStateOf(row));

/**
 * Kept apart from the candidate check: a paid request is still a candidate but may not be sent
 * back.
 */
export const canRequestRevision = (row: TrackingRow) => isRevisionCandidate(row) && !row.noticeReceiptId;

/**
 * Returns the message to show, or null when the reason is acceptable. The length is taken after
 * trimming, matching the text that revisionBody sends, so 255 characters within blanks pass.
 */
export function revisionReasonError(reason: string): string | null {
  const { length } = reason.trim();
  if (!length) return 'دلیل اصلاح را وارد کنید.';
  return length > REVISION_REASON_MAX
    ? `دلیل اصلاح حداکثر می‌تواند ${toPersianDigits(REVISION_REASON_MAX)} نویسه باشد.`
    : null;
}

/**
 * Blanks, hyphens and zero-width non-joiners may stand between the two words, in any number or not
 * at all.
 */
export const revisionEntityLabel = (stateLabel: string | null | undefined) =>
  /پیش[\s\u200c-]*فاکتور/.test(stateLabel ?? '') ? 'پیش فاکتور' : 'درخواست';

export const revisionWarning = (stateLabel: string | null | undefined) =>
  `در صورت باز شدن مجدد ${revisionEntityLabel(stateLabel)}، امکان به‌روزرسانی قیمت و اتمام موجودی کالا وجود دارد. آیا مطمئن هستید؟`;

/**
 * stateForward false asks for a step back. The current state is sent as the row holds it, and the
 * key is left out entirely when the row has none.
 */
export function revisionBody(row: TrackingRow, reason: string): OrderStateChangeBody {
  return {
    orderHeaderId: row.orderHeaderId,
    stateForward: false,
    editStateBackDesc: reason.trim(),
    ...(row.orderState ? { currentState: row.orderState } : {}),
  };
}

export const canPrintPurchaseInvoice = (row: TrackingRow) => INVOICE_PRINT_STATES.has(orderStateOf(row));

/**
 * With orderType 0 the counterparty's order must exist. Any other type, a missing one included,
 * needs the opposite: no counterparty order, and an invoice number that is not blank.
 */
export function canPrintSalesInvoice(row: TrackingRow): boolean {
  if (row.isRejected || !canPrintPurchaseInvoice(row)) return false;
  return row.orderType === 0
    ? !!row.counterpartyOrderHeaderId
    : !row.counterpartyOrderHeaderId && !!row.invoiceNoStr?.trim();
}

/**
 * The loose null check lets false through: the field has to be present, but the buyer need not
 * have anything to do.
 */
export const canPrintBuyerProforma = (row: TrackingRow) =>
  row.needsBuyerAction != null && PROFORMA_PRINT_STATES.has(orderStateOf(row));

/** Whether the sales invoice is printed from the seller's own order. */
export const needsSellerPrintContext = (row: TrackingRow) =>
  row.orderType === 0 && !!row.counterpartyOrderHeaderId;

/**
 * Also true when orderType is absent, so an unknown type leads to a check with the server instead
 * of skipping it.
 */
export const mayNeedMirrorWarehouse = (row: TrackingRow) => !row.orderType;

/**
 * Drops entries without an id and keeps the first name for a repeated id, so values are unique.
 * The Map preserves the order of the reply.
 */
export function toWarehouseChoices(reply: unknown): { value: string; label: string }[] {
  type Warehouse = { warehouseId?: string | null; warehouseName?: string | null };
  const names = new Map<string, string>();
  for (const { warehouseId: id, warehouseName } of arrayOf<Warehouse>(reply)) {
    if (id && !names.has(id)) names.set(id, warehouseName ?? '');
  }
  return [...names].map(([value, label]) => ({ value, label }));
}

/** An amount with its share of the value of the goods. */
function withShare(
  text: string | null | undefined,
  part: number | null | undefined,
  whole: number | null | undefined,
): string {
  // The percentage needs an amount text and two nonzero numbers, which also rules out a division
  // by zero. For 6,850,000 of 118,000,000 it appends 5.8 percent.
  const amount = withoutRial(text ?? '');
  return amount && part && whole ? `${amount} (${percentText((part / whole) * 100)})` : amount;
}

export function trackingTotalLines(totals: TrackingTotals): TotalLine[] {
  const { assignmentAmount } = totals;
  // The labels name the currency, so the texts must not.
  const before = withoutRial(totals.beforeTotalNetAssignmentPayableAmtStr ?? '');
  const payable = withoutRial(totals.totalNetAssignmentPayableAmtStr ?? '');
  // The second net line appears only if the two amounts differ as texts. With 100 before and 90
  // after, 100 is the net amount and 90 the one for the chosen method; with 90 twice, just one
  // line is left.
  const hasBefore = !!before && before !== payable;
  const lines: TotalLine[] = [
    { label: 'تعداد کالا', value: totals.itemCountStr ?? '' },
    { label: 'مجموع کالاها', value: totals.assignmentQtyStr ?? '' },
    { label: 'مجموع قیمت کالاها (ریال)', value: withoutRial(totals.assignmentAmountStr ?? '') },
    {
      label: 'جمع تخفیف (ریال)',
      value: withShare(totals.totalDiscountStr, totals.totalDiscount, assignmentAmount),
    },
    { label: 'تخفیف فاکتور (ریال)', value: withShare(totals.leakageStr, totals.leakage, assignmentAmount) },
    { label: 'مالیات بر ارزش افزوده (ریال)', value: withoutRial(totals.vatStr ?? '') },
    { label: 'خالص پرداختی (ریال)', value: hasBefore ? before : payable, strong: true },
    { label: 'بر مبنای روش انتخابی (ریال)', value: hasBefore ? payable : '', strong: true },
  ];
  // Lines with an empty text disappear; a text such as '0' is kept.
  return lines.filter(({ value }) => value);
}

/**
 * Tests for null, not for falsy values, so zero amounts stay visible: a net amount of 9 with 0
 * left after the offset gives 9, 0 and 0.
 */
export function payableLinesOf(row: TrackingRow): PayableLine[] {
  if (row.netAmount == null) return [];
  const payable = { label: 'مبلغ قابل پرداخت', amount: row.netAmount };
  if (row.payableAfterCreditOffset == null) return [payable];
  return [
    payable,
    { label: 'کسر از مانده بستانکاری', amount: row.creditOffsetAmount ?? 0 },
    { label: 'قابل پرداخت پس از کسر', amount: row.payableAfterCreditOffset },
  ];
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * A number sent as text is not converted: '2' counts as 0.
 */
const countOf = (value: unknown) => (typeof value === 'number' ? value : 0);
const cityOf = (entry: Record<string, unknown>) => (typeof entry.city === 'string' ? entry.city : '');

/**
 * Null means that the header has no list of cities at all, which differs from a summary with an
 * empty list. Entries that are not objects or have no city text are removed.
 */
export function shipCitySummaryOf(header: unknown): ShipCitySummary | null {
  if (!isRecord(header) || !Array.isArray(header.cities)) return null;
  return {
    cities: header.cities
      .filter(isRecord)
      .map((entry) => ({ city: cityOf(entry), itemCount: countOf(entry.itemCount) }))
      .filter(({ city }) => city),
    unassignedCount: countOf(header.unassignedCount),
  };
}

export function shipCityEntriesOf(
  summary: ShipCitySummary | null | undefined,
): { value: string; label: string; count: number }[] {
  if (!summary) return [];
  const entries = summary.cities.map(({ city, itemCount }) => ({
    value: city,
    label: city,
    count: itemCount,
  }));
  const count = summary.unassignedCount;
  // The unassigned entry comes last and only for a nonzero count, whereas a city with a count of 0
  // stays in the list.
  return count ? [...entries, { value: UNASSIGNED_CITY, label: UNASSIGNED_LABEL, count }] : entries;
}

/**
 * An empty choice matches everything. One shared city is enough for a match, and an item without a
 * usable city matches only if the unassigned entry was chosen.
 */
export function matchesShipCity(item: { shipCities?: unknown }, chosen: readonly string[]): boolean {
  if (!chosen.length) return true;
  const shipCities = Array.isArray(item.shipCities) ? item.shipCities : [];
  const cities = shipCities.filter(isRecord).map(cityOf).filter(Boolean);
  return cities.length ? cities.some((city) => chosen.includes(city)) : chosen.includes(UNASSIGNED_CITY);
}
