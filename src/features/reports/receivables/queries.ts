/*
 * Turns the filters into a cached query for the follow-up report of the current shop.
 */
import { useQuery } from '@tanstack/react-query';
import { keepRowsOf, useShopId } from '@/core/queries';
import { receivablesKeys } from '../keys';
import { fetchReceivablesFollowup } from './api';
import { type FollowupFilters, followupRequestOf } from './rules';

/** While other filters load, the report that came last stands in. */
export function useReceivablesFollowup(filters: FollowupFilters) {
  const shop = useShopId();
  // Both the key and the body come from this one object, so a cached report belongs to exactly
  // what was sent.
  const request = followupRequestOf(filters);
  return useQuery({
    queryKey: receivablesKeys.followup(shop, request),
    queryFn: ({ signal }) => fetchReceivablesFollowup(request, signal),
    placeholderData: keepRowsOf(receivablesKeys.ofShop(shop)),
    staleTime: 30_000,
    retry: false,
  });
}
