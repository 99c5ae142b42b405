import type { ShopId } from '@/core/queries';
import type { BuyerFilters, BuyerTab } from './buyers/records';

const PARTNERS = 'partners';

export const partnerKeys = {
  ofShop: (shop: ShopId) => [PARTNERS, shop] as const,
  /** The lists and the searches. */
  buyerLists: (shop: ShopId) => [PARTNERS, shop, 'buyers'] as const,
  isBuyerList: (key: readonly unknown[]) => key[2] === 'buyers',
  buyers: (shop: ShopId, tab: BuyerTab, filters: BuyerFilters) =>
    [...partnerKeys.buyerLists(shop), tab, filters] as const,
  buyerSearch: (shop: ShopId, tab: BuyerTab, term: string, filters: BuyerFilters) =>
    [...partnerKeys.buyers(shop, tab, filters), 'search', term] as const,
  vendors: (shop: ShopId) => [PARTNERS, shop, 'vendors'] as const,
  warehouses: (shop: ShopId) => [PARTNERS, shop, 'warehouses'] as const,
  identity: (shop: ShopId, identity: unknown) => [PARTNERS, shop, 'identity', identity] as const,
  /** The same for every business. */
  provinces: [PARTNERS, 'provinces'] as const,
  cities: (provinceId: string) => [PARTNERS, 'cities', provinceId] as const,
  grades: [PARTNERS, 'grades'] as const,
};
