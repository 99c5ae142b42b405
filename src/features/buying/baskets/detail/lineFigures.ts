/*
 * Works out the net text and pricing of a basket line from three sources, in this order: the
 * campaign's estimate, the sale policy, which counts as 0, and the server's own amounts. The
 * percent is found separately, and `linePricing` joins it with the total.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { type ItemEstimate, lineDiscountPercent } from '../../../orders/campaigns/rules';
import type { BasketLine } from '../records';
import { isSalePolicyLine, type LinePricing, linePricing } from '../rules';

/**
 * What the basket's campaign makes of a line: null when the estimate does not name its item, absent when the
 * basket has no campaign.
 */
export type LineEstimate = ItemEstimate | null | undefined;

export type LineFigures = {
  /** The seller's sale policy sets the price. */
  policy: boolean;
  netText: string;
  pricing: LinePricing;
};

function percentOf(line: BasketLine, policy: boolean, estimate: LineEstimate): number | null {
  if (estimate === undefined) return lineDiscountPercent(line, policy);
  // A null estimate gives null here, even if the line has a discount of its own.
  if (line.qty) return estimate?.percent ?? null;
  const { campaignUnitDiscount: discount, price } = line;
  // Rounds to one decimal: 333 off 10,000 gives 3.3. The test of `price` also prevents a division
  // by zero.
  return discount && price ? Math.round((discount / price) * 1000) / 10 : null;
}

export function lineFigures(line: BasketLine, estimate?: LineEstimate): LineFigures {
  const qty = line.qty ?? 0;
  const policy = isSalePolicyLine(line);
  // Without a quantity the estimate is set aside, and the net text below becomes 0.
  const estimated = qty > 0 ? estimate : null;
  const net = line.netAmount ?? line.amount ?? 0;
  const netStr = line.netAmountStr || line.amountStr;
  const total = estimated ? estimated.net : policy ? 0 : net;

  let netText = netStr ? toPersianDigits(netStr) : formatMoney(net);
  if (estimated) netText = formatMoney(estimated.net);
  else if (policy || qty === 0) netText = formatMoney(0);

  return {
    policy,
    netText: withRial(netText),
    pricing: linePricing(line, { policy, percent: percentOf(line, policy, estimate), total }),
  };
}
