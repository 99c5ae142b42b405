import { useQuery } from '@tanstack/react-query';
import { fetchCreditCustomers } from '@/core/lookups/customerCredit';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchCredits, fetchCreditTypes } from './api';
import { creditsKeys } from './keys';
import { creditWrites } from './writes';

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

const outdates = OUTDATED_BY.credit;

export const useAddCredit = (ownerNetworkId: string) =>
  useWrite(creditWrites.add, { outdates, shownIn: creditsKeys.credits(useShopId(), ownerNetworkId) });
export const useUpdateCredit = () => useWrite(creditWrites.change, { outdates });
export const useDeleteCredit = () => useWrite(creditWrites.delete, { outdates });
export const useEndCredit = () => useWrite(creditWrites.end, { outdates });
