import { skipToken, useQuery } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { arrivedIf, useCreation, useWrite } from '@/core/writes';
import { OUTDATED_ELSEWHERE, partnerKeys } from '../keys';
import { addVendor, deleteVendor, fetchVendors, lookupIdentity, updateVendor } from './api';
import type { Identity } from './records';
import { hasIdentityOf, isVendorOf, type KeyedVendor, type VendorBody } from './rules';

export const useVendors = () =>
  useQuery({
    queryKey: partnerKeys.vendors(useShopId()),
    queryFn: ({ signal }) => fetchVendors(signal),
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

const useOutdated = () => [partnerKeys.vendors(useShopId()), ...OUTDATED_ELSEWHERE];

export function useAddVendor() {
  return useCreation<VendorBody, KeyedVendor>({
    write: addVendor,
    outdates: useOutdated(),
    listKey: partnerKeys.vendors(useShopId()),
    fetchRows: fetchVendors,
    idOf: ({ key }) => key,
    isOf: hasIdentityOf,
  });
}

export const useUpdateVendor = () =>
  useWrite({
    write: updateVendor,
    outdates: useOutdated(),
    find: async (body) => arrivedIf((await fetchVendors()).some((row) => isVendorOf(row, body))),
  });

export const useDeleteVendor = () =>
  useWrite({
    write: deleteVendor,
    outdates: useOutdated(),
    find: async (id) => arrivedIf((await fetchVendors()).every(({ ownerSourceId }) => ownerSourceId !== id)),
  });
