import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { MonthRange } from './records';

const all = () => [AREA.commission] as const;

export const commissionKeys = {
  all,
  my: (shop: ShopId) => [...all(), 'my', shop] as const,
  pooled: (shop: ShopId, { fromDate, toDate }: MonthRange) =>
    [...all(), 'pooled', shop, fromDate, toDate] as const,
  statement: (shop: ShopId, range: MonthRange | null) =>
    [...all(), 'statement', shop, range?.fromDate ?? null, range?.toDate ?? null] as const,
  // Metrics are the same for every business.
  metrics: () => [...all(), 'metrics'] as const,
};
