/*
 * Wraps the follow-up requests in cached queries: the report page by page, and the lists that its
 * filters are chosen from.
 */
import { useQuery } from '@tanstack/react-query';
import { useWarehouses } from '@/core/lookups/warehouses';
import { usePages, useShopId } from '@/core/queries';
import { discrepancyKeys } from '../keys';
import { fetchDomainChoices, fetchFollowUpPage } from './api';
import type { FollowUpFilters } from './records';
import { nextFollowUpPage } from './rules';

export function useFollowUp(filters: FollowUpFilters) {
  // The filters are part of the key, so changing one starts again from page 1 under a cache entry
  // of its own.
  const queryKey = discrepancyKeys.followUp(useShopId(), filters);
  return usePages({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchFollowUpPage(filters, pageParam, signal),
    initialPageParam: 1,
    getNextPageParam: nextFollowUpPage,
    retry: false,
  });
}

/**
 * Choices do not go stale with age, and the shop in the key keeps those of two shops apart.
 */
const useDomainChoices = (domain: string) =>
  useQuery({
    queryKey: discrepancyKeys.domain(useShopId(), domain),
    queryFn: ({ signal }) => fetchDomainChoices(domain, signal),
    staleTime: Infinity,
  });

/** What the filters are chosen from. */
export const useFollowUpChoices = () => ({
  warehouses: useWarehouses({}),
  statuses: useDomainChoices('RequisitionDiscrepancies.DiscrepancyStatus'),
  kinds: useDomainChoices('RequisitionDiscrepancies.DiscrepancyKind'),
});
