/*
 * Builds the cache keys of buying as readonly tuples that run from the general to the specific.
 * Most begin with the baskets area and the shop, campaign keys add one more shared segment, and
 * item information leaves the shop out. TanStack Query matches by prefix, so a shorter key reaches
 * the entries below it, and the order of the segments decides what one invalidation covers. The
 * order areas outside the baskets are picked out as well, for writes that move an order on.
 */
import type { ShopId } from '@/core/queries';
import { AREA, OUTDATED_BY } from '@/core/writes/outdated';
import type { BuyingKind } from '../orders/kinds';
import { EMPTY_LINE_QUERY, type LineQuery } from './baskets/lineQuery';
import type { BrandScope } from './catalog/catalogTree';
import type { GalleryQuery } from './catalog/records';

type InfoPart =
  | 'images-base'
  | 'images-msbi'
  | 'images-legacy'
  | 'features-base'
  | 'features-msbi'
  | 'desc-base'
  | 'desc-msbi';

/** Where else an order shows that moves on. */
export const ORDERS_ELSEWHERE = OUTDATED_BY.order.filter(([area]) => area !== AREA.baskets);

/**
 * The root of what belongs to one shop. Vehicles and item information have another second segment,
 * so invalidating this root leaves them cached.
 */
const all = (shop: ShopId) => [AREA.baskets, shop] as const;

export const basketKeys = {
  all,
  list: (shop: ShopId, kind: BuyingKind) => [...all(shop), 'list', kind, 'draft'] as const,
  // Without a query the key still ends in `EMPTY_LINE_QUERY`, so the unfiltered lines are an entry
  // beside the filtered ones and not a prefix of them.
  lines: (shop: ShopId, orderHeaderId: string, lineQuery: LineQuery = EMPTY_LINE_QUERY) =>
    [...all(shop), 'lines', orderHeaderId, lineQuery] as const,
  header: (shop: ShopId, orderHeaderId: string) => [...all(shop), 'header', orderHeaderId] as const,
  // Segments are compared whole: invalidating `'lines'` of an order doesn't reach this key, which
  // needs its own.
  allLines: (shop: ShopId, orderHeaderId: string) => [...all(shop), 'allLines', orderHeaderId] as const,
  favorites: (shop: ShopId) => [...all(shop), 'favorites'] as const,
  quick: (shop: ShopId, storeId: string, kind: BuyingKind, text: string) =>
    [...all(shop), 'quick', storeId, kind, text] as const,
  stores: (shop: ShopId) => [...all(shop), 'stores'] as const,
  catalogBrands: (shop: ShopId) => [...all(shop), 'catalogBrands'] as const,
  lists: (shop: ShopId, storeId: string) => [...all(shop), 'lists', storeId] as const,
  sources: (shop: ShopId, storeId: string) => [...all(shop), 'sources', storeId] as const,
  gallery: (shop: ShopId, query: GalleryQuery) => [...all(shop), 'gallery', query] as const,
  // Keys are hashed by content, so an equal `brand` object built anew finds the same entry.
  catalogGroups: (
    shop: ShopId,
    storeId: string,
    kind: BuyingKind,
    brand: BrandScope | null,
    includeEmpty: boolean,
  ) => [...all(shop), 'catalogGroups', storeId, kind, brand, includeEmpty] as const,
  tracking: (shop: ShopId) => [...all(shop), 'tracking'] as const,
  // Extends the `tracking` key, so invalidating that one refreshes this too; `trackingItems` and
  // the others are separate segments and stay.
  purchaseTracking: (shop: ShopId) => [...all(shop), 'tracking', 'purchase'] as const,
  actionCount: (shop: ShopId) => [...all(shop), 'actionCount'] as const,
  trackingItems: (shop: ShopId, orderHeaderId: string) =>
    [...all(shop), 'trackingItems', orderHeaderId] as const,
  trackingHistory: (shop: ShopId, orderHeaderId: string) =>
    [...all(shop), 'trackingHistory', orderHeaderId] as const,
  trackingTotals: (shop: ShopId, orderHeaderId: string, orderState: string) =>
    [...all(shop), 'trackingTotals', orderHeaderId, orderState] as const,
  mirrorWarehouse: (shop: ShopId, orderHeaderId: string) =>
    [...all(shop), 'mirrorWarehouse', orderHeaderId] as const,
  mirrorWarehouseChoices: (shop: ShopId) => [...all(shop), 'mirrorWarehouseChoices'] as const,
  // Item information is the same for every business.
  vehicles: () => [AREA.baskets, 'vehicles'] as const,
  itemVehicles: (storeId: string, itemId: string) =>
    [AREA.baskets, 'item-vehicles', storeId, itemId] as const,
  // The part stands before the id, so that one part can be matched for every item at once.
  info: (part: InfoPart, id: string) => [AREA.baskets, 'info', part, id] as const,
};

/**
 * Lies below the shop's root: whatever invalidates `basketKeys.all` takes the campaigns with it.
 */
const campaigns = (shop: ShopId) => [...all(shop), 'campaign'] as const;

export const campaignKeys = {
  all: campaigns,
  mine: (shop: ShopId) => [...campaigns(shop), 'mine'] as const,
  available: (shop: ShopId, sellerOwnerId: string) =>
    [...campaigns(shop), 'available', sellerOwnerId] as const,
  order: (shop: ShopId, orderHeaderId: string) => [...campaigns(shop), 'order', orderHeaderId] as const,
  vouchers: (shop: ShopId, sellerOwnerId: string) => [...campaigns(shop), 'vouchers', sellerOwnerId] as const,
  items: (shop: ShopId, sellerOwnerId: string, campaignId: string) =>
    [...campaigns(shop), 'items', sellerOwnerId, campaignId] as const,
  report: (shop: ShopId) => [...campaigns(shop), 'report'] as const,
  // A new `linesVersion` makes a new entry, so an estimate for earlier lines isn't taken for one
  // of the present lines.
  estimate: (shop: ShopId, orderHeaderId: string, campaignId: string | null, linesVersion: string | number) =>
    [...campaigns(shop), 'estimate', orderHeaderId, campaignId, linesVersion] as const,
};
