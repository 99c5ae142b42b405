import { useEffect, useState } from 'react';
import type { CampaignPreview } from '../../../orders/campaigns/records';
import { estimatesOf } from '../../../orders/campaigns/rules';
import {
  useBasketCampaign,
  useBasketCampaignEstimate,
  useCampaignItemIds,
  useMandatoryItemIds,
  useSellerOfNetwork,
} from '../../campaigns/queries';
import type { BasketLine } from '../records';
import type { LineEstimate } from './lineFigures';

const ESTIMATE_DELAY_MS = 600;

/** What the basket's campaign says of a line. */
type LineTerms = { campaignItem: boolean; mandatory: boolean; estimate: LineEstimate };

/** What the basket's campaign says of the basket. */
export type BasketTerms = {
  hasCampaign: boolean;
  /** Only the campaign's own items may lie in the basket. */
  isRestricted: boolean;
  /** What the campaign makes of its figures. */
  estimate: CampaignPreview | null | undefined;
  termsOf: (line: BasketLine) => LineTerms;
};

/** The moment of the last reading, once the lines have come to rest; 0 before. */
function useSettled(linesUpdatedAt: number): number {
  const [stamp, setStamp] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setStamp(linesUpdatedAt), ESTIMATE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [linesUpdatedAt]);
  return stamp;
}

/** Only baskets of goods have campaigns: there is no basket to ask for where it holds services. */
export function useBasketTerms(
  basket: { id: string; storeId: string } | null,
  isCampaignBasket: boolean,
  linesUpdatedAt: number,
): BasketTerms {
  const campaign = useBasketCampaign(basket?.id).data;
  const campaignId = campaign?.salesCampaignId;
  const stamp = useSettled(linesUpdatedAt);
  const seller = useSellerOfNetwork(basket?.storeId);
  const preview = useBasketCampaignEstimate(seller, basket?.id, stamp ? campaignId : null, stamp).data;
  const campaignItems = useCampaignItemIds(basket?.id, seller);
  const mandatoryItems = useMandatoryItemIds(basket?.id, seller);

  // A campaign that was taken off leaves its last estimate behind.
  const estimate = campaignId ? preview : undefined;
  const estimates = estimatesOf(estimate);
  return {
    hasCampaign: !!campaignId,
    isRestricted: !!campaignId && !!campaign.itemsRestricted,
    estimate,
    termsOf: ({ msbiId }) => {
      const mandatory = !!msbiId && mandatoryItems.has(msbiId);
      return {
        mandatory,
        campaignItem: isCampaignBasket || mandatory || (!!msbiId && campaignItems.has(msbiId)),
        estimate: campaignId && msbiId ? (estimates.get(msbiId) ?? null) : undefined,
      };
    },
  };
}
