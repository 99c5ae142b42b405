import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import {
  digitsOnly,
  formatCode,
  formatMoneyInput,
  isNumberText,
  readTypedAmount,
} from '@/design/format/money';
import { withoutRial, withRial } from '@/design/format/texts';
import type { ReadCode, ReadField, ReadFields, ReceiptReading } from '../protocol/records';
import { isMissing } from '../tables/cells';

const KINDS: Readonly<Record<string, string>> = {
  single: 'کارتخوان',
  pos_voucher: 'کارتخوان',
  bank_transfer: 'حوالهٔ بانکی',
  batch_summary: 'گزارش سرجمع پایانه',
};

/** In the order in which they are shown. */
const FIRST_FIELDS = {
  paid_at: 'تاریخ و ساعت',
  rrn: 'شماره مرجع/پیگیری',
  reference_number: 'شماره مرجع',
  tracking_number: 'شماره پیگیری',
  transfer_method: 'روش انتقال',
  card_mask: 'شماره کارت',
  bank: 'بانک',
  source_card: 'کارت مبدأ',
  source_name: 'نام فرستنده',
  destination_card: 'کارت مقصد',
  destination_account: 'حساب مقصد',
  destination_iban: 'شبای مقصد',
  destination_bank: 'بانک مقصد',
  recipient_name: 'نام گیرنده',
  terminal_id: 'شماره پایانه',
  merchant_id: 'شماره پذیرنده',
  pos_code: 'کد کارتخوان',
} as const;
const FIRST_KEYS = Object.keys(FIRST_FIELDS);
const LABELS = new Map(
  Object.entries({
    ...FIRST_FIELDS,
    count: 'تعداد تراکنش',
    reported_at: 'تاریخ گزارش',
    from: 'از',
    to: 'تا',
    total_matches_sum: 'جمع با گزارش برابر است',
    amount_rial: 'مبلغ',
  }),
);
const labelOf = (key: string) => LABELS.get(key) ?? key;

export type ReceiptRow = {
  key: string;
  label: string;
  value: string;
  /** The service was not sure of it. */
  review: boolean;
};
export type ReceiptView = {
  title: string;
  kindLabel: string;
  amount: string | null;
  rows: readonly ReceiptRow[];
  missing: readonly string[];
  skipped: boolean;
  transactions: readonly { title: string; rows: readonly ReceiptRow[] }[];
};

/** Not "750.000": no receipt is about less than a thousand Rial. */
const HAS_FRACTION = /^(?:[0-9]{4,}|[0-9]{1,3}(?:[,٬،][0-9]{3})+)[.٫]/;
/**
 * "1/250/000": what any other slash means isn't clear. Of commas a reading may have lost some: "10,000000" is ten
 * million.
 */
const GROUPED = /^(?:[0-9]{1,3}(?:\/[0-9]{3})+|[0-9]+(?:[,٬،][0-9]{3,})+)$/;

/**
 * The plain number of an amount that was read from a receipt; '' when it is none. Nobody has typed it: in "1250000.000"
 * the point begins a fraction.
 */
export function readAmountText(value: ReadField['value']): string {
  if (typeof value === 'number') return String(value);
  const text = toLatinDigits(withoutRial(value ?? '')).replace(/\s/g, '');
  if (GROUPED.test(text)) return digitsOnly(text);
  return isNumberText(text) ? readTypedAmount(text, { decimals: HAS_FRACTION.test(text) }) : '';
}

function amountOf(field: ReadField | null | undefined): string | null {
  if (!field || isMissing(field.value)) return null;
  const amount = readAmountText(field.value);
  return amount ? withRial(formatMoneyInput(amount)) : toPersianDigits(String(field.value));
}

function rowsOf(fields: ReadFields | null | undefined, hidden: readonly string[]): ReceiptRow[] {
  const held = fields ?? {};
  const first = FIRST_KEYS.filter((key) => key in held);
  const others = Object.keys(held).filter((key) => !FIRST_KEYS.includes(key));
  return [...first, ...others]
    .filter((key) => !hidden.includes(key))
    .map((key) => {
      const { value, needs_review: review } = held[key] ?? {};
      return {
        key,
        label: labelOf(key),
        value: formatCode(value),
        review: review === true,
      };
    });
}

/** Whether the service was unsure of anything that it read: only then there is something to check. */
export const hasFieldToCheck = ({ fields, summary, transactions }: ReceiptReading): boolean =>
  [fields, summary, ...(transactions ?? [])].some((read) =>
    Object.values(read ?? {}).some((field) => field?.needs_review === true),
  );

/** The codes that were read on a receipt. */
export const codesText = (codes: readonly ReadCode[]) =>
  `▥ کدِ روی رسید: ${codes.map(({ text }) => text).join('، ')}`;

export function receiptViewOf(receipt: ReceiptReading): ReceiptView {
  const { index, kind, fields, summary, transactions, missing, skipped } = receipt;
  const isSummary = kind === 'batch_summary';
  return {
    title: isSummary ? 'گزارش سرجمع' : `رسید ${toPersianDigits(index)}`,
    kindLabel: KINDS[kind ?? ''] ?? 'رسید',
    amount: amountOf(isSummary ? summary?.total_rial : fields?.amount_rial),
    rows: isSummary ? rowsOf(summary, ['amount_rial', 'total_rial']) : rowsOf(fields, ['amount_rial']),
    missing: (missing ?? []).map(labelOf),
    skipped: !!skipped,
    transactions: (transactions ?? []).map((transaction, place) => ({
      title: `تراکنش ${toPersianDigits(place + 1)}`,
      rows: rowsOf(transaction, ['amount_rial']),
    })),
  };
}
