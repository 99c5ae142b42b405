/*
 * Sends the requests for bank branches and the business's own bank accounts to the finance
 * service. The two list readers pass the reply through listOf and take a signal for cancelling,
 * while the writes go through writeTo with bodies typed after the builders, so a change to a
 * builder shows up here as a type error.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type DomainValue, fetchDomain } from '@/core/lookups/domain';
import { writeTo } from '@/core/writes/writeTo';
import type { buildCreateBankAccountBody, buildEditBankAccountBody } from './accounts';
import type { buildCreateBranchBody, buildEditBranchBody } from './branches';
import type { BankBranch, OwnerBankAccount } from './records';

export async function fetchAllBranches(signal?: AbortSignal): Promise<BankBranch[]> {
  const { data } = await api.fin.get('branch/all', { params: { withMeta: true }, signal });
  return listOf(data);
}

export async function fetchBankAccounts(signal?: AbortSignal): Promise<OwnerBankAccount[]> {
  // Reads by POST without a body; the undefined keeps the signal in the third argument, where the
  // options belong.
  const { data } = await api.fin.post('ownerbank/list', undefined, { signal });
  return listOf(data);
}

export const fetchBankDomain = (domain: string, signal?: AbortSignal): Promise<DomainValue[]> =>
  fetchDomain(domain, { langId: null, signal });

export const createBranch = (branch: ReturnType<typeof buildCreateBranchBody>) =>
  writeTo<Partial<BankBranch>>(api.fin, 'post', 'branch', branch);
/**
 * Shares its path with createBranch; the method alone tells an edit from a creation.
 */
export const editBranch = (branch: ReturnType<typeof buildEditBranchBody>) =>
  writeTo<Partial<BankBranch>>(api.fin, 'put', 'branch', branch);
export const deleteBranch = (bankBranchId: string) =>
  writeTo(api.fin, 'post', 'branch/del', { bankBranchId });

export const createBankAccount = (account: ReturnType<typeof buildCreateBankAccountBody>) =>
  writeTo<Partial<OwnerBankAccount>>(api.fin, 'post', 'ownerbank', account);
export const editBankAccount = (account: ReturnType<typeof buildEditBankAccountBody>) =>
  writeTo(api.fin, 'put', 'ownerbank', account);
/**
 * Takes one id but sends it in an array, unlike deleteBranch, which sends a bare id.
 */
export const deleteBankAccount = (detailId: string) =>
  writeTo(api.fin, 'post', 'ownerbank/del', { detailIds: [detailId] });
