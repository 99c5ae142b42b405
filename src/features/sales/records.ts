/**
 * An order as the server's lists of one state give it: a sale that waits, the summary of an invoice, or a proforma
 * that the buyer has got.
 */
export type ConfirmedOrderRow = {
  orderHeaderId: string;
  poNo?: string | number | null;
  refNo?: string | number | null;
  insertDate?: string | null;
  insertUserBusinessName?: string | null;
  orderStateId?: string | null;
  orderState?: string | null;
  orderStateDesc?: string | null;
  orderOriginType?: string | null;
  saleTypeDesc?: string | null;
  isRejected?: boolean | null;
  hasReturn?: boolean | null;
  /** The seller's note on an order that was sent back. */
  editStateBackDesc?: string | null;
  /** The seller's own order behind a buyer's one. */
  counterpartyOrderHeaderId?: string | null;

  sellerBusinessName?: string | null;
  ownerBusinessName?: string | null;
  ownerNetworkId?: string | null;
  /** The seller's grade for the buyer. */
  ownerGradeId?: string | null;
  legalType?: number | null;

  salesCampaignId?: string | null;
  salesCampaignTitle?: string | null;

  purchaseNo?: string | number | null;
  hasPurchaseOrder?: boolean | null;
  pullProcurementStatus?: string | null;
  pullOwnerSourceId?: string | null;
  pullOwnerSourceName?: string | null;
  requestedOwnerSourceId?: string | null;
  requestedOwnerSourceName?: string | null;

  /** The province. */
  prev?: string | null;
  warehouseId?: string | null;
  warehouseCity?: string | null;
  warehouseCityNames?: string | null;
  warehouseAddress?: string | null;

  /** Lines; `totalItems` counts pieces. */
  itemCount?: number | null;
  totalItems?: number | null;
  assignmentQty?: number | null;
  /** The allocated value before discounts. */
  assignmentAmount?: number | null;
  totalNetAmt?: number | null;
  totalDiscount?: number | null;
  /** The discount on the order as a whole. */
  leakage?: number | null;
  vat?: number | null;
  vatStr?: string | null;
  /** The allocated value after the lines' discounts. */
  totalNetAssignmentAmt?: number | null;
  totalNetAssignmentAmtStr?: string | null;
  totalNetAssignmentPayableAmt?: number | null;
  totalNetAssignmentPayableAmtStr?: string | null;
};
