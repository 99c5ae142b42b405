/*
 * Holds the pricing logic apart from the screen: moving an item into form text and back, building
 * and applying a patch, and wording margins and price changes. formOf gives the text to show,
 * readPricing turns touched text into values or mistakes, patchFor keeps what differs from the
 * item, and pricedItem applies such a patch to an item. The functions work on their arguments
 * alone and keep no state.
 */
import type { DomainValue } from '@/core/lookups/domain';
import { formatMoney, formatRial } from '@/design/format/money';
import { percentText } from '@/design/format/texts';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { PriceViewItem, PricingPatch, ProductKind, PurchasePrice } from '../records';
import { PRICE_DECIMALS, parseNumberInput } from '../rules';

/** Who may price which kind. */
export const PRICING_RULE = {
  goods: { anyRole: ['Pricing'], anyMenuPath: [MENU_PATHS.pricing] },
  service: { anyRole: ['ServicePricing'], anyMenuPath: [MENU_PATHS.servicePricing] },
} as const;

/**
 * Decides which fields readPricing looks at; quantities typed for a service are ignored.
 */
const PRICED_FIELDS = {
  goods: ['salePrice', 'mrq', 'batchSize', 'cartonQty'],
  service: ['salePrice'],
} as const;
export type PricedField = (typeof PRICED_FIELDS)['goods'][number];

const MISSING_VALUE = { salePrice: 'قیمت فروش را وارد کنید.', quantity: 'مقدار را وارد کنید.' } as const;

/** Numbers as typed, and the id of the display price. */
export type PricingForm = Record<PricedField, string> & { displayPrice: string | null };

/** In Latin digits, without an exponent. */
function plainText(value: number | null | undefined): string {
  // Only a missing number becomes empty text; 0 is shown as 0.
  if (value == null) return '';
  // BigInt spells out whole numbers that String would shorten, such as 1e21.
  return Number.isInteger(value) ? String(BigInt(value)) : String(value);
}

export const formOf = (item: PriceViewItem): PricingForm => ({
  salePrice: plainText(item.salePrice),
  mrq: plainText(item.mrq),
  batchSize: plainText(item.batchSize),
  cartonQty: plainText(item.cartonQty),
  displayPrice: item.showPrice ?? null,
});

export type FieldErrors = Partial<Record<PricedField, string>>;

/** What can be changed of an item. */
export type PricingValues = Record<PricedField, number | null> & { displayPrice: string | null };

/**
 * Missing values become null, so that comparing them with a null from the form finds no
 * difference.
 */
export const pricingOf = (item: PriceViewItem): PricingValues => ({
  salePrice: item.salePrice ?? null,
  mrq: item.mrq ?? null,
  batchSize: item.batchSize ?? null,
  cartonQty: item.cartonQty ?? null,
  displayPrice: item.showPrice ?? null,
});

/** What was typed into the form of an item, as it is stored, and what is wrong with it. */
export function readPricing(
  item: PriceViewItem,
  typed: Partial<PricingForm>,
  kind: ProductKind,
): { errors: FieldErrors; values: Partial<PricingValues> } {
  // The same text the form started from, so an exact match means the field stands as stored.
  const held = formOf(item);
  const errors: FieldErrors = {};
  const values: Partial<PricingValues> = {};
  // Each touched field ends as a value, a mistake or nothing. Emptying a field that held a number
  // is a mistake, while leaving an empty one empty adds nothing.
  for (const field of PRICED_FIELDS[kind]) {
    const text = typed[field];
    if (text === undefined) continue;
    const { value, error } = parseNumberInput(text);
    // What the service keeps is right as it is, whatever number that may be.
    if (text === held[field]) values[field] = item[field] ?? null;
    else if (error) errors[field] = error;
    // A longer number would lose its last digits on the way.
    else if (value !== null && value > Number.MAX_SAFE_INTEGER) errors[field] = formatRial(value).error;
    else if (value !== null) values[field] = value;
    else if (held[field]) errors[field] = MISSING_VALUE[field === 'salePrice' ? field : 'quantity'];
  }
  // Null is a choice here and is passed on; only undefined means untouched.
  if (typed.displayPrice !== undefined) values.displayPrice = typed.displayPrice;
  return { errors, values };
}

/** What makes an item as it was priced. */
export function patchFor(item: PriceViewItem, pricing: Partial<PricingValues>): PricingPatch {
  // Only real differences get into the patch. If nothing differs, it still carries the item id, so
  // an empty change cannot be told by an empty object.
  const held = pricingOf(item);
  const changes = Object.entries(pricing).filter(
    ([name, value]) => value !== held[name as keyof PricingValues],
  );
  return { ownerMarketSourceBaseItemId: item.itemNumber ?? '', ...Object.fromEntries(changes) };
}

/** Prices are often typed without their thousands. */
export const timesThousand = (price: number): string =>
  plainText(Number((price * 1000).toFixed(PRICE_DECIMALS)));

type Amount = number | null | undefined;

/**
 * A price of 120 on a base of 100 gives 20, and 80 gives -20. A base that is missing or 0 gives
 * null, which avoids dividing by zero.
 */
export const marginPercent = (price: Amount, base: Amount): number | null =>
  price == null || !base ? null : (price / base - 1) * 100;

/** The item as a saved patch leaves it, as far as the patch tells. */
export function pricedItem(
  item: PriceViewItem,
  { ownerMarketSourceBaseItemId: _, displayPrice, ...numbers }: PricingPatch,
  options: readonly DomainValue[] = [],
): PriceViewItem {
  // The id and display price are taken out of the patch beforehand, so only fields named as on the
  // item are laid over it.
  const priced = { ...item, ...numbers };
  // Recomputes what hangs on the sale price, which would otherwise still tell the old margin. The
  // profit is kept as a fraction: 80 on a cost of 100 stores -0.2 and negative. A cost that gives
  // no margin is returned as it was.
  const earning = (cost: PurchasePrice | null | undefined) => {
    const percent = marginPercent(priced.salePrice, cost?.prc);
    if (!cost || percent === null) return cost;
    return { ...cost, profit: percent / 100, changeType: percent < 0 ? 'negative' : 'positive' };
  };
  // The two costs follow the spread because they replace the ones it brings. Without a matching
  // option the display text becomes undefined rather than keeping the old one.
  return {
    ...priced,
    lastPrice: earning(item.lastPrice),
    averagePrice: earning(item.averagePrice),
    ...(displayPrice !== undefined && {
      showPrice: displayPrice,
      showPriceStr: options.find(({ id }) => id === displayPrice)?.meaning,
    }),
  };
}

/**
 * A price equal to the average brings no warning, nor does an average that is missing or 0.
 */
export const lossWarning = (price: Amount, average: Amount): string | null =>
  price == null || !average || price >= average
    ? null
    : `قیمت فروش از میانگین قیمت خرید (${formatMoney(average)} ریال) کمتر است`;

/** What the new price earns on each known cost. */
export function marginsView(
  price: Amount,
  { averagePrice, lastPrice }: PriceViewItem,
): { text: string; isLoss: boolean } | null {
  // A cost without a margin is dropped, so the text may name one base or both.
  const margins = [
    { percent: marginPercent(price, averagePrice?.prc), base: 'میانگین خرید' },
    { percent: marginPercent(price, lastPrice?.prc), base: 'آخرین خرید' },
  ].flatMap(({ percent, base }) => (percent === null ? [] : { percent, base }));
  if (!margins.length) return null;
  const texts = margins.map(
    ({ percent, base }) =>
      `${percent < 0 ? 'زیان' : 'سود'} ${percentText(Math.abs(percent))} نسبت به ${base}`,
  );
  // One losing base is enough: a gain on the average and a loss on the last purchase still count
  // as a loss.
  return { text: texts.join(' · '), isLoss: margins.some(({ percent }) => percent < 0) };
}

/**
 * Going from 100 to 80 tells a decrease of 20 and 20 percent; the word carries the direction, so
 * both figures are without sign. A current price of 0 allows no percentage and gives null.
 */
export function priceChangeText(price: Amount, current: Amount): string | null {
  if (price == null || !current) return null;
  const difference = price - current;
  if (difference === 0) return 'بدون تغییر نسبت به قیمت فعلی';
  const amount = formatMoney(Math.abs(difference));
  const percent = percentText(Math.abs(price / current - 1) * 100);
  return `${difference > 0 ? 'افزایش' : 'کاهش'}: ${amount} ریال · نسبت به قیمت فعلی: ${percent}`;
}

/**
 * Matched within the text of an option, not its id, so the order depends on how the options are
 * worded.
 */
const POLICY = 'سیاست فروش';

/** The sale policy comes first. */
export const displayPriceOptions = (options: readonly DomainValue[]): DomainValue[] => [
  ...options.filter(({ meaning }) => meaning.includes(POLICY)),
  ...options.filter(({ meaning }) => !meaning.includes(POLICY)),
];
