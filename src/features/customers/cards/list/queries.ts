/*
 * Runs the paged query of the list, kept apart by shop and question and fresh for half a minute.
 */
import { MINUTE_MS, usePages, useShopId } from '@/core/queries';
import { customerCardKeys } from '../keys';
import { fetchCustomerCardPage } from './api';
import type { CustomerCardQuery } from './records';
import { buildCustomerCardRequest, nextStartRowOf } from './request';

export function useCustomerCardList(query: CustomerCardQuery, enabled = true) {
  const queryKey = customerCardKeys.list(useShopId(), query);
  return usePages({
    queryKey,
    // `pageParam` is a start row, not a page number: 0, then 20, then 40 for full pages.
    queryFn: ({ pageParam, signal }) =>
      fetchCustomerCardPage(buildCustomerCardRequest(query, pageParam), signal),
    initialPageParam: 0,
    getNextPageParam: nextStartRowOf,
    enabled,
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
}
