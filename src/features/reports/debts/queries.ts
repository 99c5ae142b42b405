import { useInfiniteQuery } from '@tanstack/react-query';
import { MINUTE_MS, refreshWhileShort, useShopId } from '@/core/queries';
import { debtsKeys } from '../keys';
import { fetchDebtPage } from './api';
import type { DebtFilters, DebtVariantKey } from './records';
import { debtListRequest, nextStartRowOf } from './request';

export const useDebtList = (filters: DebtFilters, variant: DebtVariantKey) =>
  useInfiniteQuery({
    queryKey: debtsKeys.list(useShopId(), variant, filters),
    queryFn: ({ pageParam, signal }) => fetchDebtPage(debtListRequest(filters, pageParam, variant), signal),
    initialPageParam: 0,
    getNextPageParam: nextStartRowOf,
    staleTime: MINUTE_MS / 2,
    retry: false,
    ...refreshWhileShort,
  });
