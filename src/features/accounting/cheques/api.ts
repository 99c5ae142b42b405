import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type DomainValue, fetchDomain } from '@/core/lookups/domain';
import { writeTo } from '@/core/writes/writeTo';
import type {
  Cheque,
  ChequeDirection,
  ChequeEditBody,
  ChequeListBody,
  ChequeOperationBody,
  ChequeStateHistoryRow,
} from './records';
import { buildChequeListBody, CHEQUE_STATE_DOMAIN } from './rules';

export async function fetchCheques(body: ChequeListBody, signal?: AbortSignal): Promise<Cheque[]> {
  const { data } = await api.fin.post('cheque/list', body, { signal });
  return listOf(data);
}

/**
 * A cheque as it stands now. The service finds it by its numbers; somebody may have changed the one that it was
 * looked for by, so that only the whole list tells that it is gone.
 */
export async function fetchCheque(
  direction: ChequeDirection,
  { chequeId, chequeSayadi, chequeSerial }: Cheque,
): Promise<Cheque | undefined> {
  const number = String(chequeSayadi || chequeSerial || '');
  for (const search of new Set([number, ''])) {
    const found = await fetchCheques(buildChequeListBody(direction, [], [], null, search));
    const cheque = found.find((one) => one.chequeId === chequeId);
    if (cheque) return cheque;
  }
  return undefined;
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
  writeTo(api.fin, 'put', 'cheque/operation', body);
export const editCheque = (body: ChequeEditBody) => writeTo(api.fin, 'put', 'cheque', body);
