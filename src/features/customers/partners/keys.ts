import type { ShopId } from '@/core/queries';
import { AREA, OUTDATED_BY } from '@/core/writes/outdated';
import type { BuyerFilters, BuyerTab } from './buyers/records';

const PARTNERS = AREA.partners;

export const partnerKeys = {
  /** The lists and the searches. */
  buyerLists: (shop: ShopId) => [PARTNERS, shop, 'buyers'] as const,
  buyers: (shop: ShopId, tab: BuyerTab, filters: BuyerFilters) =>
    [...partnerKeys.buyerLists(shop), tab, filters] as const,
  buyerSearch: (shop: ShopId, tab: BuyerTab, term: string, filters: BuyerFilters) =>
    [...partnerKeys.buyers(shop, tab, filters), 'search', term] as const,
  vendors: (shop: ShopId) => [PARTNERS, shop, 'vendors'] as const,
  identity: (shop: ShopId, identity: unknown) => [PARTNERS, shop, 'identity', identity] as const,
};

/** What a changed partner makes stale elsewhere. The lists here can be long, and are refreshed with more care. */
export const OUTDATED_ELSEWHERE = OUTDATED_BY.partner.filter(([area]) => area !== PARTNERS);
