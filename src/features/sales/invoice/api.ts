import { writeOnce } from '@/core/lostAnswers';
import { arrayOf, listOf } from '@/core/replies';
import { api } from '@/core/services';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import { SALE_KINDS, type SaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import type {
  BulkAllocation,
  BuyerChange,
  BuyerListRow,
  CustomerChange,
  HeaderDiscount,
  InvoiceLine,
  InvoiceLines,
  ItemSalesAnalytics,
  ItemSalesRequest,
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

export async function fetchInvoiceLines(id: string, signal?: AbortSignal): Promise<InvoiceLines> {
  const { data } = await api.sal.get<{ totalRecords?: number | null } | null>(
    `order/orderHeaderListSummery/${encodeURIComponent(id)}`,
    { params: { pageSize: LINES_PAGE_SIZE, pageNumber: 1 }, signal },
  );
  return { rows: listOf(data), total: data?.totalRecords ?? 0 };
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

/** The line that an addition has left behind; undefined when it never arrived. */
export async function findAddedLine(
  { orderHeaderId, marketSourceBaseItemId, orderQty }: NewLine,
  known: ReadonlySet<string>,
): Promise<string | undefined> {
  const { rows } = await fetchInvoiceLines(orderHeaderId);
  const added = rows.find(
    ({ orderDetailId, msbiId, qty }) =>
      !known.has(orderDetailId) && msbiId === marketSourceBaseItemId && qty === orderQty,
  );
  return added?.orderDetailId;
}

const lineOf = async (orderHeaderId: string, id: string) =>
  (await fetchInvoiceLines(orderHeaderId)).rows.find(({ orderDetailId }) => orderDetailId === id);

export const updateLine = (orderHeaderId: string, update: LineUpdate): Promise<void> =>
  writeOnce(api.sal.put('order/orderDetail', update), async () => {
    const line = await lineOf(orderHeaderId, update.orderDetailId);
    if (!line) return false;
    if ('orderQty' in update) return line.qty === update.orderQty;
    return 'price' in update ? line.price === update.price : line.discount === update.discount;
  });

export const deleteLine = (orderHeaderId: string, orderDetailId: string): Promise<void> =>
  writeOnce(
    // Whoever asks before the deletion shows its failure too.
    api.sal.delete('order/orderDetail', { data: { orderHeaderId, orderDetailId }, silentError: true }),
    async () => !(await lineOf(orderHeaderId, orderDetailId)),
  );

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

/** `before` is what was known of the lines: only rows that it changes tell that a lost allocation arrived. */
export const bulkAllocate = (allocation: BulkAllocation, before: readonly InvoiceLine[]): Promise<void> =>
  writeOnce(api.sal.post('assignment/multilist', allocation), async () => {
    const held = new Map(before.map(({ orderDetailId, assignmentQty }) => [orderDetailId, assignmentQty]));
    const { rows } = await fetchInvoiceLines(allocation.orderHeaderId);
    return allocation.assignmentRows.every(({ fromRowNumber, toRowNumber }) =>
      rows.some(
        ({ orderDetailId, rowNumber, assignmentQty }) =>
          rowNumber != null &&
          rowNumber >= fromRowNumber &&
          rowNumber <= toRowNumber &&
          held.has(orderDetailId) &&
          held.get(orderDetailId) !== assignmentQty,
      ),
    );
  });

export async function updateBySeller(discount: HeaderDiscount): Promise<SellerTotals> {
  const { data } = await api.sal.put<SellerTotals | null>('order/orderUpdateBySeller', discount);
  return data ?? {};
}

export const changeState = (body: OrderStateChangeBody): Promise<void> =>
  writeOnce(api.sal.put('order/orderStateChange', body), async () => {
    const { orderHeaderId, currentState } = body;
    if (!currentState) return false;
    const { orderState } = await fetchInvoiceHeader(orderHeaderId);
    return !!orderState && orderState !== currentState;
  });

export const saveDescription = (orderHeaderId: string, factorDescription: string): Promise<void> =>
  writeOnce(
    api.sal.put('order', { orderHeaderId, factorDescription }),
    async () => ((await fetchInvoiceHeader(orderHeaderId)).factorDescription ?? '') === factorDescription,
  );

const PRIVATE_AND_LEGAL = [1, 2] as const;

export async function fetchAllBuyers(signal?: AbortSignal): Promise<BuyerListRow[]> {
  const replies = await Promise.all(
    PRIVATE_AND_LEGAL.map((legalType) => api.shop.get(`buyer/lov/${legalType}`, { signal })),
  );
  return replies.flatMap(({ data }) => listOf<BuyerListRow>(data));
}

export const changeBuyer = (change: BuyerChange): Promise<void> =>
  writeOnce(
    api.sal.put('order/changeBuyer', change),
    async () => (await fetchInvoiceHeader(change.orderHeaderId)).ownerNetworkId === change.ownerNetworkId,
  );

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

export async function fetchItemSalesHistory(
  { partId, ownerNetworkId, category }: ItemSalesRequest,
  signal?: AbortSignal,
): Promise<ItemSalesAnalytics> {
  const { data } = await api.sal.post<Partial<ItemSalesAnalytics> | null>(
    'report/itemCustomerSalesAnalytics',
    { partId, ownerNetworkId, category, agGridRequest: null },
    { signal },
  );
  return {
    customerCity: data?.customerCity ?? null,
    yearAssignmentQty: data?.yearAssignmentQty ?? 0,
    cityAssignmentQty: data?.cityAssignmentQty ?? 0,
    customerAssignmentQty: data?.customerAssignmentQty ?? 0,
    yearAvgDiscountPercentStr: data?.yearAvgDiscountPercentStr ?? null,
    cityAvgDiscountPercentStr: data?.cityAvgDiscountPercentStr ?? null,
    customerAvgDiscountPercentStr: data?.customerAvgDiscountPercentStr ?? null,
    minPrice: data?.minPrice ?? null,
    maxPrice: data?.maxPrice ?? null,
    lastSales: arrayOf(data?.lastSales),
    priceTrend: arrayOf(data?.priceTrend),
  };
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

export const registerPurchase = (purchase: PurchaseInvoice): Promise<void> =>
  writeOnce(api.sal.post('order/purchaseOrder', purchase), async () => {
    const summary = await fetchInvoiceSummary(purchase.orderHeaderId);
    return !!summary?.purchaseNo || !!summary?.hasPurchaseOrder;
  });
