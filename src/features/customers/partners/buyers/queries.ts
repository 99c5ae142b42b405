import { type InfiniteData, type QueryClient, useQueryClient } from '@tanstack/react-query';
import { firstPages, invalidate, refreshPages, type ShopId, usePages, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { OUTDATED_ELSEWHERE, partnerKeys } from '../keys';
import { buyerPageSize, fetchBuyerPage, searchBuyers } from './api';
import type { BuyerFilters, BuyerPage, BuyerRow, BuyerTab } from './records';
import { buyerKey, buyerSearchTerm } from './rules';
import { buyerWrites } from './writes';

/** A list that is read anew from its top keeps so many pages. */
const KEPT_PAGES = 3;

export function useBuyers(tab: BuyerTab, filters: BuyerFilters) {
  const queryKey = partnerKeys.buyers(useShopId(), tab, filters);
  const query = usePages({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchBuyerPage(tab, filters, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: ({ more }, _, start) => (more ? start + buyerPageSize(tab) : undefined),
  });
  // The failure stands in place of the rows: trying again is for the page that failed.
  return query.isFetchNextPageError ? { ...query, refetch: query.fetchNextPage } : query;
}

type Pages = InfiniteData<BuyerPage, number>;

/** A list of one page. Asks nothing without a text. */
export function useBuyerSearch(tab: BuyerTab, text: string, filters: BuyerFilters) {
  const term = buyerSearchTerm(text);
  return usePages({
    queryKey: partnerKeys.buyerSearch(useShopId(), tab, term, filters),
    queryFn: ({ signal }) => searchBuyers(tab, term, filters, signal),
    initialPageParam: 0,
    getNextPageParam: () => undefined,
    enabled: term !== '',
  });
}

type BuyerId = Pick<BuyerRow, 'shopId' | 'userId'>;

/**
 * After a write. A long list is not read again as a whole: it ends soon after the changed customer, since those
 * that follow may have moved, and goes on from there. Without a changed one it starts from its top.
 */
function refreshPartners(client: QueryClient, shop: ShopId, changed?: BuyerId) {
  const lists = partnerKeys.buyerLists(shop);
  const isChanged = ({ list }: BuyerPage) =>
    !!changed && list.some((row) => buyerKey(row) === buyerKey(changed));
  client.setQueriesData<Pages>({ queryKey: lists }, (data) => {
    const place = data?.pages.findIndex(isChanged) ?? -1;
    return firstPages(
      data,
      place < 0 && changed ? Number.POSITIVE_INFINITY : Math.max(KEPT_PAGES, place + 2),
    );
  });
  return Promise.all([
    refreshPages<BuyerPage>(client, lists, (_, index, pages) => pages.slice(0, index + 1).some(isChanged)),
    invalidate(client, OUTDATED_ELSEWHERE),
  ]);
}

/** Writes a customer, and has every list show it, or what somebody else has made of it. */
function useBuyerWrite<Input, Result>(write: Write<Input, Result>, changedBy?: (input: Input) => BuyerId) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(write, {
    outdates: (input) => refreshPartners(client, shop, changedBy?.(input)),
    waitsForScreens: false,
    shownIn: partnerKeys.buyerLists(shop),
  });
}

const itself = (id: BuyerId) => id;

export const useAddBuyer = () => useBuyerWrite(buyerWrites.add);
export const useDeleteBuyer = () => useBuyerWrite(buyerWrites.delete, itself);

/** The lists show the change at once: a sheet that is opened before they are read again keeps its row. */
export function useUpdateBuyer() {
  const client = useQueryClient();
  const lists = partnerKeys.buyerLists(useShopId());
  const write: typeof buyerWrites.change = async (input, form) => {
    const result = await buyerWrites.change(input, form);
    const asSaved = (row: BuyerRow) => (buyerKey(row) === buyerKey(input) ? { ...row, ...result.data } : row);
    client.setQueriesData<Pages>(
      { queryKey: lists },
      (data) =>
        data && {
          ...data,
          pages: data.pages.map((page) => ({ ...page, list: page.list.map(asSaved) })),
        },
    );
    return result;
  };
  return useBuyerWrite(write, itself);
}
