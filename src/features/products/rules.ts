/*
 * Reads typed numbers and turns an item's code, costs, stock and profit into texts, some with a
 * tone for their colour. The functions depend only on their arguments and change nothing. Where
 * there is nothing to show, they give null or an empty list, so callers must allow for that.
 */
import { plainNumberText } from '@/core/text/numberText';
import { formatCode, formatMoney } from '@/design/format/money';
import { percentText, withRial } from '@/design/format/texts';
import type { Tone } from '@/design/theme';
import type { PriceViewItem, ProductKind, PurchasePrice } from './records';

/** The most decimals that a typed number may have. */
export const PRICE_DECIMALS = 3;

const NUMBER_ERRORS = {
  notANumber: 'فقط عدد وارد کنید.',
  tooManyDecimals: `حداکثر ${PRICE_DECIMALS} رقم اعشار مجاز است.`,
} as const;

type NumberInput = { value: number | null; error?: string };

/** An empty text is no number and no error. */
export function parseNumberInput(text: string): NumberInput {
  const clean = plainNumberText(text);
  if (!clean) return { value: null };
  // Digits must come before the point and no sign is allowed, so '-5' and '.5' fail while '5.'
  // passes.
  const match = /^\d+(?:\.(\d*))?$/.exec(clean);
  if (!match) return { value: null, error: NUMBER_ERRORS.notANumber };
  // Without a point match[1] is undefined and counts as no decimals. '12.3456' has four and is
  // refused, not rounded.
  if ((match[1]?.length ?? 0) > PRICE_DECIMALS) return { value: null, error: NUMBER_ERRORS.tooManyDecimals };
  return { value: Number(clean) };
}

export const codeOf = ({ itemPartNumber }: PriceViewItem): string => formatCode(itemPartNumber);

/** How an item is ordered and packed. */
export const ORDER_QUANTITIES = [
  ['mrq', 'حداقل سفارش'],
  ['batchSize', 'تعداد در بسته'],
  ['cartonQty', 'تعداد در کارتن'],
] as const;

type Amount = number | null | undefined;

/** What an item cost on average and the last time, as far as that is known. */
export const costTextsOf = (average: Amount, last: Amount): string[] => [
  ...(average == null ? [] : [`میانگین خرید: ${withRial(formatMoney(average))}`]),
  ...(last == null ? [] : [`آخرین خرید: ${withRial(formatMoney(last))}`]),
];

export type TonedText = { label: string; tone: Tone };

/** Services have no stock. */
export function stockStatus({ stock, inTransitQty }: PriceViewItem, kind: ProductKind): TonedText | null {
  if (kind === 'service') return null;
  // The order matters: stock at hand comes before stock in transit, and a missing amount counts as
  // 0.
  if ((stock ?? 0) > 0) return { label: 'موجود', tone: 'success' };
  if ((inTransitQty ?? 0) > 0) return { label: 'در راه', tone: 'warning' };
  return { label: 'ناموجود', tone: 'danger' };
}

export type ProfitView = { text: string; tone: 'danger' | 'success'; isZero: boolean };

export function profitView(price: PurchasePrice | null | undefined): ProfitView | null {
  // Covers a missing price as well as an unknown cost; a cost of 0 passes.
  if (price?.prc == null) return null;
  const { profit, changeType } = price;
  // The profit is a fraction, so −0.125 becomes −12.5 percent. The tone follows changeType and not
  // the sign of the profit.
  return {
    text: percentText(profit == null ? null : profit * 100),
    tone: changeType === 'negative' ? 'danger' : 'success',
    isZero: profit === 0,
  };
}
