/*
 * Binds the reads and writes of banks to hooks for the screens. What is read is kept under keys
 * that hold the shop, so the rows of one shop are not shown in another. Writes go through
 * `useWrite`, which is told what they make outdated.
 */
import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { BANK_ACCOUNT_TYPE_DOMAIN, CURRENCY_DOMAIN } from './accounts';
import { fetchAllBranches, fetchBankAccounts, fetchBankDomain } from './api';
import { bankDefinitionsKeys } from './keys';
import { bankAccountWrites, branchWrites } from './writes';

export const useAllBranches = () =>
  useQuery({
    queryKey: bankDefinitionsKeys.branches(useShopId()),
    queryFn: ({ signal }) => fetchAllBranches(signal),
  });

/**
 * With `enabled` false nothing is requested, which suits a caller that must call the hook but has
 * no use for accounts.
 */
export const useBankAccounts = (enabled = true) =>
  useQuery({
    queryKey: bankDefinitionsKeys.accounts(useShopId()),
    queryFn: ({ signal }) => fetchBankAccounts(signal),
    enabled,
  });

/**
 * For 30 minutes a choice list counts as fresh, and opening a form again does not request it.
 */
const useBankDomain = (domain: string) =>
  useQuery({
    queryKey: bankDefinitionsKeys.domain(useShopId(), domain),
    queryFn: ({ signal }) => fetchBankDomain(domain, signal),
    staleTime: 30 * MINUTE_MS,
  });

export const useAccountTypes = () => useBankDomain(BANK_ACCOUNT_TYPE_DOMAIN);
export const useCurrencies = () => useBankDomain(CURRENCY_DOMAIN);

const outdates = OUTDATED_BY.bank;

/**
 * `shownIn` has to be the key under which `useAllBranches` reads, so both take it from
 * `bankDefinitionsKeys`.
 */
export const useCreateBranch = () =>
  useWrite(branchWrites.create, { outdates, shownIn: bankDefinitionsKeys.branches(useShopId()) });
export const useEditBranch = () => useWrite(branchWrites.edit, { outdates });
export const useDeleteBranch = () => useWrite(branchWrites.delete, { outdates });

export const useCreateBankAccount = () =>
  useWrite(bankAccountWrites.create, { outdates, shownIn: bankDefinitionsKeys.accounts(useShopId()) });
export const useEditBankAccount = () => useWrite(bankAccountWrites.edit, { outdates });
export const useDeleteBankAccount = () => useWrite(bankAccountWrites.delete, { outdates });
