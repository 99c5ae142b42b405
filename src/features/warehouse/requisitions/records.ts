/** The inventory service's document for goods that leave a warehouse, enter one or move between two. */
export type RequisitionHeader = {
  requisitionHeaderId: string;
  /** The number that the staff know it by. */
  factorId?: string | number | null;
  /** The number of the document behind it. */
  referenceId?: number | string | null;
  requisitionKind?: string | null;
  requisitionKindDesc?: string | null;
  detailOwnerBusinessId?: string | null;
  detailOwnerBusinessName?: string | null;
  ownerSourceId?: string | null;
  ownerSourceName?: string | null;
  fromWarehouseId?: string | null;
  fromWarehouseName?: string | null;
  toWarehouseId?: string | null;
  toWarehouseName?: string | null;
  toWarehouseAddress?: string | null;
  warehouseAddress?: string | null;
  /** On receipts: where the goods arrive. */
  warehouseName?: string | null;
  warehouseDesc?: string | null;
  /** Who takes part in collecting; read with `parseCollectionWarehouses`. */
  collectionWarehouses?: string | null;
  rdCountRows?: number | null;
  rdSumQty?: number | null;
  insertDate?: string | null;
  /** Of a receipt. */
  orderDate?: string | null;
  buyerMobile?: string | null;
  /** The province that the goods go to. */
  prev?: string | null;
  city?: string | null;
  billOfLanding?: string | null;
  transporterCompanyName?: string | null;
  transportationCost?: number | null;
  description?: string | null;
  orderHeaderId?: string | null;
  orderHeaderReturnId?: string | null;
  invoiceNo?: number | string | null;
  referenceInsertUserName?: string | null;
  collectionBatchId?: string | null;
  collectionBatchRequisitionCount?: number | null;
};

/** A line of a requisition or of a receipt. */
export type RequisitionDetail = {
  requisitionDetailId: string;
  partNumber?: string | null;
  itemName?: string | null;
  sourceName?: string | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
  /** What was asked for; null where the server gives none. */
  assignmentQty?: number | null;
  /** What was collected or received. */
  qty?: number | null;
  /** Where the item lies; read with `parseWarehouseLocations`. */
  omsbiLocation?: string | null;
};

export const REQUISITION_KIND = {
  sale: 'b59f10bf-442f-4ae6-9634-0ade9bf1c893',
  purchaseReceipt: '4ad19791-3abd-41db-b37a-a67f0a9be010',
  warehouseTransfer: 'a2d8568b-a02f-49a6-a8e9-9f81cec4ac6f',
  returnedPurchase: '658a6fcc-dbe1-4749-8feb-7ffbb847aa18',
  returnedSale: 'c9a6afab-e0a8-47d2-9d5c-9600e8456550',
  initialStock: 'a379a47c-bad7-478d-a03b-1c9148c3d1af',
} as const;

/** The stages that requisitions are listed by. */
export const STATE_COLLECTION = 'd7097fcc-c558-4ec1-a21e-8778f0eb575c';
export const STATE_SHIPPING = 'a89042d4-9e4b-401d-8aed-badd2d923e8b';

/** One requisition whose permanent receipt offers no actions. */
export const ACTIONS_HIDDEN_FOR = 'e75a522e-6ee9-47ee-8fd8-fba0d0bbed97';

export type RequisitionStateChange = {
  requisitionHeaderId: string;
  /** To the next stage; else back to the one before. */
  stateForward: boolean;
  description?: string;
  /** Only where a transfer in progress is collected. */
  currentState?: string;
  transporterCompanyName?: string;
  billOfLanding?: string;
  transportationCost?: number;
};

/** A change of a requisition's stage or state. */
export type RequisitionStateChangeRow = {
  rowNumber?: number | null;
  stage: string;
  fromState?: string | null;
  toState: string;
  /** Jalali. */
  changeDateStr: string;
  changeTimeStr: string;
  /** Who changed it, as the server words it. */
  actorText?: string | null;
  changeUserName?: string | null;
  referenceTitle?: string | null;
  reason?: string | null;
};

/** The requisitions that are on their way under the bills of one seller. */
export type BolSummaryRow = {
  sellerName?: string | null;
  requisitionCount?: number | null;
  warehouseName?: string | null;
  warehouseCity?: string | null;
};

export type ReceiptItemsPage = { items: RequisitionDetail[]; total: number };

/** What an invoice print reads of its order. */
export type OrderForPrint = {
  tel?: string | null;
  factorDescription?: string | null;
  orderState?: string | null;
};
