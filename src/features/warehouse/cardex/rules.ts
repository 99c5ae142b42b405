import { uniqueRows } from '@/core/http/replies';
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import type { DateRange } from '@/design/calendar/range';
import { toServerDate } from '@/design/format/dates';
import { addDays, isSameDay, startOfDay } from '@/design/format/jalali';
import { quantityText } from '../stock/quantityText';
import type { CardexMode, CardexQuantity, ProductOption, PurchasedItem } from './records';

// Dates

export const RANGE_PRESETS = [
  { value: 'all', label: 'کل سال مالی', days: null },
  { value: 'days30', label: '۳۰ روز اخیر', days: 30 },
  { value: 'days90', label: '۹۰ روز اخیر', days: 90 },
] as const;
type RangePreset = (typeof RANGE_PRESETS)[number]['value'];

export const WHOLE_YEAR: DateRange = { from: null, to: null };

export type CardexFilters = {
  /** Null: the default year. */
  fiscalYearId: FiscalYear['fiscalYearId'] | null;
  dates: DateRange;
};
export const NO_FILTERS: CardexFilters = { fiscalYearId: null, dates: WHOLE_YEAR };

export function presetDates(preset: RangePreset, today: Date): DateRange {
  const days = RANGE_PRESETS.find(({ value }) => value === preset)?.days ?? null;
  if (days === null) return WHOLE_YEAR;
  const to = startOfDay(today);
  return { from: addDays(to, -days), to };
}

const sameDay = (a: Date | null, b: Date | null) => a === b || isSameDay(a, b);

/** Dates that were chosen by hand count as the preset that they equal. */
export const presetOf = ({ from, to }: DateRange, today: Date): RangePreset | null =>
  RANGE_PRESETS.find(({ value }) => {
    const preset = presetDates(value, today);
    return sameDay(preset.from, from) && sameDay(preset.to, to);
  })?.value ?? null;

export const dateRangeError = ({ from, to }: DateRange): string | undefined =>
  from && to && toServerDate(from) > toServerDate(to)
    ? 'تاریخ پایان نباید پیش از تاریخ شروع باشد.'
    : undefined;

// Products

function toProductOption(item: PurchasedItem, mode: CardexMode): ProductOption | null {
  const isAggregate = mode === 'aggregate';
  const itemId = item.buyerOwnerMarketSourceBaseItemId ?? '';
  const value = isAggregate ? itemId : item.purchaseOwnerMarketSourceBaseItemId;
  if (!value) return null;
  const partNumber = item.partNumber ?? '';
  const baseItemName = item.baseItemName ?? '';
  const sourceName = item.sourceName ?? '';
  const sellerName = (!isAggregate && item.sellerName) || '';
  return {
    value,
    label:
      (!isAggregate && item.display) || [partNumber, baseItemName, sourceName].filter(Boolean).join(' / '),
    itemId,
    partNumber,
    baseItemName,
    sourceName,
    sellerName,
    keywords: [partNumber, item.oemPartNumber ?? '', baseItemName, sourceName, sellerName].filter(Boolean),
  };
}

/** Several suppliers of an item make one product where all count together. */
export function toProductOptions(items: readonly PurchasedItem[], mode: CardexMode): ProductOption[] {
  const options = items.map((item) => toProductOption(item, mode)).filter((option) => option !== null);
  return mode === 'aggregate' ? uniqueRows(options, ({ value }) => value) : options;
}

/**
 * The product of one mode among those of the other: the same item. Only where one of them names no item, part number
 * and name decide, which items of several brands can share.
 */
export function matchProductAcrossModes(
  wanted: Pick<ProductOption, 'itemId' | 'partNumber' | 'baseItemName'>,
  options: readonly ProductOption[],
): ProductOption | null {
  const sameItem = wanted.itemId && options.find(({ itemId }) => itemId === wanted.itemId);
  if (sameItem) return sameItem;
  const partNumber = normalizeSearchText(wanted.partNumber);
  const name = normalizeSearchText(wanted.baseItemName);
  if (!partNumber && !name) return null;
  return (
    options.find(
      (option) =>
        !(wanted.itemId && option.itemId) &&
        normalizeSearchText(option.partNumber) === partNumber &&
        (!name || normalizeSearchText(option.baseItemName) === name),
    ) ?? null
  );
}

// Movements

export const amountText = (cell: CardexQuantity | null | undefined): string =>
  cell?.quantityStr ? toPersianDigits(cell.quantityStr) : quantityText(cell?.quantity);

/** Empty for whatever isn't hours and minutes. */
export const timeText = (time: string | null | undefined): string =>
  time && /^\d{2}:\d{2}$/.test(time) ? toPersianDigits(time) : '';
