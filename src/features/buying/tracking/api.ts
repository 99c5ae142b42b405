/*
 * Talks to the server for the tracking screens and turns replies into the records they use. Reads
 * accept an abort signal and replace missing or malformed data with an empty list, 0 or null, so
 * callers need no shape checks of their own. Writes are marked as silent, which leaves it to the
 * calling sheet to show the error. Ids placed in an address are encoded first, because a character
 * such as ? or & would change the request.
 */
import { arrayOf, listOf, messageProbe } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { SelectOption } from '@/design/pickers/SelectField';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { shipCitySummaryOf } from './actions';
import type {
  ReceivingWarehouse,
  SellerPrintContext,
  TableRow,
  TrackingItems,
  TrackingRange,
  TrackingRow,
  TrackingTotals,
} from './records';
import { itemFilterBody, toPurchasedItemOptions } from './rows';

/** Purchase requests. */
const REQUEST_KIND = 0;
/** Columns that a screen draws in its own way. */
const OWN_COLUMNS: ReadonlySet<string> = new Set(['action', 'actions', 'checkbox', 'rowNumber']);

/** The failure stands in the sheet that wrote: no toast says it again. */
const SHOWN_BY_SHEET = { silentError: true } as const;

type ColumnReply = { field?: string | null; headerName?: string | null };

/**
 * A reply that is not a number counts as 0, so the caller can always treat the result as a count.
 */
export async function fetchBuyerActionCount(signal?: AbortSignal): Promise<number> {
  const { data } = await api.sal.get<unknown>('order/buyerActionCount', { signal, background: true });
  return typeof data === 'number' ? data : 0;
}

export async function fetchBuyerTracking(
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  // The item filter is spread last, so a key it shares with the fixed fields would override them.
  const { data } = await api.sal.post(
    'order/orderStateList',
    { requestKind: REQUEST_KIND, sentToNetworkOnly: true, ...itemFilterBody(itemIds) },
    { signal },
  );
  return listOf(data);
}

/**
 * Uses the same endpoint as fetchBuyerTracking but sends the item filter alone, without limiting
 * the request kind or asking for requests sent to the network.
 */
export async function fetchAllBuyerTracking(
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  const { data } = await api.sal.post('order/orderStateList', itemFilterBody(itemIds), { signal });
  return listOf(data);
}

/** Empty dates stand for all time. */
export async function fetchPurchaseTracking(
  { fromDate, toDate }: TrackingRange,
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  const { data } = await api.sal.post(
    'order/orderStateSellerList',
    { fromDate, toDate, requestKind: REQUEST_KIND, ...itemFilterBody(itemIds) },
    { signal },
  );
  return listOf(data);
}

export async function fetchTrackingItems(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<TrackingItems> {
  const { data } = await api.sal.get<{
    list?: TableRow[] | null;
    meta?: ColumnReply[] | null;
    header?: unknown;
  } | null>(`order/orderConfirmdListDetail/${encodeURIComponent(orderHeaderId)}`, {
    params: { withShipCity: true },
    signal,
  });
  // Columns without a field, or drawn by the screen itself, are dropped; a column without a header
  // name shows its field name. Ship cities are null when the header has no list of cities.
  return {
    list: listOf(data),
    meta: arrayOf<ColumnReply>(data?.meta).flatMap(({ field, headerName }) =>
      field && !OWN_COLUMNS.has(field) ? { field, headerName: headerName ?? field } : [],
    ),
    shipCities: shipCitySummaryOf(data?.header),
  };
}

/**
 * The endpoint answers with a list; its first record holds the totals, and an empty list gives
 * null.
 */
export async function fetchTrackingTotals(
  orderHeaderId: string,
  orderState: string,
  signal?: AbortSignal,
): Promise<TrackingTotals | null> {
  const { data } = await api.sal.get(
    `order/orderConfirmdList/${encodeURIComponent(orderState)}?orderHeaderId=${encodeURIComponent(orderHeaderId)}&allList=true`,
    { signal },
  );
  return listOf<TrackingTotals>(data)[0] ?? null;
}

/**
 * Moves the receipt one state forward. Resolves without a value, and a failure rejects so that the
 * caller can show it.
 */
export async function confirmPaymentNotice(receiptId: string): Promise<void> {
  await api.fin.put('receipt/stateChange', { receiptId, stateForward: true }, SHOWN_BY_SHEET);
}

/** `hadMessage` tells that the server's own message was shown, so that the caller shows none. */
export async function requestRevision(body: OrderStateChangeBody): Promise<{ hadMessage: boolean }> {
  // A new probe for each call, so a message from an earlier request is not counted. Its config has
  // to travel with the request, and the question is asked only after the reply has come.
  const probe = messageProbe(api.sal);
  await api.sal.put('order/orderStateChange', body, { ...probe.config, ...SHOWN_BY_SHEET });
  return { hadMessage: probe.hadMessage() };
}

export async function fetchSellerPrintContext(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<SellerPrintContext | null> {
  const { data } = await api.sal.get<SellerPrintContext | null>(
    `invoice/${encodeURIComponent(orderHeaderId)}/seller-print-context`,
    { signal },
  );
  // A context without the seller's order id is useless for printing and is turned into null. Null
  // is a settled answer, while undefined in a query means that nothing has arrived yet.
  return data?.sellerOrderHeaderId ? data : null;
}

export async function fetchReceivingWarehouse(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<ReceivingWarehouse> {
  const { data } = await api.sal.get<{ needsMirrorWarehouse?: unknown; warehouseId?: string | null } | null>(
    `order/orderHeaderId/${encodeURIComponent(orderHeaderId)}`,
    { signal, background: true },
  );
  const { needsMirrorWarehouse, warehouseId } = data ?? {};
  // Only the boolean true counts as missing; the text 'true' does not. A warehouse id that comes
  // with it is discarded.
  if (needsMirrorWarehouse === true) return { isMissing: true, warehouseId: null };
  // Without an id, the result tells two cases apart: undefined when the server said false, so a
  // warehouse is set but its id is not given, and null when the flag itself was absent or not a
  // boolean.
  return {
    isMissing: false,
    warehouseId: warehouseId || (needsMirrorWarehouse === false ? undefined : null),
  };
}

/**
 * Reduces the answer to the flag; a failed request still rejects and is not read as "not missing".
 */
export const fetchNeedsMirrorWarehouse = async (orderHeaderId: string, signal?: AbortSignal) =>
  (await fetchReceivingWarehouse(orderHeaderId, signal)).isMissing;

export async function setMirrorWarehouse(body: {
  orderHeaderId: string;
  warehouseId: string;
}): Promise<void> {
  // The reply is ignored, so a caller that needs the new state has to read it again.
  await api.sal.put('order/mirror/warehouse', body, SHOWN_BY_SHEET);
}

export async function fetchPurchasedItemOptions(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.sal.get('PurchaseOwnerMarketSourceBaseItem/owner', { signal });
  return toPurchasedItemOptions(listOf(data));
}
