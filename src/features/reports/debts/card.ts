/*
 * Turns the raw fields of a debt into the texts and the tone its card shows. These are pure
 * functions of the row, and in debtTextsOf also of the variant, which decides whose name is used.
 */
import { toPersianDigits } from '@/core/text/digits';
import { formatCode, MISSING } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { AGING_BUCKET_LABELS } from '../aging';
import type { DebtRow, DebtVariantKey } from './records';

const TEXTS = { today: 'امروز', overdue: 'روز تاخیر', remaining: 'روز مانده' } as const;

const FLAG_TONES: Readonly<Record<number, Tone>> = { [-1]: 'danger', 0: 'warning', 1: 'success' };
/**
 * A missing flag is looked up as NaN, which has no entry, so it ends at 'info' just like an
 * unknown number such as 2.
 */
export const deadlineTone = (flag: number | null | undefined): Tone =>
  FLAG_TONES[flag ?? Number.NaN] ?? 'info';

/**
 * Needs both numbers, even for today. The direction comes from the flag and the sign of the
 * deadline is dropped: flag -1 with -18 reads as 18 days late.
 */
export function deadlineTextOf({ flag, paymentDeadline }: DebtRow): string {
  if (typeof flag !== 'number' || typeof paymentDeadline !== 'number') return MISSING;
  if (flag === 0) return TEXTS.today;
  return `${toPersianDigits(Math.abs(paymentDeadline))} ${flag < 0 ? TEXTS.overdue : TEXTS.remaining}`;
}

const joined = (separator: string, ...texts: (string | null | undefined)[]) =>
  texts.filter(Boolean).join(separator);

/** The texts of a debt's card; '' for what it lacks. */
export function debtTextsOf(row: DebtRow, variant: DebtVariantKey) {
  const { buyerDetailCode, description, agingBucketDesc, agingBucket } = row;
  const isBuyer = variant === 'buyer';
  // Empty names fall through as well as null ones. When the description ends up as the name, the
  // note below stays empty, so the card doesn't show it twice.
  const name = (isBuyer ? row.ownerBusinessName : row.buyerDetailName) || description || MISSING;
  return {
    name,
    code: isBuyer || buyerDetailCode == null ? '' : formatCode(buyerDetailCode),
    place: isBuyer ? joined('، ', row.ownerProvince, row.ownerCity) : '',
    note: description && description !== name ? description : '',
    aging: agingBucketDesc || (AGING_BUCKET_LABELS[agingBucket ?? -1] ?? ''),
    reference: joined(' ', row.referenceKindDesc, row.referenceNumberStr),
  };
}
