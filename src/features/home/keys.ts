/*
 * Builds the query keys of the home readings, each beginning with the dashboards area, so that
 * whatever matches that prefix reaches them all.
 */
import type { ShopId } from '@/core/queries';
import { AREA } from '@/core/writes/outdated';
import type { DatePeriod } from '@/design/format/periods';
import type { HomeDashboardKind } from './kinds';
import type { HomeDashboardRequest } from './records';

const all = [AREA.dashboards] as const;

export const homeKeys = {
  all,
  // The shop is part of the key, so one shop's answer is not shown for another.
  resolve: (shop: ShopId) => [...all, 'resolve', shop] as const,
  dashboard: (shop: ShopId, kind: HomeDashboardKind, request: HomeDashboardRequest) =>
    [...all, 'dashboard', shop, kind, request] as const,
  /** The preset only says how the dates were chosen. */
  myCommission: (shop: ShopId, { preset, ...dates }: DatePeriod) =>
    [...all, 'myCommission', shop, dates] as const,
};
