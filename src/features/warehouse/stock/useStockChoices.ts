import { defaultFiscalYearOf, useFiscalYears } from '@/core/lookups/fiscalYears';
import { useWarehouses } from '@/core/lookups/warehouses';
import { together } from '@/core/together';

/** What a report on the stock is asked for: a fiscal year and a warehouse. */
export function useStockChoices() {
  const years = useFiscalYears();
  const warehouses = useWarehouses({});
  const query = together([years, warehouses], undefined);
  return {
    years: years.data,
    defaultYearId: defaultFiscalYearOf(years.data)?.fiscalYearId ?? null,
    warehouses: warehouses.data,
    /** Both lists. */
    query: { ...query, isPending: years.isLoading || warehouses.isLoading, isFetching: query.isRefetching },
  };
}
