/*
 * Holds the campaign rules and Persian texts as pure functions over the server's records.
 * `cleanCampaign` prepares a reply; the item rules then decide what a campaign covers and which
 * items it demands. Further functions turn previews into discount figures, and order states into
 * notes on credit and a list of payment terms. `progressView` gathers bars and reasons for
 * display, while `campaignBlockReason` picks a single text from the same progress. Nothing is
 * stored between calls, and inputs are not changed.
 */
import { arrayOf } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { formatMoney, MISSING } from '@/design/format/money';
import { withoutDiacritics } from '@/design/format/texts';
import {
  type BasketCampaign,
  type CampaignPreview,
  type CampaignPreviewLine,
  type CampaignProgress,
  type CampaignProgressGroup,
  CONDITION_TYPE,
  type SalesCampaign,
  type SalesCampaignReply,
} from './records';

export const MIN_REACHED = 'حداقل خرید تکمیل شد';
export const MIN_AMOUNT_REACHED = 'حداقل مبلغ تکمیل شد';
export const MIN_QTY_REACHED = 'حداقل تعداد تکمیل شد';
export const ESTIMATE_LABEL = 'تخمینی، پیش از تخصیص';
export const REGULAR_CREDIT_NOTE = 'نسیه این سفارش از اعتبار عادی شما کم می‌شود.';
/**
 * `withCampaignTerms` searches option labels for this exact text, so it must stay equal to the
 * marker the labels carry, including the space at its end.
 */
export const HIDDEN_TERM_PREFIX = 'شرط طرح: ';
export const ITEMS_RESTRICTED_NOTE = 'فقط کالاهای خود طرح در این سبد پذیرفته می‌شود.';
export const MANDATORY_ZERO = 'کالای اجباری طرح است؛ برای حذفش طرح را از سبد بردارید.';
export const CAMPAIGN_ITEM_NO_DELETE = 'کالای طرح حذف نمی‌شود؛ اگر نمی‌خواهید، تعداد را صفر کنید.';
export const CAMPAIGN_BASKET_LABEL = 'سبد طرح فروش';
export const CAMPAIGN_REUSED = 'سبد باز همین طرح باز شد.';

const { item: ITEM, brand: BRAND, group: GROUP, distributor: DISTRIBUTOR } = CONDITION_TYPE;
/**
 * The order of these pairs is the order of the pieces in `campaignItemsSummaryText`.
 */
const TYPE_LABELS = [
  [ITEM, 'کالا'],
  [BRAND, 'برند'],
  [GROUP, 'گروه کالا'],
  [DISTRIBUTOR, 'توزیع کننده'],
] as const;

export type CampaignItem = {
  marketSourceBaseItemId?: string | null;
  /**
   * Compared with the `refId` of brand conditions.
   */
  sourceId?: string | null;
  groupIds?: readonly string[] | null;
};
/**
 * `net` plus `discount` gives the gross amount back, which `estimatesOf` relies on when it adds a
 * further line.
 */
export type ItemEstimate = { discount: number; net: number; percent: number };
export type ProgressBarView = { text: string; percent: number; reached: boolean };
export type CampaignProgressView = {
  basis: string | null;
  isEstimate: boolean;
  /** The minimum amount. */
  main: ProgressBarView | null;
  quantity: ProgressBarView | null;
  groups: ProgressBarView[];
  /**
   * Empty once the campaign applies, whatever the server sent.
   */
  reasons: string[];
};

export function cleanCampaign(campaign: SalesCampaignReply): SalesCampaign {
  // Null, undefined and empty texts pass through unchanged, so an absent summary stays absent.
  const clean = (text: string | null | undefined) => text && withoutDiacritics(text);
  return {
    ...campaign,
    title: withoutDiacritics(campaign.title ?? ''),
    benefitSummary: clean(campaign.benefitSummary),
    paymentSummary: clean(campaign.paymentSummary),
    itemConditions: arrayOf(campaign.itemConditions),
  };
}

/** A number as the Persian texts write it, up to three decimals. */
function numberText(value: number | null | undefined): string {
  const number = value ?? 0;
  // Rounds before splitting, so that a carry reaches the whole part: 1.9996 becomes 2000
  // thousandths and reads 2, not 1 with a fraction of 1000.
  const thousandths = Math.round(Math.abs(number) * 1000);
  // Padding keeps the leading zeros: 1.05 leaves 50 thousandths, padded to `050` and trimmed to
  // `05`. A whole number leaves an empty string, and then no decimal mark is written.
  const fraction = String(thousandths % 1000)
    .padStart(3, '0')
    .replace(/0+$/, '');
  const whole = formatMoney(Math.floor(thousandths / 1000));
  // A value that rounds to zero, such as -0.0001, gets no minus sign.
  const sign = number < 0 && thousandths ? '-' : '';
  return sign + whole + (fraction && `٫${toPersianDigits(fraction)}`);
}

/** One decimal, halves upward. */
const percentOf = (part: number, whole: number) => Math.round((part * 1000) / whole) / 10;

/**
 * The order of the checks matters: exclusions are tested first and so win over both
 * `allItemsEligible` and a matching inclusion. An item included by its id is still refused if its
 * brand is excluded.
 */
export function isItemInCampaign(campaign: SalesCampaign, item: CampaignItem): boolean {
  // A condition without a `refId` matches nothing; otherwise a null id on both sides could count
  // as a match.
  const matches = ({ conditionType, refId }: SalesCampaign['itemConditions'][number]) =>
    !!refId &&
    ((conditionType === ITEM && refId === item.marketSourceBaseItemId) ||
      (conditionType === BRAND && refId === item.sourceId) ||
      (conditionType === GROUP && !!item.groupIds?.includes(refId)));

  const { itemConditions: conditions, allItemsEligible } = campaign;
  // An item does not tell its distributor, so a condition on one cannot be shown to hold.
  const isBarred = conditions.some(
    ({ conditionType, isExclude }) => conditionType === DISTRIBUTOR && (!allItemsEligible || isExclude),
  );
  if (isBarred || conditions.some((condition) => condition.isExclude && matches(condition))) return false;
  if (allItemsEligible) return true;
  // Inclusions are alternatives, so one match is enough. Types unknown here are left out, and a
  // campaign left with no inclusion covers every item that was not excluded.
  const inclusions = conditions.filter(
    ({ conditionType, isExclude }) =>
      !isExclude && (conditionType === ITEM || conditionType === BRAND || conditionType === GROUP),
  );
  return !inclusions.length || inclusions.some(matches);
}

type Conditions = Pick<SalesCampaign, 'itemConditions'>;

/**
 * Shared base of the two id sets below; conditions on brands or groups never add ids to them.
 */
const itemInclusionsOf = (campaign: Conditions | null | undefined) =>
  (campaign?.itemConditions ?? []).filter(
    ({ conditionType, isExclude }) => conditionType === ITEM && !isExclude,
  );

/**
 * `refId || []` makes `flatMap` skip conditions without an id, and the set merges duplicates.
 */
export const campaignItemIdsOf = (campaign: SalesCampaign | null | undefined): ReadonlySet<string> =>
  new Set(itemInclusionsOf(campaign).flatMap(({ refId }) => refId || []));

export const mandatoryItemIdsOf = (campaign: Conditions | null | undefined): ReadonlySet<string> =>
  new Set(itemInclusionsOf(campaign).flatMap(({ refId, isMandatory }) => (isMandatory && refId) || []));

export function campaignItemsSummaryText(campaign: SalesCampaign): string {
  // With all items eligible the inclusions narrow nothing, so they are not listed. No pieces,
  // whether for this reason or for want of known types, reads as all items.
  const inclusions = campaign.allItemsEligible
    ? []
    : campaign.itemConditions.filter(({ isExclude }) => !isExclude);
  const pieces = TYPE_LABELS.flatMap(([type, label]) => {
    const count = inclusions.filter(({ conditionType }) => conditionType === type).length;
    return count ? `${numberText(count)} ${label}` : [];
  });
  const scope = pieces.join('، ') || 'همه کالاها';
  // Counts excluding conditions of any type, not the items they cover.
  const exclusions = campaign.itemConditions.filter(({ isExclude }) => isExclude).length;
  return exclusions ? `${scope} · به‌جز ${numberText(exclusions)} مورد` : scope;
}

/**
 * A total from the server is preferred, even when it is 0; a missing one is summed from the lines,
 * separately for gross and discount. Null means there is no positive gross to divide by.
 */
export function averageDiscountPercentOf(preview: CampaignPreview): number | null {
  const lines = preview.lines ?? [];
  const gross = preview.totalGross ?? lines.reduce((sum, line) => sum + line.gross, 0);
  const discount = preview.totalDiscount ?? lines.reduce((sum, line) => sum + line.discount, 0);
  return gross > 0 ? percentOf(discount, gross) : null;
}

/**
 * The text starts with a space so that it can be appended directly to another. One decimal is
 * always shown, so 5 reads as 5.0 in Persian digits.
 */
export function averageDiscountText(percent: number | null): string {
  if (percent === null) return '';
  return ` (میانگین ${toPersianDigits(percent.toFixed(1)).replace('.', '٫')}٪)`;
}

/** The discount of each item over all of its lines. */
export function estimatesOf(preview: CampaignPreview | null | undefined): ReadonlyMap<string, ItemEstimate> {
  const estimates = new Map<string, ItemEstimate>();
  for (const line of arrayOf<CampaignPreviewLine>(preview?.lines)) {
    const held = estimates.get(line.marketSourceBaseItemId) ?? { net: 0, discount: 0 };
    // `held.net + held.discount` is the gross so far. After a line of 100 with 10 off, a line of
    // 300 with 30 off gives 300 + 90 + 10 = 400, a discount of 40 and 10 percent. The percent is
    // thus weighted by amount, not averaged over lines.
    const gross = line.gross + held.net + held.discount;
    const discount = line.discount + held.discount;
    estimates.set(line.marketSourceBaseItemId, {
      discount,
      net: gross - discount,
      percent: gross > 0 ? percentOf(discount, gross) : 0,
    });
  }
  return estimates;
}

export function lineDiscountPercent(
  line: { discount?: number | null; amount?: number | null; qty?: number | null; price?: number | null },
  hidden = false,
): number | null {
  const discount = line.discount ?? 0;
  // A given amount wins over quantity times price, even if it is 0. Missing factors count as 0,
  // which ends in null below rather than in a division by zero.
  const amount = line.amount ?? (line.qty ?? 0) * (line.price ?? 0);
  return hidden || discount <= 0 || amount <= 0 ? null : percentOf(discount, amount);
}

/** Where the deferred payment of an order is taken from; null when no campaign gives credit. */
export function buyerCampaignCreditNote(campaign: BasketCampaign | null | undefined): string | null {
  if (!campaign?.campaignCreditFirst && !campaign?.campaignCreditOnly) return null;
  const { creditClaimAmount, creditClaimStateTitle } = campaign;
  const state = creditClaimStateTitle ? ` (${creditClaimStateTitle})` : '';
  // The state is shown as part of the claim, so without a claimed amount it does not appear
  // either.
  const claim = creditClaimAmount ? ` · سهم این سفارش: ${numberText(creditClaimAmount)} ریال${state}` : '';
  const title = campaign.campaignTitle || MISSING;
  const credit = numberText(campaign.remainingExtraCredit);
  return `این سفارش از طرح «${title}» است؛ نسیه اول از اعتبار طرح (${credit} ریال) و باقی از اعتبار عادی شما کم می‌شود.${claim}`;
}

type CampaignTerms = Pick<
  BasketCampaign,
  'campaignAllowedPaymentTerms' | 'campaignPaymentSummary' | 'campaignTitle'
>;

/**
 * Tests the same two signals that `withCampaignTerms` acts on: allowed ids, or a summary that is
 * not blank.
 */
export const campaignRestrictsTerms = (campaign: CampaignTerms | null | undefined) =>
  !!campaign?.campaignAllowedPaymentTerms?.length || !!campaign?.campaignPaymentSummary?.trim();

/** Puts the payment terms of the campaign first and names them so. No term is taken away. */
export function withCampaignTerms<Option extends { value: string; label: string }>(
  options: readonly Option[],
  campaign: CampaignTerms | null | undefined,
): Option[] {
  const allowed = new Set(
    (campaign?.campaignAllowedPaymentTerms ?? []).map(({ ownerPaymentTermId }) => ownerPaymentTermId),
  );
  // Without allowed ids no option can be moved to the front; a payment summary then just shortens
  // labels that carry the marker.
  if (!allowed.size) {
    if (!campaign?.campaignPaymentSummary?.trim()) return [...options];
    return options.map((option) => {
      const start = option.label.indexOf(HIDDEN_TERM_PREFIX);
      // A start of -1 means no marker and 0 means the label already begins with it, so both keep
      // the option as it is. Otherwise the text before the marker is cut.
      return start > 0 ? { ...option, label: option.label.slice(start) } : option;
    });
  }
  const title = campaign?.campaignTitle?.trim() || 'طرح فروش';
  // Both filters keep the given order within their part, and an allowed id with no matching option
  // adds nothing. Relabelled options are copies.
  return [
    ...options
      .filter(({ value }) => allowed.has(value))
      .map((option) => ({ ...option, label: `طرح: ${title} · ${option.label}` })),
    ...options.filter(({ value }) => !allowed.has(value)),
  ];
}

export const clampPercent = (value: number) => Math.min(100, Math.max(0, value));

export function campaignProgressText(progress: CampaignProgress): string {
  // The flag is asked before the amounts, so a reached campaign never shows a remainder. A missing
  // remainder counts as 0 and gives the text for a completed amount.
  if (progress.reached) return MIN_REACHED;
  if ((progress.remainingAmount ?? 0) <= 0) return MIN_AMOUNT_REACHED;
  const { eligibleAmount, minAmount, remainingAmount } = progress;
  return `${numberText(eligibleAmount)} از ${numberText(minAmount)} ریال — ${numberText(remainingAmount)} ریال تا تخفیف طرح`;
}

export function quantityProgressText(progress: CampaignProgress): string {
  const { eligibleQty, minQty, remainingQty } = progress;
  // Goes by the remaining quantity alone; the `reached` flag plays no part here.
  if ((remainingQty ?? 0) <= 0) return MIN_QTY_REACHED;
  return `${numberText(eligibleQty)} از ${numberText(minQty)} عدد — ${numberText(remainingQty)} عدد تا حداقل تعداد`;
}

export function groupProgressText(group: CampaignProgressGroup): string {
  const title = group.title ?? '';
  if (group.reached) return `${title}: ${MIN_REACHED}`;
  return `${numberText(group.remainingAmount)} ریال دیگر از ${title} تا تخفیف ویژه`;
}

export const progressReasons = (progress: CampaignProgress): string[] =>
  progress.applied ? [] : (progress.reasons ?? []);

/**
 * Returns null when there is nothing to show, so callers can leave out the whole block. A basis,
 * an estimate mark, a reason or one positive minimum is enough for a view.
 */
export function progressView(progress: CampaignProgress | null | undefined): CampaignProgressView | null {
  if (!progress) return null;
  const minQty = progress.minQty ?? 0;
  const hasMinAmount = (progress.minAmount ?? 0) > 0;
  // A group without a positive minimum has nothing to progress towards and gets no bar.
  const groups = arrayOf<CampaignProgressGroup>(progress.groups).filter(
    ({ minAmount }) => (minAmount ?? 0) > 0,
  );
  const reasons = progressReasons(progress);
  const basis = progress.basis?.trim() || null;
  const isEstimate = !!progress.isEstimate;
  if (!groups.length && !reasons.length && !hasMinAmount && minQty <= 0 && !basis && !isEstimate) return null;
  // The percent of the amount and of the groups comes from the server, while that of the quantity
  // is worked out here: 1 of 4 gives 25. The check for `minQty > 0` also keeps that division from
  // dividing by zero. Percents are clamped because `ProgressTrack` uses them directly as a width.
  return {
    basis,
    isEstimate,
    main: hasMinAmount
      ? {
          text: campaignProgressText(progress),
          percent: clampPercent(progress.percent ?? 0),
          reached: (progress.remainingAmount ?? 0) <= 0,
        }
      : null,
    quantity:
      minQty > 0
        ? {
            text: quantityProgressText(progress),
            percent: clampPercent(((progress.eligibleQty ?? 0) / minQty) * 100),
            reached: (progress.remainingQty ?? 0) <= 0,
          }
        : null,
    groups: groups.map((group) => ({
      text: groupProgressText(group),
      percent: clampPercent(group.percent ?? 0),
      reached: !!group.reached,
    })),
    reasons,
  };
}

/** The one text that says why a campaign does not apply. */
export function campaignBlockReason(progress: CampaignProgress | null | undefined): string | null {
  if (!progress || progress.applied) return null;
  // The first reason of the server goes first, then a missing amount, then a missing quantity. An
  // empty first reason falls through to the amounts, and null means that no cause is known.
  const [reason] = progressReasons(progress);
  if (reason) return reason;
  if ((progress.minAmount ?? 0) > 0 && (progress.remainingAmount ?? 0) > 0) {
    return campaignProgressText(progress);
  }
  return (progress.minQty ?? 0) > 0 && (progress.remainingQty ?? 0) > 0
    ? quantityProgressText(progress)
    : null;
}
