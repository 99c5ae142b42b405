/*
 * Holds the Persian wording shown around the campaign of a sale, and the small rules that turn
 * campaign data into flags, sets, lines and filter choices. The functions keep no state between
 * calls, so their answers follow from their arguments. Those that take a possibly missing campaign
 * or detail treat null and undefined as having nothing to report, which lets screens call them
 * before a query has answered.
 */
import { formatMoney } from '@/design/format/money';
import { withoutDiacritics, withRial } from '@/design/format/texts';
import { mandatoryItemIdsOf as mandatoryItemIdsOfConditions } from '../../orders/campaigns/rules';
import type { CampaignChoice, CampaignDetail, OrderCampaign } from './records';

/** The filter's value for sales without a campaign. */
export const NO_CAMPAIGN_ID = '00000000-0000-0000-0000-000000000000';
export const NO_CAMPAIGN = 'بدون طرح';

export const APPLYING_CAMPAIGN = 'در حال اعمال طرح و افزودن کالاهای طرح؛ با طرح پرکالا چند ثانیه طول می‌کشد…';
export const NOT_ACTIVE_TODAY = 'طرح امروز فعال نیست؛ آن را بردارید یا عوض کنید.';
export const CAMPAIGN_NOT_APPLIED =
  'سفارش ثبت شد ولی طرح فروش روی آن ننشست؛ دوباره تلاش کنید یا از پنل وب انتخابش کنید.';
/** `place`: where the campaign of the sale is shown. */
export const CAMPAIGN_UNSURE = (place: string) =>
  `سفارش ثبت شد ولی هنوز معلوم نیست که طرح فروش روی آن نشسته است یا نه؛ پیش از افزودن اقلام آن را در ${place} ببینید.`;
export const ORDER_MANDATORY_REASON = 'کالای اجباری طرح است؛ برای حذفش طرح را از سفارش بردارید.';
export const CAMPAIGN_PRICE_LOCKED = 'قیمت و تخفیف کالای طرح از خود طرح می‌آید.';
export const HEADER_DISCOUNT_LOCKED = 'سفارش طرح‌دار تخفیف کلی نمی‌گیرد.';
export const STALE_ROW_LABEL = 'تخفیف طرح به‌روز نیست';
export const CAMPAIGN_HINT = 'اختیاری؛ فقط طرح‌های فعال این مشتری. کالاهای طرح با تعداد صفر افزوده می‌شوند.';

type Campaign = OrderCampaign | null | undefined;

/**
 * Works as a type guard, so after it the campaign is known to be non-null. An object without a
 * `salesCampaignId`, such as the `{}` used for a sale with no state, counts as having no campaign.
 */
export const hasCampaign = (campaign: Campaign): campaign is OrderCampaign => !!campaign?.salesCampaignId;

/** Until the campaign is known, an item that it refuses could still be added. */
export const campaignBlocksAdd = (service: boolean, campaignPending: boolean, campaign: Campaign): boolean =>
  !service && (campaignPending || (hasCampaign(campaign) && !!campaign.itemsRestricted));

/** Row numbers of the lines whose campaign discount is out of date. */
export const staleRowsOf = (campaign: Campaign): ReadonlySet<number> =>
  new Set((campaign?.needsReapply && campaign.staleRowNumbers) || []);

/**
 * Adapts the detail's `conditions` to the shape that the orders rule expects, so both features
 * share one definition of a mandatory item.
 */
export const mandatoryItemIdsOf = (detail: CampaignDetail | null | undefined): ReadonlySet<string> =>
  mandatoryItemIdsOfConditions({ itemConditions: detail?.conditions ?? [] });

export const paymentSummaryLine = (summary: string): string =>
  `شرط پرداخت طرح: ${withoutDiacritics(summary)} — پرداخت دست‌کم به همین سرعت باشد.`;

export function campaignDiscountLines(campaign: OrderCampaign): string[] {
  const { campaignDiscount, campaignDiscountStr, voucherDiscount, voucherDiscountStr } = campaign;
  // The number decides whether there is a line, and the text only how it reads. A null, zero or
  // negative amount gives an empty array, which the spreads below absorb; an empty text falls back
  // to the formatted number.
  const lineOf = (title: string, amount: number | null | undefined, text: string | null | undefined) =>
    (amount ?? 0) > 0 ? [`${title}: ${withRial(text || formatMoney(amount))}`] : [];
  return [
    ...lineOf('تخفیف طرح', campaignDiscount, campaignDiscountStr),
    ...lineOf('تخفیف بن', voucherDiscount, voucherDiscountStr),
  ];
}

type CampaignOfRow = { salesCampaignId?: string | null; salesCampaignTitle?: string | null };

/** The campaigns to filter sales by. A seller whose own list is missing is offered those of the sales. */
export function campaignFilterChoices(
  sellerCampaigns: readonly CampaignChoice[] | null | undefined,
  rows: readonly CampaignOfRow[],
): CampaignChoice[] {
  const none: CampaignChoice = { value: NO_CAMPAIGN_ID, label: NO_CAMPAIGN };
  // The seller's own list keeps its order and hides the campaigns of the rows entirely; an empty
  // list counts as missing.
  if (sellerCampaigns?.length) return [...sellerCampaigns, none];
  const titles = new Map<string, string>();
  for (const { salesCampaignId, salesCampaignTitle } of rows) {
    // Setting by id removes duplicates, and the last non-blank title of an id wins.
    if (salesCampaignId && salesCampaignTitle?.trim()) titles.set(salesCampaignId, salesCampaignTitle);
  }
  const { compare } = new Intl.Collator('fa');
  const choices = [...titles].map(([value, label]) => ({ value, label }));
  // Sorted by Persian collation, with the no-campaign choice added afterwards so that it stays
  // last whatever its label.
  return [...choices.sort((a, b) => compare(a.label, b.label)), none];
}
