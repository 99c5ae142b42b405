/*
 * Loads the levels of the review: accounts as one list, parties and document lines page by page.
 * Each hook builds a request body from filters and selection and uses that body in the cache key
 * too, so any change in it leads to another entry. Parties are paged by row offset and document
 * lines by page number, but `loadedBefore` decides for both whether more is to come. The fiscal
 * year is fetched on demand, for work that can't start without it.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { gridRequestOf } from '@/core/http/gridRequest';
import { defaultFiscalYearOf, fiscalYears } from '@/core/lookups/fiscalYears';
import { MINUTE_MS, usePages, useShopId } from '@/core/queries';
import { fetchAccounts, fetchDetails, fetchDocuments } from './api';
import { isNumberRangeInvalid, type ReviewFilters } from './filters';
import { accountReviewKeys } from './keys';
import type { AccountLevel, ReviewSelection } from './levels';
import type { ReviewPage } from './records';
import {
  accountListBody,
  DETAIL_PAGE_SIZE,
  DOCUMENT_PAGE_SIZE,
  detailListBody,
  documentDetailBody,
  type FilterModel,
  type FiscalYearId,
  type SortModel,
} from './requests';

/**
 * Half a minute of freshness, and no silent retries: a failure is shown at once.
 */
const SHARED = { staleTime: MINUTE_MS / 2, retry: false } as const;

/** For what can't go on without it: waits for the default year, and asks again while there is none. */
export function useFetchFiscalYear() {
  const client = useQueryClient();
  const shop = useShopId();
  return async () => {
    const years = await client.fetchQuery({
      ...fiscalYears(shop),
      // Once the cached years have a default, they are reused without a request. With none, the
      // age allowed is 0, so every call asks the service again.
      staleTime: ({ state }) => (defaultFiscalYearOf(state.data) ? Number.POSITIVE_INFINITY : 0),
    });
    return defaultFiscalYearOf(years)?.fiscalYearId ?? null;
  };
}

export function useAccountLevel(level: AccountLevel, filters: ReviewFilters, selection: ReviewSelection) {
  // One body serves both the key and the request, so what is cached under a key is what was asked
  // for.
  const body = accountListBody(level, filters, selection);
  return useQuery({
    ...SHARED,
    queryKey: accountReviewKeys.accounts(useShopId(), body),
    queryFn: ({ signal }) => fetchAccounts(body, signal),
  });
}

/** How many rows are loaded, unless the last page was the end. */
function loadedBefore<Row>(pages: readonly ReviewPage<Row>[], pageSize: number): number | undefined {
  const last = pages.at(-1);
  const loaded = pages.reduce((count, { rows }) => count + rows.length, 0);
  // A short page ends the list, and so does reaching the total. With pages of 50 and a total of
  // 120, the results are 50, 100, then undefined after the third page of 20. With a total of 100,
  // the second page is full but ends the list, which saves a request for an empty page.
  return !last || last.rows.length < pageSize || loaded >= last.total ? undefined : loaded;
}

export function useDetailLevel(
  filters: ReviewFilters,
  selection: ReviewSelection,
  sortModel: SortModel,
  filterModel: FilterModel,
) {
  const body = detailListBody(filters, selection);
  // Sort and column filters are not part of `body`, so they are added to the key here; without
  // them a new order would show the old rows. The row range stays out, as all pages live under one
  // key.
  const queryKey = accountReviewKeys.details(useShopId(), { ...body, sortModel, filterModel });
  return usePages({
    ...SHARED,
    queryKey,
    queryFn: ({ pageParam, signal }) =>
      fetchDetails(
        {
          ...body,
          ...gridRequestOf({
            startRow: pageParam,
            endRow: pageParam + DETAIL_PAGE_SIZE,
            sortModel,
            filterModel,
          }),
        },
        signal,
      ),
    initialPageParam: 0,
    // The number of rows loaded is the offset at which the next page starts.
    getNextPageParam: (_, pages) => loadedBefore(pages, DETAIL_PAGE_SIZE),
  });
}

export type DateOrder = 'desc' | 'asc';
/**
 * Shared with the export of documents, so that the file and the screen are sorted by the same
 * field.
 */
export const sortModelOf = (sort: DateOrder): SortModel => [{ colId: 'regDate', sort }];

export function useDocumentTurnover(
  filters: ReviewFilters,
  selection: ReviewSelection,
  fiscalYearId: FiscalYearId,
  order: DateOrder,
) {
  const body = documentDetailBody(filters, selection, fiscalYearId);
  const sortModel = sortModelOf(order);
  // The order is in the key, so turning it round starts again from the first page and doesn't
  // append to the old rows.
  const queryKey = accountReviewKeys.documents(useShopId(), { ...body, sortModel });
  // Nothing is requested while the range of document numbers is reversed.
  return usePages({
    ...SHARED,
    queryKey,
    queryFn: ({ pageParam, signal }) =>
      fetchDocuments(
        { ...body, pageNumber: pageParam, pageSize: DOCUMENT_PAGE_SIZE, sortModel, filterModel: {} },
        signal,
      ),
    initialPageParam: 1,
    // Pages are numbered from 1, so after two loaded pages the next is 3. The count from
    // `loadedBefore` only tells here whether there is a next one.
    getNextPageParam: (_, pages) =>
      loadedBefore(pages, DOCUMENT_PAGE_SIZE) === undefined ? undefined : pages.length + 1,
    enabled: !isNumberRangeInvalid(filters.fromCode, filters.toCode),
  });
}
