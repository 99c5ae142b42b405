import { useQuery, useQueryClient } from '@tanstack/react-query';
import { ALL_ROWS_LIMIT } from '@/core/http/envelope';
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { keepRowsOf, useShopId } from '@/core/queries';
import { ORDER_STATE } from '../../orders/orderState';
import { saleKeys } from '../keys';
import { SALE_KINDS, type SaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';

/** All sales of a kind whose lines are still being written, at once: they are searched and counted here. */
export async function fetchPendingInvoices(
  signal: AbortSignal | undefined,
  kind: SaleKind,
  campaignIds: readonly string[] = [],
): Promise<ConfirmedOrderRow[]> {
  const { data } = await api.sal.get(`order/orderConfirmdList/${ORDER_STATE.draft}`, {
    params: {
      isFaceToFace: true,
      category: SALE_KINDS[kind].category,
      pageNumber: 1,
      pageSize: ALL_ROWS_LIMIT,
      ...(campaignIds.length ? { salesCampaignIds: campaignIds } : {}),
    },
    // A list repeats its name, without brackets.
    paramsSerializer: { indexes: null },
    signal,
  });
  return listOf(data);
}

/** The sale as it stands in a list that was read: old by now, and good for the look of a screen alone. */
export function useListedSale(orderHeaderId: string): ConfirmedOrderRow | undefined {
  const lists = useQueryClient().getQueriesData<ConfirmedOrderRow[]>({ queryKey: saleKeys.allPending });
  return lists.flatMap(([, rows]) => rows ?? []).find((row) => row.orderHeaderId === orderHeaderId);
}

/** While another campaign is asked for, the rows before it stay. */
export function usePendingInvoices(kind: SaleKind, campaignIds?: readonly string[]) {
  const shop = useShopId();
  return useQuery({
    queryKey: saleKeys.pending(shop, kind, campaignIds),
    queryFn: ({ signal }) => fetchPendingInvoices(signal, kind, campaignIds),
    placeholderData: keepRowsOf([...saleKeys.allPending, shop, kind]),
  });
}
