import { useQuery } from '@tanstack/react-query';
import { fetchCreditCustomers } from '@/core/lookups/customerCredit';
import { OUTDATED_BY } from '@/core/outdated';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { arrivedIf, useCreation, useWrite, type WriteResult } from '@/core/writes';
import { addCredit, deleteCredit, endCredit, fetchCredits, fetchCreditTypes, updateCredit } from './api';
import { creditsKeys } from './keys';
import type { AddCreditBody, CreditLine, UpdateCreditBody } from './records';
import { isCreditOf } from './rules';

export const useCreditCustomers = () =>
  useQuery({
    queryKey: creditsKeys.customers(useShopId()),
    queryFn: ({ signal }) => fetchCreditCustomers(signal),
  });

export const useCustomerCredits = (ownerNetworkId: string, enabled: boolean) =>
  useQuery({
    queryKey: creditsKeys.credits(useShopId(), ownerNetworkId),
    queryFn: ({ signal }) => fetchCredits(ownerNetworkId, signal),
    enabled: enabled && !!ownerNetworkId,
  });

export const useCreditTypes = (enabled: boolean) =>
  useQuery({
    queryKey: creditsKeys.types,
    queryFn: ({ signal }) => fetchCreditTypes(signal),
    staleTime: 30 * MINUTE_MS,
    enabled,
  });

/** The server takes the same credit any number of times: one whose answer was lost is looked for first. */
export const useAddCredit = (ownerNetworkId: string) =>
  useCreation<AddCreditBody, CreditLine>({
    write: addCredit,
    outdates: OUTDATED_BY.credit,
    listKey: creditsKeys.credits(useShopId(), ownerNetworkId),
    fetchRows: () => fetchCredits(ownerNetworkId),
    idOf: ({ creditId }) => creditId,
    isOf: isCreditOf,
  });

/** `hasArrived` tells it of the credit as it stands after the write, if there still is one. */
function useCreditChange<Input extends Pick<CreditLine, 'creditId' | 'ownerNetworkId'>>(
  write: (input: Input) => Promise<WriteResult>,
  hasArrived: (line: CreditLine | undefined, input: Input) => boolean,
) {
  return useWrite<Input, WriteResult>({
    write,
    outdates: OUTDATED_BY.credit,
    find: async (input) => {
      const lines = await fetchCredits(input.ownerNetworkId);
      const line = lines.find(({ creditId }) => creditId === input.creditId);
      return arrivedIf(hasArrived(line, input));
    },
  });
}

export const useUpdateCredit = () =>
  useCreditChange<UpdateCreditBody>(updateCredit, (line, body) => !!line && isCreditOf(line, body));
export const useDeleteCredit = () => useCreditChange<CreditLine>(deleteCredit, (line) => !line);
export const useEndCredit = () => useCreditChange<CreditLine>(endCredit, (line) => line?.isActive === false);
