/*
 * Turns a requisition row, and what was typed about its transport, into request bodies,
 * confirmation questions and print parameters. A row is first read into TransportValues; those
 * values then go, together with what was stored, to toBillOfLadingBody or permanentBodyOf. Both
 * use carrierOf and costOf to decide whether a field is sent at all. The confirmation texts share
 * their wording of the bill and the warehouse. No state is kept here: the functions compute from
 * their arguments alone.
 */
import { toPersianDigits } from '@/core/text/digits';
import { isolated } from '@/design/format/texts';
import { ORDER_STATE } from '../../orders/orderState';
import { normalizeRecipientMobile } from '../../orders/recipientMobile';
import type { FreightValues } from './freight';
import type { OrderForPrint, RequisitionHeader, RequisitionStateChange } from './records';
import { hasBillNumber, isInitialStock as isOfInitialStock } from './rules';

export const DESCRIPTION_MAX = 255;
export const RETURN_DESCRIPTION_MAX = 500;

/** Stands in the place of a bill number to list what waits for its permanent receipt. */
export const PERMANENT_LIST_BOL = 'bol';

// The bill of lading

export type TransportValues = {
  transporterCompanyName: string;
  billOfLanding: string;
  /** Whole Rial. */
  transportationCost: number | null;
  description: string;
  /** Of sales only. */
  freight?: FreightValues;
};

/** What the fields of the way are called on the screen. */
export const TRANSPORT_NAMES = {
  billOfLanding: 'شماره بارنامه',
  transporterCompanyName: 'نام باربری',
  transportationCost: 'مبلغ کرایه',
} as const;

/**
 * A stored cost of 0 becomes null, so the form starts with no cost, and a bill number that
 * hasBillNumber refuses is read as an empty string.
 */
export const transportValuesFromRow = (row: RequisitionHeader): TransportValues => ({
  transporterCompanyName: row.transporterCompanyName ?? '',
  billOfLanding: hasBillNumber(row.billOfLanding) ? (row.billOfLanding ?? '') : '',
  transportationCost: row.transportationCost || null,
  description: row.description ?? '',
});

type StoredTransport = Pick<RequisitionHeader, 'transporterCompanyName' | 'transportationCost'>;

// What was stored and then emptied is sent empty: left out, the server would keep it.
const carrierOf = ({ transporterCompanyName }: TransportValues, stored: StoredTransport) =>
  transporterCompanyName || stored.transporterCompanyName ? { transporterCompanyName } : {};
/**
 * Null turns into 0 on the way out: with 900,000 stored and the field emptied, {
 * transportationCost: 0 } is sent. With nothing stored and nothing typed, the key is missing
 * altogether.
 */
const costOf = ({ transportationCost }: TransportValues, stored: StoredTransport) =>
  transportationCost || stored.transportationCost ? { transportationCost: transportationCost ?? 0 } : {};

/**
 * The description and the bill number go out even when empty; only the carrier and the cost depend
 * on what was stored. Without `stored`, an emptied carrier or cost can't be told from one never
 * filled, and is left out.
 */
export const toBillOfLadingBody = (
  requisitionHeaderId: string,
  values: TransportValues,
  stored: StoredTransport = {},
) => ({
  requisitionHeaderId,
  description: values.description,
  ...carrierOf(values, stored),
  billOfLanding: values.billOfLanding,
  ...costOf(values, stored),
});

/** The permanent receipt of a requisition, as far as it is the form's. */
export function permanentBodyOf(
  row: RequisitionHeader,
  values: TransportValues,
): Omit<RequisitionStateChange, 'stateForward'> {
  // The typed bill number is sent only while the row has none, so a number that is already stored
  // is not written over from here.
  const { description, billOfLanding } = values;
  const body = { requisitionHeaderId: row.requisitionHeaderId, description };
  // For initial stock the body ends here: transport values are not sent, whatever the form holds.
  if (isOfInitialStock(row)) return body;
  return {
    ...body,
    ...carrierOf(values, row),
    ...(!hasBillNumber(row.billOfLanding) && billOfLanding && { billOfLanding }),
    ...costOf(values, row),
  };
}

// What the receipts ask before they are made

const withBill = ({ billOfLanding }: RequisitionHeader) =>
  hasBillNumber(billOfLanding)
    ? `بارنامه با شماره ${isolated(toPersianDigits(billOfLanding ?? ''))}`
    : 'بارنامه';

const forWarehouse = ({ warehouseName }: RequisitionHeader) => `برای انبار «${warehouseName ?? ''}»`;

export const temporaryConfirmText = (row: RequisitionHeader): string =>
  `${withBill(row)} ${forWarehouse(row)} رسید موقت شود؟`;

export function permanentConfirmText(row: RequisitionHeader, isInitialStock: boolean): string {
  // The leading space belongs to the reference, so that a row without one leaves no double space
  // in the question.
  const reference = row.referenceId ? ` با شماره مرجع ${isolated(toPersianDigits(row.referenceId))}` : '';
  return `${isInitialStock ? 'سند' : 'بارنامه'}${reference} ${forWarehouse(row)} رسید دائم شود؟`;
}

export const returnConfirmText = (row: RequisitionHeader, stageName: string): string =>
  `${withBill(row)} ${forWarehouse(row)} برگشت از ${stageName} شود؟`;

// Prints

export const PARCEL_LABEL_SIZES = [
  { value: 'label', label: 'برچسب ۱۰ در ۱۵ سانتی‌متر' },
  { value: 'a5p', label: 'A5 عمودی' },
  { value: 'r80', label: 'چاپگر حرارتی ۸۰ میلی‌متری' },
] as const;
/**
 * Derived from the list, so a size added there is at once part of the type and accepted by
 * isParcelLabelSize.
 */
export type ParcelLabelSize = (typeof PARCEL_LABEL_SIZES)[number]['value'];
export const DEFAULT_PARCEL_LABEL_SIZE: ParcelLabelSize = 'label';

export const isParcelLabelSize = (value: unknown): value is ParcelLabelSize =>
  PARCEL_LABEL_SIZES.some((size) => size.value === value);

/** The label is the size that the report has by itself. */
export const pageSizeParamOf = (size: ParcelLabelSize): string | undefined =>
  size === 'label' ? undefined : size;

export const REQUISITION_REPORT = 'inv_requisition';
export const RECEIPTS_REPORT = 'inv_multiRequisition';
export const WAYBILL_REPORT = 'inv_waybill';
export const PACKING_LIST_REPORT = 'inv_packingList';
export const PARCEL_LABEL_REPORT = 'inv_parcelLabel';
export const RETURN_REPORT = 'sal_return_invoice';

/**
 * An absent or empty page size leaves the key out. With pageSizeParamOf, 'label' gives { headerId
 * } alone, while 'r80' gives { headerId, pageSize: 'r80' }.
 */
export const shippingReportParams = (headerId: string, pageSize?: string) => ({
  headerId,
  ...(pageSize && { pageSize }),
});

// The invoice print, which goes to the customer's phone too

export const isDescriptionFrozen = ({ orderState }: OrderForPrint): boolean =>
  orderState?.toLowerCase() === ORDER_STATE.invoiceCanceled;

/**
 * The key comes from the caller: one made here would differ at each call, and a repeated attempt
 * could not be recognised as the same print and message.
 */
export const invoicePrintParams = (
  orderHeaderId: string,
  mobile: string,
  withVat: boolean,
  idempotencyKey: string,
) => ({
  orderHeaderId,
  printMode: 'printAndSms',
  mobile: normalizeRecipientMobile(mobile),
  pageSize: 'a4p',
  withVat,
  idempotencyKey,
});
