/*
 * Builds the query keys of the support feature. The keys of a shop start with 'support' and the
 * shop, so one match on all(shop) reaches its scope, lists, tickets, conversations and drafts
 * together. Constants stand outside that prefix and are shared between shops.
 */
import type { ShopId } from '@/core/queries';
import type { TicketFilters } from './list/request';
import type { SupportConstantDomain } from './states';

export const supportKeys = {
  all: (shop: ShopId) => ['support', shop] as const,
  scope: (shop: ShopId) => [...supportKeys.all(shop), 'scope'] as const,
  /** The same for every business. */
  constants: (domain: SupportConstantDomain) => ['support', 'constants', domain] as const,
  systems: (shop: ShopId) => [...supportKeys.all(shop), 'systems'] as const,
  categories: (shop: ShopId, systemId: string) => [...supportKeys.all(shop), 'categories', systemId] as const,
  // Filters and search are part of the key, so each question keeps its own list.
  tickets: (shop: ShopId, filters: TicketFilters, search: string) =>
    [...supportKeys.all(shop), 'tickets', filters, search] as const,
  ticket: (shop: ShopId, ticketId: string) => [...supportKeys.all(shop), 'ticket', ticketId] as const,
  conversation: (shop: ShopId, ticketId: string) =>
    [...supportKeys.all(shop), 'conversation', ticketId] as const,
  /** What is being written to the ticket. */
  draft: (shop: ShopId, ticketId: string, part: 'text' | 'photos' | 'missingPhotos') =>
    [...supportKeys.all(shop), 'draft', ticketId, part] as const,
  history: (shop: ShopId, ticketId: string) => [...supportKeys.all(shop), 'history', ticketId] as const,
};
