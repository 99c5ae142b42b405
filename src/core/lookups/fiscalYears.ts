import { queryOptions, useQuery } from '@tanstack/react-query';
import { listOf } from '../http/replies';
import { api } from '../http/services';
import { MINUTE_MS, type ShopId, useShopId } from '../queries';

/** A fiscal year of the business. */
export type FiscalYear = {
  /** Goes back to the server as it came. */
  fiscalYearId: string | number;
  /** The Jalali year. */
  fiscalYear?: string | number | null;
  defaultFiscalYear?: boolean | null;
  startFiscalDate?: string | null;
  finishFiscalDate?: string | null;
};

export async function fetchFiscalYears(signal?: AbortSignal): Promise<FiscalYear[]> {
  const { data } = await api.fin.get('FiscalYear', { signal });
  return listOf(data);
}

export const defaultFiscalYearOf = (years: readonly FiscalYear[] | null | undefined): FiscalYear | null =>
  years?.find(({ defaultFiscalYear }) => defaultFiscalYear === true) ?? null;

export const fiscalYears = (shop: ShopId) =>
  queryOptions({
    queryKey: ['lookups', 'fiscalYears', shop],
    queryFn: ({ signal }) => fetchFiscalYears(signal),
    staleTime: 5 * MINUTE_MS,
  });

export const useFiscalYears = () => useQuery(fiscalYears(useShopId()));
