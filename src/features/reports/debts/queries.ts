/*
 * Loads the debts of the current shop in pages, cached by shop, variant and filters. The page
 * parameter is a start row, not a page number, so it begins at 0.
 */
import { MINUTE_MS, usePages, useShopId } from '@/core/queries';
import { debtsKeys } from '../keys';
import { fetchDebtPage } from './api';
import type { DebtFilters, DebtVariantKey } from './records';
import { debtListRequest, nextStartRowOf } from './request';

export function useDebtList(filters: DebtFilters, variant: DebtVariantKey) {
  const queryKey = debtsKeys.list(useShopId(), variant, filters);
  return usePages({
    queryKey,
    queryFn: ({ pageParam, signal }) => fetchDebtPage(debtListRequest(filters, pageParam, variant), signal),
    initialPageParam: 0,
    getNextPageParam: nextStartRowOf,
    staleTime: MINUTE_MS / 2,
    retry: false,
  });
}
