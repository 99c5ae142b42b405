import { useQuery } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { cashFlowKeys } from '../keys';
import { fetchCashFlow } from './api';

/** While the report of another window loads, the last one stands in for it. */
export function useCashFlow(months: number) {
  const shop = useShopId();
  return useQuery({
    queryKey: cashFlowKeys.report(shop, months),
    queryFn: ({ signal }) => fetchCashFlow(months, signal),
    placeholderData: keepRowsOf(cashFlowKeys.ofShop(shop)),
    staleTime: MINUTE_MS,
    retry: false,
  });
}
