import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSafeRetry } from '@/core/lostAnswers';
import { invalidate, MINUTE_MS, useShopId } from '@/core/queries';
import { customerCardKeys } from '../cards/keys';
import {
  addCredit,
  deleteCredit,
  endCredit,
  fetchCreditCustomers,
  fetchCredits,
  fetchCreditTypes,
  updateCredit,
} from './api';
import { creditsKeys } from './keys';
import type { AddCreditBody, CreditLine } from './records';
import { isCreditOf, isSameCredit } from './rules';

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

/** Every credit moves the figures of its customer, here and in the card. */
function useCreditWrite<Variables>(write: (variables: Variables) => Promise<unknown>) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSuccess: () => void invalidate(client, [creditsKeys.all(shop), customerCardKeys.all]),
  });
}

/** The server takes the same credit any number of times: one whose answer was lost is looked for first. */
export function useAddCredit(ownerNetworkId: string) {
  const client = useQueryClient();
  const listKey = creditsKeys.credits(useShopId(), ownerNetworkId);
  return useCreditWrite(
    useSafeRetry<AddCreditBody, unknown, CreditLine[] | undefined>({
      write: addCredit,
      before: () => client.getQueryData<CreditLine[]>(listKey),
      find: async (body, before) => {
        if (!before) return undefined;
        const lines = await fetchCredits(ownerNetworkId);
        return lines.find((line) => isCreditOf(line, body) && !before.some(isSameCredit(line)));
      },
    }),
  );
}
export const useUpdateCredit = () => useCreditWrite(updateCredit);
export const useDeleteCredit = () => useCreditWrite(deleteCredit);
export const useEndCredit = () => useCreditWrite(endCredit);
