/*
 * Turns the user's filters and a page number into a grid request, and tells from the pages
 * received whether another follows. The filters pass through questionOf to drop outer spaces, then
 * through pageRequest; nextPageOf works on what came back.
 */
import { type GridFilter, gridRequestOf } from '@/core/http/gridRequest';
import type { StoredItem } from './records';

/**
 * Both the range asked for and the test for a full page rest on this number.
 */
const PAGE_SIZE = 20;

/**
 * The blank value is the filter type sent for omsbiLocation; null sends no such filter.
 */
export const STATUSES = [
  { value: 'all', label: 'همه', blank: null },
  { value: 'allocated', label: 'آدرس‌دهی شده', blank: 'notBlank' },
  { value: 'unallocated', label: 'بدون آدرس', blank: 'blank' },
] as const;

export const SEARCH_COLUMNS = [
  { value: 'partNumber', label: 'کد کالا', placeholder: 'جستجوی کد کالا' },
  { value: 'ownerMarketSourceBaseItemName', label: 'نام کالا', placeholder: 'جستجوی نام کالا' },
] as const;

export type StoredItemFilters = {
  search: string;
  searchColumn: (typeof SEARCH_COLUMNS)[number]['value'];
  status: (typeof STATUSES)[number]['value'];
};

export const NO_FILTERS: StoredItemFilters = { search: '', searchColumn: 'partNumber', status: 'all' };

/** What is asked for, so that the same question has one answer. */
export const questionOf = ({ search, ...filters }: StoredItemFilters): StoredItemFilters => ({
  ...filters,
  search: search.trim(),
});

/**
 * Expects a search that is already trimmed: spaces alone would count as a search here.
 */
export function pageRequest({ search, searchColumn, status }: StoredItemFilters, page: number) {
  const filterModel: Record<string, GridFilter> = {};
  if (search) filterModel[searchColumn] = { filterType: 'text', type: 'contains', filter: search };
  const blank = STATUSES.find(({ value }) => value === status)?.blank;
  if (blank) filterModel.omsbiLocation = { filterType: 'text', type: blank };
  // Pages count from 1, so page 3 asks for rows 40 to 60.
  return gridRequestOf({ startRow: (page - 1) * PAGE_SIZE, endRow: page * PAGE_SIZE, filterModel });
}

export type StoredItemPage = {
  rows: StoredItem[];
  /** With rows that hold nothing and are left out. */
  received: number;
  /** Null where the server doesn't tell. */
  total: number | null;
};

export function nextPageOf(pages: readonly StoredItemPage[]): number | undefined {
  const last = pages.at(-1);
  // No pages yet, or a last page that isn't full, means there is nothing more to ask for.
  if (!last || last.received < PAGE_SIZE) return undefined;
  const received = pages.reduce((sum, page) => sum + page.received, 0);
  // With a total of 45, two full pages give 40, so page 3 follows; with a total of 40 it doesn't.
  // An unknown total goes on until a page comes back short.
  return last.total === null || received < last.total ? pages.length + 1 : undefined;
}
