import {
  type InfiniteData,
  type QueryClient,
  useInfiniteQuery,
  useMutation,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { isLost } from '@/core/lostAnswers';
import {
  firstPages,
  MINUTE_MS,
  refreshPages,
  refreshWhileShort,
  type ShopId,
  useRefetchFromTop,
  useShopId,
} from '@/core/queries';
import { fetchCities, fetchProvinces, fetchShopGrades } from '../../../sales/newSale/api';
import { partnerKeys } from '../keys';
import { addBuyer, buyerPageSize, deleteBuyer, fetchBuyerPage, searchBuyers, updateBuyer } from './api';
import type { BuyerFilters, BuyerPage, BuyerRow, BuyerTab } from './records';
import { buyerKey, buyerSearchTerm } from './rules';

const HOUR_MS = 60 * MINUTE_MS;
/** A list that is read anew from its top keeps so many pages. */
const KEPT_PAGES = 3;

export function useBuyers(tab: BuyerTab, filters: BuyerFilters) {
  const queryKey = partnerKeys.buyers(useShopId(), tab, filters);
  const query = useRefetchFromTop(
    queryKey,
    useInfiniteQuery({
      queryKey,
      queryFn: ({ pageParam, signal }) => fetchBuyerPage(tab, filters, pageParam, signal),
      initialPageParam: 0,
      getNextPageParam: ({ more }, _, start) => (more ? start + buyerPageSize(tab) : undefined),
      ...refreshWhileShort,
    }),
  );
  // The failure stands in place of the rows: trying again is for the page that failed.
  return query.isFetchNextPageError ? { ...query, refetch: query.fetchNextPage } : query;
}

type Pages = InfiniteData<BuyerPage, number>;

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

/** Writes a customer, and has every list show it, also when only the answer was lost. */
function useBuyerWrite<Variables>(
  write: (variables: Variables) => Promise<void>,
  changedBy?: (variables: Variables) => BuyerId,
) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSettled: (_, error, variables) => {
      if (!error || isLost(error)) refreshPartners(client, shop, changedBy?.(variables));
    },
  });
}

const itself = (id: BuyerId) => id;

export const useAddBuyer = () => useBuyerWrite(addBuyer);
export const useUpdateBuyer = () => useBuyerWrite(updateBuyer, itself);
export const useDeleteBuyer = () => useBuyerWrite(deleteBuyer, itself);
