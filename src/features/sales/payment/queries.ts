/*
 * Gives the payment screens their reads around the plan: receipt lock, invoice gate, credit,
 * campaigns, accounts, terminals and gateways. The queries take their keys from `saleKeys`, so a
 * write can outdate them from elsewhere; `usePaymentPlan` does so for the gate, the lock and the
 * credit offset. They hand React Query's signal to the fetch, which lets a cancelled query abort
 * its request. Where an id is required, the query stays disabled until there is one.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { MINUTE_MS } from '@/core/queries';
import { fetchBasketCampaign } from '../../orders/campaigns/api';
import { saleKeys } from '../keys';
import {
  fetchBankAccounts,
  fetchBuyerCampaignPaymentSummary,
  fetchBuyerProformaOrder,
  fetchCustomerCredit,
  fetchCustomerCreditOffset,
  fetchDirectInvoiceGate,
  fetchGateways,
  fetchMaxCreditDays,
  fetchOrderReceiptLock,
  fetchPaymentTerms,
  fetchPosList,
  fetchRemainCredit,
} from './api';
import type { PaymentChannel } from './rules';

type Id = string | null | undefined;

/**
 * For reads whose first failure should show at once and which don't run again just because the app
 * regains focus. Invalidating their key still reads them again.
 */
const ONCE = { refetchOnWindowFocus: false, retry: false } as const;

// The plan itself is not cached: the payment screens hold the last one, and read it again after every write.

export const usePaymentTerms = (channel: PaymentChannel = 'faceToFace') =>
  useMutation({
    // A mutation, so the terms are fetched when the caller asks and not on mounting, and no query
    // cache entry holds them. The channel is fixed by the hook, the order comes with the call.
    mutationFn: ({ orderHeaderId, shopGradeId }: { orderHeaderId: string; shopGradeId?: Id }) =>
      fetchPaymentTerms(orderHeaderId, shopGradeId, channel),
  });

export const useOrderReceiptLock = (orderHeaderId: string) =>
  useQuery({
    queryKey: saleKeys.receiptLock(orderHeaderId),
    queryFn: ({ signal }) => fetchOrderReceiptLock(orderHeaderId, signal),
    enabled: !!orderHeaderId,
    ...ONCE,
  });

/**
 * The caller's condition and the id must both hold. `ONCE` is left out, so focus and retries
 * follow the client's defaults.
 */
export const useDirectInvoiceGate = (orderHeaderId: string, enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.directInvoiceGate(orderHeaderId),
    queryFn: ({ signal }) => fetchDirectInvoiceGate(orderHeaderId, signal),
    enabled: enabled && !!orderHeaderId,
  });

export function useCustomerCredit(ownerNetworkId: Id) {
  // Key and fetch need a string, so a missing id becomes an empty one, for which `enabled` keeps
  // the request from being sent.
  const customer = ownerNetworkId ?? '';
  return useQuery({
    queryKey: saleKeys.credit(customer),
    queryFn: ({ signal }) => fetchCustomerCredit(customer, signal),
    enabled: !!customer,
  });
}

export const useCustomerCreditOffset = (orderHeaderId: string) =>
  useQuery({
    queryKey: saleKeys.creditOffset(orderHeaderId),
    queryFn: ({ signal }) => fetchCustomerCreditOffset(orderHeaderId, signal),
    enabled: !!orderHeaderId,
    ...ONCE,
  });

export function useMaxCreditDays(ownerNetworkId: Id) {
  const customer = ownerNetworkId ?? '';
  return useQuery({
    queryKey: saleKeys.maxCreditDays(customer),
    queryFn: ({ signal }) => fetchMaxCreditDays(customer, signal),
    enabled: !!customer,
    ...ONCE,
  });
}

export function useRemainCredit(ownerNetworkId: Id) {
  const seller = ownerNetworkId ?? '';
  // Just the refetch on focus is switched off; a failed read is retried as the client is set up.
  return useQuery({
    queryKey: saleKeys.remainCredit(seller),
    queryFn: ({ signal }) => fetchRemainCredit(seller, signal),
    enabled: !!seller,
    refetchOnWindowFocus: false,
  });
}

export const useBuyerProformaOrder = (orderHeaderId: string) =>
  useQuery({
    queryKey: saleKeys.buyerProformaOrder(orderHeaderId),
    queryFn: ({ signal }) => fetchBuyerProformaOrder(orderHeaderId, signal),
    enabled: !!orderHeaderId,
  });

/** For `fetchQuery` too: the buyer's payment waits for the campaign before it chooses a term. */
export const buyerOrderCampaignQuery = (orderHeaderId: string) => ({
  queryKey: saleKeys.buyerCampaign(orderHeaderId),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchBasketCampaign(orderHeaderId, signal),
  retry: false,
});

/**
 * `enabled` is added here because `fetchQuery` has no such switch: whoever uses the shared options
 * there must have an order id. Both use one key, so the hook finds what `fetchQuery` has loaded.
 */
export const useBuyerOrderCampaign = (orderHeaderId: string) =>
  useQuery({ ...buyerOrderCampaignQuery(orderHeaderId), enabled: !!orderHeaderId });

export function useBuyerCampaignPaymentSummary(salesCampaignId: Id) {
  const campaign = salesCampaignId ?? '';
  // Within a minute, a screen that opens again gets the cached summary without a request.
  return useQuery({
    queryKey: saleKeys.buyerCampaignSummary(campaign),
    queryFn: ({ signal }) => fetchBuyerCampaignPaymentSummary(campaign, signal),
    enabled: !!campaign,
    staleTime: MINUTE_MS,
  });
}

/**
 * The list never becomes stale by age. While it is cached, it is read again only when its key is
 * invalidated or a refetch is asked for.
 */
export const usePosList = () =>
  useQuery({
    queryKey: saleKeys.posList,
    queryFn: ({ signal }) => fetchPosList(signal),
    staleTime: Infinity,
  });

/** The accounts of the signed-in business, or of the one that is paid. */
export const useBankAccounts = (enabled = true, payeeOwnerNetworkId: string | null = null) =>
  useQuery({
    queryKey: payeeOwnerNetworkId ? saleKeys.payeeBankAccounts(payeeOwnerNetworkId) : saleKeys.bankAccounts,
    // The payee goes into the key as well as the request; otherwise the payer's accounts could
    // appear as the payee's.
    queryFn: ({ signal }) => fetchBankAccounts(signal, payeeOwnerNetworkId),
    enabled,
  });

export const useGateways = () =>
  useQuery({
    queryKey: saleKeys.gateways,
    queryFn: ({ signal }) => fetchGateways(signal),
    staleTime: Infinity,
  });
