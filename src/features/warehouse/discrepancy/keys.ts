/*
 * Builds the query keys of the discrepancies, with the shop in each so that two shops do not share
 * cached data.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { FollowUpFilters } from './followUp/records';

/**
 * Outdating this first part reaches the pending list, the details and the follow-up together.
 */
const all = [AREA.discrepancies] as const;

export const discrepancyKeys = {
  pending: (shop: ShopId) => [...all, 'pending', shop] as const,
  detail: (shop: ShopId, id: string) => [...all, 'detail', shop, id] as const,
  followUp: (shop: ShopId, filters: FollowUpFilters) => [...all, 'followUp', shop, filters] as const,
  // Not outdated by decisions.
  domain: (shop: ShopId, domain: string) => ['lookups', 'discrepancies', shop, domain] as const,
};
