/** Goods that move from one warehouse of the business to another. */
export type Transfer = {
  transferBetweenWarehouseId: string;
  transferBetweenWarehouseNo?: number | null;
  senderWarehouseId: string;
  senderWarehouseName?: string | null;
  receiverWarehouseName?: string | null;
  /** False for a draft; when absent, the list that the row stands in decides. */
  isApproved?: boolean | null;
  insertDate?: string | null;
  insertUser?: string | null;
  itemCount?: number | null;
  /** The sum of the quantities. */
  totalItems?: number | null;
  senderRequisitionHeaderId?: string | null;
  senderRequisitionNo?: number | null;
  /** As the server writes it: "RH-" alone before there is a number. */
  senderRequisitionNoStr?: string | null;
  receiverRequisitionHeaderId?: string | null;
  receiverRequisitionNo?: number | null;
  receiverRequisitionNoStr?: string | null;
};

export type TransferStatus = 'draft' | 'final';

/** An item of a transfer: a line of its sender requisition. */
export type TransferItem = {
  senderRequisitionHeaderId: string;
  /** Names the line within its transfer. */
  ownerMarketSourceBaseItemId: string;
  partNumber?: string | null;
  baseItemName?: string | null;
  qty: number;
};

/** An item as the source warehouse has it. */
export type StockRow = {
  ownerMarketSourceBaseItemId: string;
  partNumber?: string | null;
  baseItemName?: string | null;
  display?: string | null;
  /** All that lies there. */
  invQty?: number | null;
  /** What of it may be sent, spelled as the server does. */
  onHandOty?: number | null;
};

export type NewTransfer = { senderWarehouseId: string; receiverWarehouseId: string };

export type NewTransferItem = {
  transferBetweenWarehouseId: string;
  ownerMarketSourceBaseItemId: string;
  purchaseOwnerMarketSourceBaseItemId: null;
  qty: number;
};

/** Names a line where it is deleted; with `qty`, where its quantity changes. */
export type TransferLine = {
  transferBetweenWarehouseId: string;
  senderRequisitionHeaderId: string;
  senderRequisitionDetailId: null;
  ownerMarketSourceBaseItemId: string;
};

/** The requisitions of the transfers in progress. */
export const STATE_PRIORITY_COLLECTION = '23a9b17d-307a-489f-94a4-e23fdeacb0b5';

/** The role of those who finalize transfers. */
export const FINALIZE_ROLE = 'FinalizeWarehouseTransfer';
