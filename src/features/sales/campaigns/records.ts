import type { BasketCampaign, CampaignCondition } from '../../orders/campaigns/records';

/** The campaign state of one sale. */
export type OrderCampaign = BasketCampaign & {
  /** The campaign discount of the lines in `staleRowNumbers` is out of date. */
  needsReapply?: boolean | null;
  staleRowNumbers?: number[] | null;
  campaignDiscount?: number | null;
  campaignDiscountStr?: string | null;
  voucherDiscount?: number | null;
  voucherDiscountStr?: string | null;
  voucherAmountStr?: string | null;
  campaignActiveToday?: boolean | null;
};

/** A campaign as pickers and chips offer it; its value is the `salesCampaignId`. */
export type CampaignChoice = { value: string; label: string; detail?: string };

export type CampaignDetail = {
  conditions?: CampaignCondition[] | null;
  paymentSummary?: string | null;
};
