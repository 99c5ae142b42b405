import { type InfiniteData, useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { MINUTE_MS, refreshWhileShort, useShopId } from '@/core/queries';
import { customerCardKeys } from '../keys';
import { fetchCustomerCardPage } from './api';
import type { CustomerCardPage, CustomerCardQuery } from './records';
import { buildCustomerCardRequest, nextStartRowOf } from './request';

type Pages = InfiniteData<CustomerCardPage, number>;

export function useCustomerCardList(query: CustomerCardQuery, enabled = true) {
  const client = useQueryClient();
  const queryKey = customerCardKeys.list(useShopId(), query);
  const list = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam, signal }) =>
      fetchCustomerCardPage(buildCustomerCardRequest(query, pageParam), signal),
    initialPageParam: 0,
    getNextPageParam: nextStartRowOf,
    enabled,
    staleTime: MINUTE_MS / 2,
    retry: false,
    ...refreshWhileShort,
  });
  return {
    ...list,
    /** Starts again with the first page, instead of reading all that were scrolled through one after another. */
    refetch() {
      client.setQueryData<Pages>(
        queryKey,
        (data) => data && { pages: data.pages.slice(0, 1), pageParams: data.pageParams.slice(0, 1) },
      );
      return list.refetch();
    },
  };
}
