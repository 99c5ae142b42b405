/*
 * Builds the labelled figures of a basket's card in a fixed order, from the row count to the time
 * of creation, leaving out the gross and the discount when there is nothing to show.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDateTime } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import type { BasketRow } from './records';

const TEXTS = {
  rows: 'تعداد ردیف',
  gross: 'ارزش سبد پیش از تخفیف',
  discount: 'تخفیف سبد',
  total: 'ارزش سبد',
  created: 'زمان ایجاد سبد',
} as const;

type Figure = { label: string; value: string; emphasised?: boolean };

/** What the card of a basket tells: whoever deletes it agrees to that. */
export function figuresOf(basket: BasketRow): Figure[] {
  const { itemCount, totalGrossAmt, sumDiscount, totalStr, total, insertDate } = basket;
  const { date, time } = formatJalaliDateTime(insertDate);
  const figures: Figure[] = [{ label: TEXTS.rows, value: toPersianDigits(itemCount ?? 0) }];
  // Only a missing gross is skipped; a gross of 0 is shown, whereas a discount of 0 is left out
  // below.
  if (totalGrossAmt != null)
    figures.push({ label: TEXTS.gross, value: withRial(formatMoney(totalGrossAmt)) });
  if (sumDiscount) figures.push({ label: TEXTS.discount, value: withRial(formatMoney(sumDiscount)) });
  // `||` lets an empty `totalStr` fall through to the number, and with neither the total reads 0.
  // Without a time the date stands alone, with no trailing space.
  figures.push(
    {
      label: TEXTS.total,
      value: withRial(toPersianDigits(totalStr || formatMoney(total ?? 0))),
      emphasised: true,
    },
    { label: TEXTS.created, value: time ? `${date} ${time}` : date },
  );
  return figures;
}
