import { type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSafeRetry } from '@/core/lostAnswers';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { fetchBanks } from '../../sales/payment/api';
import { useFinanceWrite, type WriteResult } from '../write';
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
import { isBranchFormChanged } from './branches';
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

const useBankWrite = <Variables, Result>(write: (variables: Variables) => Promise<Result>) =>
  useFinanceWrite(write, [bankDefinitionsKeys.all(useShopId()), CHECKS_KEY]);

type Creation<Body, Row> = {
  write: (body: Body) => Promise<WriteResult<Partial<Row>>>;
  listKey: QueryKey;
  fetchRows: () => Promise<Row[]>;
  idOf: (row: Row) => string;
  isOf: (row: Row, body: Body) => boolean;
};

/** The server would define the same thing any number of times: one whose answer was lost is looked for first. */
function useCreation<Body, Row>({ write, listKey, fetchRows, idOf, isOf }: Creation<Body, Row>) {
  const client = useQueryClient();
  return useBankWrite(
    useSafeRetry<Body, WriteResult<Partial<Row>>, Row[] | undefined>({
      write,
      before: () => client.getQueryData<Row[]>(listKey),
      find: async (body, before) => {
        if (!before) return undefined;
        const known = new Set(before.map(idOf));
        const data = (await fetchRows()).find((row) => !known.has(idOf(row)) && isOf(row, body));
        return data && { data, hadMessage: false };
      },
    }),
  );
}

export const useCreateBranch = () =>
  useCreation({
    write: createBranch,
    listKey: bankDefinitionsKeys.branches(useShopId()),
    fetchRows: fetchAllBranches,
    idOf: ({ bankBranchId }) => bankBranchId,
    isOf: (branch, body) => !isBranchFormChanged(body, branch),
  });

export const useCreateBankAccount = () =>
  useCreation({
    write: createBankAccount,
    listKey: bankDefinitionsKeys.accounts(useShopId()),
    fetchRows: fetchBankAccounts,
    idOf: ({ detailId }) => detailId,
    isOf: (account, { bankBranchId, accountNo, sheba }) =>
      account.bankBranchId === bankBranchId && account.accountNo === accountNo && account.sheba === sheba,
  });

export const useEditBranch = () => useBankWrite(editBranch);
export const useDeleteBranch = () => useBankWrite(deleteBranch);
export const useEditBankAccount = () => useBankWrite(editBankAccount);
export const useDeleteBankAccount = () => useBankWrite(deleteBankAccount);
