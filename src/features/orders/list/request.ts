/*
 * Turns what the user picks on the order list into the request body, and decides whether another
 * page follows. The option lists come first, and the types of period, sort, days and origin are
 * derived from them. orderListRequest brings the parts together: rangeOf gives the dates,
 * filterModelFor the chosen filters, and the search goes through searchFilterFor or searchTextFor,
 * never both. Nothing here keeps state; the clock is read only when no time is passed in.
 */
import type { GridFilter, GridRequest } from '@/core/http/gridRequest';
import { toLatinDigits } from '@/core/text/digits';
import { toServerDate } from '@/design/format/dates';
import { addDays, addJalaliMonths, startOfDay } from '@/design/format/jalali';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { OrderKind, OrderListPage } from '../records';

export const REQUEST_KIND = { sale: 1, purchase: 0 } as const satisfies Record<OrderKind, number>;
/** The menu that grants the list. */
export const MENU_PATH = {
  sale: MENU_PATHS.saleTracking,
  purchase: MENU_PATHS.purchaseTracking,
} as const satisfies Record<OrderKind, string>;

/**
 * Sets the window in orderListRequest and the test for a full page in nextPageOf, so both must use
 * this one value.
 */
export const PAGE_SIZE = 20;
export const SEARCH_DEBOUNCE_MS = 400;

export const RANGE_OPTIONS = [
  { value: 'last7', label: '۷ روز' },
  { value: 'last30', label: '۳۰ روز' },
  { value: 'last3m', label: '۳ ماه' },
  { value: 'last6m', label: '۶ ماه' },
  { value: 'last12m', label: 'یک سال' },
] as const;
/**
 * Derived from the options, so a new period does not compile until RANGE_START has a start for it.
 */
export type OrderRange = (typeof RANGE_OPTIONS)[number]['value'];
export const DEFAULT_RANGE: OrderRange = 'last7';

/**
 * Today is itself a day of the period, so 7 days go back by 6: from 14 October to 8 October.
 * Months are stepped in the Jalali calendar, not as a fixed number of days.
 */
const RANGE_START: Record<OrderRange, (today: Date) => Date> = {
  last7: (today) => addDays(today, -6),
  last30: (today) => addDays(today, -29),
  last3m: (today) => addJalaliMonths(today, -3),
  last6m: (today) => addJalaliMonths(today, -6),
  last12m: (today) => addJalaliMonths(today, -12),
};

/** Without a column the server chooses the order. */
export const SORT_OPTIONS = [
  { value: 'newest', label: 'جدیدترین', colId: null, sort: 'desc' },
  { value: 'oldest', label: 'قدیمی‌ترین', colId: 'insertDate', sort: 'asc' },
  { value: 'amountDesc', label: 'بیشترین مبلغ', colId: 'netAmount', sort: 'desc' },
  { value: 'amountAsc', label: 'کمترین مبلغ', colId: 'netAmount', sort: 'asc' },
  { value: 'longestInState', label: 'بیشترین توقف', colId: 'daysInCurrentState', sort: 'desc' },
] as const;
export type OrderSort = (typeof SORT_OPTIONS)[number]['value'];
export const DEFAULT_SORT: OrderSort = 'newest';
/**
 * Compares with the listed options, so a sort added there is accepted here as well.
 */
export const isOrderSort = (value: unknown): value is OrderSort =>
  SORT_OPTIONS.some((option) => option.value === value);

export const DAYS_OPTIONS = [
  { value: 'all', label: 'همه' },
  { value: 'under2', label: 'کمتر از ۲ روز' },
  { value: '2to5', label: '۲ تا ۵ روز' },
  { value: 'over5', label: 'بیش از ۵ روز' },
  { value: 'closed', label: 'بسته‌شده' },
] as const;

export const ORIGIN_OPTIONS = [
  { value: 'all', label: 'همه' },
  { value: 'Direct', label: 'ایجادشده توسط من' },
  { value: 'Mirrored', label: 'آینه‌ای' },
  { value: 'Pull', label: 'کششی' },
] as const;

export type OrderFilters = {
  /** The label of a state. */
  status: string | null;
  /** Time in the current state. */
  days: (typeof DAYS_OPTIONS)[number]['value'];
  origin: (typeof ORIGIN_OPTIONS)[number]['value'];
  rejected: boolean;
  inPersonDelivery: boolean;
  /** Sales only, as is the province. */
  faceToFace: boolean;
  province: string | null;
};

/**
 * With each of these values filterModelFor adds no column, so the result is an empty model.
 */
export const EMPTY_FILTERS: OrderFilters = {
  status: null,
  days: 'all',
  origin: 'all',
  rejected: false,
  inPersonDelivery: false,
  faceToFace: false,
  province: null,
};

export type OrderListQuery = {
  kind: OrderKind;
  range: OrderRange;
  /**
   * As typed; digits, case and blanks are put right only when the request is built.
   */
  search: string | null;
  sort: OrderSort;
  filters: OrderFilters;
};

export type OrderListBody = {
  /**
   * Null in orderRowRequest, which looks for an order whatever its date.
   */
  fromDate: string | null;
  toDate: string | null;
  requestKind: number;
  agGridRequest: Pick<GridRequest, 'startRow' | 'endRow' | 'sortModel' | 'filterModel'>;
  searchText: string | null;
};

type FilterModel = GridRequest['filterModel'];

/**
 * Both days belong to the period. The time of day is cut off first, so the start is reckoned from
 * midnight.
 */
export function rangeOf(range: OrderRange, now = new Date()): { fromDate: string; toDate: string } {
  const today = startOfDay(now);
  return { fromDate: toServerDate(RANGE_START[range](today)), toDate: toServerDate(today) };
}

/**
 * A set filter takes its values as text, booleans too, hence 'true' and 'false' below.
 */
const oneOf = (value: string): GridFilter => ({ filterType: 'set', values: [value] });
const IS_TRUE = oneOf('true');

/**
 * Each span of days also asks for open orders, so a closed one is not found by its day count. The
 * limits match the tones of daysInStateView (below 2, 2 to 5, above 5) but are written out here,
 * so a change to STUCK_DAYS does not reach them.
 */
const DAYS_FILTERS: Record<OrderFilters['days'], FilterModel> = {
  all: {},
  under2: {
    daysInCurrentState: { filterType: 'number', type: 'inRange', filter: 0, filterTo: 1 },
    isOpen: IS_TRUE,
  },
  '2to5': {
    daysInCurrentState: { filterType: 'number', type: 'inRange', filter: 2, filterTo: 5 },
    isOpen: IS_TRUE,
  },
  over5: {
    daysInCurrentState: { filterType: 'number', type: 'greaterThan', filter: 5 },
    isOpen: IS_TRUE,
  },
  closed: { isOpen: oneOf('false') },
};

/**
 * Spreading false or null adds no key, so a filter that is off is absent from the model. Face to
 * face and province are dropped for purchases even when they are still set in the filters.
 */
export function filterModelFor(filters: OrderFilters, kind: OrderKind): FilterModel {
  const { status, days, origin, rejected, inPersonDelivery, faceToFace, province } = filters;
  const isSale = kind === 'sale';
  return {
    ...(status && { orderStateStr: oneOf(status) }),
    ...(rejected && { isRejected: IS_TRUE }),
    ...(inPersonDelivery && { isInPersonDelivery: IS_TRUE }),
    ...(isSale && faceToFace && { isFaceToFace: IS_TRUE }),
    ...(isSale && province && { prev: oneOf(province) }),
    ...(origin !== 'all' && { orderOriginType: oneOf(origin) }),
    ...DAYS_FILTERS[days],
  };
}

/** The status has chips of its own and does not count. */
export function activeFilterCount(filters: OrderFilters, kind: OrderKind): number {
  // Counting the columns really sent keeps the number in step with the kind: a province left over
  // from sales does not count for purchases. isOpen merely accompanies a span of days, and is a
  // choice of its own only with 'closed'.
  const columns = Object.keys(filterModelFor({ ...filters, status: null }, kind));
  return columns.filter((column) => column !== 'isOpen' || filters.days === 'closed').length;
}

/**
 * The prefix alone is enough, so a number is recognised while it is still being typed. Both
 * patterns expect capitals and Latin digits.
 */
const INVOICE_NUMBER = /^IN-?\d*$/;
/**
 * Digits without a prefix count as a request number, but at least one is needed, so an empty
 * search does not match.
 */
const REQUEST_NUMBER = /^(?:(?:SO|PO)-?\d*|\d+)$/;

/** A search that looks like a number is a filter on that number, any other is a search for a name. */
export function searchFilterFor(text: string | null): FilterModel | null {
  // Must come before the patterns, whose \d knows Latin digits only. ' ۱۲۳۴ ' becomes '1234', and
  // that form is also what is sent.
  const filter = toLatinDigits(text ?? '')
    .trim()
    .toUpperCase();
  const contains = { filterType: 'text', type: 'contains', filter } as const;
  if (INVOICE_NUMBER.test(filter)) return { invoiceNoStr: contains };
  return REQUEST_NUMBER.test(filter) ? { poNoStr: contains } : null;
}

/**
 * Goes by the answer of searchFilterFor, so a number is never sent as text too. It returns the
 * text as typed, trimmed, and null for a blank one.
 */
export const searchTextFor = (text: string | null): string | null =>
  searchFilterFor(text) ? null : text?.trim() || null;

/**
 * Pages count from 1: page 3 asks for rows 40 to 60. Without now, rangeOf takes the current time.
 * The search columns differ from those of the filters, so merging the two overwrites nothing.
 */
export function orderListRequest(
  { kind, range, search, sort, filters }: OrderListQuery,
  page: number,
  now?: Date,
): OrderListBody {
  const order = SORT_OPTIONS.find(({ value }) => value === sort);
  return {
    ...rangeOf(range, now),
    requestKind: REQUEST_KIND[kind],
    agGridRequest: {
      startRow: (page - 1) * PAGE_SIZE,
      endRow: page * PAGE_SIZE,
      sortModel: order?.colId ? [{ colId: order.colId, sort: order.sort }] : [],
      filterModel: { ...filterModelFor(filters, kind), ...searchFilterFor(search) },
    },
    searchText: searchTextFor(search),
  };
}

/** One request by its id, however old it is. */
export const orderRowRequest = (kind: OrderKind, orderHeaderId: string): OrderListBody => ({
  fromDate: null,
  toDate: null,
  requestKind: REQUEST_KIND[kind],
  agGridRequest: {
    startRow: 0,
    endRow: 1,
    sortModel: [],
    filterModel: { orderHeaderId: oneOf(orderHeaderId.toLowerCase()) },
  },
  searchText: null,
});

export function nextPageOf(
  { list, totalRecords }: Pick<OrderListPage, 'list' | 'totalRecords'>,
  loadedPages: number,
): number | undefined {
  // Both conditions must hold: the last page was full, and the total exceeds the rows covered so
  // far. With 2 pages loaded and 41 in all, 40 < 41 gives page 3.
  return list.length >= PAGE_SIZE && loadedPages * PAGE_SIZE < totalRecords ? loadedPages + 1 : undefined;
}
