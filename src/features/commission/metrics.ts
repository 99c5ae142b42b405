/*
 * Turns commission figures into Persian text and looks up the titles and units of metrics. The
 * code and the unit of a metric together choose between percent, money and plain decimal, and the
 * number then goes to the matching formatter. A null, undefined or NaN figure ends as the shared
 * placeholder before any arithmetic is done on it.
 */
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withoutDiacritics } from '@/design/format/texts';
import type { CommissionMetric } from './records';

export type MetricLookup = {
  titleOf: (code: string) => string;
  unitOf: (code: string) => string | null;
};

const FRACTION_UNIT = /نسبت|درصد|ratio|percent/;
const FRACTION_CODE = /achievement|ratio|rate|share|percent/i;
const MONEY_UNIT = /ریال|تومان|rial/;
const MONEY_CODE = /amount|sales|collected|commission|target|actual|expected/i;
const AMOUNTS_FROM = 1000;

type Figure = number | null | undefined;

const isMissing = (value: Figure): value is null | undefined => value == null || Number.isNaN(value);

/** Rounds to so many decimals and writes none that is zero at the end. */
export function formatDecimal(value: Figure, decimals = 2): string {
  if (isMissing(value)) return MISSING;
  // Rounding follows the stored binary value: 0.125 is exact and becomes 0.13, while 1.005 is
  // stored slightly lower and becomes 1.00, shown as ۱.
  const [whole = '', fraction = ''] = Math.abs(value).toFixed(decimals).split('.');
  const shown = fraction.replace(/0+$/, '');
  const magnitude = formatMoney(Number(whole)) + (shown && `٫${toPersianDigits(shown)}`);
  // The sign is put on after rounding, so -0.004 reads ۰ and not -۰.
  return value < 0 && magnitude !== '۰' ? `-${magnitude}` : magnitude;
}

/** Codes ending in "Percent" hold hundredths; everything else that sounds like a share is a fraction of one. */
export function formatMetric(code: string, value: Figure, unit?: string | null): string {
  if (isMissing(value)) return MISSING;
  if (code.endsWith('Percent')) return `${formatDecimal(value)}٪`;
  const unitText = normalizeSearchText(unit ?? '');
  // Shares are tested before money because a code can match both: CommissionRate also contains
  // "commission", yet 0.025 has to read ۲٫۵٪.
  if (FRACTION_UNIT.test(unitText) || FRACTION_CODE.test(code)) return `${formatDecimal(value * 100, 1)}٪`;
  if (MONEY_UNIT.test(unitText) || MONEY_CODE.test(code)) return formatMoney(value);
  return formatDecimal(value);
}

/** A step names no unit: what is large is an amount. */
export const formatStepResult = (result: Figure): string =>
  !isMissing(result) && Math.abs(result) >= AMOUNTS_FROM ? formatMoney(result) : formatDecimal(result);

export function metricLookup(catalogue: readonly CommissionMetric[] = []): MetricLookup {
  const metrics = new Map(catalogue.map((metric) => [metric.code, metric]));
  return {
    titleOf: (code) => withoutDiacritics(metrics.get(code)?.title || code),
    // An empty title falls back to the code too, hence `||` and not `??`.
    unitOf: (code) => metrics.get(code)?.unit ?? null,
  };
}
