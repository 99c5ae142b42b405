/** What a condition names: an item, a brand, an item group or a distributor. */
export const CONDITION_TYPE = { item: 4, brand: 5, group: 6, distributor: 7 } as const;

export type CampaignCondition = {
  /** A value of `CONDITION_TYPE`; conditions of other types play no part. */
  conditionType: number;
  refId?: string | null;
  refTitle?: string | null;
  isExclude?: boolean | null;
  isMandatory?: boolean | null;
};

/** A campaign as it is offered to the buyer. */
export type SalesCampaign = {
  salesCampaignId: string;
  title: string;
  logoPath?: string | null;
  bannerPath?: string | null;
  fromDate?: string | null;
  toDate?: string | null;
  benefitSummary?: string | null;
  paymentSummary?: string | null;
  /** A basket of the campaign takes only the campaign's own items. */
  itemsRestricted?: boolean | null;
  remainingExtraCredit?: number | null;
  allItemsEligible?: boolean | null;
  itemConditions: CampaignCondition[];
};

/** A campaign as the server sends it. */
export type SalesCampaignReply = Omit<SalesCampaign, 'title' | 'itemConditions'> & {
  title?: string | null;
  itemConditions?: CampaignCondition[] | null;
};

export type SellerCampaigns = {
  /** The `masterOwnerId` of the seller's store. */
  sellerOwnerId: string;
  sellerName?: string | null;
  campaigns: SalesCampaign[];
};

export type CampaignProgressGroup = {
  title?: string | null;
  minAmount?: number | null;
  remainingAmount?: number | null;
  percent?: number | null;
  reached?: boolean | null;
};

/** How far an order has come towards the minimums of its campaign. */
export type CampaignProgress = {
  applied?: boolean | null;
  /** Why the campaign does not apply. */
  reasons?: string[] | null;
  minAmount?: number | null;
  eligibleAmount?: number | null;
  remainingAmount?: number | null;
  percent?: number | null;
  reached?: boolean | null;
  minQty?: number | null;
  eligibleQty?: number | null;
  remainingQty?: number | null;
  groups?: CampaignProgressGroup[] | null;
  basis?: string | null;
  /** The figures are from before the allocation. */
  isEstimate?: boolean | null;
};

/** The campaign state of one order of the buyer. */
export type BasketCampaign = {
  salesCampaignId?: string | null;
  campaignTitle?: string | null;
  itemsRestricted?: boolean | null;
  voucherCode?: string | null;
  progress?: CampaignProgress | null;
  campaignCreditFirst?: boolean | null;
  campaignCreditOnly?: boolean | null;
  creditClaimAmount?: number | null;
  creditClaimStateTitle?: string | null;
  remainingExtraCredit?: number | null;
  campaignAllowedPaymentTerms?: { ownerPaymentTermId: string }[] | null;
  campaignPaymentSummary?: string | null;
};

export type CampaignPreviewLine = {
  marketSourceBaseItemId: string;
  gross: number;
  discount: number;
  net?: number | null;
};

export type PreviewedCampaign = {
  salesCampaignId: string;
  title?: string | null;
  applied?: boolean | null;
  reasons?: string[] | null;
  discountAmountStr?: string | null;
};

export type CampaignPreview = {
  totalGross?: number | null;
  totalDiscount?: number | null;
  totalNet?: number | null;
  totalGrossStr?: string | null;
  totalDiscountStr?: string | null;
  totalNetStr?: string | null;
  lines?: CampaignPreviewLine[] | null;
  campaigns?: PreviewedCampaign[] | null;
};

/** A purchase voucher as a choice of a picker; its value is the code. */
export type BuyerVoucher = { value: string; label: string; description?: string };
