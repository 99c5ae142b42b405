import type { DomainValue } from '@/core/lookups/domain';
import type { Edit } from '@/core/writes/kinds';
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
  if (value == null) return '';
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

/** Holds what changed; there is no patch when nothing did, or while something typed is wrong. */
export function buildPatch(
  item: PriceViewItem,
  form: PricingForm,
  kind: ProductKind,
): { errors: FieldErrors; patch: PricingPatch | null } {
  const before = formOf(item);
  const errors: FieldErrors = {};
  const changes: Omit<PricingPatch, 'ownerMarketSourceBaseItemId'> = {};
  for (const field of PRICED_FIELDS[kind]) {
    // What nobody touched is right as it is, whatever number the service keeps.
    if (form[field] === before[field]) continue;
    const { value, error } = parseNumberInput(form[field]);
    if (error) errors[field] = error;
    // A longer number would lose its last digits on the way.
    else if (value !== null && value > Number.MAX_SAFE_INTEGER) errors[field] = formatRial(value).error;
    else if (value !== null) {
      if (value !== item[field]) changes[field] = value;
    } else if (before[field]) {
      errors[field] = field === 'salePrice' ? MISSING_VALUE.salePrice : MISSING_VALUE.quantity;
    }
  }
  if (form.displayPrice !== before.displayPrice) changes.displayPrice = form.displayPrice;
  const isReady = !Object.keys(errors).length && Object.keys(changes).length > 0;
  return {
    errors,
    patch: isReady ? { ownerMarketSourceBaseItemId: item.itemNumber ?? '', ...changes } : null,
  };
}

/** What can be changed of an item. */
export type PricingValues = Record<PricedField, number | null> & { displayPrice: string | null };

export const pricingOf = (item: PriceViewItem): PricingValues => ({
  salePrice: item.salePrice ?? null,
  mrq: item.mrq ?? null,
  batchSize: item.batchSize ?? null,
  cartonQty: item.cartonQty ?? null,
  displayPrice: item.showPrice ?? null,
});

/**
 * A patch as an edit of the item. `before` is what stood in each field when the user began to change it: what somebody
 * else has put there since was hidden by what was typed, and counts as not seen.
 */
export function pricingEdit(
  item: PriceViewItem,
  before: Partial<PricingValues>,
  { ownerMarketSourceBaseItemId: _, ...changes }: Partial<PricingPatch>,
): Edit<PricingValues> {
  const held = pricingOf(item);
  const hidden = (Object.keys(changes) as (keyof PricingValues)[]).filter(
    (name) => before[name] !== held[name],
  );
  const unseen = Object.fromEntries(hidden.map((name) => [name, null]));
  return { seen: { ...held, ...unseen }, typed: { ...held, ...changes } };
}

/** What makes an item as it was priced. */
export function patchFor(item: PriceViewItem, pricing: PricingValues): PricingPatch {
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

export const marginPercent = (price: Amount, base: Amount): number | null =>
  price == null || !base ? null : (price / base - 1) * 100;

/** The item as a saved patch leaves it, as far as the patch tells. */
export function pricedItem(
  item: PriceViewItem,
  { ownerMarketSourceBaseItemId: _, displayPrice, ...numbers }: PricingPatch,
  options: readonly DomainValue[] = [],
): PriceViewItem {
  const priced = { ...item, ...numbers };
  const earning = (cost: PurchasePrice | null | undefined) => {
    const percent = marginPercent(priced.salePrice, cost?.prc);
    if (!cost || percent === null) return cost;
    return { ...cost, profit: percent / 100, changeType: percent < 0 ? 'negative' : 'positive' };
  };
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

export const lossWarning = (price: Amount, average: Amount): string | null =>
  price == null || !average || price >= average
    ? null
    : `قیمت فروش از میانگین قیمت خرید (${formatMoney(average)} ریال) کمتر است`;

/** What the new price earns on each known cost. */
export function marginsView(
  price: Amount,
  { averagePrice, lastPrice }: PriceViewItem,
): { text: string; isLoss: boolean } | null {
  const margins = [
    { percent: marginPercent(price, averagePrice?.prc), base: 'میانگین خرید' },
    { percent: marginPercent(price, lastPrice?.prc), base: 'آخرین خرید' },
  ].flatMap(({ percent, base }) => (percent === null ? [] : { percent, base }));
  if (!margins.length) return null;
  const texts = margins.map(
    ({ percent, base }) =>
      `${percent < 0 ? 'زیان' : 'سود'} ${percentText(Math.abs(percent))} نسبت به ${base}`,
  );
  return { text: texts.join(' · '), isLoss: margins.some(({ percent }) => percent < 0) };
}

export function priceChangeText(price: Amount, current: Amount): string | null {
  if (price == null || !current) return null;
  const difference = price - current;
  if (difference === 0) return 'بدون تغییر نسبت به قیمت فعلی';
  const amount = formatMoney(Math.abs(difference));
  const percent = percentText(Math.abs(price / current - 1) * 100);
  return `${difference > 0 ? 'افزایش' : 'کاهش'}: ${amount} ریال · نسبت به قیمت فعلی: ${percent}`;
}

const POLICY = 'سیاست فروش';

/** The sale policy comes first. */
export const displayPriceOptions = (options: readonly DomainValue[]): DomainValue[] => [
  ...options.filter(({ meaning }) => meaning.includes(POLICY)),
  ...options.filter(({ meaning }) => !meaning.includes(POLICY)),
];
