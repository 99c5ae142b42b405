/*
 * Pins the campaign rules: which items a campaign covers, how its scope, discounts and credit are
 * worded, how payment terms are ordered, and what progress is shown. Small builders make
 * conditions and campaigns, so a case states just what matters to it. The expected texts are
 * written out in full in Persian, so a change of wording in the rules must be repeated here.
 */
import type { CampaignCondition, CampaignProgress, SalesCampaign } from './records';
import {
  averageDiscountPercentOf,
  averageDiscountText,
  buyerCampaignCreditNote,
  campaignBlockReason,
  campaignItemsSummaryText,
  estimatesOf,
  isItemInCampaign,
  lineDiscountPercent,
  mandatoryItemIdsOf,
  progressView,
  withCampaignTerms,
} from './rules';

/**
 * The patch is spread last, so it can override the type and the id too.
 */
const on = (conditionType: number, refId: string | null, patch: Partial<CampaignCondition> = {}) => ({
  conditionType,
  refId,
  ...patch,
});
const not = { isExclude: true };
const campaign = (itemConditions: CampaignCondition[], allItemsEligible = false): SalesCampaign => ({
  salesCampaignId: 'c',
  title: 'c',
  allItemsEligible,
  itemConditions,
});

// The numbers are values of `CONDITION_TYPE`, except 9, which stands for a type the rules ignore.
// An empty `refId` still counts as an inclusion but matches nothing, so that campaign covers no
// item, whereas one with an ignored condition covers them all.
test.each([
  ['every item', campaign([], true), true],
  ['every item, one distributor named', campaign([on(7, 'd')], true), true],
  ['every item but a distributor', campaign([on(7, 'd', not)], true), false],
  ['only a distributor', campaign([on(7, 'd')]), false],
  ['no condition', campaign([]), true],
  ['the item, but not its brand', campaign([on(4, 'item'), on(5, 'brand', not)]), false],
  ['its group', campaign([on(4, 'other'), on(6, 'group')]), true],
  ['a condition on nothing', campaign([on(4, '')]), false],
  ['an unknown condition', campaign([on(9, 'x')]), true],
])('covers an item: %s', (_, offered, isCovered) => {
  const item = { marketSourceBaseItemId: 'item', sourceId: 'brand', groupIds: ['group'] };
  expect(isItemInCampaign(offered, item)).toBe(isCovered);
});

test('tells the scope of a campaign', () => {
  // The group comes first here but second in the text, because the order of the labels decides.
  // With all items eligible the inclusions vanish from the text, while the exclusion is still
  // counted.
  const conditions = [on(6, 'g'), on(4, 'a'), on(4, 'b', { isMandatory: true }), on(5, 'x', not)];
  expect(campaignItemsSummaryText(campaign(conditions))).toBe('۲ کالا، ۱ گروه کالا · به‌جز ۱ مورد');
  expect(campaignItemsSummaryText(campaign(conditions, true))).toBe('همه کالاها · به‌جز ۱ مورد');
  expect(campaignItemsSummaryText(campaign([]))).toBe('همه کالاها');
  expect([...mandatoryItemIdsOf(campaign(conditions))]).toEqual(['b']);
});

test('sums up the discounts of a preview', () => {
  // 45 of 400 is 11.25 percent, a tie that must round up to 11.3.
  expect(averageDiscountPercentOf({ totalGross: 400, totalDiscount: 45 })).toBe(11.3);
  expect(averageDiscountText(5)).toBe(' (میانگین ۵٫۰٪)');
  // An empty preview has a gross of 0, so the percent is null and the text empty.
  expect(averageDiscountText(averageDiscountPercentOf({}))).toBe('');
  // Two lines of the same item must merge: gross 400, discount 40, net 360.
  const lines = [
    { marketSourceBaseItemId: 'a', gross: 100, discount: 10 },
    { marketSourceBaseItemId: 'a', gross: 300, discount: 30 },
  ];
  expect(estimatesOf({ lines }).get('a')).toEqual({ discount: 40, net: 360, percent: 10 });
  // Without an amount the base is 3 × 1000, of which 150 is 5 percent; the second call hides the
  // same figure.
  const line = { qty: 3, price: 1000, discount: 150 };
  expect([lineDiscountPercent(line), lineDiscountPercent(line, true)]).toEqual([5, null]);
});

test('tells where the deferred payment comes from', () => {
  expect(buyerCampaignCreditNote({ campaignTitle: 'x' })).toBeNull();
  expect(
    buyerCampaignCreditNote({
      campaignCreditOnly: true,
      remainingExtraCredit: 2500,
      creditClaimAmount: 1000,
      creditClaimStateTitle: 'رزرو',
    }),
  ).toBe(
    'این سفارش از طرح «—» است؛ نسیه اول از اعتبار طرح (۲٬۵۰۰ ریال) و باقی از اعتبار عادی شما کم می‌شود. · سهم این سفارش: ۱٬۰۰۰ ریال (رزرو)',
  );
});

test('puts the payment terms of the campaign first', () => {
  // The second label holds the marker of a hidden term in its middle, which shows when the text
  // before it is cut off.
  const options = [
    { value: 'a', label: 'الف' },
    { value: 'b', label: 'ب شرط طرح: ج' },
  ];
  const labels = (terms: Parameters<typeof withCampaignTerms>[1]) =>
    withCampaignTerms(options, terms).map(({ label }) => label);
  // An allowed term keeps its whole label, and the missing campaign title is replaced by a general
  // one.
  expect(labels({ campaignAllowedPaymentTerms: [{ ownerPaymentTermId: 'b' }] })).toEqual([
    'طرح: طرح فروش · ب شرط طرح: ج',
    'الف',
  ]);
  expect(labels({ campaignPaymentSummary: 'x' })).toEqual(['الف', 'شرط طرح: ج']);
  expect(labels(null)).toEqual(['الف', 'ب شرط طرح: ج']);
});

describe('progress of an order', () => {
  // The percent of 130 is deliberately out of range, to show that the bar stops at 100.
  const open: CampaignProgress = {
    minAmount: 5000,
    eligibleAmount: 1500,
    remainingAmount: 3500,
    percent: 130,
  };

  test('draws a bar for each minimum', () => {
    expect(progressView({ ...open, minQty: 4, eligibleQty: 1, remainingQty: 3 })).toMatchObject({
      main: { text: '۱٬۵۰۰ از ۵٬۰۰۰ ریال — ۳٬۵۰۰ ریال تا تخفیف طرح', percent: 100, reached: false },
      quantity: { text: '۱ از ۴ عدد — ۳ عدد تا حداقل تعداد', percent: 25, reached: false },
    });
    // The text follows the `reached` flag, while the bar's own `reached` follows the remaining
    // amount, still 3500 here.
    expect(progressView({ ...open, reached: true })?.main).toMatchObject({
      text: 'حداقل خرید تکمیل شد',
      reached: false,
    });
    // Being an estimate is enough for a view, even with no bars; reasons of an applied campaign
    // are not.
    expect(progressView({ isEstimate: true })).toMatchObject({ main: null, quantity: null, reasons: [] });
    expect(progressView({ applied: true, reasons: ['x'] })).toBeNull();
  });

  test('gives the one reason why the campaign does not apply', () => {
    expect(campaignBlockReason({ ...open, applied: true })).toBeNull();
    // A reason from the server wins over the text made from the amounts.
    expect(campaignBlockReason({ ...open, reasons: ['چون'] })).toBe('چون');
    expect(campaignBlockReason(open)).toContain('تا تخفیف طرح');
    expect(campaignBlockReason({ minQty: 2, remainingQty: 1 })).toContain('تا حداقل تعداد');
    expect(campaignBlockReason({})).toBeNull();
  });
});
