/*
 * Builds the cache keys of all receipt queries. They share a start of area and shop, so one shop
 * never sees another's data and everything of a shop can be invalidated by that prefix.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { InstrumentKey } from './rules';

/**
 * Every key must begin with this, or that invalidation would miss it.
 */
const all = (shop: ShopId) => [AREA.receipts, shop] as const;

export const receiptsKeys = {
  row: (shop: ShopId, receiptId: string) => [...all(shop), 'row', receiptId] as const,
  instruments: (shop: ShopId, receiptId: string, key: InstrumentKey) =>
    [...all(shop), 'instruments', receiptId, key] as const,
  attachments: (shop: ShopId, receiptId: string) => [...all(shop), 'attachments', receiptId] as const,
  payments: (shop: ShopId, orderId: string, shopGradeId: string) =>
    [...all(shop), 'payments', orderId, shopGradeId] as const,
  accounts: (shop: ShopId) => [...all(shop), 'accounts'] as const,
};
