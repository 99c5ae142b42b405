import type { ShopId } from '@/core/queries';

export const bankDefinitionsKeys = {
  all: (shop: ShopId) => ['bankDefinitions', shop] as const,
  banks: (shop: ShopId) => [...bankDefinitionsKeys.all(shop), 'banks'] as const,
  branches: (shop: ShopId) => [...bankDefinitionsKeys.all(shop), 'branches'] as const,
  accounts: (shop: ShopId) => [...bankDefinitionsKeys.all(shop), 'accounts'] as const,
  domain: (shop: ShopId, domain: string) => [...bankDefinitionsKeys.all(shop), 'domain', domain] as const,
};

/** With this begins every key of cheques and reminders; they show the bank accounts too. */
export const CHECKS_KEY = ['checks'] as const;
