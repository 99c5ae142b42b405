import type { FiscalYear } from '@/core/lookups/fiscalYears';

/** An item that was bought, once for each supplier. */
export type PurchasedItem = {
  /** The item as the business holds it, whoever supplied it. */
  buyerOwnerMarketSourceBaseItemId?: string | null;
  /** The item as one supplier sells it. */
  purchaseOwnerMarketSourceBaseItemId?: string | null;
  partNumber?: string | null;
  oemPartNumber?: string | null;
  baseItemName?: string | null;
  /** The brand. */
  sourceName?: string | null;
  /** The supplier. */
  sellerName?: string | null;
  /** All of it in one line. */
  display?: string | null;
};

export type CardexMode = 'aggregate' | 'supplier';

/** What a cardex can be asked for; in each mode another id names it. */
export type ProductOption = {
  value: string;
  label: string;
  /** The same in both modes. */
  itemId: string;
  partNumber: string;
  baseItemName: string;
  sourceName: string;
  /** Empty where all suppliers count together. */
  sellerName: string;
  keywords: string[];
};

export type CardexRequest = {
  mode: CardexMode;
  fiscalYearId: FiscalYear['fiscalYearId'];
  warehouseId: string;
  productId: string;
  /** Without dates: the whole fiscal year. */
  fromDate?: string;
  toDate?: string;
};

export type CardexQuantity = {
  quantity?: number | null;
  /** The server's own text, which counts where it is given. */
  quantityStr?: string | null;
};

/** What came or went at one time, and what was left. */
export type CardexRow = {
  action?: {
    /** Says in words what it was. */
    type?: string | null;
    date?: string | null;
    timeStr?: string | null;
    partyName?: string | null;
    factorId?: string | null;
  } | null;
  import?: CardexQuantity | null;
  export?: CardexQuantity | null;
  balance?: CardexQuantity | null;
};
