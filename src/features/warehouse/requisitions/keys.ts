import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';

const all = [AREA.requisitions] as const;

export const requisitionKeys = {
  /** Every list, every requisition's lines and every receipt. */
  all,
  collection: (shop: ShopId) => [...all, 'collection', shop] as const,
  shipping: (shop: ShopId) => [...all, 'shipping', shop] as const,
  history: (shop: ShopId) => [...all, 'history', shop] as const,
  collected: (shop: ShopId, ids: readonly string[]) => [...all, 'collected', shop, ...ids] as const,
  /** The beginning of all readings of the lines of one requisition. */
  itemsOf: (shop: ShopId, requisitionHeaderId: string) =>
    [...all, 'items', shop, requisitionHeaderId] as const,
  items: (shop: ShopId, requisitionHeaderId: string, warehouseId: string | null) =>
    [...requisitionKeys.itemsOf(shop, requisitionHeaderId), warehouseId] as const,
  bolSummary: (shop: ShopId) => [...all, 'bolSummary', shop] as const,
  bill: (shop: ShopId, billNumber: string, searchText: string) =>
    [...all, 'bill', shop, billNumber, searchText] as const,
  /** The beginning of the lists of all searches. */
  permanentLists: (shop: ShopId) => [...all, 'permanent', shop] as const,
  permanent: (shop: ShopId, searchText: string) => [...all, 'permanent', shop, searchText] as const,
  /** The beginning of all readings of one receipt. */
  receiptItemsOf: (shop: ShopId, requisitionHeaderId: string) =>
    [...all, 'receiptItems', shop, requisitionHeaderId] as const,
  /** The beginning of those for one warehouse, or of the whole: "all". */
  receiptItemsIn: (shop: ShopId, requisitionHeaderId: string, warehouse: string | null) =>
    [...requisitionKeys.receiptItemsOf(shop, requisitionHeaderId), warehouse] as const,
  receiptItems: (shop: ShopId, requisitionHeaderId: string, warehouse: string | null, searchText: string) =>
    [...requisitionKeys.receiptItemsIn(shop, requisitionHeaderId, warehouse), searchText] as const,
  order: (shop: ShopId, orderHeaderId: string) => [...all, 'order', shop, orderHeaderId] as const,
  /** Begins like the keys of the transfers, so that a changed quantity or place doesn't outdate it. */
  stateHistory: (shop: ShopId, requisitionHeaderId: string) =>
    [AREA.transfers, 'history', shop, requisitionHeaderId] as const,
  // Not outdated by what happens to requisitions.
  freight: (shop: ShopId, requisitionHeaderId: string) =>
    ['requisition', 'freight', shop, requisitionHeaderId] as const,
  carriers: (shop: ShopId) => ['requisition', 'carriers', shop] as const,
};
