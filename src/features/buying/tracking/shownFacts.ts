/** What the screens tell of a request and its payments: whoever acts on one agrees to it. */
import { toPersianDigits } from '@/core/text/digits';
import { formatJalaliDate, formatJalaliDateTime, parseServerDate } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { type NoticeLine, payableLinesOf } from './actions';
import type { TrackingRow } from './records';

const TEXTS = {
  sent: 'تاریخ ارسال',
  rows: 'تعداد ردیف',
  total: 'ارزش درخواست',
  assigned: 'ارزش تخصیص',
} as const;

/**
 * The server's own text wins. Text that is missing or blank after trimming falls back to the
 * number, and a missing number counts as 0, so null text with null amount is shown as zero rial.
 */
const amountText = (text: string | null | undefined, amount: number | null | undefined) =>
  toPersianDigits(withRial(text?.trim() || formatMoney(amount ?? 0)));

/**
 * The last payable line is strong, and while one exists the assigned value is not. The assigned
 * line is left out entirely until something is assigned, and the total is then the strong one.
 */
export function figuresOf(row: TrackingRow): { label: string; value: string; strong?: boolean }[] {
  const { totalAssignmentAmt: assigned, totalAssignmentAmtStr: assignedText } = row;
  const { date, time } = formatJalaliDateTime(row.sentDate || row.insertDate);
  // Either form of the amount is enough. Text such as '۰' holds no digit from 1 to 9, Latin or
  // Persian, so it counts as unassigned.
  const isAssigned = (assigned ?? 0) > 0 || /[1-9۱-۹]/.test(assignedText ?? '');
  const payable = payableLinesOf(row);
  return [
    { label: TEXTS.sent, value: time ? `${date} ${time}` : date },
    { label: TEXTS.rows, value: toPersianDigits(row.itemCount ?? 0) },
    { label: TEXTS.total, value: amountText(row.totalAmountStr, row.totalAmount), strong: !isAssigned },
    ...(isAssigned
      ? [{ label: TEXTS.assigned, value: amountText(assignedText, assigned), strong: !payable.length }]
      : []),
    ...payable.map(({ label, amount }, place) => ({
      label,
      value: withRial(formatMoney(amount)),
      strong: place === payable.length - 1,
    })),
  ];
}

/**
 * A note that parses as a date is shown in the Jalali calendar; other notes keep their words and
 * get Persian digits.
 */
const dateText = (note: string) => (parseServerDate(note) ? formatJalaliDate(note) : toPersianDigits(note));

/**
 * Missing reference or note is dropped before joining, so no stray separator is left.
 */
export const paymentTextsOf = ({ kind, share, amount, reference, note }: NoticeLine) => ({
  name: `${kind} · ${share}`,
  amount: withRial(formatMoney(amount)),
  details: [reference && toPersianDigits(reference), note && dateText(note)].filter(Boolean).join(' · '),
});
