/*
 * Ties the vendor requests and writes to React Query, under keys built from the shop id. The
 * identity lookup stays idle while the identity is null. Each write names the vendor list and the
 * keys in OUTDATED_ELSEWHERE as outdated.
 */
import { skipToken, useQuery } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import { OUTDATED_ELSEWHERE, partnerKeys } from '../keys';
import { fetchVendors, lookupIdentity } from './api';
import type { Identity } from './records';
import { vendorWrites } from './writes';

export const useVendors = () =>
  useQuery({
    queryKey: partnerKeys.vendors(useShopId()),
    // The signal lets React Query abort the request when the query is cancelled.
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

/**
 * Reads the shop id through a hook, so it has to be called while rendering and not inside a
 * callback.
 */
const useOutdated = () => [partnerKeys.vendors(useShopId()), ...OUTDATED_ELSEWHERE];

export const useAddVendor = () =>
  useWrite(vendorWrites.add, { outdates: useOutdated(), shownIn: partnerKeys.vendors(useShopId()) });
export const useUpdateVendor = () => useWrite(vendorWrites.change, { outdates: useOutdated() });
export const useDeleteVendor = () => useWrite(vendorWrites.delete, { outdates: useOutdated() });
