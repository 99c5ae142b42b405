import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import { saleKeys } from '../keys';
import { fetchActiveCampaigns, fetchCampaignDetail, fetchOrderCampaign, fetchSellerCampaigns } from './api';
import { mandatoryItemIdsOf, paymentSummaryLine } from './texts';
import { saleCampaignWrites } from './writes';

type Id = string | null | undefined;

/** A service sale shows nothing of its campaign: it passes false. */
export function useOrderCampaign(orderHeaderId: Id, enabled: boolean) {
  const order = orderHeaderId ?? '';
  return useQuery({
    queryKey: saleKeys.campaign(order),
    queryFn: ({ signal }) => fetchOrderCampaign(order, signal),
    enabled: enabled && !!order,
  });
}

export function useActiveCampaigns(ownerNetworkId: Id) {
  const customer = ownerNetworkId ?? '';
  return useQuery({
    queryKey: saleKeys.activeCampaigns(customer),
    queryFn: ({ signal }) => fetchActiveCampaigns(customer, signal),
    enabled: !!customer,
  });
}

export function useSellerCampaigns() {
  return useQuery({
    queryKey: saleKeys.sellerCampaigns,
    queryFn: ({ signal }) => fetchSellerCampaigns(signal),
    staleTime: 5 * MINUTE_MS,
  });
}

const campaignDetailQuery = (salesCampaignId: string) => ({
  queryKey: saleKeys.campaignDetail(salesCampaignId),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchCampaignDetail(salesCampaignId, signal),
  enabled: !!salesCampaignId,
  staleTime: 5 * MINUTE_MS,
});

export const useMandatoryItemIds = (salesCampaignId: Id) =>
  useQuery({ ...campaignDetailQuery(salesCampaignId ?? ''), select: mandatoryItemIdsOf });

/** The payment condition of a campaign, as a line to show; null when it has none. */
export const useCampaignPaymentSummary = (salesCampaignId: Id) =>
  useQuery({
    ...campaignDetailQuery(salesCampaignId ?? ''),
    select: (detail) => (detail?.paymentSummary ? paymentSummaryLine(detail.paymentSummary) : null),
  });

/** For a sale that has just been made. Refreshes nothing: whoever applies a campaign decides what follows. */
export const useApplyCampaign = () =>
  useWrite(
    ({ orderHeaderId, salesCampaignId }: { orderHeaderId: string; salesCampaignId: string }, form) =>
      saleCampaignWrites.apply(
        { orderHeaderId, seen: { salesCampaignId: null }, typed: { salesCampaignId } },
        form,
      ),
    { outdates: [] },
  );
