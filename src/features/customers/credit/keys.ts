import type { ShopId } from '@/core/queries';

const CREDITS = 'credits';

export const creditsKeys = {
  all: (shop: ShopId) => [CREDITS, shop] as const,
  customers: (shop: ShopId) => [CREDITS, shop, 'customers'] as const,
  credits: (shop: ShopId, ownerNetworkId: string) => [CREDITS, shop, 'list', ownerNetworkId] as const,
  /** The same for every business. */
  types: [CREDITS, 'types'] as const,
};
