/*
 * Reads and writes sales campaigns through `api.sal`. The two list calls post their filters to the
 * same `salesCampaign/all` path and reshape the replies into picker choices, while the two single
 * reads turn an absent body into null. The reads hand the caller's abort signal to the request;
 * `applyCampaign` takes none, so a started write is not cancelled from here.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { withoutDiacritics } from '@/design/format/texts';
import type { CampaignChoice, CampaignDetail, OrderCampaign } from './records';

const ACTIVE = 1;
const FACE_TO_FACE_CHANNEL = 1;

type CampaignReply = { salesCampaignId: string; title?: string | null; benefitSummary?: string | null };

export async function fetchOrderCampaign(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<OrderCampaign | null> {
  const { data } = await api.sal.get<OrderCampaign | null>(
    `salesCampaign/order/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  return data ?? null;
}

/** The campaigns that a customer may join today. */
export async function fetchActiveCampaigns(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<CampaignChoice[]> {
  const { data } = await api.sal.post(
    'salesCampaign/all',
    {
      state: ACTIVE,
      ownerNetworkId,
      fromDate: null,
      toDate: null,
      title: null,
      salesChannel: FACE_TO_FACE_CHANNEL,
    },
    { signal },
  );
  // A null title becomes an empty label, and the `detail` key is left out altogether when the
  // summary is null or empty.
  return listOf<CampaignReply>(data).map(({ salesCampaignId, title, benefitSummary }) => ({
    value: salesCampaignId,
    label: withoutDiacritics(title ?? ''),
    ...(benefitSummary ? { detail: withoutDiacritics(benefitSummary) } : {}),
  }));
}

/**
 * Unlike `fetchActiveCampaigns`, this sends a null state with no owner and no channel, and it
 * keeps each title as it came, diacritics included.
 */
export async function fetchSellerCampaigns(signal?: AbortSignal): Promise<CampaignChoice[]> {
  const { data } = await api.sal.post(
    'salesCampaign/all',
    { state: null, fromDate: null, toDate: null, title: null },
    { signal },
  );
  return listOf<CampaignReply>(data).map(({ salesCampaignId, title }) => ({
    value: salesCampaignId,
    label: title ?? '',
  }));
}

export async function fetchCampaignDetail(
  salesCampaignId: string,
  signal?: AbortSignal,
): Promise<CampaignDetail | null> {
  const { data } = await api.sal.get<CampaignDetail | null>(
    `salesCampaign/${encodeURIComponent(salesCampaignId)}`,
    { signal },
  );
  return data ?? null;
}

/**
 * Null is sent as an explicit null, and the reply is dropped.
 */
export async function applyCampaign(orderHeaderId: string, salesCampaignId: string | null): Promise<void> {
  await api.sal.post('salesCampaign/order', { orderHeaderId, salesCampaignId });
}
