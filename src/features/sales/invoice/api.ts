import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { SALE_KINDS, type SaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import type {
  BulkAllocation,
  BuyerChange,
  BuyerListRow,
  CustomerChange,
  InvoiceLine,
  InvoiceLines,
  LineAssignment,
  LineUpdate,
  LineWarehouse,
  NewLine,
  OrderHeader,
  OwnerSource,
  PurchaseInvoice,
  QuickSearchItem,
  QuickSearchPage,
  SellerTotals,
} from './records';

const ITEM_SEARCH_PAGE_SIZE = 50;
const LINES_PAGE_SIZE = 1000;

export async function fetchInvoiceHeader(id: string, signal?: AbortSignal): Promise<OrderHeader> {
  const { data } = await api.sal.get<OrderHeader>(`order/orderHeaderId/${encodeURIComponent(id)}`, {
    signal,
  });
  return data;
}

/** The order is found in whatever state it is: the path's state only names the list. */
export async function fetchInvoiceSummary(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<ConfirmedOrderRow | null> {
  const { data } = await api.sal.get(`order/orderConfirmdList/${ORDER_STATE.draft}`, {
    params: { orderHeaderId, isFaceToFace: true },
    signal,
  });
  return listOf<ConfirmedOrderRow>(data)[0] ?? null;
}

async function fetchLinePage(id: string, pageNumber: number, pageSize: number, signal?: AbortSignal) {
  const { data } = await api.sal.get<{ totalRecords?: number | null } | null>(
    `order/orderHeaderListSummery/${encodeURIComponent(id)}`,
    { params: { pageSize, pageNumber }, signal },
  );
  return { rows: listOf<InvoiceLine>(data), total: data?.totalRecords ?? 0 };
}

export const fetchInvoiceLines = (id: string, signal?: AbortSignal): Promise<InvoiceLines> =>
  fetchLinePage(id, 1, LINES_PAGE_SIZE, signal);

/** One line by its place in the invoice, or among all where that has changed. */
export async function fetchLine(
  orderHeaderId: string,
  { orderDetailId, rowNumber }: Pick<InvoiceLine, 'orderDetailId' | 'rowNumber'>,
): Promise<InvoiceLine | undefined> {
  const isIt = (row: InvoiceLine) => row.orderDetailId === orderDetailId;
  const inPlace = rowNumber ? (await fetchLinePage(orderHeaderId, rowNumber, 1)).rows.find(isIt) : undefined;
  return inPlace ?? (await fetchInvoiceLines(orderHeaderId)).rows.find(isIt);
}

export async function searchItems(
  searchString: string,
  pageNumber: number,
  signal: AbortSignal | undefined,
  kind: SaleKind,
): Promise<QuickSearchPage> {
  const { data } = await api.inv.post<Partial<QuickSearchPage> | null>(
    'msbiomsbi',
    {
      searchString,
      pageNumber,
      pageSize: ITEM_SEARCH_PAGE_SIZE,
      ownerNetworkId: null,
      itemType: SALE_KINDS[kind].itemType,
    },
    { signal },
  );
  return {
    list: listOf<QuickSearchItem>(data),
    totalPages: data?.totalPages ?? 0,
    currentPage: data?.currentPage ?? 1,
  };
}

/** The newest line of an item: the same item may stand on earlier lines. */
function newestLineOf(lines: readonly InvoiceLine[], itemNumber: string): string | null {
  let newest: InvoiceLine | undefined;
  for (const line of lines) {
    const isNewer = (line.rowNumber ?? 0) >= (newest?.rowNumber ?? 0);
    if (line.itemNumber === itemNumber && isNewer) newest = line;
  }
  return newest?.orderDetailId ?? null;
}

/** Gives the id of the new line, or null when neither the reply nor the invoice shows it. */
export async function addLine(line: NewLine): Promise<string | null> {
  const { orderHeaderId, ownerMarketSourceBaseItemId: itemNumber, marketSourceBaseItemId, orderQty } = line;
  const { data } = await api.sal.post(`order/${encodeURIComponent(orderHeaderId)}`, {
    ...(itemNumber ? { ownerMarketSourceBaseItemId: itemNumber } : {}),
    marketSourceBaseItemId,
    orderQty,
  });
  if (!itemNumber) return null;
  const added = newestLineOf(listOf(data), itemNumber);
  if (added) return added;
  // The line is in: a failure to find it must not look like one to add it, or it would be added again.
  const lines = await fetchInvoiceLines(orderHeaderId).catch(() => null);
  return lines && newestLineOf(lines.rows, itemNumber);
}

export async function updateLine(update: LineUpdate): Promise<void> {
  await api.sal.put('order/orderDetail', update);
}

export async function deleteLine(orderHeaderId: string, orderDetailId: string): Promise<void> {
  // Whoever asks before the deletion shows its failure too.
  await api.sal.delete('order/orderDetail', { data: { orderHeaderId, orderDetailId }, silentError: true });
}

export async function fetchLineWarehouses(
  orderDetailId: string,
  signal?: AbortSignal,
): Promise<LineWarehouse[]> {
  const { data } = await api.sal.get(`order/orderWarehouseInv/${encodeURIComponent(orderDetailId)}`, {
    signal,
  });
  return arrayOf(data);
}

/** Gives the quantity that the server accepted, when it tells. */
export async function assignLine(assignment: LineAssignment): Promise<number | null> {
  const { data } = await api.sal.post<unknown>('assignment', assignment);
  return typeof data === 'number' ? data : null;
}

export async function bulkAllocate(allocation: BulkAllocation): Promise<void> {
  await api.sal.post('assignment/multilist', allocation);
}

/**
 * Sets the header discount: up to 100 it is a percentage, above that an amount. The totals are read with the same
 * call: null changes nothing.
 */
export async function updateTotals(orderHeaderId: string, leakage: number | null): Promise<SellerTotals> {
  const body = { orderHeaderId, leakage, vat: null };
  const { data } = await api.sal.put<SellerTotals | null>('order/orderUpdateBySeller', body);
  return data ?? {};
}

export async function changeState(body: OrderStateChangeBody): Promise<void> {
  await api.sal.put('order/orderStateChange', body);
}

export async function saveDescription(orderHeaderId: string, factorDescription: string): Promise<void> {
  await api.sal.put('order', { orderHeaderId, factorDescription });
}

const PRIVATE_AND_LEGAL = [1, 2] as const;

export async function fetchAllBuyers(signal?: AbortSignal): Promise<BuyerListRow[]> {
  const replies = await Promise.all(
    PRIVATE_AND_LEGAL.map((legalType) => api.shop.get(`buyer/lov/${legalType}`, { signal })),
  );
  return replies.flatMap(({ data }) => listOf<BuyerListRow>(data));
}

export async function changeBuyer(change: BuyerChange): Promise<void> {
  await api.sal.put('order/changeBuyer', change);
}

export async function fetchCustomerHistory(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<CustomerChange[]> {
  const { data } = await api.cor.post(
    'auditLog/history',
    { tableName: 'OrderHeaders', referenceId: orderHeaderId, fieldName: 'OwnerNetworkId' },
    { signal },
  );
  return listOf(data);
}

/** The sale price of each of the seller's items, by `itemNumber`. */
export async function fetchCatalogPrices(signal?: AbortSignal): Promise<ReadonlyMap<string, number>> {
  type Row = { itemNumber: string; salePrice?: number | string | null };
  const { data } = await api.inv.get('omsbi', { signal });
  return new Map(listOf<Row>(data).map(({ itemNumber, salePrice }) => [itemNumber, Number(salePrice) || 0]));
}

export async function fetchPurchaseSources(signal?: AbortSignal): Promise<OwnerSource[]> {
  const { data } = await api.buz.get('ownerSource', { signal });
  return listOf(data);
}

export async function registerPurchase(purchase: PurchaseInvoice): Promise<void> {
  await api.sal.post('order/purchaseOrder', purchase);
}
