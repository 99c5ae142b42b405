import { useQuery } from '@tanstack/react-query';
import { OUTDATED_BY } from '@/core/outdated';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { arrivedIf, useCreation, useWrite } from '@/core/writes';
import {
  BANK_ACCOUNT_TYPE_DOMAIN,
  bankAccountFormOf,
  CURRENCY_DOMAIN,
  isBankAccountFormChanged,
} from './accounts';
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
import { branchFormOf, isBranchFormChanged } from './branches';
import { bankDefinitionsKeys } from './keys';

export const useAllBranches = () =>
  useQuery({
    queryKey: bankDefinitionsKeys.branches(useShopId()),
    queryFn: ({ signal }) => fetchAllBranches(signal),
  });

export const useBankAccounts = (enabled = true) =>
  useQuery({
    queryKey: bankDefinitionsKeys.accounts(useShopId()),
    queryFn: ({ signal }) => fetchBankAccounts(signal),
    enabled,
  });

const useBankDomain = (domain: string) =>
  useQuery({
    queryKey: bankDefinitionsKeys.domain(useShopId(), domain),
    queryFn: ({ signal }) => fetchBankDomain(domain, signal),
    staleTime: 30 * MINUTE_MS,
  });

export const useAccountTypes = () => useBankDomain(BANK_ACCOUNT_TYPE_DOMAIN);
export const useCurrencies = () => useBankDomain(CURRENCY_DOMAIN);

const outdates = OUTDATED_BY.bank;

export const useCreateBranch = () =>
  useCreation({
    write: createBranch,
    outdates,
    listKey: bankDefinitionsKeys.branches(useShopId()),
    fetchRows: fetchAllBranches,
    idOf: ({ bankBranchId }) => bankBranchId,
    isOf: (branch, body) => !isBranchFormChanged(branchFormOf({ ...body, bankBranchId: '' }), branch),
  });

export const useEditBranch = () =>
  useWrite({
    write: editBranch,
    outdates,
    find: async (body) => {
      const branch = (await fetchAllBranches()).find(
        ({ bankBranchId }) => bankBranchId === body.bankBranchId,
      );
      const isDone = !!branch && !isBranchFormChanged(branchFormOf({ ...branch, ...body }), branch);
      return isDone ? { data: branch, hadMessage: false } : undefined;
    },
  });

export const useDeleteBranch = () =>
  useWrite({
    write: deleteBranch,
    outdates,
    find: async (id) =>
      arrivedIf((await fetchAllBranches()).every(({ bankBranchId }) => bankBranchId !== id)),
  });

export const useCreateBankAccount = () =>
  useCreation({
    write: createBankAccount,
    outdates,
    listKey: bankDefinitionsKeys.accounts(useShopId()),
    fetchRows: fetchBankAccounts,
    idOf: ({ detailId }) => detailId,
    isOf: (account, { bankBranchId, accountNo, sheba }) =>
      account.bankBranchId === bankBranchId && account.accountNo === accountNo && account.sheba === sheba,
  });

export const useEditBankAccount = () =>
  useWrite({
    write: editBankAccount,
    outdates,
    find: async (body) => {
      const account = (await fetchBankAccounts()).find(({ detailId }) => detailId === body.detailId);
      return arrivedIf(!!account && !isBankAccountFormChanged(bankAccountFormOf(body), account));
    },
  });

export const useDeleteBankAccount = () =>
  useWrite({
    write: deleteBankAccount,
    outdates,
    find: async (id) => arrivedIf((await fetchBankAccounts()).every(({ detailId }) => detailId !== id)),
  });
