import { useQuery } from '@tanstack/react-query';
import { OUTDATED_BY } from '@/core/outdated';
import { keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { arrivedIf, useWrite } from '@/core/writes';
import {
  changeChequeState,
  editCheque,
  fetchCheque,
  fetchChequeHistory,
  fetchChequeStates,
  fetchCheques,
} from './api';
import { checksKeys } from './keys';
import type { Cheque, ChequeDirection, ChequeListBody } from './records';
import { isChequeAsSent } from './rules';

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

export const useChequeHistory = (chequeId: string) =>
  useQuery({
    queryKey: checksKeys.chequeHistory(useShopId(), chequeId),
    queryFn: ({ signal }) => fetchChequeHistory(chequeId, signal),
    staleTime: MINUTE_MS,
  });

export const useChangeChequeState = (direction: ChequeDirection, { chequeSerial }: Cheque) =>
  useWrite({
    write: changeChequeState,
    outdates: OUTDATED_BY.cheque,
    find: async ({ chequeId, currentState }) => {
      const cheque = await fetchCheque(direction, { chequeId, chequeSerial });
      return arrivedIf(!!cheque && cheque.chequeState !== currentState);
    },
  });

export const useEditCheque = (direction: ChequeDirection) =>
  useWrite({
    write: editCheque,
    outdates: OUTDATED_BY.cheque,
    find: async (body) => {
      const cheque = await fetchCheque(direction, body);
      return arrivedIf(!!cheque && isChequeAsSent(cheque, body));
    },
  });
