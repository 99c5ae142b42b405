import type { BuyingKind } from '../orders/kinds';

export type ProductKind = BuyingKind;

/** The kind that a screen's address names. */
export const productKindOf = (kind: string | undefined): ProductKind =>
  kind === 'service' ? 'service' : 'goods';

/** The options that say whether buyers see a price. */
export const SHOW_PRICE_DOMAIN = 'OwnerMarketSourceBaseItems.DisplayPrice';

/** What the item cost, and what its sale price earns on that. */
export type PurchasePrice = {
  /** Rial; null when the service knows none. */
  prc: number | null;
  /** Of the sale price over the cost, as a fraction; a loss is negative. */
  profit?: number | null;
  /** "negative" marks a loss. */
  changeType?: string | null;
};

/** One of the business's own goods or services. Prices are in Rial. */
export type PriceViewItem = {
  itemNumber?: string | null;
  itemPartNumber?: string | null;
  itemDesc?: string | null;
  /** The brand. */
  producer?: string | null;
  baseItemGroupNames?: string | null;
  coverImagePath?: string | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
  stock?: number | null;
  /** Allocated to orders. */
  blockQty?: number | null;
  inTransitQty?: number | null;
  totalWithInTransitQty?: number | null;
  salePrice?: number | null;
  /** The id of an option of `SHOW_PRICE_DOMAIN`. */
  showPrice?: string | null;
  showPriceStr?: string | null;
  lastPrice?: PurchasePrice | null;
  averagePrice?: PurchasePrice | null;
  /** The warehouse with the highest average purchase price. */
  maxWarehouseAvgPrice?: { warehouseName?: string | null; avgPrice?: number | null } | null;
  /** The least that is ordered at once. */
  mrq?: number | null;
  batchSize?: number | null;
  cartonQty?: number | null;
  lastPriceChangeDateStr?: string | null;
  lastPriceChangeUserName?: string | null;
};

export type PriceViewPage = { list: PriceViewItem[]; totalRecords: number; totalPages: number };

export type WarehouseStock = {
  warehouseOmsbiId?: string | null;
  warehouseId?: string | null;
  warehouseName?: string | null;
  /** Where in the warehouse the item lies. */
  omsbiLocation?: string | null;
  warehouseQty?: number | null;
  warehouseInTransitQty?: number | null;
  warehouseAvgPrice?: number | null;
  warehouseLastPurchasePrice?: number | null;
};

/** One change of an item's price. */
export type PriceLogRow = {
  priceLogId?: string | null;
  /** The date, a blank and the time. */
  insertDateStr?: string | null;
  insertUserName?: string | null;
  changeSourceDesc?: string | null;
  salePrice?: number | null;
  prevSalePrice?: number | null;
  /** An entry may tell of another price than the sale price. */
  salePriceChanged?: boolean | null;
  /** In percent. */
  salePriceChangePercent?: number | null;
  /** What the item cost at the time. */
  avgPrice?: number | null;
  lastPurchasePrice?: number | null;
};

/** Fields that did not change are left out. */
export type PricingPatch = {
  ownerMarketSourceBaseItemId: string;
  salePrice?: number;
  mrq?: number;
  batchSize?: number;
  cartonQty?: number;
  displayPrice?: string | null;
};
