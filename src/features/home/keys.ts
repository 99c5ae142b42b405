import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { ServerDate } from '@/design/format/dates';
import type { HomeDashboardKind } from './kinds';
import type { HomeDashboardRequest } from './records';

const all = [AREA.dashboards] as const;

export const homeKeys = {
  all,
  resolve: (shop: ShopId) => [...all, 'resolve', shop] as const,
  dashboard: (shop: ShopId, kind: HomeDashboardKind, request: HomeDashboardRequest) =>
    [...all, 'dashboard', shop, kind, request] as const,
  myCommission: (shop: ShopId, fromDate: ServerDate, toDate: ServerDate) =>
    [...all, 'myCommission', shop, fromDate, toDate] as const,
};
