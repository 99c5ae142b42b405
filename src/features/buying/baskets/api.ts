/*
 * Holds the requests behind the basket screens: reading baskets and their lines, changing them,
 * sending them off, and the lookups needed to create one. Reads take an optional abort signal and
 * turn replies into plain lists or pages with fallbacks for missing parts. Line reads share
 * `fetchBasketLines`, which the header and all-lines variants call with fixed paging. Writes made
 * from a sheet carry the option that silences the general error; the line and item writes do not.
 */
import { listOf, messageProbe } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { WriteResult } from '@/core/writes/writeTo';
import { type BuyingKind, orderCategoryFor } from '../../orders/kinds';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { markFurtherLines } from './furtherLines';
import { type LineQuery, lineQueryParams } from './lineQuery';
import type {
  BasketHeader,
  BasketLine,
  BasketLinesPage,
  BasketRow,
  DefaultListHeader,
  NewBasket,
  OwnerSource,
  SellerStore,
} from './records';
import { DRAFT_STATE_ID } from './rules';

/** The failure stands in the sheet that wrote: no toast says it again. */
const SHOWN_BY_SHEET = { silentError: true } as const;

/** Drafts are the only baskets there are; a request that was sent back is one again. */
export async function fetchBaskets(kind: BuyingKind, signal?: AbortSignal): Promise<BasketRow[]> {
  const { data } = await api.sal.get('order/orderHeaderSummery', {
    params: { orderStateId: DRAFT_STATE_ID, isInTejor: true, category: orderCategoryFor(kind) },
    signal,
  });
  return listOf(data);
}

export async function fetchBasketLines(
  orderHeaderId: string,
  pageNumber: number,
  pageSize: number,
  lineQuery?: LineQuery | null,
  signal?: AbortSignal,
): Promise<BasketLinesPage> {
  // Without a query there are no filter parameters at all, which also matters for `isWhole` below.
  const asked = lineQuery ? lineQueryParams(lineQuery) : {};
  const { data } = await api.sal.get<{
    header?: BasketHeader | null;
    list?: BasketLine[] | null;
    totalRecords?: number | null;
  } | null>(`order/orderHeaderListSummery/${encodeURIComponent(orderHeaderId)}`, {
    params: { ohId: orderHeaderId, pageNumber, pageSize, ...asked },
    signal,
  });
  const lines = listOf<BasketLine>(data);
  // True only if these lines are surely the entire basket: first page, no filter, and fewer lines
  // than asked for. With a page size of 50, 12 lines are the whole; exactly 50 are not taken as
  // such, because a second page may follow.
  const isWhole = pageNumber === 1 && lines.length < pageSize && !Object.keys(asked).length;
  // An empty reply still gives a usable page, so callers need not check for a missing header or
  // total.
  return {
    header: data?.header ?? {},
    lines: markFurtherLines(orderHeaderId, lines, isWhole),
    totalRecords: data?.totalRecords ?? 0,
  };
}

/** The totals of a basket, with no more of its lines than needed. */
export const fetchBasketHeader = async (orderHeaderId: string, signal?: AbortSignal): Promise<BasketHeader> =>
  (await fetchBasketLines(orderHeaderId, 1, 1, null, signal)).header;

/**
 * Page size for reading a basket in one request. Up to 9,999 lines count as the whole basket; a
 * full page of 10,000 does not, since more could follow.
 */
const ALL_LINES = 10_000;

export const fetchAllLines = (orderHeaderId: string, signal?: AbortSignal) =>
  fetchBasketLines(orderHeaderId, 1, ALL_LINES, null, signal);

/**
 * Optional fields are treated differently: an empty default list or title is left out of the body,
 * while an empty owner source is sent as null.
 */
export async function addBasket(basket: NewBasket): Promise<WriteResult> {
  const title = basket.title?.trim();
  // Made anew for each call and before the post, because its config has to travel with the
  // request; `hadMessage` is read only once the reply is in.
  const probe = messageProbe(api.sal);
  await api.sal.post(
    'order',
    {
      ownerNetworkId: basket.ownerNetworkId,
      ...(basket.defaultListHeaderId ? { defaultListHeaderId: basket.defaultListHeaderId } : {}),
      requestedOwnerSourceId: basket.requestedOwnerSourceId || null,
      category: orderCategoryFor(basket.kind),
      ...(title ? { title } : {}),
    },
    { ...probe.config, ...SHOWN_BY_SHEET },
  );
  return { data: null, hadMessage: probe.hadMessage() };
}

/**
 * Unlike in `addBasket`, a blank title is sent, as an empty string. This is how a title gets
 * cleared, so it must not be dropped here.
 */
export async function updateBasketTitle(orderHeaderId: string, title: string): Promise<void> {
  await api.sal.put('order', { orderHeaderId, title: title.trim() }, SHOWN_BY_SHEET);
}

/**
 * The ids travel in the body of the DELETE, under `data`, so one request can remove several
 * baskets.
 */
export async function deleteBaskets(orderHeaderIds: string[]): Promise<void> {
  await api.sal.delete('order', { data: { orderHeaderIds }, ...SHOWN_BY_SHEET });
}

/**
 * Same endpoint as the title update; each sends just the id and the one field it changes.
 */
export async function setBasketWarehouse(orderHeaderId: string, warehouseId: string): Promise<void> {
  await api.sal.put('order', { orderHeaderId, warehouseId }, SHOWN_BY_SHEET);
}

/**
 * Moves the basket one state forward, naming the draft state as the one it leaves.
 */
export async function sendBasket(orderHeaderId: string): Promise<void> {
  const body: OrderStateChangeBody = { orderHeaderId, stateForward: true, currentState: DRAFT_STATE_ID };
  await api.sal.put('order/orderStateChange', body, SHOWN_BY_SHEET);
}

/**
 * Takes the line's own id and the new quantity as an absolute number, not a difference.
 * `deleteLine` needs the basket's id as well.
 */
export async function updateLineQty(orderDetailId: string, orderQty: number): Promise<void> {
  await api.sal.put('order/orderDetail', { orderDetailId, orderQty });
}

export async function deleteLine(orderHeaderId: string, orderDetailId: string): Promise<void> {
  await api.sal.delete('order/orderDetail', { data: { orderHeaderId, orderDetailId } });
}

export type AddedItem = { marketSourceBaseItemId: string; orderQty: number };

/** The service takes all of the items or none. */
export async function addItems(
  kind: BuyingKind,
  store: { ownerNetworkId: string; orderHeaderId: string; items: readonly AddedItem[] },
): Promise<void> {
  // The endpoint takes a list of stores; this call wraps its single store in one.
  await api.sal.post('order/selectedItems/add', { category: orderCategoryFor(kind), stores: [store] });
}

export async function fetchStores(signal?: AbortSignal): Promise<SellerStore[]> {
  const { data } = await api.buz.get('ownerNetwork', {
    params: { FromList: 1, isActive: true },
    signal,
  });
  return listOf(data);
}

/**
 * The network id goes escaped into the path and raw into the parameters, as the basket id does in
 * `fetchBasketLines`.
 */
export async function fetchDefaultLists(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<DefaultListHeader[]> {
  const { data } = await api.sal.get(`defaultlistHeaders/list/${encodeURIComponent(ownerNetworkId)}`, {
    params: { ownerNetworkId, isActive: true },
    signal,
  });
  return listOf(data);
}

export async function fetchOwnerSources(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<OwnerSource[]> {
  const { data } = await api.buz.get('ownerSource/buyerSelectable', { params: { ownerNetworkId }, signal });
  return listOf(data);
}
