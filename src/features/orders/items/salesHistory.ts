/*
 * Fetches the sales figures of one item and turns a reply that may be null or partial into an
 * object with a value in each field. The request names the part, the owner network and the
 * category; the reply is rebuilt field by field, so the views need not check for undefined.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';

export type ItemSale = {
  orderHeaderId: string;
  insertDateStr?: string | null;
  buyerFullName?: string | null;
  buyerBusinessName?: string | null;
  sellerUserName?: string | null;
  saleType?: string | null;
  invoiceNo?: string | number | null;
  price?: number | null;
  assignmentQty?: number | null;
  discountPercent?: number | null;
  discountPercentStr?: string | null;
};

export type PricePoint = { dateStr?: string | null; weightedAvgPrice?: number | null };

export type ItemSalesAnalytics = {
  customerCity: string | null;
  yearAssignmentQty: number;
  cityAssignmentQty: number;
  customerAssignmentQty: number;
  yearAvgDiscountPercentStr: string | null;
  cityAvgDiscountPercentStr: string | null;
  customerAvgDiscountPercentStr: string | null;
  minPrice: number | null;
  maxPrice: number | null;
  lastSales: ItemSale[];
  priceTrend: PricePoint[];
};

export type ItemSalesRequest = { partId: string; ownerNetworkId: string | null; category: string | null };

export async function fetchItemSalesHistory(
  { partId, ownerNetworkId, category }: ItemSalesRequest,
  signal?: AbortSignal,
): Promise<ItemSalesAnalytics> {
  // Typed as partial and nullable because no field of the reply is taken for granted. Passing
  // `signal` lets the caller abort the request.
  const { data } = await api.sal.post<Partial<ItemSalesAnalytics> | null>(
    'report/itemCustomerSalesAnalytics',
    { partId, ownerNetworkId, category, agGridRequest: null },
    { signal },
  );
  // Missing quantities become 0, while missing prices and discounts become null, so that an
  // unknown price is not shown as a price of zero. `??` leaves a real 0 as it is.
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
