import {
  type InfiniteData,
  type QueryClient,
  useInfiniteQuery,
  useMutation,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { MINUTE_MS, refreshPages, refreshWhileShort, type ShopId, useShopId } from '@/core/queries';
import { fetchCities, fetchProvinces, fetchShopGrades } from '../../../sales/newSale/api';
import { partnerKeys } from '../keys';
import { addBuyer, buyerPageSize, deleteBuyer, fetchBuyerPage, searchBuyers, updateBuyer } from './api';
import type { BuyerFilters, BuyerPage, BuyerRow, BuyerTab } from './records';
import { buyerKey, buyerSearchTerm } from './rules';

const HOUR_MS = 60 * MINUTE_MS;
/** A list that is read anew from its top keeps so many pages. */
const KEPT_PAGES = 3;

export function useBuyers(tab: BuyerTab, filters: BuyerFilters) {
  const client = useQueryClient();
  const queryKey = partnerKeys.buyers(useShopId(), tab, filters);
  const query = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchBuyerPage(tab, filters, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: ({ more }, _, start) => (more ? start + buyerPageSize(tab) : undefined),
    ...refreshWhileShort,
  });
  return {
    ...query,
    /** After a failed page that page, else the top of the list. */
    refetch() {
      if (query.isFetchNextPageError) return query.fetchNextPage();
      client.setQueryData<Pages>(queryKey, (data) => firstPages(data, KEPT_PAGES));
      return query.refetch();
    },
  };
}

type Pages = InfiniteData<BuyerPage, number>;

const firstPages = (data: Pages | undefined, count: number): Pages | undefined =>
  data && { pages: data.pages.slice(0, count), pageParams: data.pageParams.slice(0, count) };

/** A list of one page. Asks nothing without a text. */
export function useBuyerSearch(tab: BuyerTab, text: string, filters: BuyerFilters) {
  const term = buyerSearchTerm(text);
  return useInfiniteQuery({
    queryKey: partnerKeys.buyerSearch(useShopId(), tab, term, filters),
    queryFn: ({ signal }) => searchBuyers(tab, term, filters, signal),
    initialPageParam: 0,
    getNextPageParam: () => undefined,
    enabled: term !== '',
  });
}

export const useProvinces = () =>
  useQuery({
    queryKey: partnerKeys.provinces,
    queryFn: ({ signal }) => fetchProvinces(signal),
    staleTime: HOUR_MS,
  });

export const useCities = (provinceId: string) =>
  useQuery({
    queryKey: partnerKeys.cities(provinceId),
    queryFn: ({ signal }) => fetchCities(provinceId, signal),
    enabled: provinceId !== '',
    staleTime: HOUR_MS,
  });

export const useShopGrades = () =>
  useQuery({
    queryKey: partnerKeys.grades,
    queryFn: ({ signal }) => fetchShopGrades(signal),
    staleTime: HOUR_MS,
  });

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
  void refreshPages<BuyerPage>(client, lists, (_, index, pages) => pages.slice(0, index + 1).some(isChanged));
  void client.invalidateQueries({
    queryKey: partnerKeys.ofShop(shop),
    predicate: ({ queryKey }) => !partnerKeys.isBuyerList(queryKey),
  });
}

/** Writes a customer, and has every list show it. */
function useBuyerWrite<Variables>(
  write: (variables: Variables) => Promise<void>,
  changedBy?: (variables: Variables) => BuyerId,
) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSuccess: (_, variables) => refreshPartners(client, shop, changedBy?.(variables)),
  });
}

const itself = (id: BuyerId) => id;

export const useAddBuyer = () => useBuyerWrite(addBuyer);
export const useUpdateBuyer = () => useBuyerWrite(updateBuyer, itself);
export const useDeleteBuyer = () => useBuyerWrite(deleteBuyer, itself);
