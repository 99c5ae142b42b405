import { skipToken, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { isLost } from '@/core/lostAnswers';
import { invalidate, useShopId } from '@/core/queries';
import { fetchSellerWarehouses } from '../../../sales/invoice/api';
import { partnerKeys } from '../keys';
import { addVendor, deleteVendor, fetchVendors, lookupIdentity, updateVendor } from './api';
import type { Identity } from './records';

export const useVendors = () =>
  useQuery({
    queryKey: partnerKeys.vendors(useShopId()),
    queryFn: ({ signal }) => fetchVendors(signal),
  });

export const useWarehouses = () =>
  useQuery({
    queryKey: partnerKeys.warehouses(useShopId()),
    queryFn: ({ signal }) => fetchSellerWarehouses(signal),
  });

/** Asked once for each identity as it is typed; the answer for an earlier one is dropped. */
export const useIdentityLookup = (identity: Identity | null) =>
  useQuery({
    queryKey: partnerKeys.identity(useShopId(), identity),
    queryFn: identity ? ({ signal }) => lookupIdentity(identity, signal) : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    retry: false,
    refetchOnReconnect: false,
    refetchOnWindowFocus: false,
  });

function useVendorWrite<Variables>(write: (variables: Variables) => Promise<void>) {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: write,
    onSettled: (_, error) => {
      // Where only the answer was lost the list shows what has become of the write.
      if (!error || isLost(error)) {
        void invalidate(client, [partnerKeys.vendors(shop), partnerKeys.warehouses(shop)]);
      }
    },
  });
}

export const useAddVendor = () => useVendorWrite(addVendor);
export const useUpdateVendor = () => useVendorWrite(updateVendor);
export const useDeleteVendor = () => useVendorWrite(deleteVendor);
