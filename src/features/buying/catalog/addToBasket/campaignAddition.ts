/*
 * Puts a catalog item into a newly made basket of a campaign: the write gives the general basket
 * addition a callback that opens the basket, and the hook wraps that write so that the shop's
 * baskets are refreshed as what it outdates.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { addToOwnBasket, type CatalogAddition } from '../../baskets/itemWrites';
import { refreshBaskets } from '../../baskets/refresh';
import { buyWithCampaign, type CampaignPurchase } from '../../campaigns/writes';

type CampaignAddition = CatalogAddition &
  Pick<CampaignPurchase, 'sellerOwnerId' | 'salesCampaignId' | 'campaignTitle'>;

/** Makes another basket of the campaign, and puts the item into it. */
export const addToCampaignBasket: Write<CampaignAddition> = (addition, form) => {
  const { sellerOwnerId, ownerNetworkId, salesCampaignId, campaignTitle } = addition;
  const purchase = { sellerOwnerId, ownerNetworkId, salesCampaignId, campaignTitle };
  return addToOwnBasket(
    addition,
    {
      purpose: ['campaignItem', ownerNetworkId, salesCampaignId],
      title: campaignTitle,
      // Handed over as a function, so no purchase is made until `addToOwnBasket` calls it; the
      // basket has to exist before the item can go in.
      open: () => buyWithCampaign({ ...purchase, forceNew: true }, form),
    },
    form,
  );
};

export function useAddToCampaignBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(addToCampaignBasket, { outdates: () => refreshBaskets(client, shop) });
}
