/*
 * Reads baskets and their lines through the query cache and binds the basket writes to what they
 * outdate there. The keys carry the shop, so the data of two shops never mix. Quantities per store
 * take the longest path: the list of drafts is narrowed to the open ones, each of these is read
 * whole, and the lines are summed by item. Those hooks give null until the sum can be told, which
 * is not the same as 0. After a write, `refresh.ts` decides how much is read again.
 */
import { useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, type ShopId, usePages, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { BuyingKind } from '../../orders/kinds';
import { basketKeys, ORDERS_ELSEWHERE } from '../keys';
import {
  fetchAllLines,
  fetchBasketHeader,
  fetchBasketLines,
  fetchBaskets,
  fetchDefaultLists,
  fetchOwnerSources,
  fetchStores,
} from './api';
import { EMPTY_LINE_QUERY, type LineQuery } from './lineQuery';
import type { BasketLine, BasketRow } from './records';
import { NO_LINE_CHANGED, refreshBaskets, refreshDrafts } from './refresh';
import { qtyOfItem } from './rules';
import { basketWrites } from './writes';

/**
 * Used both for the request and for working out whether a page follows; the two have to agree, or
 * pages are skipped or asked for in vain.
 */
export const LINES_PAGE_SIZE = 50;

export const basketsQuery = (shop: ShopId, kind: BuyingKind) => ({
  queryKey: basketKeys.list(shop, kind),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchBaskets(kind, signal),
});

/**
 * Kept apart from the paged lines. `refreshAllLines` patches this entry in place when it knows the
 * change, so its data has to stay a `BasketLinesPage`.
 */
export const allLinesQuery = (shop: ShopId, orderHeaderId: string) => ({
  queryKey: basketKeys.allLines(shop, orderHeaderId),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchAllLines(orderHeaderId, signal),
});

export function useBaskets(kind: BuyingKind, enabled = true) {
  return useQuery({ ...basketsQuery(useShopId(), kind), enabled });
}

/**
 * `lineQuery` is part of the key: each order or filter has its own pages, and `refreshDrafts`
 * reads it back from there to tell which of them a change touches.
 */
export function useBasketLines(
  orderHeaderId: string | null | undefined,
  lineQuery: LineQuery = EMPTY_LINE_QUERY,
) {
  // A hook has to run on each render, so a missing id still makes a key; `enabled` keeps it from
  // being fetched.
  const id = orderHeaderId ?? '';
  const queryKey = basketKeys.lines(useShopId(), id, lineQuery);
  return usePages({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchBasketLines(id, pageParam, LINES_PAGE_SIZE, lineQuery, signal),
    enabled: !!id,
    initialPageParam: 1,
    // With 250 lines, four pages make 200 < 250 and page 5 follows; five make 250, which is not
    // less, and undefined ends the list. The total comes from the page read last.
    getNextPageParam: (last, pages) =>
      pages.length * LINES_PAGE_SIZE < last.totalRecords ? pages.length + 1 : undefined,
  });
}

/** The totals of a basket as they are when somebody is to agree to them. */
export const useBasketHeader = (orderHeaderId: string, enabled: boolean) =>
  useQuery({
    queryKey: basketKeys.header(useShopId(), orderHeaderId),
    queryFn: ({ signal }) => fetchBasketHeader(orderHeaderId, signal),
    enabled,
    staleTime: 0,
  });

/**
 * Uses the same cache entry as the sums over a store's baskets, so a basket read for one is there
 * for the other.
 */
export function useAllBasketLines(orderHeaderId: string | null | undefined) {
  const id = orderHeaderId ?? '';
  return useQuery({ ...allLinesQuery(useShopId(), id), enabled: !!id });
}

/** The drafts of a store that are not requests sent back. */
export const sellerOpenBaskets = (
  baskets: readonly BasketRow[] | null | undefined,
  storeId: string | null | undefined,
): BasketRow[] => (baskets ?? []).filter((basket) => basket.storeId === storeId && !basket.isRejected);

/** The lines of every open basket of a store; null while they are read. One that can't be read counts as empty. */
function useSellerLines(kind: BuyingKind, storeId: string | null | undefined, enabled: boolean) {
  const shop = useShopId();
  const baskets = useBaskets(kind);
  const open = sellerOpenBaskets(baskets.data, storeId);
  // The number of baskets changes between renders, which separate `useQuery` calls would not
  // allow. The results keep the order of `open`, and the pairing by index below relies on that.
  const reads = useQueries({
    queries: open.map(({ orderHeaderId }) => ({ ...allLinesQuery(shop, orderHeaderId), enabled })),
  });
  // A read that failed ends the waiting and counts as no lines. With `enabled` false nothing is
  // read, so waiting for data would never end.
  if (!baskets.data || (enabled && reads.some(({ data, isError }) => !data && !isError))) return null;
  return open.map((basket, index) => ({ basket, lines: reads[index]?.data?.lines ?? [] }));
}

export function useQtyInSellerBaskets(
  kind: BuyingKind,
  storeId: string | null | undefined,
  itemId: string | null | undefined,
): number | null {
  const baskets = useSellerLines(kind, storeId, !!itemId);
  // Null passes through while the quantity is unknown. Without an item no lines are read, and the
  // answer is 0 as soon as the list is there.
  return (
    baskets &&
    qtyOfItem(
      baskets.flatMap(({ lines }) => lines),
      itemId,
    )
  );
}

export type SellerBasketQtys = {
  /** Quantity of each item over the open baskets of the store. */
  all: ReadonlyMap<string, number>;
  /** The same over its campaign baskets. */
  inCampaign: ReadonlyMap<string, number>;
};

export function useSellerBasketQtys(
  kind: BuyingKind,
  storeId: string | null | undefined,
): SellerBasketQtys | null {
  const baskets = useSellerLines(kind, storeId, !!storeId);
  if (!baskets) return null;
  const sumUp = (lines: readonly BasketLine[]) => {
    const sums = new Map<string, number>();
    // Lines of the same item add up, also across baskets: 2 and 3 give 5. A line without an item
    // is left out, and a missing quantity counts as 0.
    for (const { msbiId, qty } of lines) if (msbiId) sums.set(msbiId, (sums.get(msbiId) ?? 0) + (qty ?? 0));
    return sums;
  };
  // Campaign baskets count in both maps, so `inCampaign` is a part of `all` and must not be added
  // to it.
  return {
    all: sumUp(baskets.flatMap(({ lines }) => lines)),
    inCampaign: sumUp(baskets.flatMap(({ basket, lines }) => (basket.isCampaignBasket ? lines : []))),
  };
}

export const storesQuery = (shop: ShopId) => ({
  queryKey: basketKeys.stores(shop),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchStores(signal),
});

export const useStores = (enabled: boolean) => useQuery({ ...storesQuery(useShopId()), enabled });

export function useDefaultLists(storeId: string | null | undefined) {
  const store = storeId ?? '';
  return useQuery({
    queryKey: basketKeys.lists(useShopId(), store),
    queryFn: ({ signal }) => fetchDefaultLists(store, signal),
    enabled: !!store,
  });
}

export function useOwnerSources(storeId: string | null | undefined) {
  const store = storeId ?? '';
  return useQuery({
    queryKey: basketKeys.sources(useShopId(), store),
    queryFn: ({ signal }) => fetchOwnerSources(store, signal),
    enabled: !!store,
  });
}

export function useAddBasket(kind: BuyingKind) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(basketWrites.add, {
    outdates: () => refreshBaskets(client, shop),
    shownIn: basketKeys.list(shop, kind),
  });
}

/**
 * A title leaves the lines as they are: only the first page of each loaded list is read again, and
 * whole baskets in the cache are kept.
 */
export function useUpdateBasketTitle() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(basketWrites.rename, { outdates: () => refreshDrafts(client, shop, NO_LINE_CHANGED) });
}

/**
 * No particular change is named, so all loaded pages and whole baskets of the shop count as
 * outdated.
 */
export function useDeleteBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(basketWrites.delete, { outdates: () => refreshBaskets(client, shop) });
}

/** Sending goes on without waiting for the screens. */
export function useSetWarehouse() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(basketWrites.setWarehouse, {
    outdates: () => refreshDrafts(client, shop, NO_LINE_CHANGED),
    waitsForScreens: false,
  });
}

/**
 * A sent basket leaves the drafts and turns up among the tracked orders, so both sides are
 * outdated together.
 */
export function useSendBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(basketWrites.send, {
    outdates: () =>
      Promise.all([
        refreshDrafts(client, shop),
        invalidate(client, [basketKeys.tracking(shop), ...ORDERS_ELSEWHERE]),
      ]),
    waitsForScreens: false,
  });
}
