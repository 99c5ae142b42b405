/*
 * Turns the filters into a request, a count of active filters and a date error, and works out
 * which page comes next. The request and the count share the same conditions, so a filter that is
 * not sent is not counted either.
 */
import { plainNumberText } from '@/core/text/numberText';
import type { FollowUpFilters, FollowUpPage, FollowUpRow } from './records';

/**
 * Sent with the request, and used for paging when the reply tells no size.
 */
const FOLLOW_UP_PAGE_SIZE = 50;

export const EMPTY_FOLLOW_UP_FILTERS: FollowUpFilters = {
  fromDay: null,
  toDay: null,
  warehouseId: null,
  statusId: null,
  kindId: null,
  discrepancyNo: '',
  requisitionNo: '',
  document: 'all',
  onlyWithPendingDetails: false,
};

/** Undefined for what is no number. */
function numberOf(typed: string): number | undefined {
  const text = plainNumberText(typed);
  const value = Number(text);
  // `Number('')` is 0, so without the check on `text` an empty field would filter by 0.
  return text && Number.isFinite(value) ? value : undefined;
}

/** The conditions that the filters come to; JSON leaves out the undefined ones. */
const conditionsOf = (filters: FollowUpFilters) => ({
  fromDate: filters.fromDay ?? undefined,
  toDate: filters.toDay ?? undefined,
  warehouseId: filters.warehouseId ?? undefined,
  statusId: filters.statusId ?? undefined,
  kindId: filters.kindId ?? undefined,
  discrepancyNo: numberOf(filters.discrepancyNo),
  requisitionNo: numberOf(filters.requisitionNo),
  hasDocument: filters.document === 'all' ? undefined : filters.document === 'with',
  onlyWithPendingDetails: filters.onlyWithPendingDetails || undefined,
});

export const followUpRequestOf = (filters: FollowUpFilters, page: number) => ({
  ...conditionsOf(filters),
  page,
  pageSize: FOLLOW_UP_PAGE_SIZE,
});

/** The two ends of the period are one filter. */
export function followUpFilterCount(filters: FollowUpFilters): number {
  const { fromDate, toDate, ...others } = conditionsOf(filters);
  // A period with both ends and a status make 2. A `hasDocument` of false counts too, as only
  // undefined is left out.
  return [fromDate ?? toDate, ...Object.values(others)].filter((value) => value !== undefined).length;
}

/**
 * Equal days pass, and so does a period with an open end.
 */
export const followUpDateError = ({ fromDay, toDay }: FollowUpFilters): string | null =>
  fromDay && toDay && toDay < fromDay ? 'تاریخ پایان باید برابر یا بعد از تاریخ شروع باشد.' : null;

/**
 * With 120 rows in pages of 50, page 2 gives 100 < 120 and so page 3; there 150 < 120 fails and
 * the paging ends.
 */
export const nextFollowUpPage = ({ page, pageSize, totalCount }: FollowUpPage): number | undefined =>
  page * (pageSize || FOLLOW_UP_PAGE_SIZE) < totalCount ? page + 1 : undefined;

/** Some of its lines wait for a decision. */
export const needsReview = ({ pendingDetailCount }: FollowUpRow): boolean => (pendingDetailCount ?? 0) > 0;
