/*
 * Builds query keys that start with the transfers area, so that invalidating this prefix reaches
 * all of them; those for data also carry the shop, which keeps the caches of two shops apart.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';

const all = [AREA.transfers] as const;

export const transferKeys = {
  all,
  list: (shop: ShopId, isDraft: boolean) => [...all, 'list', shop, isDraft] as const,
  items: (shop: ShopId, transferBetweenWarehouseId: string) =>
    [...all, 'items', shop, transferBetweenWarehouseId] as const,
  /** What a warehouse has in a fiscal year. */
  products: (shop: ShopId, warehouseId: string, fiscalYearId: string | number) =>
    [...all, 'products', shop, warehouseId, fiscalYearId] as const,
  inProgress: (shop: ShopId) => [...all, 'inProgress', shop] as const,
};
