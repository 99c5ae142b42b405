import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, MINUTE_MS, useShopId } from '@/core/queries';
import { fetchBanks } from '../../sales/payment/api';
import { BANK_ACCOUNT_TYPE_DOMAIN, CURRENCY_DOMAIN } from './accounts';
import {
  createBankAccount,
  createBranch,
  deleteBankAccount,
  deleteBranch,
  editBankAccount,
  editBranch,
  fetchAllBranches,
  fetchBankAccounts,
  fetchBankDomain,
} from './api';
import { bankDefinitionsKeys, CHECKS_KEY } from './keys';

export const useBanks = () =>
  useQuery({
    queryKey: bankDefinitionsKeys.banks(useShopId()),
    queryFn: ({ signal }) => fetchBanks(signal),
  });

export const useAllBranches = () =>
  useQuery({
    queryKey: bankDefinitionsKeys.branches(useShopId()),
    queryFn: ({ signal }) => fetchAllBranches(signal),
  });

export const useBankAccounts = () =>
  useQuery({
    queryKey: bankDefinitionsKeys.accounts(useShopId()),
    queryFn: ({ signal }) => fetchBankAccounts(signal),
  });

const useBankDomain = (domain: string) =>
  useQuery({
    queryKey: bankDefinitionsKeys.domain(useShopId(), domain),
    queryFn: ({ signal }) => fetchBankDomain(domain, signal),
    staleTime: 30 * MINUTE_MS,
  });

export const useAccountTypes = () => useBankDomain(BANK_ACCOUNT_TYPE_DOMAIN);
export const useCurrencies = () => useBankDomain(CURRENCY_DOMAIN);

/** A write is done once all lists that show its result were read again. */
function useBankWrite<Variables, Result>(write: (variables: Variables) => Promise<Result>) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSuccess: () => invalidate(client, [bankDefinitionsKeys.all(shop), CHECKS_KEY]),
  });
}

export const useCreateBranch = () => useBankWrite(createBranch);
export const useEditBranch = () => useBankWrite(editBranch);
export const useDeleteBranch = () => useBankWrite(deleteBranch);
export const useCreateBankAccount = () => useBankWrite(createBankAccount);
export const useEditBankAccount = () => useBankWrite(editBankAccount);
export const useDeleteBankAccount = () => useBankWrite(deleteBankAccount);
