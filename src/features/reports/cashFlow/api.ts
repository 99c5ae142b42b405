/*
 * Posts the number of months to the report endpoint and lets readReport shape the reply.
 */
import { api } from '@/core/http/services';
import { readReport } from '../reply';
import type { CashFlowReport } from './records';

export async function fetchCashFlow(months: number, signal?: AbortSignal): Promise<CashFlowReport> {
  const { data } = await api.fin.post('report/cashflow', { months }, { signal });
  return readReport(data);
}
