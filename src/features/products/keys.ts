/*
 * Builds the query keys of the product data, all under one area prefix. The name of the data comes
 * second and, for data that belongs to a business, the shop third, so shops never share an entry.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { ProductListQuery } from './list/request';
import type { ProductKind } from './records';

const all = [AREA.products] as const;
const LIST = 'list';

export const productsKeys = {
  all,
  // A prefix of each list key of that shop, whatever its search, sort or filters.
  lists: (shop: ShopId) => [...all, LIST, shop] as const,
  // Looks at position 1 only, so the name must stay right behind the single area element.
  isList: (key: readonly unknown[]) => key[1] === LIST,
  list: (shop: ShopId, query: ProductListQuery) => [...all, LIST, shop, query] as const,
  item: (shop: ShopId, kind: ProductKind, id: string) => [...all, 'item', shop, kind, id] as const,
  warehouses: (shop: ShopId, id: string) => [...all, 'warehouses', shop, id] as const,
  /** The same for every business. */
  showPriceOptions: [...all, 'showPriceOptions'] as const,
  priceLog: (shop: ShopId, id: string) => [...all, 'priceLog', shop, id] as const,
  sales: (shop: ShopId, kind: ProductKind, id: string) => [...all, 'sales', shop, kind, id] as const,
};
