/*
 * Describes the records that the buying screens exchange with the server, together with a few
 * limits and table names they share. A store's `ownerNetworkId` ties most of them together: it is
 * a basket's `storeId` and part of gallery queries and new baskets. An item is found again in a
 * basket by its `marketSourceBaseItemId`, which a line carries as `msbiId`. Many fields may be
 * null or missing, so the code that reads them decides what absence means.
 */
import type { ItemPack } from './quantity/orderUnits';
import type { ShipCitySummary } from './tracking/actions';

export const BASKET_TITLE_MAX = 150;
export const GALLERY_PAGE_SIZE = 24;
/**
 * Counted after trimming: `useQuickSearch` sends no request for a shorter text.
 */
export const QUICK_SEARCH_MIN = 3;
/** Tables that pictures and descriptions refer to: a product, and a seller's item of it. */
export const BASE_ITEM_TABLE = 'BaseItems';
export const MSBI_TABLE = 'MarketSourceBaseItems';

/**
 * Each kind needs an entry in `KINDS` of the rules; `kindLabel` treats whatever is not `goods` as
 * a service.
 */
export type BuyingKind = 'goods' | 'service';

/** A draft purchase order to one seller store. */
export type BasketRow = {
  orderHeaderId: string;
  /** The seller store: its `ownerNetworkId`. */
  storeId: string;
  storeName?: string | null;
  title?: string | null;
  /**
   * Decides whether the basket's lines also count in the campaign sums of `useSellerBasketQtys`;
   * null counts as no.
   */
  isCampaignBasket?: boolean | null;
  /** The request was sent back to the buyer and is a draft again. */
  isRejected?: boolean | null;
  editStateBackDesc?: string | null;
  /**
   * When an item is put into a new basket, null and 0 alike are taken as an empty basket, without
   * reading its lines.
   */
  itemCount?: number | null;
  total?: number | null;
  totalStr?: string | null;
  totalGrossAmt?: number | null;
  sumDiscount?: number | null;
  insertDate?: string | null;
};

export type BasketHeader = {
  basketNumber?: number | null;
  itemCount?: number | null;
  /** Sum of the ordered quantities. */
  totalItems?: number | null;
  totalAmount?: number | null;
  totalAmountStr?: string | null;
  totalDiscount?: number | null;
  /** Lines whose quantity is 0; the server drops them when the basket is sent. */
  zeroQtyCount?: number | null;
  warehouseId?: string | null;
  /**
   * Only `true` locks the title of a draft; null or a missing value leaves it editable.
   */
  isPullProcurementFinalized?: boolean | null;
};

export type BasketLine = ItemPack & {
  /**
   * Names the line in updates and deletions, whereas `msbiId` names the item, which several lines
   * may share.
   */
  orderDetailId: string;
  rowNumber?: number | null;
  itemDesc?: string | null;
  partNumber?: string | null;
  producer?: string | null;
  /**
   * Null counts as 0 wherever quantities are summed or compared, so setting such a line to 0 with
   * `keepZero` writes nothing.
   */
  qty?: number | null;
  price?: number | null;
  /**
   * Also a signal: a text without any digit, or none at all, marks the line as priced by the sale
   * policy.
   */
  priceStr?: string | null;
  amount?: number | null;
  amountStr?: string | null;
  discount?: number | null;
  netAmount?: number | null;
  netAmountStr?: string | null;
  /** The seller's item, a `marketSourceBaseItemId`. */
  msbiId?: string | null;
  baseItemId?: string | null;
  /** The seller's own listing of the item, an `ownerMarketSourceBaseItemId`. */
  itemNumber?: string | null;
  /**
   * Per unit. `linePricing` falls back on it when the quantity is 0 and no net price can be
   * derived from the total.
   */
  campaignUnitDiscount?: number | null;
  redFlag?: boolean | null;
  hasDisplayColor?: boolean | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
};

/**
 * `totalRecords` counts the matching lines over all pages, not those in `lines`; paging stops by
 * comparing it with the pages loaded.
 */
export type BasketLinesPage = { header: BasketHeader; lines: BasketLine[]; totalRecords: number };

export type SellerStore = {
  /** The store; a basket's `storeId`. */
  ownerNetworkId: string;
  /** The seller business; a campaign's `sellerOwnerId`. */
  masterOwnerId?: string | null;
  masterOwnerBusinessName?: string | null;
};

export type DefaultListHeader = { id: string; listName?: string | null };

export type OwnerSource = { ownerSourceId: string; ownerSourceName?: string | null };

export type Warehouse = {
  warehouseId: string;
  warehouseName?: string | null;
  warehouseTypeDesc?: string | null;
};

/**
 * Kind and store are enough to open a basket: adding a catalog item without a basket fills in just
 * these two.
 */
export type NewBasket = {
  kind: BuyingKind;
  ownerNetworkId: string;
  defaultListHeaderId?: string | null;
  requestedOwnerSourceId?: string | null;
  title?: string | null;
};

export type GallerySort = 'popular' | 'price_asc' | 'price_desc';

/**
 * Used whole as part of the cache key, so each distinct combination of filters has its own list of
 * pages.
 */
export type GalleryQuery = {
  kind: BuyingKind;
  ownerNetworkId: string;
  searchText: string;
  groupIds: string[];
  sourceIds: string[];
  /** Ids of attribute values. */
  attributes: string[];
  sort: GallerySort;
  sellerItemsOnly: boolean;
  galleryOthersOnly: boolean;
  marketSourceIds?: string[];
  warehouseId?: string | null;
};

export type Vehicle = { id: string; title: string };

export type GalleryItem = ItemPack & {
  itemId: string;
  marketSourceBaseItemId?: string | null;
  baseItemId?: string | null;
  title?: string | null;
  partNumber?: string | null;
  oemPartNumber?: string | null;
  producer?: string | null;
  price?: number | null;
  isSalePolicy?: boolean | null;
  coverImagePath?: string | null;
  imagePaths?: string[] | null;
  /** Names the item's categories. */
  categories?: string | null;
  groupIds?: string[] | null;
  sourceId?: string | null;
  marketAbbreviation?: string | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
};

/**
 * Nests to any depth. `usesIndex` and `topMostCategories` walk it recursively and read missing
 * children as none.
 */
export type FacetCategory = { id: string; title: string; children?: FacetCategory[] | null };
export type FacetValue = { id: string; title: string };
export type FacetAttribute = { id: string; title: string; values: FacetValue[] };
export type GalleryFacets = {
  categories: FacetCategory[];
  brands: FacetValue[];
  attributes: FacetAttribute[];
};

export type GalleryPage = {
  list: GalleryItem[];
  /**
   * Together with `currentPage` it decides whether a further page is requested: page 2 of 3 leads
   * to page 3, and page 3 of 3 ends the list.
   */
  totalPages: number;
  currentPage: number;
  /** Come with the first page only. */
  facets: GalleryFacets | null;
};

export type QuickSearchItem = ItemPack & {
  ownerMarketSourceBaseItemId: string;
  marketSourceBaseItemId?: string | null;
  display?: string | null;
  itemPartNumber?: string | null;
  partNumber?: string | null;
  baseItemName?: string | null;
  producer?: string | null;
  salePrice?: number | null;
  salePriceDisplay?: string | null;
  hasDisplayColor?: boolean | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
};

export type QuickSearchPage = { list: QuickSearchItem[]; totalPages: number; currentPage: number };

export type CatalogGroup = {
  groupItemId: string;
  masterGroupItemId?: string | null;
  description?: string | null;
  code?: string | null;
  itemType?: string | null;
  imagePath?: string | null;
  itemCount?: number | null;
  /** All descendants of a root in one flat list, linked by `masterGroupItemId`. */
  children?: CatalogGroup[] | null;
};

/**
 * What `key` means depends on `kind`: for a `source` card it is the id of the market source
 * itself, while the other kinds name theirs in `marketSourceIds`.
 */
export type BrandCard = {
  kind: 'brand' | 'others' | 'source';
  key: string;
  title?: string | null;
  /**
   * A card without a logo may still be valid, but `brandChoicesOf` leaves it out.
   */
  logoPath?: string | null;
  sourceIds?: string[] | null;
  /**
   * Repeats and blanks are ignored; two different ids make the card invalid.
   */
  marketSourceIds?: string[] | null;
  itemCount?: number | null;
};

export type StoreBrands = {
  ownerNetworkId: string;
  sellerName?: string | null;
  canOrder?: boolean | null;
  cannotOrderReason?: string | null;
  cards: BrandCard[];
};

export type ItemImage = { filePath: string; isCover?: boolean | null; sortOrder?: number | null };
export type ItemFeature = { featureName: string; value?: string | null };
export type ItemDescription = { fieldName: 'ShortDesc' | 'LongDesc' | 'Article'; desc?: string | null };

export type StateHistoryEntry = {
  rowNumber?: number | null;
  stage?: string | null;
  fromState?: string | null;
  toState?: string | null;
  changeDateStr?: string | null;
  changeTimeStr?: string | null;
  changeUserName?: string | null;
  referenceTitle?: string | null;
  reason?: string | null;
};

export type TableColumn = { field: string; headerName: string };
/**
 * The values are unknown, so a reader has to check the type of a cell before using it.
 */
export type TableRow = Record<string, unknown>;

export type TrackingItems = { list: TableRow[]; meta: TableColumn[]; shipCities: ShipCitySummary | null };

export type SellerPrintContext = {
  sellerOrderHeaderId: string;
  refNo?: string | number | null;
  sellerPrintWithVat?: boolean | null;
};

/** A choice of a picker. */
export type Choice = { value: string; label: string };
