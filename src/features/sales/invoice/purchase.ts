/*
 * Turns the summary of a confirmed order into a purchase registration: whether one may be made,
 * what its form starts with, what is wrong with its values and what is sent. The preset taken from
 * a pull order feeds both the default values and the source options, so the two agree. The body
 * builder checks nothing itself and sends a missing source as an empty string, so values have to
 * pass the error check first. No state is kept here, and the current day comes from the caller.
 */
import { toPersianDigits } from '@/core/text/digits';
import { toServerDate, toServerDayStart } from '@/design/format/dates';
import type { SelectOption } from '@/design/pickers/SelectField';
import { ORDER_STATE } from '../../orders/orderState';
import type { ConfirmedOrderRow } from '../records';
import type { OwnerSource, PurchaseInvoice } from './records';

type Summary = ConfirmedOrderRow | null | undefined;

export const DESCRIPTION_MAX_LENGTH = 250;

/** Where the goods of a pull order come from, and where they go to: settled by the order. */
export type PurchasePreset = {
  ownerSourceId: string | null;
  ownerSourceName: string | null;
  warehouseId: string | null;
};

export type PurchaseValues = {
  ownerSourceId: string | null;
  refNo: string;
  warehouseId: string | null;
  /** "YYYY-MM-DD" of the local calendar; empty without a date. */
  issueDate: string;
  factorDescription: string;
};

type PurchaseErrors = Partial<Record<keyof PurchaseValues, string>>;

/**
 * Null for an order that is no pull order. Empty strings count as missing, so an empty pull source
 * falls back to the requested one, and then to null.
 */
export const purchasePresetOf = (summary: Summary): PurchasePreset | null =>
  summary?.orderOriginType === 'Pull'
    ? {
        ownerSourceId: summary.pullOwnerSourceId || summary.requestedOwnerSourceId || null,
        ownerSourceName: summary.pullOwnerSourceName || summary.requestedOwnerSourceName || null,
        warehouseId: summary.warehouseId || null,
      }
    : null;

/** A proforma counts as registered whether or not there is a purchase: none can be added to it. */
const isPurchaseRegistered = ({ orderState, hasPurchaseOrder }: ConfirmedOrderRow) =>
  orderState === ORDER_STATE.proforma || hasPurchaseOrder === true;

/**
 * Without a summary the answer is false. A purchase number, the proforma state or the purchase
 * flag is each enough to refuse.
 */
export const canRegisterPurchase = (summary: Summary): boolean =>
  !!summary && !summary.purchaseNo && !isPurchaseRegistered(summary);

export const defaultPurchaseValues = (preset: PurchasePreset | null, today: Date): PurchaseValues => ({
  ownerSourceId: preset?.ownerSourceId ?? null,
  refNo: '',
  warehouseId: preset?.warehouseId ?? null,
  issueDate: toServerDate(today),
  factorDescription: '',
});

/**
 * With code 12, an empty nickname and the name "A" this gives "12 - A".
 */
const sourceLabel = ({ detailCode, nickName, ownerSourceName }: OwnerSource): string =>
  `${detailCode ?? ''} - ${nickName || ownerSourceName || ''}`;

/** The seller's sources; that of a pull order is offered even if it is none of them. */
export function sourceOptionsOf(
  sources: readonly OwnerSource[],
  preset: PurchasePreset | null,
): SelectOption[] {
  const options = sources.map((source) => ({ value: source.ownerSourceId, label: sourceLabel(source) }));
  const { ownerSourceId: value, ownerSourceName: label } = preset ?? {};
  // The preset source goes first, but only with both an id and a name. One already listed is not
  // doubled and keeps its label with the code.
  return value && label && !options.some((option) => option.value === value)
    ? [{ value, label }, ...options]
    : options;
}

/**
 * Holds a key only for a value that fails, so an empty object means valid. Dates compare as text,
 * which works because year, month and day stand in that order; an empty date sorts before any
 * other and passes. A description of exactly 250 passes, 251 does not.
 */
export function purchaseErrors(values: PurchaseValues, service: boolean, now: Date): PurchaseErrors {
  const { ownerSourceId, refNo, warehouseId, issueDate, factorDescription } = values;
  return {
    ...(!ownerSourceId && { ownerSourceId: 'نام منبع الزامی است.' }),
    ...(!refNo.trim() && { refNo: 'شماره فاکتور الزامی است.' }),
    ...(!service && !warehouseId && { warehouseId: 'نام انبار الزامی است.' }),
    ...(issueDate > toServerDate(now) && { issueDate: 'تاریخ صدور نمی‌تواند بعد از امروز باشد.' }),
    ...(factorDescription.length > DESCRIPTION_MAX_LENGTH && {
      factorDescription: `توضیحات فاکتور تا ${toPersianDigits(DESCRIPTION_MAX_LENGTH)} نویسه می‌تواند باشد.`,
    }),
  };
}

/**
 * For a service the warehouse is left out even if the form holds one, and an empty date is left
 * out too.
 */
export const purchaseOrderBody = (
  orderHeaderId: string,
  { ownerSourceId, warehouseId, refNo, issueDate, factorDescription }: PurchaseValues,
  category: string,
  service: boolean,
): PurchaseInvoice => ({
  orderHeaderId,
  ownerSourceId: ownerSourceId ?? '',
  ...(!service && warehouseId && { warehouseId }),
  refNo,
  ...(issueDate && { issueDate: toServerDayStart(issueDate) }),
  factorDescription,
  category,
});
