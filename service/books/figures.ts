/*
 * Works out what the lines of an order come to, from gross amount through discounts and tax to the
 * sum payable. `entriesOf` turns order lines into priced entries on one of two bases, `amountsOf`
 * does the arithmetic, and `figuresOf` joins them for a whole order. A campaign is judged over all
 * entries together before it discounts a single line. No result is stored, so a changed quantity
 * or price shows at the next call.
 */
import type { CampaignProgress } from '../../src/features/orders/campaigns/records';
import { isItemInCampaign, mandatoryItemIdsOf } from '../../src/features/orders/campaigns/rules';
import { sum } from '../../src/fixtures/values';
import { type CatalogItem, titleOf } from './catalog';
import { type Campaign, givenQtyOf, isAssigned, isDraft, type Line, type Order } from './order';

const VAT_PERCENT = 10;
const MAX_PERCENT = 100;

/** `discount` takes the place of the item's own. */
export type Entry = { item: CatalogItem; qty: number; price: number; discount?: number };
/** Discounts on an order as a whole. */
type HeaderDiscounts = { voucherAmount?: number; leakage?: number };

export const partOf = (amount: number, percent: number) => Math.round((amount * percent) / 100);
/**
 * Rounding can show 100 too early, as 995 of 1,000 does, so whether a minimum is met must be read
 * from `reached`.
 */
const shareOf = (part: number, whole: number) => Math.min(100, Math.round((part * 100) / whole));

/**
 * A unit price of 0 stands, because `??` passes over only null and undefined.
 */
export const priceOf = ({ unitPrice, item }: Line) => unitPrice ?? item.price ?? item.proformaPrice;

/** What a campaign takes off one piece once its conditions hold. */
export const unitDiscountOf = (campaign: Campaign | null, { item, price }: Entry) =>
  campaign && isItemInCampaign(campaign, item) ? partOf(price, campaign.percent) : 0;

function progressOf(campaign: Campaign, entries: readonly Entry[]) {
  const { minAmount, minQty } = campaign;
  // Only items of the campaign count towards its minimums, at their price before any discount.
  const eligible = entries.filter(({ item }) => isItemInCampaign(campaign, item));
  const eligibleAmount = sum(eligible, ({ qty, price }) => qty * price);
  const eligibleQty = sum(eligible, ({ qty }) => qty);
  // Looks at all entries, not just the eligible ones; a line with quantity 0 does not count as
  // ordered.
  const ordered = new Set(entries.flatMap(({ item, qty }) => (qty ? item.marketSourceBaseItemId : [])));
  const reasons = [...mandatoryItemIdsOf(campaign)]
    .filter((id) => !ordered.has(id))
    .map((id) => `کالای اجباری «${titleOf(id)}» سفارش داده نشده است.`);
  const reached = eligibleAmount >= minAmount && eligibleQty >= minQty;
  if (!reached) reasons.push('حداقل خرید طرح هنوز نرسیده است.');
  // One open reason is enough to withhold the campaign. With a minimum of 10,000,000 and 7,500,000
  // eligible, 2,500,000 remains and `percent` is 75.
  return {
    applied: !reasons.length,
    reasons,
    minAmount,
    eligibleAmount,
    remainingAmount: Math.max(0, minAmount - eligibleAmount),
    percent: shareOf(eligibleAmount, minAmount),
    reached,
    minQty,
    eligibleQty,
    remainingQty: Math.max(0, minQty - eligibleQty),
  } satisfies CampaignProgress;
}

/** What some lines amount to; a campaign discounts them once its conditions hold. */
export function amountsOf(
  entries: readonly Entry[],
  campaign: Campaign | null,
  { voucherAmount = 0, leakage = 0 }: HeaderDiscounts = {},
) {
  const progress = campaign && progressOf(campaign, entries);
  const lines = entries.map((entry) => {
    const amount = entry.qty * entry.price;
    const campaignDiscount = progress?.applied ? entry.qty * unitDiscountOf(campaign, entry) : 0;
    // An entry's discount is an amount for the whole line, not a percentage, and 0 switches the
    // item's own off.
    const ownDiscount = Math.min(amount, entry.discount ?? partOf(amount, entry.item.discountPercent));
    const discount = ownDiscount + campaignDiscount;
    return { ...entry, amount, campaignDiscount, discount, netAmount: amount - discount };
  });
  const gross = sum(lines, ({ amount }) => amount);
  const discount = sum(lines, (line) => line.discount);
  const net = gross - discount;
  const voucherDiscount = Math.min(voucherAmount, net);
  // Leakage up to 100 is a percentage of `net`, anything higher an amount. It is capped at what
  // the voucher leaves.
  const headerDiscount = Math.min(
    leakage <= MAX_PERCENT ? partOf(net, leakage) : leakage,
    net - voucherDiscount,
  );
  // Tax comes after all discounts. A net of 9,500,000 with a voucher of 500,000 and a leakage of
  // 10 leaves 9,500,000 - 500,000 - 950,000 = 8,050,000; with 805,000 tax, 8,855,000 is payable.
  const taxable = net - voucherDiscount - headerDiscount;
  const vat = partOf(taxable, VAT_PERCENT);
  return {
    lines,
    progress,
    gross,
    discount,
    net,
    campaignDiscount: sum(lines, (line) => line.campaignDiscount),
    voucherDiscount,
    headerDiscount,
    vat,
    payable: taxable + vat,
    totalQty: sum(lines, ({ qty }) => qty),
  };
}

/** As the buyer asked, or as the seller gives and prices it. */
export type Basis = 'ordered' | 'given';
/** What counts for the buyer. */
export const buyerBasisOf = (order: Order): Basis => (isAssigned(order) ? 'given' : 'ordered');

export const entriesOf = (order: Order, basis: Basis): Entry[] =>
  order.lines.map((line) => {
    const { item, qty, discount } = line;
    // The buyer's view leaves out the seller's unit price and discount, and an item without a
    // price counts as 0 rather than at its proforma price.
    return basis === 'ordered'
      ? { item, qty, price: item.price ?? 0 }
      : { item, qty: givenQtyOf(line), price: priceOf(line), discount };
  });

/** A draft has no discount of its campaign or voucher yet. */
export const figuresOf = (order: Order, basis: Basis = 'ordered') =>
  isDraft(order)
    ? amountsOf(entriesOf(order, basis), null)
    : amountsOf(entriesOf(order, basis), order.campaign, {
        voucherAmount: order.voucher?.amount,
        leakage: basis === 'given' ? order.leakage : 0,
      });
