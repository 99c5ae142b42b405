/*
 * Builds the React Query keys of the commission feature under one shared area prefix, with the
 * shop in each key but that of the metrics.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { MonthRange } from './records';

const all = () => [AREA.commission] as const;

export const commissionKeys = {
  all,
  my: (shop: ShopId) => [...all(), 'my', shop] as const,
  pooled: (shop: ShopId, range: MonthRange) => [...all(), 'pooled', shop, range] as const,
  statement: (shop: ShopId, range: MonthRange | null) => [...all(), 'statement', shop, range] as const,
  // Metrics are the same for every business.
  metrics: () => [...all(), 'metrics'] as const,
};
