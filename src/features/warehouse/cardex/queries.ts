/*
 * Keeps the cardex replies in React Query, the items for ten minutes and the rows for half a
 * minute. The shop is part of both keys, so one shop is not shown what was read for another.
 */
import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import { fetchCardexProducts, fetchCardexRows } from './api';
import type { CardexRequest } from './records';

/**
 * React Query matches keys by their beginning, so one call with this key reaches items and rows
 * alike.
 */
const ALL = [AREA.cardex] as const;

const purchasedItems = (shop: ShopId) =>
  queryOptions({
    queryKey: [...ALL, 'products', shop],
    queryFn: ({ signal }) => fetchCardexProducts(signal),
    staleTime: 10 * MINUTE_MS,
    retry: false,
  });

export const useCardexProducts = () => useQuery(purchasedItems(useShopId()));

/** Gives what reads them outside of the drawing, as they were read last while that is fresh. */
export function useReadPurchasedItems() {
  // Hooks may run only while drawing, so client and shop are taken here and the returned function
  // can be called later, from a handler. It rejects when the fetch fails.
  const client = useQueryClient();
  const shop = useShopId();
  return () => client.fetchQuery(purchasedItems(shop));
}

/**
 * Keys are compared by content, so an equal request built anew at the next drawing finds the same
 * entry.
 */
export const useCardexRows = (request: CardexRequest) =>
  useQuery({
    queryKey: [...ALL, 'rows', useShopId(), request],
    queryFn: ({ signal }) => fetchCardexRows(request, signal),
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
