import { type DomainValue, fetchDomain } from '@/core/domain';
import { writeOnce } from '@/core/lostAnswers';
import { listOf } from '@/core/replies';
import { api } from '@/core/services';
import type { CreditCustomerRow } from '../../sales/payment/records';
import type { AddCreditBody, CreditLine, UpdateCreditBody } from './records';
import { CREDIT_TYPE_DOMAIN, isSameCredit } from './rules';

export async function fetchCreditCustomers(signal?: AbortSignal): Promise<CreditCustomerRow[]> {
  const { data } = await api.buz.get('ownerNetworkCredit', { signal });
  return listOf(data);
}

export async function fetchCredits(ownerNetworkId: string, signal?: AbortSignal): Promise<CreditLine[]> {
  const { data } = await api.fin.post('credit/list', { ownerNetworkId }, { signal });
  return listOf(data);
}

export const fetchCreditTypes = (signal?: AbortSignal): Promise<DomainValue[]> =>
  fetchDomain(CREDIT_TYPE_DOMAIN, { langId: null, signal });

export async function addCredit(body: AddCreditBody): Promise<void> {
  await api.fin.post('credit', body);
}

export async function updateCredit(body: UpdateCreditBody): Promise<void> {
  await api.fin.put('credit', body);
}

export const deleteCredit = (line: CreditLine): Promise<void> =>
  writeOnce(
    api.fin.post('credit/del', { creditIds: [line.creditId] }),
    async () => !(await fetchCredits(line.ownerNetworkId)).some(isSameCredit(line)),
  );

/** The server ends the credit today, and gives the guarantee cheque back. */
export const endCredit = (line: CreditLine): Promise<void> =>
  writeOnce(
    api.fin.post('credit/end', { creditId: line.creditId }),
    async () => (await fetchCredits(line.ownerNetworkId)).find(isSameCredit(line))?.isActive === false,
  );
