/*
 * Reads what a basket's campaign means for the basket and for each line. The first hook waits
 * until the lines have stopped changing and then asks for an estimate; its result is handed to the
 * second, which returns a function to be called per line.
 */
import { useEffect, useState } from 'react';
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

type GoodsBasket = { id: string; storeId: string } | null;

/** What the basket's campaign makes of it, asked anew once its lines have come to rest. */
export function useSettledEstimate(basket: GoodsBasket, linesUpdatedAt: number) {
  const [stamp, setStamp] = useState(0);
  // Each new reading restarts the wait: readings at 0 and 400 ms set the stamp once, at 1000 ms.
  useEffect(() => {
    const timer = setTimeout(() => setStamp(linesUpdatedAt), ESTIMATE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [linesUpdatedAt]);

  const seller = useSellerOfNetwork(basket?.storeId);
  const campaignId = useBasketCampaign(basket?.id).data?.salesCampaignId;
  // Until the first stamp is set the campaign id is held back as null.
  const estimate = useBasketCampaignEstimate(seller, basket?.id, stamp ? campaignId : null, stamp).data;
  // A campaign that was taken off leaves its last estimate behind.
  return campaignId ? estimate : undefined;
}

type LineTerms = { campaignItem: boolean; mandatory: boolean; estimate: LineEstimate };

/** What the basket's campaign says of each line. */
export function useLineTerms(
  basket: GoodsBasket,
  isCampaignBasket: boolean,
  estimate: ReturnType<typeof useSettledEstimate>,
): (line: BasketLine) => LineTerms {
  const seller = useSellerOfNetwork(basket?.storeId);
  const hasCampaign = !!useBasketCampaign(basket?.id).data?.salesCampaignId;
  const campaignItems = useCampaignItemIds(basket?.id, seller);
  const mandatoryItems = useMandatoryItemIds(basket?.id, seller);
  const estimates = estimatesOf(estimate);
  // A mandatory item counts as a campaign item too. With a campaign, an item the estimate does not
  // name gets null; without a campaign or an msbiId it is undefined, which makes `lineFigures`
  // fall back on the line's own discount.
  return ({ msbiId }) => {
    const mandatory = !!msbiId && mandatoryItems.has(msbiId);
    return {
      mandatory,
      campaignItem: isCampaignBasket || mandatory || (!!msbiId && campaignItems.has(msbiId)),
      estimate: hasCampaign && msbiId ? (estimates.get(msbiId) ?? null) : undefined,
    };
  };
}
