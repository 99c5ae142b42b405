/*
 * Adds three routes that move an order, fill a basket and replace a campaign's banner. Each
 * handler calls `state()` during its own request, so it works on the state current at that moment
 * and not on one captured at registration.
 */
import type { Hono } from 'hono';
import { minOrderQtyOf } from '../../src/features/buying/quantity/orderUnits';
import { ok, readBody, refusal } from '../context';
import { STORES } from '../state/buyingCatalog';
import { isRoadState } from '../state/buyingFigures';
import type { State } from '../state/state';

/** The part of the control area that plays the sellers. */
export function buyingControl(routes: Hono, state: () => State): void {
  routes.post('orders', async (c) => {
    const { orderHeaderId, stateId, reason } = await readBody<{
      orderHeaderId: string;
      stateId: string;
      reason: string;
    }>(c);
    // The check is skipped for an empty state, which leaves it to `moveOrder` to deal with.
    if (stateId && !isRoadState(stateId)) throw refusal(400, 'No order comes to this state.');
    if (!state().buying.moveOrder(orderHeaderId ?? '', stateId, reason)) throw refusal(404, 'No such order.');
    return ok();
  });

  routes.post('baskets', async (c) => {
    const { mobileNumber, lines = 500 } = await readBody<{ mobileNumber: string; lines: number }>(c);
    const { accounts, buying } = state();
    const business = accounts.find((account) => account.mobileNumber === mobileNumber)?.businesses[0];
    // The strict comparison keeps the earlier of two equally large stores. Without a starting
    // value, `reduce` throws if `STORES` is empty.
    const large = STORES.reduce((most, store) => (store.items.length > most.items.length ? store : most));
    if (!business) throw refusal(404, 'No such account.');
    const buyer = buying.buyerOf(business);
    // The number of lines is capped by the store: asking for 500 where it has 320 items gives 320
    // lines, each with its item's minimum order.
    const { orderHeaderId } = buyer.open(large, {
      title: `سبد ${lines} ردیفی`,
      lines: large.items.slice(0, lines).map((item) => buyer.newLine(item, minOrderQtyOf(item))),
    });
    return ok({ orderHeaderId });
  });

  routes.post('campaign', async (c) => {
    const { bannerPath = null } = await readBody<{ bannerPath: string | null }>(c);
    // Only the first campaign is changed. A missing path clears its banner, and having no campaign
    // still counts as success.
    const [campaign] = state().buying.campaigns;
    if (campaign) campaign.bannerPath = bannerPath;
    return ok();
  });
}
