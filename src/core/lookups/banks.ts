import { useQuery } from '@tanstack/react-query';
import { listOf } from '../http/replies';
import { api } from '../http/services';
import { MINUTE_MS, useShopId } from '../queries';

export type Bank = { bankNameId: string; bankName?: string | null };
type CashBox = { detailId: string; detailName?: string | null };

export const useBanks = (enabled = true) =>
  useQuery({
    queryKey: ['lookups', 'banks', useShopId()],
    queryFn: async ({ signal }): Promise<Bank[]> => {
      const { data } = await api.fin.get('bank/all', { signal });
      return listOf(data);
    },
    enabled,
    staleTime: 5 * MINUTE_MS,
  });

export const useCashBoxes = (enabled = true) =>
  useQuery({
    queryKey: ['lookups', 'cashBoxes', useShopId()],
    queryFn: async ({ signal }): Promise<CashBox[]> => {
      const { data } = await api.fin.post('cash/list', {}, { signal });
      return listOf(data);
    },
    enabled,
    staleTime: 5 * MINUTE_MS,
  });
