/** The campaigns of a seller, and the one that an order follows. */
import type { Next } from 'hono';
import { STORES, type Store } from '../books/catalog';
import { applyCampaign, CAMPAIGNS } from '../books/order';
import { no, ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { draftOf, storeOf } from './ownOrders';

/** Only the first store has any. */
const campaignsOf = (store: Store | undefined) =>
  store?.masterOwnerId === STORES[0]?.masterOwnerId ? CAMPAIGNS : [];

export const listCampaigns = (c: Asked) =>
  ok({
    list: campaignsOf(storeOf(c)).map(({ salesCampaignId, title, benefitSummary }) => ({
      salesCampaignId,
      title,
      benefitSummary,
    })),
  });

export async function chooseCampaign(c: Asked) {
  const { orderHeaderId, salesCampaignId } = await readBody(c);
  const order = draftOf(c, orderHeaderId);
  const campaign = campaignsOf(order.store).find((one) => one.salesCampaignId === salesCampaignId) ?? null;
  if (salesCampaignId && !campaign) throw no('این طرح فروش پیدا نشد.');
  if (campaign && !order.customer) throw no('طرح فروش فقط روی سفارش مشتری ثابت می‌نشیند.');
  // It brings goods, and its terms are theirs: a service sale merely counts as one of the campaign.
  if (order.kind === 'service') order.campaign = campaign;
  else applyCampaign(order, campaign);
  return ok();
}

export function showCampaign(c: Asked, next: Next) {
  const campaign = CAMPAIGNS.find(({ salesCampaignId }) => salesCampaignId === c.req.param('id'));
  if (!campaign) return next();
  return ok({ conditions: campaign.itemConditions, paymentSummary: campaign.paymentSummary });
}
