/*
 * Wraps the card's three requests in TanStack Query hooks. Shop, counterparty and, where it
 * matters, range and role go into the key, so a change of one of them reads another cache entry.
 * An empty detailId keeps a query idle whatever the caller asks.
 */
import { useQuery } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, useShopId } from '@/core/queries';
import { customerCardDetailKeys } from '../keys';
import { fetchCustomerCardDetails, fetchCustomerCardPrint, fetchCustomerCardSummary } from './api';
import type { CardRange } from './range';

/**
 * Data stays fresh for half of MINUTE_MS, and a failed request is reported without another try.
 */
const SHARED = { staleTime: MINUTE_MS / 2, retry: false } as const;

export const useCustomerCardSummary = (detailId: string, enabled = true) =>
  useQuery({
    ...SHARED,
    queryKey: customerCardDetailKeys.summary(useShopId(), detailId),
    queryFn: ({ signal }) => fetchCustomerCardSummary(detailId, signal),
    enabled: enabled && detailId !== '',
  });

/** Another range or role of the same counterparty takes the place of the last one once it is there. */
export function useCustomerCardDetails(
  detailId: string,
  range: CardRange,
  statementRole: number,
  enabled = true,
) {
  const shop = useShopId();
  return useQuery({
    ...SHARED,
    queryKey: customerCardDetailKeys.details(shop, detailId, range, statementRole),
    // The signal lets the library abort a request whose result is no longer wanted.
    queryFn: ({ signal }) => fetchCustomerCardDetails(detailId, range, statementRole, signal),
    enabled: enabled && detailId !== '',
    placeholderData: keepRowsOf(customerCardDetailKeys.detailsOf(shop, detailId)),
  });
}

/**
 * Here enabled has no default, so the caller has to say when the print data is wanted.
 */
export const useCustomerCardPrint = (detailId: string, range: CardRange, enabled: boolean) =>
  useQuery({
    ...SHARED,
    queryKey: customerCardDetailKeys.print(useShopId(), detailId, range),
    queryFn: ({ signal }) => fetchCustomerCardPrint(detailId, range, signal),
    enabled: enabled && detailId !== '',
  });
