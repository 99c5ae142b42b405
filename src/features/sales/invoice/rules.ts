import { newIdempotencyKey } from '@/core/http/idempotencyKey';
import type { Warehouse } from '@/core/lookups/warehouses';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { amountOfText, formatMoney, MISSING, readTypedAmount } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import type { SelectOption } from '@/design/pickers/SelectField';
import type { ReportPageSize } from '@/frame/printing/report';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { isPlaceholderMobile, isValidRecipientMobile } from '../../orders/recipientMobile';
import type { ConfirmedOrderRow } from '../records';
import type {
  BulkAllocation,
  BulkRow,
  BuyerChange,
  BuyerListRow,
  CustomerChange,
  Discount,
  InvoiceLine,
  LineWarehouse,
  OrderHeader,
  QuickSearchItem,
  SellerTotals,
} from './records';

type Missing = null | undefined;

/** The states in which an order may still be given to another buyer. */
const ORDER_PARTY_CHANGE_STATES: readonly string[] = [ORDER_STATE.draft, ORDER_STATE.purchaseRequest];
/** The `orderType` of an order that the seller made face to face. */
export const FACE_TO_FACE_ORDER_TYPE = 2;
/** Hours. */
export const DEFAULT_VALID_HOURS = 24;

const PULL_ORIGIN = 'Pull';
const PROCURED: ReadonlySet<string | Missing> = new Set(['Finalized', 'FinalizedPartial']);

/** What an invoice allows in its state. Until its header is known it is shown as a draft that cannot move on. */
export function saleRules(
  header: OrderHeader | Missing,
  summary: ConfirmedOrderRow | Missing,
  lineCount: number,
) {
  const isDraft = header?.orderState === ORDER_STATE.draft;
  const isProforma = header?.orderState === ORDER_STATE.proforma;
  const isPullOrder = summary?.orderOriginType === PULL_ORIGIN;
  const isProcured = !isPullOrder || PROCURED.has(summary?.pullProcurementStatus);
  return {
    isDraft,
    isProforma,
    isPullOrder,
    editable: !header || isDraft,
    itemsLocked: isProforma,
    canIssueProforma: isDraft && lineCount > 0 && isProcured,
    canPay: isProforma && lineCount > 0,
    canReturnToDraft: isProforma,
  };
}

export const canChangeCustomer = (orderType: number | Missing, orderState: string | Missing): boolean =>
  !!orderState &&
  ORDER_PARTY_CHANGE_STATES.includes(orderState.toLowerCase()) &&
  orderType === FACE_TO_FACE_ORDER_TYPE;

/** A number as it was typed, for a field to show: its digits and whatever separates them. */
export const numberTextOf = (text: string): string => toLatinDigits(text).replace(/[^0-9.,٬٫/]/g, '');

/** The number in a typed text, "12.000" being thousands; null without one. */
export const parseNumberText = (text: string): number | null => amountOfText(readTypedAmount(text));

/** Typed discounts up to this are percentages, larger ones amounts in Rial. */
const MAX_PERCENT = 100;

export const isPercent = (value: number): boolean => value <= MAX_PERCENT;

/** What a typed number asks for. The amount that is shown there (`shown`) is no percentage when it is typed again. */
export const typedDiscount = (value: number, shown?: number): Discount =>
  isPercent(value) && value !== shown ? { percent: value } : { amount: value };

/** In whole Rial. */
export const discountAmountOf = ({ percent = 0, amount }: Discount, base: number): number =>
  amount ?? Math.round((percent * base) / 100);

/** A Rial more or less comes from rounding. */
const isSameAmount = (one: number, other: number) => Math.abs(one - other) < 1;

/** What a discount comes to in Rial, by each of the forms in which it is known. */
const amountsOf = ({ percent, amount }: Discount, base: number): number[] =>
  [amount, percent === undefined ? undefined : (percent * base) / 100].filter((one) => one !== undefined);

/** Whether a line has a discount: it was given as this amount, or makes the same share of what is allocated. */
export const holdsDiscount = ({ discount, assignmentAmt }: InvoiceLine, wanted: Discount): boolean =>
  amountsOf(wanted, assignmentAmt ?? 0).some((one) => isSameAmount(one, discount ?? 0));

/** At most two decimals, in Latin digits; more where nothing would be left of a small share. */
export function percentText(value: number): string {
  const rounded = Math.round(value * 100) / 100;
  if (rounded || value <= 0) return String(rounded);
  return value.toFixed(Math.min(100, 1 - Math.floor(Math.log10(value)))).replace(/0+$/, '');
}

export const headerDiscountOf = ({ discountPercent, headerDiscountAmt }: SellerTotals): Discount => ({
  percent: discountPercent ?? 0,
  amount: headerDiscountAmt ?? undefined,
});

/** Whether an invoice has a discount on the whole. The service works one form out from the other, and rounds. */
export function holdsHeaderDiscount(totals: SellerTotals, wanted: Discount): boolean {
  const held = totals.discountPercent ?? 0;
  if (wanted.percent !== undefined && percentText(wanted.percent) === percentText(held)) return true;
  const base = totals.headerDiscountBase ?? 0;
  const amounts = amountsOf(wanted, base);
  return (
    base > 0 &&
    [totals.headerDiscountAmt ?? 0, (held * base) / 100].some((one) =>
      amounts.some((other) => isSameAmount(one, other)),
    )
  );
}

/** A discount in its other form: the amount of a percentage, or the percentage of an amount. */
export function discountCounterpartText({ percent, amount = 0 }: Discount, base: number | Missing): string {
  if ((percent ?? amount) <= 0 || !base) return '';
  return percent === undefined
    ? `${toPersianDigits(percentText((amount / base) * 100))}٪`
    : withRial(formatMoney(amount || (percent * base) / 100));
}

const DISCOUNT_RULE = `تا ${toPersianDigits(MAX_PERCENT)} درصد است و بیشتر از آن مبلغ ریالی`;

/** Stands under a discount field: what its discount comes to, and how a typed number is read. */
export function discountCaption(discount: Discount | null, base: number | Missing): string {
  const counterpart = discount && discountCounterpartText(discount, base);
  return counterpart ? `معادل ${counterpart} · ${DISCOUNT_RULE}` : DISCOUNT_RULE;
}

export const minOrderOf = (item: Pick<QuickSearchItem, 'mrq'> | Missing): number =>
  item?.mrq && item.mrq > 0 ? item.mrq : 1;

export const canResetToBasePrice = (basePrice: number | Missing, price: number | Missing): boolean =>
  !!basePrice && basePrice > 0 && basePrice !== price;

/** The most that a line may hold in a warehouse. */
export const allocationMaxOf = ({ qty, assignmentQty }: LineWarehouse): number =>
  (qty ?? 0) + (assignmentQty ?? 0);

export const isUnavailableWarehouse = (row: LineWarehouse): boolean => allocationMaxOf(row) <= 0;

export const warehouseOptionsOf = (warehouses: readonly Warehouse[] | undefined): SelectOption[] =>
  (warehouses ?? []).map(({ warehouseId, warehouseName }) => ({
    value: warehouseId,
    label: warehouseName ?? '',
  }));

export const EMPTY_BULK_ROW: BulkRow = { fromRowNumber: '', toRowNumber: '', warehouseId: null };

export function bulkRowErrors({
  fromRowNumber,
  toRowNumber,
  warehouseId,
}: BulkRow): Partial<Record<keyof BulkRow, string>> {
  const errors: Partial<Record<keyof BulkRow, string>> = {};
  if (!fromRowNumber) errors.fromRowNumber = 'از ردیف الزامی است.';
  if (!toRowNumber) {
    errors.toRowNumber = fromRowNumber ? 'تا ردیف الزامی است.' : 'ابتدا «از ردیف» را وارد کنید.';
  } else if (fromRowNumber && Number(toRowNumber) < Number(fromRowNumber)) {
    errors.toRowNumber = '«تا ردیف» باید بزرگ‌تر باشد.';
  }
  if (!warehouseId) errors.warehouseId = 'انبار را انتخاب کنید.';
  return errors;
}

export const bulkAllocationBody = (orderHeaderId: string, rows: readonly BulkRow[]): BulkAllocation => ({
  orderHeaderId,
  assignmentRows: rows.map(({ warehouseId, fromRowNumber, toRowNumber }) => ({
    ...(warehouseId === null ? {} : { warehouseId }),
    fromRowNumber: Number(fromRowNumber),
    toRowNumber: Number(toRowNumber),
  })),
});

const stateOf = (currentState: string | Missing) => (currentState ? { currentState } : {});

const PAYABLE_FIELDS = ['totalStr', 'totalNetAssignmentPayableAmtStr', 'totalNetAssignmentAmtStr'] as const;

/** What the customer pays, as the service writes it, and where: elsewhere it may be rounded otherwise. */
export type Payable = { field: (typeof PAYABLE_FIELDS)[number]; text: string };

/** The summary may still be that from before the last discount. */
export function payableOf(
  totals: SellerTotals | Missing,
  summary: ConfirmedOrderRow | Missing,
): Payable | undefined {
  const figures = { ...summary, totalStr: totals?.totalStr };
  const field = PAYABLE_FIELDS.find((one) => figures[one]);
  return field && { field, text: figures[field] ?? '' };
}

export const issueProformaBody = (
  orderHeaderId: string,
  validTime: number,
  summary: ConfirmedOrderRow | Missing,
): OrderStateChangeBody => ({
  orderHeaderId,
  stateForward: true,
  IsPreOrder: true,
  validTime,
  ...stateOf(summary?.orderStateId),
  markAsRejected: false,
});

const moveBody =
  (stateForward: boolean) =>
  (orderHeaderId: string, currentState: string | Missing): OrderStateChangeBody => ({
    orderHeaderId,
    stateForward,
    IsPreOrder: null,
    ...stateOf(currentState),
    markAsRejected: false,
  });

export const returnToDraftBody = moveBody(false);
/** The final registration: of a proforma once it is paid, and of a service order straight from its draft. */
export const finalizeBody = moveBody(true);

export const deleteInvoiceBody = (
  orderHeaderId: string,
  currentState: string | Missing,
): OrderStateChangeBody => ({ orderHeaderId, ...stateOf(currentState), doCancel: true });

/** Whether a document is printed, sent by SMS, or both. */
export type PrintMode = 'print' | 'sms' | 'printAndSms';

const SMS_PAGE_SIZE: ReportPageSize = 'a4p';

export function proformaReportParams(
  orderHeaderId: string,
  pageSize: ReportPageSize,
  withVat: boolean,
  printMode: PrintMode,
  mobile: string,
) {
  if (printMode === 'print') return { orderHeaderId, pageSize };
  return {
    orderHeaderId,
    printMode,
    mobile,
    pageSize: SMS_PAGE_SIZE,
    withVat,
    idempotencyKey: newIdempotencyKey('proforma-ui'),
  };
}

export const finalReportParams = (
  orderHeaderId: string,
  pageSize: string,
  withVat: boolean,
  printMode: PrintMode,
  mobile: string,
) => ({
  orderHeaderId,
  pageSize,
  withVat,
  printMode,
  mobile,
  idempotencyKey: newIdempotencyKey('invoice-ui'),
});

/** Where the SMS of a proforma goes; empty when there is no such number. */
export const proformaSmsTarget = (mobile: string): string =>
  isValidRecipientMobile(mobile) && !isPlaceholderMobile(mobile) ? mobile : '';

/** Without a warehouse the order is handed over in person; services have none either. */
export const changeBuyerBody = (
  orderHeaderId: string,
  buyer: BuyerListRow,
  warehouseId: string | null,
): BuyerChange => ({
  orderHeaderId,
  ownerNetworkId: buyer.shopNetworkId,
  warehouseId,
  address: buyer.address || null,
  tel: buyer.mobileNumber || buyer.tell || null,
});

export const oldCustomerText = ({ oldValue, oldValueDisplay }: CustomerChange): string =>
  oldValue ? oldValueDisplay || MISSING : 'ثبت اولیه';
