import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import { fetchBaskets } from '../../baskets/api';
import { type CatalogAddition, itemWrites } from '../../baskets/itemWrites';
import { unfinishedBaskets } from '../../baskets/newBasket';
import { refreshBaskets } from '../../baskets/refresh';
import { buyWithCampaign, type CampaignPurchase } from '../../campaigns/writes';

type CampaignAddition = CatalogAddition &
  Pick<CampaignPurchase, 'sellerOwnerId' | 'salesCampaignId' | 'campaignTitle'>;

/** Makes another basket of the campaign, and puts the item into it. */
export const addToCampaignBasket: Write<CampaignAddition> = async (addition, form) => {
  const { kind, marketSourceBaseItemId: itemId, qty, ...purchase } = addition;
  const { ownerNetworkId, salesCampaignId } = purchase;
  const purpose = ['campaignBasket', ownerNetworkId, salesCampaignId];
  const leftover =
    unfinishedBaskets.has(purpose) && unfinishedBaskets.find(purpose, await fetchBaskets(kind));
  const orderHeaderId = leftover
    ? leftover.orderHeaderId
    : await buyWithCampaign({ ...purchase, forceNew: true }, form);
  unfinishedBaskets.keep(purpose, orderHeaderId);
  await itemWrites.setItemQty(
    { kind, ownerNetworkId, orderHeaderId, itemId, seen: { qty: 0 }, typed: { qty } },
    form,
  );
  unfinishedBaskets.finish(purpose);
};

export function useAddToCampaignBasket() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(addToCampaignBasket, { outdates: () => refreshBaskets(client, shop) });
}
