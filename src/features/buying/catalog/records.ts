/*
 * Describes the shapes that the catalog asks with and gets back: the gallery query and its pages,
 * quick search, category groups and brand cards. Most item fields may be missing or null, so
 * readers need a fallback for them, while ids and page numbers are required. The types carry no
 * checks at run time.
 */
import type { FacetCategory } from '../../orders/items/uses';
import type { BuyingKind } from '../../orders/kinds';
import type { ItemPack } from '../quantity/orderUnits';

export const GALLERY_PAGE_SIZE = 24;
/**
 * Counted after trimming: `useQuickSearch` stays idle for shorter text.
 */
export const QUICK_SEARCH_MIN = 3;
export type GallerySort = 'popular' | 'price_asc' | 'price_desc';

/**
 * Built by `galleryQueryOf` and used in the query key, so a field added here also separates cached
 * answers.
 */
export type GalleryQuery = {
  kind: BuyingKind;
  ownerNetworkId: string;
  searchText: string;
  /**
   * Categories and the categories behind vehicle options, merged without repeats.
   */
  groupIds: string[];
  sourceIds: string[];
  /** Ids of attribute values. */
  attributes: string[];
  sort: GallerySort;
  /**
   * `galleryQueryOf` sets this when no market source is named, so the two go opposite ways.
   */
  sellerItemsOnly: boolean;
  galleryOthersOnly: boolean;
  marketSourceIds?: string[];
  warehouseId?: string | null;
};

/**
 * `itemId` is what `galleryItemsOf` uses to drop an item that turns up on more than one page.
 */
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

export type FacetValue = { id: string; title: string };
export type FacetAttribute = { id: string; title: string; values: FacetValue[] };
/**
 * `useGallerySearch` keeps `categories` from an early answer, but takes the other lists from the
 * newest facets.
 */
export type GalleryFacets = {
  categories: FacetCategory[];
  brands: FacetValue[];
  attributes: FacetAttribute[];
};

/**
 * `currentPage` and `totalPages` travel with each page, so paging needs no count kept elsewhere.
 */
export type GalleryPage = {
  list: GalleryItem[];
  totalPages: number;
  currentPage: number;
  /** Come with the first page only. */
  facets: GalleryFacets | null;
};

/**
 * Has no `itemId`; `ownerMarketSourceBaseItemId` is the one id that is sure to be there.
 */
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

/**
 * A root carries its descendants flat, so the depth of a group must be worked out from the parent
 * ids, not from nesting.
 */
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
 * `kind` changes how the ids are read: for 'source' the `key` itself is the market source id, and
 * `marketSourceIds` is ignored.
 */
export type BrandCard = {
  kind: 'brand' | 'others' | 'source';
  key: string;
  title?: string | null;
  logoPath?: string | null;
  sourceIds?: string[] | null;
  marketSourceIds?: string[] | null;
  itemCount?: number | null;
};

/**
 * The cards are raw; `brandChoicesOf` drops those that do not count and fills in the missing
 * fields.
 */
export type StoreBrands = {
  ownerNetworkId: string;
  sellerName?: string | null;
  canOrder?: boolean | null;
  cannotOrderReason?: string | null;
  cards: BrandCard[];
};
