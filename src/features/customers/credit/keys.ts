import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';

const CREDITS = AREA.credits;

export const creditsKeys = {
  customers: (shop: ShopId) => [CREDITS, shop, 'customers'] as const,
  credits: (shop: ShopId, ownerNetworkId: string) => [CREDITS, shop, 'list', ownerNetworkId] as const,
  /** The same for every business, whatever is written. */
  types: ['lookups', 'creditTypes'] as const,
};
