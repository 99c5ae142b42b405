import { queryOptions, useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { ApiError } from '@/core/http/envelope';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import type { DatePeriod } from '@/design/format/periods';
import { fetchHomeDashboard, fetchHomeResolve, fetchMyPayable } from './api';
import { homeKeys } from './keys';
import type { HomeDashboardKind } from './kinds';
import type { HomeDashboardReply, HomeDashboardRequest, HomeResolve } from './records';
import { forecastPendingOf, saysNoDashboard } from './rules';

export const FORECAST_RETRY_MS = 60_000;

const FRESH = { staleTime: MINUTE_MS, retry: false } as const;

const NO_DASHBOARDS: HomeResolve = { kind: 0, kindTitle: '', allowed: [], available: [] };

/**
 * The service refuses whoever has no dashboard. That is an answer too: as a failure it would be forgotten on each new
 * reading.
 */
async function readHomeResolve(signal: AbortSignal): Promise<HomeResolve> {
  try {
    return await fetchHomeResolve(signal);
  } catch (error) {
    if (error instanceof ApiError && saysNoDashboard(error)) return NO_DASHBOARDS;
    throw error;
  }
}

export const homeResolve = (shop: ShopId) =>
  queryOptions({
    ...FRESH,
    queryKey: homeKeys.resolve(shop),
    queryFn: ({ signal }) => readHomeResolve(signal),
  });

export const useHomeResolve = (enabled = true) => useQuery({ ...homeResolve(useShopId()), enabled });

export const homeDashboard = (shop: ShopId, kind: HomeDashboardKind, request: HomeDashboardRequest) =>
  queryOptions({
    ...FRESH,
    queryKey: homeKeys.dashboard(shop, kind, request),
    queryFn: ({ signal }) => fetchHomeDashboard(kind, request, signal),
  });

export const useHomeDashboard = (kind: HomeDashboardKind, request: HomeDashboardRequest, enabled = true) =>
  useQuery({ ...homeDashboard(useShopId(), kind, request), enabled });

export const useMyPayable = (period: DatePeriod, enabled: boolean) =>
  useQuery({
    ...FRESH,
    queryKey: homeKeys.myCommission(useShopId(), period),
    queryFn: ({ signal }) => fetchMyPayable(period, signal),
    enabled,
  });

/**
 * Reads a dashboard once more a minute after it said that its commission forecast was still being computed. Whoever
 * stays is not polling: only another dashboard, which has another `requestKey`, gets a further reading.
 */
export function useForecastPendingRetry(
  requestKey: string,
  reply: HomeDashboardReply | undefined,
  refetch: () => unknown,
): void {
  const isFocused = useIsFocused();
  const isWaiting = isFocused && forecastPendingOf(reply);
  const readAgain = useRef<string | null>(null);
  const read = useEffectEvent(() => void refetch());
  useEffect(() => {
    if (!isWaiting || readAgain.current === requestKey) return;
    const timer = setTimeout(() => {
      readAgain.current = requestKey;
      read();
    }, FORECAST_RETRY_MS);
    return () => clearTimeout(timer);
  }, [isWaiting, requestKey]);
}
