/*
 * Builds every key from area and shop, so that outdating the shorter key also reaches the lists
 * that begin with it.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';

export const bankDefinitionsKeys = {
  all: (shop: ShopId) => [AREA.banks, shop] as const,
  branches: (shop: ShopId) => [...bankDefinitionsKeys.all(shop), 'branches'] as const,
  accounts: (shop: ShopId) => [...bankDefinitionsKeys.all(shop), 'accounts'] as const,
  domain: (shop: ShopId, domain: string) => [...bankDefinitionsKeys.all(shop), 'domain', domain] as const,
};
