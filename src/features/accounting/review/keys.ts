/*
 * Builds the cache keys of the account review and of single documents. Each key holds the shop, so
 * that data of one shop is not shown in another, and `all` is the common start by which every
 * review list can be matched at once.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { RequestBody } from './requests';

/** The bodies are compared by value: another filter, order or search is another list. */
export const accountReviewKeys = {
  all: (shop: ShopId) => [AREA.accounts, shop] as const,
  accounts: (shop: ShopId, body: RequestBody) => [...accountReviewKeys.all(shop), 'accounts', body] as const,
  details: (shop: ShopId, body: RequestBody) => [...accountReviewKeys.all(shop), 'details', body] as const,
  documents: (shop: ShopId, body: RequestBody) =>
    [...accountReviewKeys.all(shop), 'documents', body] as const,
};

/**
 * The third part keeps the header and the journal of one document from sharing a cache entry.
 */
export const documentsKeys = {
  header: (shop: ShopId, id: string) => ['documents', shop, 'header', id] as const,
  journal: (shop: ShopId, id: string) => ['documents', shop, 'journal', id] as const,
};
