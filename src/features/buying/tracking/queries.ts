import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { fetchWarehouses } from '@/core/lookups/warehouses';
import type { ShopId } from '@/core/queries';
import { invalidate, keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { skipToast } from '@/core/writes/failures';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { fetchPaymentPlan, fetchStateHistory } from '../../orders/api';
import { basketsQuery } from '../baskets/queries';
import type { BasketRow } from '../baskets/records';
import { refreshDrafts } from '../baskets/refresh';
import { basketKeys, ORDERS_ELSEWHERE } from '../keys';
import { toWarehouseChoices } from './actions';
import {
  fetchAllBuyerTracking,
  fetchBuyerActionCount,
  fetchBuyerTracking,
  fetchNeedsMirrorWarehouse,
  fetchPurchasedItemOptions,
  fetchPurchaseTracking,
  fetchSellerPrintContext,
  fetchTrackingItems,
  fetchTrackingTotals,
} from './api';
import type { TrackingRange } from './records';
import { mergeTrackingRows } from './rows';
import { type Revision, trackingWrites } from './writes';

export function useBuyerActionCountState(): { count: number; loaded: boolean } {
  const { data, isFetched, refetch } = useQuery({
    queryKey: basketKeys.actionCount(useShopId()),
    queryFn: ({ signal }) => fetchBuyerActionCount(signal),
    staleTime: 0,
    refetchOnWindowFocus: 'always',
  });
  const client = useQueryClient();
  // Any write of the app may settle or raise a request for the buyer. Read from the cache of writes itself: a
  // short write may begin and end between two renders.
  useEffect(() => {
    let wasWriting = client.isMutating() > 0;
    return client.getMutationCache().subscribe(() => {
      const isWriting = client.isMutating() > 0;
      if (wasWriting && !isWriting) refetch();
      wasWriting = isWriting;
    });
  }, [client, refetch]);
  return { count: data ?? 0, loaded: isFetched };
}

export const useBuyerActionCount = () => useBuyerActionCountState().count;

export function useBuyerTracking(enabled: boolean, itemIds: readonly string[] = []) {
  const shop = useShopId();
  return useQuery({
    queryKey: [...basketKeys.tracking(shop), ...(itemIds.length ? [[...itemIds].sort()] : [])],
    queryFn: ({ signal }) => fetchBuyerTracking(itemIds, signal),
    enabled,
    placeholderData: keepRowsOf(basketKeys.all(shop)),
  });
}

export function usePurchaseTracking(
  access: { purchase: boolean; buyer: boolean },
  range: TrackingRange,
  itemIds: readonly string[] = [],
) {
  const shop = useShopId();
  const { purchase, buyer } = access;
  return useQuery({
    queryKey: [...basketKeys.purchaseTracking(shop), purchase, buyer, range, [...itemIds].sort()],
    queryFn: async ({ signal }) => {
      const [purchaseRows, buyerRows] = await Promise.all([
        purchase ? fetchPurchaseTracking(range, itemIds, signal) : [],
        buyer ? fetchAllBuyerTracking(itemIds, signal) : [],
      ]);
      return mergeTrackingRows(purchaseRows, buyerRows);
    },
    enabled: purchase || buyer,
    placeholderData: keepRowsOf(basketKeys.all(shop)),
  });
}

export function useTrackingItems(orderHeaderId: string | null | undefined) {
  const id = orderHeaderId ?? '';
  return useQuery({
    queryKey: basketKeys.trackingItems(useShopId(), id),
    queryFn: ({ signal }) => fetchTrackingItems(id, signal),
    enabled: !!id,
  });
}

export function useTrackingHistory(orderHeaderId: string | null | undefined) {
  const id = orderHeaderId ?? '';
  return useQuery({
    queryKey: basketKeys.trackingHistory(useShopId(), id),
    queryFn: ({ signal }) => fetchStateHistory(id, signal),
    enabled: !!id,
  });
}

export function useTrackingTotals(
  orderHeaderId: string | null | undefined,
  orderState: string | null | undefined,
) {
  const [id, state] = [orderHeaderId ?? '', orderState ?? ''];
  return useQuery({
    queryKey: basketKeys.trackingTotals(useShopId(), id, state),
    queryFn: ({ signal }) => fetchTrackingTotals(id, state, signal),
    enabled: !!id && !!state,
  });
}

const noticePaymentsKey = (shop: ShopId) => [...basketKeys.all(shop), 'noticePayments'] as const;

export function useNoticePayments(orderHeaderId: string, shopGradeId: string | null | undefined) {
  return useQuery({
    queryKey: [...noticePaymentsKey(useShopId()), orderHeaderId, shopGradeId],
    queryFn: ({ signal }) => fetchPaymentPlan(orderHeaderId, shopGradeId, signal),
    retry: false,
  });
}

export function useSellerPrintContext(orderHeaderId: string, enabled: boolean) {
  return useQuery({
    queryKey: [...basketKeys.all(useShopId()), 'sellerPrintContext', orderHeaderId],
    queryFn: ({ signal }) => fetchSellerPrintContext(orderHeaderId, signal),
    enabled,
    retry: false,
  });
}

export function usePurchasedItemOptions(enabled: boolean) {
  return useQuery({
    queryKey: [...basketKeys.all(useShopId()), 'purchasedItems'],
    queryFn: ({ signal }) => fetchPurchasedItemOptions(signal),
    enabled,
    staleTime: 5 * MINUTE_MS,
    retry: false,
  });
}

const mirrorWarehouseQuery = (shop: ShopId, orderHeaderId: string) => ({
  queryKey: basketKeys.mirrorWarehouse(shop, orderHeaderId),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchNeedsMirrorWarehouse(orderHeaderId, signal),
  staleTime: 0,
});

export function useNeedsMirrorWarehouse(orderHeaderId: string | null | undefined, enabled: boolean) {
  const id = orderHeaderId ?? '';
  return useQuery({ ...mirrorWarehouseQuery(useShopId(), id), enabled: enabled && !!id });
}

/** Asks the server anew whether a request still needs its receiving warehouse. */
export function useCheckMirrorWarehouse(): (orderHeaderId: string) => Promise<boolean> {
  const client = useQueryClient();
  const shop = useShopId();
  return (orderHeaderId) => client.fetchQuery(mirrorWarehouseQuery(shop, orderHeaderId));
}

export function useMirrorWarehouseChoices() {
  return useQuery({
    queryKey: basketKeys.mirrorWarehouseChoices(useShopId()),
    queryFn: async ({ signal }) => toWarehouseChoices(await fetchWarehouses({ CheckUser: true }, signal)),
    retry: false,
  });
}

export function useConfirmPaymentNotice() {
  const shop = useShopId();
  return useWrite(trackingWrites.confirmNotice, {
    outdates: [
      basketKeys.tracking(shop),
      basketKeys.actionCount(shop),
      noticePaymentsKey(shop),
      ...ORDERS_ELSEWHERE,
    ],
  });
}

export function useSetMirrorWarehouse() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(trackingWrites.setWarehouse, {
    outdates: ({ orderHeaderId }) =>
      invalidate(client, [
        basketKeys.mirrorWarehouse(shop, orderHeaderId),
        basketKeys.trackingItems(shop, orderHeaderId),
        basketKeys.tracking(shop),
      ]),
  });
}

export type RevisionResult = {
  /** The server's own message was shown. */
  hadMessage: boolean;
  /** The request as the draft that it has become again; null when it cannot be found. */
  basket: BasketRow | null;
};

export function useRequestRevision() {
  const client = useQueryClient();
  const shop = useShopId();
  const write: Write<Revision, RevisionResult> = async (revision, form) => {
    const { hadMessage } = await trackingWrites.revise(revision, form);
    await refreshDrafts(client, shop);
    // The revision stands, whether or not the drafts can be read.
    const drafts = await client
      .fetchQuery({ ...basketsQuery(shop, 'goods'), staleTime: 0 })
      .catch((error): BasketRow[] => {
        skipToast(error);
        return [];
      });
    const { orderHeaderId } = revision.row;
    return { hadMessage, basket: drafts.find((draft) => draft.orderHeaderId === orderHeaderId) ?? null };
  };
  return useWrite(write, {
    outdates: ({ row: { orderHeaderId } }) =>
      invalidate(client, [
        basketKeys.tracking(shop),
        basketKeys.trackingItems(shop, orderHeaderId),
        basketKeys.trackingHistory(shop, orderHeaderId),
        ...ORDERS_ELSEWHERE,
      ]),
  });
}
