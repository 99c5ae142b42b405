/** An item of a warehouse with the place that it lies in. */
export type StoredItem = {
  /** Null while it has no place: then a save creates one. */
  warehouseOmsbiId?: string | null;
  warehouseId: string;
  warehouseName?: string | null;
  ownerMarketSourceBaseItemId: string;
  ownerMarketSourceBaseItemName?: string | null;
  partNumber?: string | null;
  /** Slots between "|", their parts between "-". */
  omsbiLocation?: string | null;
  vehicles?: unknown;
};

/** Names an item of a warehouse. */
export type StoredItemKey = Pick<StoredItem, 'warehouseId' | 'ownerMarketSourceBaseItemId'>;

export type StorageSlot = {
  key: string;
  row: string;
  column: string;
  cell: string;
  /** What the address holds after its three parts. It isn't shown, and is written back as it came. */
  rest: string;
};
