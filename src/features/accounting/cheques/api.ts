import { type DomainValue, fetchDomain } from '@/core/domain';
import { listOf } from '@/core/replies';
import { api } from '@/core/services';
import { writeToFinance } from '../write';
import type {
  Cheque,
  ChequeEditBody,
  ChequeListBody,
  ChequeOperationBody,
  ChequeStateHistoryRow,
} from './records';
import { CHEQUE_STATE_DOMAIN } from './rules';

export async function fetchCheques(body: ChequeListBody, signal?: AbortSignal): Promise<Cheque[]> {
  const { data } = await api.fin.post('cheque/list', body, { signal });
  return listOf(data);
}

export const fetchChequeStates = (signal?: AbortSignal): Promise<DomainValue[]> =>
  fetchDomain(CHEQUE_STATE_DOMAIN, { signal });

export async function fetchChequeHistory(
  chequeId: string,
  signal?: AbortSignal,
): Promise<ChequeStateHistoryRow[]> {
  const { data } = await api.fin.get(`cheque/stateHistory/${encodeURIComponent(chequeId)}`, { signal });
  return listOf(data);
}

export const changeChequeState = (body: ChequeOperationBody) =>
  writeToFinance('put', 'cheque/operation', body);
export const editCheque = (body: ChequeEditBody) => writeToFinance('put', 'cheque', body);
