/*
 * Fetches the campaigns offered to a buyer and the campaign state of one order. Offered campaigns
 * pass through `cleanCampaign`, so the rules can count on a title and a list of conditions; the
 * state of an order is handed on as sent.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { withoutDiacritics } from '@/design/format/texts';
import type { BasketCampaign, SalesCampaign, SalesCampaignReply, SellerCampaigns } from './records';
import { cleanCampaign } from './rules';

export async function fetchMyCampaigns(signal?: AbortSignal): Promise<SellerCampaigns[]> {
  const { data } = await api.sal.get('salesCampaign/buyer/mine', { signal });
  type Reply = Omit<SellerCampaigns, 'campaigns'> & { campaigns?: SalesCampaignReply[] | null };
  // Campaigns are cleaned before the filter, which turns a null list into an empty one; a seller
  // with no campaigns is then dropped. A null seller name stays null.
  return arrayOf<Reply>(data)
    .map((seller) => ({
      ...seller,
      sellerName: seller.sellerName && withoutDiacritics(seller.sellerName),
      campaigns: arrayOf<SalesCampaignReply>(seller.campaigns).map(cleanCampaign),
    }))
    .filter(({ campaigns }) => campaigns.length);
}

export async function fetchAvailableCampaigns(
  sellerOwnerId: string,
  signal?: AbortSignal,
): Promise<SalesCampaign[]> {
  const { data } = await api.sal.post('salesCampaign/buyer/available', { sellerOwnerId }, { signal });
  return arrayOf<SalesCampaignReply>(data).map(cleanCampaign);
}

export async function fetchBasketCampaign(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<BasketCampaign | null> {
  const { data } = await api.sal.get<BasketCampaign | null>(
    `salesCampaign/buyer/order/${encodeURIComponent(orderHeaderId)}`,
    { signal },
  );
  return data ?? null;
}
