/*
 * Pins the figures of a basket line and the text about a basket's minimum purchase, each with a
 * table of cases. A row of the first table gives a patch over a default line, an estimate, and the
 * expected net text, discount percent and net unit price.
 */
import type { BasketCampaign } from '../../../orders/campaigns/records';
import { progressView } from '../../../orders/campaigns/rules';
import type { BasketLine } from '../records';
import { minimumLabel } from './BasketCampaignCard';
import { type LineEstimate, lineFigures } from './lineFigures';

/**
 * Two pieces at 10,000 make a gross of 20,000, the base of the percentages below.
 */
const line = (patch: Partial<BasketLine>): BasketLine => ({
  orderDetailId: 'line',
  priceStr: '10,000',
  price: 10_000,
  qty: 2,
  ...patch,
});

// In the first case 2000 off 20,000 is 10 percent, and 18,000 over 2 pieces is 9000 each. A
// server's text keeps its own comma and only its digits change, while formatted numbers get the
// Persian separator. A null estimate hides the line's own discount, and with no quantity the
// campaign's 500 off 10,000 gives 5 percent.
test.each<[string, Partial<BasketLine>, LineEstimate, string, (number | null)[]]>([
  [
    'server figures',
    { netAmountStr: '18,000', netAmount: 18_000, discount: 2000 },
    undefined,
    '۱۸,۰۰۰ ریال',
    [10, 9000],
  ],
  [
    'its text with the currency',
    { netAmountStr: '18,000 ریال', netAmount: 18_000 },
    undefined,
    '۱۸,۰۰۰ ریال',
    [null, 10_000],
  ],
  [
    'the estimate',
    { netAmount: 20_000 },
    { net: 15_000, discount: 5000, percent: 25 },
    '۱۵٬۰۰۰ ریال',
    [25, 7500],
  ],
  [
    'an item that the estimate leaves out',
    { netAmount: 20_000, discount: 2000 },
    null,
    '۲۰٬۰۰۰ ریال',
    [null, 10_000],
  ],
  ['no quantity in a campaign', { qty: 0, campaignUnitDiscount: 500 }, null, '۰ ریال', [5, 9500]],
  ['a sale policy', { redFlag: true, netAmount: 20_000 }, undefined, '۰ ریال', [null, null]],
])('figures of a line: %s', (_, patch, estimate, netText, [percent, unitNet]) => {
  // `toMatchObject` compares only the two named fields, so `pricing` may hold more.
  const figures = lineFigures(line(patch), estimate);
  expect(figures.netText).toBe(netText);
  expect(figures.pricing).toMatchObject({ percent, unitNet });
});

// The quantity case also has an amount minimum with nothing left to go, and its label speaks of
// the quantity alone. Null stands for a campaign with nothing to tell.
test.each<[string, BasketCampaign, string | null]>([
  [
    'an amount to go',
    { progress: { minAmount: 5_000_000, remainingAmount: 1_200_000, isEstimate: true } },
    'حداقل خرید: ۵ میلیون ریال (۱٬۲۰۰٬۰۰۰ ریال تا تکمیل شدن حداقل خرید) · تخمینی',
  ],
  [
    'a quantity to go',
    { progress: { minAmount: 5, remainingAmount: 0, minQty: 4, remainingQty: 3 } },
    'حداقل تعداد: ۴ عدد (۳ عدد تا تکمیل شدن حداقل تعداد)',
  ],
  [
    'all reached',
    { progress: { minAmount: 5000, remainingAmount: 0, eligibleAmount: 6000 } },
    'حداقل خرید تکمیل شد. (ارزش خالص سبد: ۶٬۰۰۰ ریال)',
  ],
  ['a voucher of a campaign', { voucherCode: 'A', campaignTitle: 'طرح' }, 'بن ثبت شده'],
  ['a campaign without minimums', { salesCampaignId: 'c' }, null],
])('minimum of a basket: %s', (_, campaign, label) => {
  expect(minimumLabel(campaign, progressView(campaign.progress))).toBe(label);
});
