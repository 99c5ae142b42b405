/*
 * Connects the credit requests to the query cache. Reads are stored under keys that hold the shop,
 * except the credit types, which are shared; writes go through `useWrite` and name in `outdates`
 * what they make stale.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { fetchCreditCustomers } from '@/core/lookups/customerCredit';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchCredits, fetchCreditTypes } from './api';
import { creditsKeys } from './keys';
import type { AddCreditBody, CreditLine } from './records';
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

/**
 * The types count as fresh for 30 minutes, so forms opened within that time reuse them without a
 * request.
 */
export const useCreditTypes = (enabled: boolean) =>
  useQuery({
    queryKey: creditsKeys.types,
    queryFn: ({ signal }) => fetchCreditTypes(signal),
    staleTime: 30 * MINUTE_MS,
    enabled,
  });

const outdates = OUTDATED_BY.credit;

/** For a form over the list of the customer's credits. */
export function useAddCredit(ownerNetworkId: string) {
  const shownIn = creditsKeys.credits(useShopId(), ownerNetworkId);
  const client = useQueryClient();
  // Taken once, when the form first renders, and kept through later refetches. It is the list from
  // before the write, so a credit that arrived although its answer was lost can be told from the
  // older ones. It is undefined if the list was not loaded yet.
  const [seen] = useState(() => client.getQueryData<CreditLine[]>(shownIn));
  return useWrite((body: AddCreditBody, form) => creditWrites.add({ body, seen }, form), {
    outdates,
    shownIn,
  });
}
export const useUpdateCredit = () => useWrite(creditWrites.change, { outdates });
export const useDeleteCredit = () => useWrite(creditWrites.delete, { outdates });
export const useEndCredit = () => useWrite(creditWrites.end, { outdates });
