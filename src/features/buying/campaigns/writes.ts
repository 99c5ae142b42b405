import { defineWrite } from '@/core/writes/defineWrite';
import { change, type Edit } from '@/core/writes/kinds';
import { unlessRefused, type Write } from '@/core/writes/write';
import { fetchBasketCampaign } from '../../orders/campaigns/api';
import type { BasketCampaign } from '../../orders/campaigns/records';
import { fetchBaskets } from '../baskets/api';
import { openNewBasket, unfinishedBaskets } from '../baskets/newBasket';
import { type CampaignBasketsRequest, redeemVoucher, setBasketCampaign, storeOf, titleOf } from './api';

type OneOrder = { orderHeaderId: string };
type CampaignTie = OneOrder & { salesCampaignId: string };
type VoucherEdit = OneOrder & Edit<{ voucherCode: string | null }>;

export const campaignWrites = {
  /** For a basket of which nobody else has said what it is for. */
  tie: defineWrite<CampaignTie, string | null | undefined, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId, 'campaign'],
    read: async ({ orderHeaderId }) => (await fetchBasketCampaign(orderHeaderId))?.salesCampaignId,
    judge: (held, { orderHeaderId, salesCampaignId }) =>
      held === salesCampaignId
        ? { found: undefined }
        : { send: () => setBasketCampaign(orderHeaderId, salesCampaignId) },
    sendUnread: ({ orderHeaderId, salesCampaignId }) => setBasketCampaign(orderHeaderId, salesCampaignId),
    isIdempotent: true,
  }),

  redeem: change<VoucherEdit, { voucherCode: string | null }, BasketCampaign, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId, 'voucher'],
    // An order without a campaign may have no state of one.
    read: async ({ orderHeaderId }) => (await fetchBasketCampaign(orderHeaderId)) ?? {},
    valuesOf: ({ voucherCode }) => ({ voucherCode: voucherCode ?? null }),
    names: { voucherCode: 'بن خرید' },
    send: ({ voucherCode }, { orderHeaderId }) => redeemVoucher(orderHeaderId, voucherCode),
  }),
};

const UNKNOWN_SELLER = 'فروشگاه این فروشنده در فهرست فروشگاه‌های شما نیست.';
const BASKET_NOT_CREATED = 'سبد خرید این فروشنده ساخته نشد.';

export type CampaignPurchase = CampaignBasketsRequest & {
  requestedOwnerSourceId?: string | null;
  /** Opens another basket even when the campaign has one. */
  forceNew?: boolean;
  onReuse?: () => void;
};

/** The basket that bears the title of the campaign, unless somebody has made it one of another campaign. */
async function findOpenBasket(
  storeId: string,
  { campaignTitle, salesCampaignId }: CampaignPurchase,
): Promise<{ orderHeaderId: string; isTied: boolean } | undefined> {
  const title = campaignTitle.trim();
  // Without a title any basket that the buyer left untitled would pass for the campaign's.
  if (!title) return undefined;
  for (const basket of await fetchBaskets('goods')) {
    if (basket.storeId !== storeId || titleOf(basket) !== title) continue;
    const { orderHeaderId } = basket;
    const tied = (await unlessRefused(fetchBasketCampaign(orderHeaderId)))?.salesCampaignId;
    if (!tied || tied === salesCampaignId) return { orderHeaderId, isTied: !!tied };
  }
  return undefined;
}

/** Finds or opens the campaign's basket, ties the campaign to it and gives its order id. */
export const buyWithCampaign: Write<CampaignPurchase, string> = async (purchase, form) => {
  const storeId = await storeOf(purchase);
  if (!storeId) throw new Error(UNKNOWN_SELLER);
  const { salesCampaignId } = purchase;
  const open = purchase.forceNew ? undefined : await findOpenBasket(storeId, purchase);
  if (open) {
    if (!open.isTied) await campaignWrites.tie({ orderHeaderId: open.orderHeaderId, salesCampaignId }, form);
    purchase.onReuse?.();
    return open.orderHeaderId;
  }

  const { requestedOwnerSourceId } = purchase;
  const title = purchase.campaignTitle.trim();
  const purpose = ['campaign', storeId, salesCampaignId, requestedOwnerSourceId || null];
  const left = await unfinishedBaskets.find(purpose, { kind: 'goods', sawAt: form?.sawAt });
  const orderHeaderId =
    left?.orderHeaderId ??
    (await openNewBasket({
      kind: 'goods',
      ownerNetworkId: storeId,
      requestedOwnerSourceId,
      title,
      failure: BASKET_NOT_CREATED,
    }));
  unfinishedBaskets.keep(purpose, { orderHeaderId, title });
  await campaignWrites.tie({ orderHeaderId, salesCampaignId }, form);
  unfinishedBaskets.finish(orderHeaderId);
  return orderHeaderId;
};
