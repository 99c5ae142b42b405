/*
 * Reads orders through React Query, with the shop id in the making of each key. A hook hands its
 * key and a fetcher to the query, which serves a cached answer while it is fresh and passes its
 * abort signal on to the fetcher. Failed reads are not retried.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { MINUTE_MS, shareRow, usePages, useShopId } from '@/core/queries';
import {
  fetchOrderItems,
  fetchOrderListPage,
  fetchOrderRow,
  fetchSalesAttribution,
  fetchStateHistory,
} from './api';
import { ordersKeys } from './keys';
import { nextPageOf, type OrderListQuery } from './list/request';
import type { OrderKind, OrderStateRow } from './records';

const SHARED = { staleTime: MINUTE_MS, retry: false } as const;
/**
 * Half as long as the other reads stay fresh.
 */
const LIST_FRESH_MS = MINUTE_MS / 2;

export const useOrderList = (query: OrderListQuery, enabled = true) =>
  usePages({
    queryKey: ordersKeys.list(useShopId(), query),
    queryFn: ({ pageParam, signal }) => fetchOrderListPage(query, pageParam, signal),
    initialPageParam: 1,
    // Pages count from 1, so the number of loaded pages is also the number of the last one.
    getNextPageParam: (last, pages) => nextPageOf(last, pages.length),
    enabled,
    staleTime: LIST_FRESH_MS,
    retry: false,
  });

export const useOrderRow = (kind: OrderKind, orderHeaderId: string) =>
  useQuery({
    ...SHARED,
    queryKey: ordersKeys.row(useShopId(), kind, orderHeaderId),
    queryFn: ({ signal }) => fetchOrderRow(kind, orderHeaderId, signal),
  });

/**
 * The hooks run while rendering, so the returned function can be called from an event handler. Its
 * row key is the one useOrderRow reads for the same kind and id.
 */
export function useShareOrderRow(list: OrderListQuery) {
  const client = useQueryClient();
  const shop = useShopId();
  return (row: OrderStateRow) =>
    shareRow(client, ordersKeys.list(shop, list), ordersKeys.row(shop, list.kind, row.orderHeaderId), row);
}

export const useStateHistory = (orderHeaderId: string) =>
  useQuery({
    ...SHARED,
    queryKey: ordersKeys.history(useShopId(), orderHeaderId),
    queryFn: ({ signal }) => fetchStateHistory(orderHeaderId, signal),
  });

export const useOrderItems = (orderHeaderId: string, enabled = true) =>
  useQuery({
    ...SHARED,
    queryKey: ordersKeys.items(useShopId(), orderHeaderId),
    queryFn: ({ signal }) => fetchOrderItems(orderHeaderId, signal),
    enabled,
  });

export const useSalesAttribution = (orderHeaderId: string, enabled: boolean) =>
  useQuery({
    ...SHARED,
    queryKey: ordersKeys.attribution(useShopId(), orderHeaderId),
    // Runs only when the caller allows it and the id is not empty.
    queryFn: ({ signal }) => fetchSalesAttribution(orderHeaderId, signal),
    enabled: enabled && orderHeaderId !== '',
  });
