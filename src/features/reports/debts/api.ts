import { LEAN_LIST_PARAMS } from '@/core/envelope';
import { listOf } from '@/core/replies';
import { api } from '@/core/services';
import type { DebtPage } from './records';
import type { DebtListBody } from './request';

export async function fetchDebtPage(body: DebtListBody, signal?: AbortSignal): Promise<DebtPage> {
  const { data } = await api.fin.post<{ totalRecords?: number | null } | null>('receipt/repCredit', body, {
    params: LEAN_LIST_PARAMS,
    signal,
  });
  return { rows: listOf(data), totalRows: data?.totalRecords ?? 0 };
}
