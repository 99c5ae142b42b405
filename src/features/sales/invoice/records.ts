import type { BasketLine, OwnerSource as SupplySource } from '../../buying/baskets/records';
import type { QuickSearchItem as SearchItem } from '../../buying/catalog/records';

export type OrderHeader = {
  orderState?: string | null;
  orderType?: number | null;
  /** "Pull" for a pull order. */
  orderOriginType?: string | null;
  /** The buyer; missing for a walk-in customer. */
  ownerNetworkId?: string | null;
  /** The buyer's grade, a `shopGradeId` of the payment calls. */
  ownerNetworkGradeId?: string | null;
  fullName?: string | null;
  detailCode?: string | number | null;
  tel?: string | null;
  address?: string | null;
  insertDate?: string | null;
  poNo?: string | number | null;
  /** The buyer's receiving warehouse; missing for delivery in person. */
  warehouseId?: string | null;
  invoiceNoStr?: string | null;
  factorDescription?: string | null;
};

export type InvoiceLine = BasketLine & {
  assignmentQty?: number | null;
  assignmentAmt?: number | null;
  netAssignmentAmtStr?: string | null;
  warehouseQty?: number | string | null;
  inCampaign?: boolean | null;
  campaignDiscountStr?: string | null;
};

export type InvoiceLines = { rows: InvoiceLine[]; total: number };

/** An item of the seller's own catalog. */
export type QuickSearchItem = Omit<SearchItem, 'ownerMarketSourceBaseItemId'> & {
  ownerMarketSourceBaseItemId?: string | null;
  itemDesc?: string | null;
};

export type QuickSearchPage = { list: QuickSearchItem[]; totalPages: number; currentPage: number };

export type NewLine = {
  orderHeaderId: string;
  ownerMarketSourceBaseItemId?: string | null;
  marketSourceBaseItemId?: string | null;
  orderQty: number;
};

/**
 * In Rial, or as a percentage of what it is taken of. One that stands there has both: when the sum changes, the service
 * keeps one of them and moves the other.
 */
export type Discount = { percent?: number; amount?: number };

/** What can be changed of a line. */
export type LineValues = { qty: number; price: number; discount: Discount };
export type LineField = keyof LineValues;
/** Of one value at a time. */
export type LineUpdate = { orderDetailId: string; orderQty?: number; price?: number; discount?: number };

export type LineWarehouse = {
  warehouseId: string;
  warehouseName?: string | null;
  /** Free there. */
  qty?: number | null;
  /** Held there by this line. */
  assignmentQty?: number | null;
};

/** `qty` is all that the line is to hold in the warehouse, no difference. */
export type LineAssignment = { orderDetailId: string; warehouseId: string; qty: number };

export type SellerTotals = {
  discountPercent?: number | null;
  /** What a percentage is taken of. */
  headerDiscountBase?: number | null;
  headerDiscountAmt?: number | null;
  /** The discounts of the lines. */
  totalDiscount?: number | null;
  vatStr?: string | null;
  totalStr?: string | null;
};

export type BuyerListRow = {
  shopNetworkId: string;
  shopName?: string | null;
  fullName?: string | null;
  detailCode?: string | number | null;
  city?: string | null;
  province?: string | null;
  remDebit?: number | null;
  remDebitStr?: string | null;
  remCreditStr?: string | null;
  address?: string | null;
  mobileNumber?: string | null;
  tell?: string | null;
};

/** The body of a change of buyer. */
export type BuyerChange = {
  orderHeaderId: string;
  ownerNetworkId: string;
  warehouseId: string | null;
  address: string | null;
  tel: string | null;
};

export type CustomerChange = {
  changeLogId: string;
  oldValue?: string | null;
  oldValueDisplay?: string | null;
  newValueDisplay?: string | null;
  insertDate?: string | null;
  insertUserName?: string | null;
  reason?: string | null;
};

/** What the sales history of an item is opened for. */
export type ItemHistoryTarget = {
  /** The seller's own listing of the item. */
  partId: string;
  partNumber?: string | null;
  productName?: string | null;
};

export type OwnerSource = SupplySource & { nickName?: string | null; detailCode?: string | number | null };

export type PurchaseInvoice = {
  orderHeaderId: string;
  ownerSourceId: string;
  /** Goods only. */
  warehouseId?: string;
  refNo: string;
  issueDate?: string;
  factorDescription: string;
  category: string;
};

/** One range of a bulk allocation as its form holds it: texts of Latin digits, empty until typed. */
export type BulkRow = { fromRowNumber: string; toRowNumber: string; warehouseId: string | null };

export type BulkAllocation = {
  orderHeaderId: string;
  assignmentRows: { warehouseId?: string; fromRowNumber: number; toRowNumber: number }[];
};
