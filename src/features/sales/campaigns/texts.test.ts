/*
 * Pins down the campaign rules of `./texts` with plain objects, without a server or rendering. The
 * cases concentrate on what is dropped or refused: blank titles, zero amounts, a campaign still
 * loading, and excluded or empty conditions.
 */
import {
  campaignBlocksAdd,
  campaignDiscountLines,
  campaignFilterChoices,
  mandatoryItemIdsOf,
  NO_CAMPAIGN_ID,
  staleRowsOf,
} from './texts';

test('offers the seller his campaigns, or else those of the sales', () => {
  const rows = [
    { salesCampaignId: 'b', salesCampaignTitle: 'نوروز' },
    { salesCampaignId: 'a', salesCampaignTitle: 'پاییز' },
    { salesCampaignId: 'b', salesCampaignTitle: 'بهار' },
    { salesCampaignId: 'c', salesCampaignTitle: ' ' },
  ];
  const valuesOf = (...args: Parameters<typeof campaignFilterChoices>) =>
    campaignFilterChoices(...args).map(({ value }) => value);
  expect(valuesOf([], [])).toEqual([NO_CAMPAIGN_ID]);
  // The second title of `b` replaces the first, so `b` sorts by بهار and comes before `a`; with
  // نوروز it would come after. `c` has a blank title and is dropped.
  expect(valuesOf(undefined, rows)).toEqual(['b', 'a', NO_CAMPAIGN_ID]);
  expect(valuesOf([{ value: 'z', label: 'ی' }], rows)).toEqual(['z', NO_CAMPAIGN_ID]);
});

test('writes the discounts that there are', () => {
  // Zero gives no line, and 150,000 arrives without a text, so it is formatted here.
  expect(campaignDiscountLines({ campaignDiscount: 0, voucherDiscount: 150_000 })).toEqual([
    'تخفیف بن: ۱۵۰٬۰۰۰ ریال',
  ]);
  expect(campaignDiscountLines({ campaignDiscount: 5, campaignDiscountStr: '5' })).toEqual([
    'تخفیف طرح: 5 ریال',
  ]);
});

test('keeps items out of a goods sale while its campaign is unknown or restricts them', () => {
  const restricted = { salesCampaignId: 'a', itemsRestricted: true };
  expect(campaignBlocksAdd(true, true, restricted)).toBe(false);
  // While the campaign is pending, even null blocks adding.
  expect(campaignBlocksAdd(false, true, null)).toBe(true);
  expect(campaignBlocksAdd(false, false, restricted)).toBe(true);
  expect(campaignBlocksAdd(false, false, { ...restricted, itemsRestricted: false })).toBe(false);
  expect(campaignBlocksAdd(false, false, undefined)).toBe(false);
});

test('names stale rows and mandatory items', () => {
  expect(staleRowsOf({ needsReapply: false, staleRowNumbers: [1] }).size).toBe(0);
  expect([...staleRowsOf({ needsReapply: true, staleRowNumbers: [1, 3] })]).toEqual([1, 3]);
  const condition = { conditionType: 4, isMandatory: true, refId: 'item' };
  const conditions = [
    condition,
    { ...condition, refId: 'out', isExclude: true },
    { ...condition, refId: null },
  ];
  // An excluded condition and one without a `refId` both stay out of the mandatory set.
  expect([...mandatoryItemIdsOf({ conditions })]).toEqual(['item']);
});
