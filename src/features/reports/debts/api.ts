/*
 * Posts the request for one page of debts and turns the reply into rows and a total, with a signal
 * by which the caller can cancel it.
 */
import { LEAN_LIST_PARAMS } from '@/core/http/envelope';
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { DebtPage } from './records';
import type { DebtListBody } from './request';

export async function fetchDebtPage(body: DebtListBody, signal?: AbortSignal): Promise<DebtPage> {
  const { data } = await api.fin.post<{ totalRecords?: number | null } | null>('receipt/repCredit', body, {
    params: LEAN_LIST_PARAMS,
    signal,
  });
  // A null reply or a missing total counts as 0.
  return { rows: listOf(data), totalRows: data?.totalRecords ?? 0 };
}
