/*
 * Builds the request for one page of customer cards and works out where the next page starts.
 * Paging goes by row offset: the number from `nextStartRowOf` fits the `startRow` of the builder.
 */
import { gridRequestOf } from '@/core/http/gridRequest';
import type {
  CustomerCardFilters,
  CustomerCardPage,
  CustomerCardQuery,
  CustomerCardRequest,
} from './records';

export const PAGE_SIZE = 20;
export const SEARCH_DEBOUNCE_MS = 400;

export const EMPTY_FILTERS: CustomerCardFilters = {
  fromDate: null,
  toDate: null,
  locationId: null,
  customerGroupIds: [],
  balanceStatus: null,
  partyTypeIds: [],
};

export function buildCustomerCardRequest(
  { search, ...filters }: CustomerCardQuery,
  startRow: number,
): CustomerCardRequest {
  // Null and empty lists mean "not set" and drop out; with only a location chosen, one pair is
  // left.
  const set = Object.entries(filters).filter(([, value]) =>
    Array.isArray(value) ? value.length : value !== null,
  );
  // A `startRow` of 20 asks for 20 to 40. Spreading null, '' or 0 adds no key.
  return {
    agGridRequest: gridRequestOf({ startRow, endRow: startRow + PAGE_SIZE }),
    ...(search && { searchText: search }),
    ...(set.length && { filters: Object.fromEntries(set) }),
  };
}

/** How many groups of filters are set; both ends of the date range are one. */
export const activePanelFilterCount = (filters: CustomerCardFilters): number =>
  [
    filters.fromDate ?? filters.toDate,
    filters.locationId,
    filters.customerGroupIds.length,
    filters.balanceStatus,
    filters.partyTypeIds.length,
  ].filter(Boolean).length;

/** Nothing once the list is complete. */
export function nextStartRowOf(
  last: CustomerCardPage,
  pages: readonly CustomerCardPage[],
): number | undefined {
  // With 45 rows in all, two pages of 20 give 40, and a third of 5 ends the list. An empty last
  // page ends it too, or the same offset would be asked for again.
  const loaded = pages.reduce((count, { rows }) => count + rows.length, 0);
  return last.rows.length > 0 && loaded < last.totalRows ? loaded : undefined;
}
