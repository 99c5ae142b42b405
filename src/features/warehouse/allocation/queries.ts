/*
 * Connects the allocation requests to the query cache: a paged list, a single row, and the two
 * writes that make both outdated. The reads and the refresh after a write build their keys from
 * the same keys object, so they must keep to it to meet in the cache. Shop and warehouse are part
 * of each key, which keeps the data of one from showing under another.
 */
import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import {
  invalidate,
  keepRowsOf,
  MINUTE_MS,
  refreshPages,
  type ShopId,
  usePages,
  useShopId,
} from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchAllocatePage, fetchAllocateRow } from './api';
import { nextPageOf, type StoredItemFilters, type StoredItemPage } from './list';
import type { StoredItemKey } from './records';
import { locationWrites } from './writes';

const ALL = ['warehouseAllocate'] as const;
const keys = {
  // Stops short of the filters, so that one key stands for a warehouse's lists under whatever
  // filters; useAllocateList adds them at the end.
  lists: (shop: ShopId, warehouseId: string) => [...ALL, 'list', shop, warehouseId] as const,
  row: (shop: ShopId, { warehouseId, ownerMarketSourceBaseItemId: id }: StoredItemKey) =>
    [...ALL, 'row', shop, warehouseId, id] as const,
};

export function useAllocateList(warehouseId: string, filters: StoredItemFilters) {
  const lists = keys.lists(useShopId(), warehouseId);
  // The filters are part of the key, so each different set has its own pages.
  const queryKey = [...lists, filters];
  return usePages({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchAllocatePage(warehouseId, filters, pageParam, signal),
    initialPageParam: 1,
    // The last page alone isn't enough: nextPageOf sums what all pages received.
    getNextPageParam: (_, pages) => nextPageOf(pages),
    // Under another warehouse the rows would be those of the last one, and so would what is done to them.
    placeholderData: keepRowsOf(lists),
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
}

/** Read anew at each opening. */
export const useAllocateRow = (item: StoredItemKey) =>
  useQuery({
    queryKey: keys.row(useShopId(), item),
    // Gives null where the item isn't found, which is a result and not an error.
    queryFn: ({ signal }) => fetchAllocateRow(item, signal),
    staleTime: 0,
    retry: false,
  });

/** Rows move up where one leaves a filtered list: so all pages from the changed one on are read again. */
const refreshItem = (client: QueryClient, shop: ShopId, item: StoredItemKey) =>
  Promise.all([
    refreshPages<StoredItemPage>(client, keys.lists(shop, item.warehouseId), (_, index, pages) =>
      pages
        .slice(0, index + 1)
        .some(({ rows }) =>
          rows.some((row) => row.ownerMarketSourceBaseItemId === item.ownerMarketSourceBaseItemId),
        ),
    ),
    invalidate(client, [keys.row(shop, item), ...OUTDATED_BY.location]),
  ]);

/**
 * Client and shop are read here during render, because outdates is called later, where hooks can't
 * be.
 */
function useOutdated() {
  const client = useQueryClient();
  const shop = useShopId();
  // With the item on page 2 of 3, the test in refreshItem is false for page 1 and true for pages 2
  // and 3. If no loaded page holds it, it is false for each.
  return { outdates: (item: StoredItemKey) => refreshItem(client, shop, item) };
}

export const useSaveAllocate = () => useWrite(locationWrites.save, useOutdated());
export const useDeleteAllocate = () => useWrite(locationWrites.delete, useOutdated());
