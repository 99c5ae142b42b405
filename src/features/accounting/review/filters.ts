/*
 * Holds the filters of the account review and converts them: typed text to a document number, a
 * day to a request parameter, and the set filters to a Persian summary. The count and the summary
 * are both made from `partsOf`, so they can't disagree.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDate, type ServerDate, toServerDayStart } from '@/design/format/dates';
import { digitsOnly } from '@/design/format/money';

export type ReviewFilters = {
  fromDate?: ServerDate;
  toDate?: ServerDate;
  /** Numbers of documents. */
  fromCode?: number;
  toCode?: number;
  withUnBalanced: boolean;
};

export const EMPTY_FILTERS: ReviewFilters = { withUnBalanced: false };

export const RANGE_ERROR = 'از شماره نباید بزرگ‌تر از تا شماره باشد.';

/**
 * Zero, and numbers too large to be held exactly, become undefined, which the filters take as no
 * bound.
 */
export function parseDocumentNumber(text: string): number | undefined {
  const number = Number(digitsOnly(text));
  return Number.isSafeInteger(number) && number > 0 ? number : undefined;
}

/**
 * A range with an open end is valid, and so is one from 5 to 5; only 6 to 5 is refused.
 */
export const isNumberRangeInvalid = (from: number | undefined, to: number | undefined) =>
  from !== undefined && to !== undefined && from > to;

/** The last day counts from its start, as the first one does. */
export const dateParamOf = (day: ServerDate | undefined) =>
  day ? toServerDayStart(day.slice(0, 10)) : undefined;

/**
 * Unset filters are falsy and fall out at the end. Numbers may be tested this way because
 * `parseDocumentNumber` lets no 0 through.
 */
const partsOf = ({ fromDate, toDate, fromCode, toCode, withUnBalanced }: ReviewFilters) =>
  [
    fromDate && `از تاریخ: ${formatJalaliDate(fromDate)}`,
    toDate && `تا تاریخ: ${formatJalaliDate(toDate)}`,
    fromCode && `از شماره: ${toPersianDigits(fromCode)}`,
    toCode && `تا شماره: ${toPersianDigits(toCode)}`,
    withUnBalanced && 'همراه با اسناد ناتراز',
  ].filter(Boolean);

export const activeFilterCount = (filters: ReviewFilters) => partsOf(filters).length;
export const filtersSummary = (filters: ReviewFilters) => partsOf(filters).join(' · ') || 'بدون فیلتر';
