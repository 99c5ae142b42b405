/*
 * Holds the hooks through which screens read products and save a new pricing. The cache keys take
 * the shop's id, except the one for the display price options. After a save, useUpdatePricing
 * first writes the new values into the item's cache entry; refreshPriced then has the item read
 * again and copies it into the cached lists. That order matters, because the lists get whatever
 * the item's entry holds at that moment.
 */
import { type InfiniteData, type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import type { DomainValue } from '@/core/lookups/domain';
import {
  invalidate,
  MINUTE_MS,
  refreshPages,
  type ShopId,
  shareRow,
  usePages,
  useShopId,
} from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { fetchItemSalesHistory } from '../orders/items/salesHistory';
import { orderCategoryFor } from '../orders/kinds';
import {
  fetchPriceLog,
  fetchPriceViewItem,
  fetchPriceViewPage,
  fetchShowPriceOptions,
  fetchWarehouseStock,
} from './api';
import { productsKeys } from './keys';
import { nextPageOf, type ProductListQuery, priceViewRequest } from './list/request';
import { patchFor, pricedItem } from './pricing/rules';
import { pricingWrites, type Repricing } from './pricing/writes';
import type { PriceViewItem, PriceViewPage, ProductKind } from './records';

/**
 * A screen opened again within half a minute uses the cached data without a request, unless it was
 * invalidated in between.
 */
const FRESH_MS = MINUTE_MS / 2;

export const useProductList = (query: ProductListQuery, enabled = true) =>
  usePages({
    queryKey: productsKeys.list(useShopId(), query),
    queryFn: ({ pageParam, signal }) => fetchPriceViewPage(priceViewRequest(query, pageParam), signal),
    initialPageParam: 1,
    // Pages are counted from 1, so the number of pages loaded is also the number of the last one.
    getNextPageParam: (last, pages) => nextPageOf(last, pages.length),
    enabled,
    staleTime: FRESH_MS,
    retry: false,
  });

export const useProductItem = (kind: ProductKind, id: string) =>
  useQuery({
    queryKey: productsKeys.item(useShopId(), kind, id),
    queryFn: ({ signal }) => fetchPriceViewItem(kind, id, signal),
    staleTime: FRESH_MS,
    retry: false,
  });

/**
 * Returns a function to call with a row of this list. A row doesn't say its kind, so the kind for
 * the item's key comes from the list's query.
 */
export function useShareProduct(list: ProductListQuery) {
  const client = useQueryClient();
  const shop = useShopId();
  return (id: string, row: PriceViewItem) =>
    shareRow(client, productsKeys.list(shop, list), productsKeys.item(shop, list.kind, id), row);
}

export const useWarehouseStock = (id: string) =>
  useQuery({
    queryKey: productsKeys.warehouses(useShopId(), id),
    queryFn: ({ signal }) => fetchWarehouseStock(id, signal),
    staleTime: FRESH_MS,
    retry: false,
  });

/** How the item sold to all customers. */
export const useItemSales = (kind: ProductKind, id: string) =>
  useQuery({
    queryKey: productsKeys.sales(useShopId(), kind, id),
    queryFn: ({ signal }) => {
      // Only a service is narrowed to an order category; goods are asked for with null.
      const category = kind === 'service' ? orderCategoryFor(kind) : null;
      return fetchItemSalesHistory({ partId: id, ownerNetworkId: null, category }, signal);
    },
    staleTime: MINUTE_MS,
    retry: false,
  });

/**
 * These options don't go stale with age, and their key has no shop, so all shops share one entry.
 */
export const useShowPriceOptions = () =>
  useQuery({
    queryKey: productsKeys.showPriceOptions,
    queryFn: ({ signal }) => fetchShowPriceOptions(signal),
    staleTime: Infinity,
    retry: false,
  });

export const usePriceLog = (id: string) =>
  useQuery({
    queryKey: productsKeys.priceLog(useShopId(), id),
    queryFn: ({ signal }) => fetchPriceLog(id, signal),
    staleTime: FRESH_MS,
    retry: false,
  });

/** Whoever sells or buys the item asks for its price again. */
const PRICED_ELSEWHERE = OUTDATED_BY.price.filter(([area]) => area !== productsKeys.all[0]);

/** Succeeds once everything on screen shows the new price. */
export function useUpdatePricing() {
  const client = useQueryClient();
  const shop = useShopId();
  const write: Write<Repricing, WriteResult> = async (repricing, form) => {
    // If this rejects, the lines below don't run and the cache keeps the old price.
    const result = await pricingWrites.change(repricing, form);
    const { kind, id, typed } = repricing;
    // This is undefined while the options aren't loaded. An item that isn't cached stays so, since
    // setQueryData writes nothing when its updater returns undefined.
    const options = client.getQueryData<DomainValue[]>(productsKeys.showPriceOptions);
    // Should the reload fail, the old price would look as if nothing had been saved.
    client.setQueryData<PriceViewItem | null>(
      productsKeys.item(shop, kind, id),
      (old) => old && pricedItem(old, patchFor(old, typed), options),
    );
    return result;
  };
  return useWrite(write, {
    outdates: ({ kind, id }) =>
      Promise.all([refreshPriced(client, shop, kind, id), invalidate(client, PRICED_ELSEWHERE)]),
  });
}

/**
 * A long list isn't read anew for one item: the item is changed in it, and keeps its place although the order may
 * be that of the prices.
 */
async function refreshPriced(client: QueryClient, shop: ShopId, kind: ProductKind, id: string) {
  const isPriced = ({ itemNumber }: PriceViewItem) => itemNumber === id;
  // Must be awaited, so that the item taken from the cache below is the one just read. A failed
  // read doesn't reject here, and the entry then still holds the values written after the save.
  // Lists are left out because an infinite query would read each of its loaded pages again.
  await client.invalidateQueries({
    queryKey: productsKeys.all,
    predicate: ({ queryKey }) => !productsKeys.isList(queryKey),
  });
  const item = client.getQueryData<PriceViewItem | null>(productsKeys.item(shop, kind, id));
  // Null means that there is no such item and undefined that it isn't cached; in both cases the
  // rows stay as they are.
  if (item) {
    // Pages without the item are returned as the same object, so only the page that holds it is
    // replaced.
    const withItem = (page: PriceViewPage) =>
      page.list.some(isPriced)
        ? { ...page, list: page.list.map((row) => (isPriced(row) ? item : row)) }
        : page;
    client.setQueriesData<InfiniteData<PriceViewPage>>(
      { queryKey: productsKeys.lists(shop) },
      (data) => data && { ...data, pages: data.pages.map(withItem) },
    );
  }
  await refreshPages(client, productsKeys.lists(shop), () => false);
}
