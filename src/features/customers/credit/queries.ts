import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, MINUTE_MS, useShopId } from '@/core/queries';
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

/** Every credit moves the figures of its customer. */
function useCreditWrite<Variables>(write: (variables: Variables) => Promise<void>) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSuccess: () => void invalidate(client, [creditsKeys.all(shop)]),
  });
}

export const useAddCredit = () => useCreditWrite(addCredit);
export const useUpdateCredit = () => useCreditWrite(updateCredit);
export const useDeleteCredit = () => useCreditWrite(deleteCredit);
export const useEndCredit = () => useCreditWrite(endCredit);
