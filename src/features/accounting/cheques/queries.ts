import { useQuery } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { fetchBankAccounts } from '../banks/api';
import { useFinanceWrite } from '../write';
import { changeChequeState, editCheque, fetchChequeHistory, fetchChequeStates, fetchCheques } from './api';
import { checksKeys } from './keys';
import type { ChequeListBody } from './records';

export function useChequeList(body: ChequeListBody) {
  const shop = useShopId();
  return useQuery({
    queryKey: checksKeys.chequeList(shop, body),
    queryFn: ({ signal }) => fetchCheques(body, signal),
    retry: false,
    // A received cheque must never stand among the issued ones, where it would offer their actions.
    placeholderData: keepRowsOf([...checksKeys.cheques(shop), body.isReceipt]),
  });
}

export const useChequeStates = () =>
  useQuery({
    queryKey: checksKeys.chequeStates,
    queryFn: ({ signal }) => fetchChequeStates(signal),
    staleTime: 30 * MINUTE_MS,
  });

/** The accounts that a cheque may be handed over to. */
export const useBankAccounts = (enabled: boolean) =>
  useQuery({
    queryKey: checksKeys.bankAccounts(useShopId()),
    queryFn: ({ signal }) => fetchBankAccounts(signal),
    enabled,
    staleTime: 5 * MINUTE_MS,
  });

export const useChequeHistory = (chequeId: string) =>
  useQuery({
    queryKey: checksKeys.chequeHistory(useShopId(), chequeId),
    queryFn: ({ signal }) => fetchChequeHistory(chequeId, signal),
    staleTime: MINUTE_MS,
  });

const useChequeWrite = <Variables, Result>(write: (variables: Variables) => Promise<Result>) =>
  useFinanceWrite(write, [checksKeys.cheques(useShopId())]);

export const useChangeChequeState = () => useChequeWrite(changeChequeState);
export const useEditCheque = () => useChequeWrite(editCheque);
