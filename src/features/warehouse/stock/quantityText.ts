import { toPersianDigits } from '@/core/text/digits';
import { groupThousands, MISSING } from '@/design/format/money';

const THOUSANDS = '٬';
const DECIMAL = '٫';

/** An amount of goods, rounded to so many decimals; else with all that it has. */
export function quantityText(quantity: number | null | undefined, maxDecimals?: number): string {
  if (typeof quantity !== 'number' || !Number.isFinite(quantity)) return MISSING;
  const size = Math.abs(quantity);
  const shown = maxDecimals === undefined ? size : Number(size.toFixed(maxDecimals));
  const [whole = '', fraction] = String(shown).split('.');
  const sign = quantity < 0 && shown > 0 ? '-' : '';
  return sign + toPersianDigits(groupThousands(whole, THOUSANDS) + (fraction ? DECIMAL + fraction : ''));
}
