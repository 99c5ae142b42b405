/*
 * Wraps the commission requests in React Query hooks. The shop and the range are part of the keys,
 * so each business and month has its own cache entry. No hook retries by itself, so a failure
 * reaches the screen after one attempt.
 */
import { skipToken, useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '@/core/queries';
import {
  fetchCommissionMetrics,
  fetchMyCommission,
  fetchMyCommissionStatement,
  fetchMyPooledCommission,
} from './api';
import { commissionKeys } from './keys';
import { type MetricLookup, metricLookup } from './metrics';
import type { MonthRange } from './records';

export function useMyCommission() {
  return useQuery({
    queryKey: commissionKeys.my(useShopId()),
    queryFn: ({ signal }) => fetchMyCommission(signal),
    retry: false,
  });
}

export function useMyPooledCommission(range: MonthRange) {
  return useQuery({
    queryKey: commissionKeys.pooled(useShopId(), range),
    queryFn: ({ signal }) => fetchMyPooledCommission(range, signal),
    retry: false,
  });
}

/** Asks nothing until a month was chosen. */
export function useMyCommissionStatement(range: MonthRange | null) {
  // With a null range, `skipToken` keeps the query from running; a chosen range changes the key
  // and starts it.
  return useQuery({
    queryKey: commissionKeys.statement(useShopId(), range),
    queryFn: range ? ({ signal }) => fetchMyCommissionStatement(range, signal) : skipToken,
    retry: false,
  });
}

/** Without the catalogue the metrics go by their codes. */
export function useMetricLookup(): MetricLookup {
  const { data } = useQuery({
    queryKey: commissionKeys.metrics(),
    queryFn: ({ signal }) => fetchCommissionMetrics(signal),
    staleTime: 30 * MINUTE_MS,
    retry: false,
  });
  // `data` is undefined while loading and after a first failure, and the empty default catalogue
  // then makes each title its code.
  return metricLookup(data);
}
