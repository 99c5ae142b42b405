export type TableColumn = { field: string; headerName: string };
export type TableRow = Record<string, unknown>;

export type TrackingItems = { list: TableRow[]; meta: TableColumn[]; shipCities: ShipCitySummary | null };

export type SellerPrintContext = {
  sellerOrderHeaderId: string;
  refNo?: string | number | null;
  sellerPrintWithVat?: boolean | null;
};

/** A purchase request that was sent. Fields are the server's own, but for the last three. */
export type TrackingRow = {
  orderHeaderId: string;
  poNo?: number | null;
  poNoStr?: string | null;
  title?: string | null;
  sellerBusinessName?: string | null;
  sentDate?: string | null;
  insertDate?: string | null;
  orderState?: string | null;
  orderStateStr?: string | null;
  orderOriginType?: string | null;
  orderOriginTypeDesc?: string | null;
  salesCampaignId?: string | null;
  salesCampaignTitle?: string | null;
  invoiceNoStr?: string | null;
  refNo?: string | number | null;
  vendorInvoiceNoStr?: string | null;
  customerInvoiceNoStr?: string | null;
  needsBuyerAction?: boolean | null;
  /** The seller sent the request back. */
  isRejected?: boolean | null;
  editStateBackDesc?: string | null;
  /** The seller's order; empty for a seller outside the platform. */
  counterpartyOrderHeaderId?: string | null;
  itemCount?: number | null;
  totalItems?: number | null;
  totalAmount?: number | null;
  totalAmountStr?: string | null;
  sumGrossAmount?: number | null;
  /** The value of what the seller has assigned to the request. */
  totalAssignmentAmt?: number | null;
  totalAssignmentAmtStr?: string | null;
  orderType?: number | null;
  /** The receipt of the payment notice that the buyer has registered. */
  noticeReceiptId?: string | null;
  ownerGradeId?: string | null;
  ownerNetworkId?: string | null;
  netAmount?: number | null;
  creditOffsetAmount?: number | null;
  payableAfterCreditOffset?: number | null;
  sellerPrintWithVat?: boolean | null;
  trackingSource?: TrackingSource;
  inPurchaseList?: boolean;
  inBuyerList?: boolean;
};

/** Where the goods of a request go. `warehouseId` is undefined where one was chosen and the service doesn't say which. */
export type ReceivingWarehouse = { isMissing: boolean; warehouseId: string | null | undefined };

export type TrackingSource = 'tejor' | 'external';

/** Gregorian days as the server takes them. */
export type TrackingRange = { fromDate: string; toDate: string };

export type TrackingTotals = {
  itemCountStr?: string | null;
  assignmentQtyStr?: string | null;
  assignmentAmountStr?: string | null;
  assignmentAmount?: number | null;
  totalDiscountStr?: string | null;
  totalDiscount?: number | null;
  /** The discount of the invoice as a whole. */
  leakageStr?: string | null;
  leakage?: number | null;
  vatStr?: string | null;
  beforeTotalNetAssignmentPayableAmtStr?: string | null;
  /** Payable by the chosen payment method. */
  totalNetAssignmentPayableAmtStr?: string | null;
};

export type ShipCitySummary = { cities: { city: string; itemCount: number }[]; unassignedCount: number };
