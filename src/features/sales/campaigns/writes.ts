/*
 * Defines the write that sets or clears the campaign of a sale, giving `change` the way to read
 * the present state, reduce it to a comparable value and send the new one.
 */
import { change, type Edit } from '@/core/writes/kinds';
import { unlessRefused } from '@/core/writes/write';
import { applyCampaign, fetchOrderCampaign } from './api';
import type { OrderCampaign } from './records';

type SaleCampaignEdit = { orderHeaderId: string } & Edit<{ salesCampaignId: string | null }>;

export const saleCampaignWrites = {
  apply: change<SaleCampaignEdit, { salesCampaignId: string | null }, OrderCampaign, void>({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'campaign'],
    // A sale without a campaign may have no state of one.
    read: async ({ orderHeaderId }) => (await unlessRefused(fetchOrderCampaign(orderHeaderId))) ?? {},
    // A missing id becomes null, so the `{}` that `read` falls back to matches a `seen` of null.
    valuesOf: ({ salesCampaignId }) => ({ salesCampaignId: salesCampaignId ?? null }),
    names: { salesCampaignId: 'طرح فروش' },
    textOf: (_, __, { campaignTitle }) => campaignTitle,
    send: ({ salesCampaignId }, { orderHeaderId }) => applyCampaign(orderHeaderId, salesCampaignId),
  }),
};
