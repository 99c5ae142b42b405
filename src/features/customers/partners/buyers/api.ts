/*
 * Talks to the server about customers: reads them by page, by search or by a lasting code, and
 * adds, changes and deletes them. The grid takes one kind per request, so a list over both kinds
 * is put together from parallel replies. All reading ends in fetchBuyers, which adds the kind to
 * the request and unpacks the reply. Filters are turned into the grid's form here, just before
 * they are sent.
 */
import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { type GridRequest, gridRequestOf } from '@/core/http/gridRequest';
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { writeTo } from '@/core/writes/writeTo';
import { withTexts } from '../texts';
import {
  BUYER_TEXTS,
  type BuyerFilters,
  type BuyerKind,
  type BuyerPage,
  type BuyerRow,
  type BuyerTab,
} from './records';
import {
  type AddBuyerBody,
  BUYER_LIST_KINDS,
  BUYER_TAB_TYPE,
  buyerFilterModel,
  buyerKindOf,
  buyerSearches,
  containing,
  mergeBuyerRows,
  type UpdateBuyerBody,
} from './rules';

/** Rows of a page over all kinds. */
const BUYER_PAGE = 30;
/**
 * For each request, not for the whole search. As a search has no second page, matches beyond the
 * first 50 of a column are not listed.
 */
const BUYER_SEARCH_ROWS = 50;

/**
 * The end is exclusive: 0 to 15 and then 15 to 30 are neighbouring pages. A reply without a total
 * counts as 0, which makes it the last page of its kind.
 */
export async function fetchBuyers(
  kind: BuyerKind,
  startRow: number,
  endRow: number,
  signal?: AbortSignal,
  filterModel?: GridRequest['filterModel'],
): Promise<{ list: BuyerRow[]; totalCount: number }> {
  const request: GridRequest & { model: { legalType: number } } = {
    ...gridRequestOf({ startRow, endRow, filterModel }),
    model: { legalType: BUYER_TAB_TYPE[kind] },
  };
  const { data } = await api.shop.post('buyer/aggrid', request, { signal });
  return {
    list: listOf<BuyerRow>(data).map((row) => withTexts(row, BUYER_TEXTS)),
    totalCount: data?.totalCount ?? 0,
  };
}

/**
 * With two kinds each gets 30 / 2 = 15 rows. The next start moves on by the same number, so
 * reading and paging must both take it from here.
 */
export const buyerPageSize = (tab: BuyerTab) => Math.ceil(BUYER_PAGE / BUYER_LIST_KINDS[tab].length);

/** The rows of each kind from `start` on, persons first. */
export async function fetchBuyerPage(
  tab: BuyerTab,
  filters: BuyerFilters,
  start: number,
  signal?: AbortSignal,
): Promise<BuyerPage> {
  const filterModel = buyerFilterModel(filters);
  // The kinds are read from the same start, also one that has already run out and answers with
  // nothing. If one request fails the whole page fails, and a retry asks for both again.
  const replies = await Promise.all(
    BUYER_LIST_KINDS[tab].map((kind) =>
      fetchBuyers(kind, start, start + buyerPageSize(tab), signal, filterModel),
    ),
  );
  // With 17 persons, the first 15 give 15 < 17 and there is more; the next two give 15 + 2 = 17
  // and it ends. An empty reply ends its kind whatever the total says, or paging could go on for
  // ever.
  return {
    list: replies.flatMap(({ list }) => list),
    more: replies.some(({ list, totalCount }) => list.length > 0 && start + list.length < totalCount),
  };
}

export async function searchBuyers(
  tab: BuyerTab,
  term: string,
  filters: BuyerFilters,
  signal?: AbortSignal,
): Promise<BuyerPage> {
  const filterModel = buyerFilterModel(filters);
  // One request for each kind and each search, all at once. The search is spread last, so on a
  // shared column it takes the place of the filter. A customer found through two columns comes
  // back twice, hence the merge.
  const replies = await Promise.all(
    BUYER_LIST_KINDS[tab].flatMap((kind) =>
      buyerSearches(term, kind).map((search) =>
        fetchBuyers(kind, 0, BUYER_SEARCH_ROWS, signal, { ...filterModel, ...search }),
      ),
    ),
  );
  return { list: mergeBuyerRows(replies.map(({ list }) => list)), more: false };
}

/**
 * What a customer is looked for by: the first that is there, for no edit changes any of them. From a person it takes the
 * national id of a company.
 */
const LASTING_COLUMNS = {
  private: ['nationalCode', 'shopName', 'lastName', 'firstName'],
  legal: ['nationalId', 'nationalCode', 'shopName', 'lastName', 'firstName'],
} as const;

/** The customers with the code of this one, or with the name where there is no code. */
export async function fetchNamesakes(
  row: Partial<BuyerRow> & Pick<BuyerRow, 'legalType'>,
): Promise<BuyerRow[]> {
  const kind = buyerKindOf(row);
  // An empty or null column is passed over. When none is filled there is no filter, and the
  // customers of that kind are read without one, up to the limit.
  const column = LASTING_COLUMNS[kind].find((name) => row[name]);
  const filterModel = column && containing({ [column]: row[column] ?? '' });
  return (await fetchBuyers(kind, 0, ALL_ROWS_LIMIT, undefined, filterModel)).list;
}

export const addBuyer = (body: AddBuyerBody) =>
  writeTo<Partial<BuyerRow>>(api.root, 'post', 'shop/buyer', body);

export const updateBuyer = (body: UpdateBuyerBody) =>
  writeTo<Partial<BuyerRow>>(api.shop, 'put', 'buyer', body);

/**
 * Both ids are needed to name one customer. They are encoded so that a slash within an id cannot
 * split the path.
 */
export const deleteBuyer = ({ shopId, userId }: Pick<BuyerRow, 'shopId' | 'userId'>) =>
  writeTo(api.root, 'delete', `shop/buyer/${encodeURIComponent(shopId)}/${encodeURIComponent(userId)}`);
