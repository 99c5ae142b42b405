/*
 * Ties the cheque requests to React Query. The read hooks pair a key from `checksKeys` with a
 * fetch that takes the query's abort signal, so that a dropped query can cancel its request. The
 * write hooks hand the definitions in `chequeWrites` to `useWrite`, and both share one `outdates`.
 */
import { useQuery } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchChequeHistory, fetchChequeStates, fetchCheques } from './api';
import { checksKeys } from './keys';
import type { ChequeListBody } from './records';
import { chequeWrites } from './writes';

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

/**
 * The key holds no shop, so one cached answer serves them all, and it stays fresh for thirty
 * minutes.
 */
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

const outdates = OUTDATED_BY.cheque;

export const useMoveCheque = () => useWrite(chequeWrites.move, { outdates });
export const useEditCheque = () => useWrite(chequeWrites.edit, { outdates });
