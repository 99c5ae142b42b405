/*
 * Reads order lists, single rows, states, items, attributions and payment plans from the server,
 * and fills the gaps of the replies with empty lists, zero or null. Both the paged list and the
 * single row go through `fetchOrderPage`, with bodies built in `./list/request`. Nothing is caught
 * here, so a failed or aborted request rejects to the caller.
 */
import { LEAN_LIST_PARAMS } from '@/core/http/envelope';
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { ColumnMeta } from '@/frame/tables/columns';
import { type OrderListBody, type OrderListQuery, orderListRequest, orderRowRequest } from './list/request';
import type { PaymentPlan } from './payments';
import type {
  AttributionReply,
  ItemColumn,
  OrderItems,
  OrderKind,
  OrderListPage,
  OrderStateRow,
  SalesAttribution,
  StateHistoryEntry,
} from './records';

/** Columns of the server's own table that say nothing on a phone. */
const LEFT_OUT: ReadonlySet<string> = new Set(['action', 'actions', 'checkbox', 'rowNumber']);

/**
 * An empty reply becomes a page without rows, with a total of 0 and a null summary, so callers
 * need no check for null.
 */
export async function fetchOrderPage(body: OrderListBody, signal?: AbortSignal): Promise<OrderListPage> {
  const { data } = await api.sal.post<Partial<OrderListPage> | null>('order/orderStateSellerList', body, {
    params: LEAN_LIST_PARAMS,
    signal,
  });
  return {
    list: listOf(data),
    totalRecords: data?.totalRecords ?? 0,
    summary: data?.summary ?? null,
    statusOptions: arrayOf(data?.statusOptions),
    prevOptions: arrayOf(data?.prevOptions),
  };
}

export const fetchOrderListPage = (query: OrderListQuery, page: number, signal?: AbortSignal) =>
  fetchOrderPage(orderListRequest(query, page), signal);

/** Null when the server knows no such request of that kind. */
export async function fetchOrderRow(
  kind: OrderKind,
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<OrderStateRow | null> {
  // Asks the list endpoint with a body made for one order, so the row has the same shape as in the
  // list.
  const { list } = await fetchOrderPage(orderRowRequest(kind, orderHeaderId), signal);
  return list[0] ?? null;
}

/** Where an order stands by now, as the asking side is told it. */
export async function fetchOrderState(orderHeaderId: string): Promise<string | null> {
  const { data } = await api.sal.get<{ orderState?: string | null } | null>(
    `order/orderHeaderId/${encodeURIComponent(orderHeaderId)}`,
  );
  // Lower case lets callers compare states without regard to the server's spelling; a missing
  // state stays null.
  return data?.orderState?.toLowerCase() ?? null;
}

export async function fetchStateHistory(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<StateHistoryEntry[]> {
  const { data } = await api.sal.get(`order/stateHistory/${encodeURIComponent(orderHeaderId)}`, { signal });
  return listOf(data);
}

export async function fetchOrderItems(orderHeaderId: string, signal?: AbortSignal): Promise<OrderItems> {
  const { data } = await api.sal.get<{ meta?: ColumnMeta[] | null } | null>(
    `order/orderConfirmdListDetail/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  // A column without a `field` is dropped as well, since it names no value of a row. Of `action`,
  // `title` and a column with no field, `title` alone is kept.
  return {
    list: listOf(data),
    meta: arrayOf<ColumnMeta>(data?.meta).filter(
      (column): column is ItemColumn => !!column.field && !LEFT_OUT.has(column.field),
    ),
  };
}

export async function fetchSalesAttribution(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<AttributionReply> {
  const { data } = await api.sal.get<{ meta?: ColumnMeta[] | null } | null>(
    `salesAttribution/order/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  // Takes the first attribution if the reply lists several, and null if it lists none. Unlike the
  // item columns, `meta` is passed on unfiltered.
  return { attribution: listOf<SalesAttribution>(data)[0] ?? null, meta: arrayOf(data?.meta) };
}

/** How an order is paid, in its present form. */
export async function fetchPaymentPlan(
  orderHeaderId: string,
  shopGradeId: string | null | undefined,
  signal?: AbortSignal,
): Promise<PaymentPlan | null> {
  // Goes through `api.root`, unlike the other calls here, which use `api.sal`.
  const { data } = await api.root.post<PaymentPlan | null>(
    'orderPayment/v1/list',
    { orderHeaderId, shopGradeId },
    { signal },
  );
  return data ?? null;
}
