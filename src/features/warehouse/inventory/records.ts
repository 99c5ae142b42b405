/** The stock of an item in a warehouse, as a fiscal year sees it. */
export type StockRow = {
  /** The item as one supplier sells it; only where suppliers stand apart. */
  purchaseOwnerMarketSourceBaseItemId?: string | null;
  ownerMarketSourceBaseItemId?: string | null;
  partNumber?: string | null;
  baseItemName?: string | null;
  /** The brand. */
  sourceName?: string | null;
  /** The supplier. */
  sellerName?: string | null;
  coverImagePath?: string | null;
  invQty?: number | null;
  /** Spelled as the server does. */
  onHandOty?: number | null;
  blockQty?: number | null;
  sumInQty?: number | null;
  sumOutQty?: number | null;
};

export type InventoryReportRow = StockRow & { rowKey: string };
