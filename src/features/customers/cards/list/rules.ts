/*
 * Turns the raw rows and totals of the customer card list into what is shown. The column
 * descriptions are narrowed to the value fields, each value becomes text, and the header text of a
 * column picks its icon and tone. The totals become a fixed series of summary cards. Everything
 * here is computed from the arguments, with no shared state.
 */
import { toPersianDigits } from '@/core/text/digits';
import type { FaIconName } from '@/design/figures/FaIcon';
import { formatJalaliDate } from '@/design/format/dates';
import { type AmountView, amountViewOf, formatCode, formatMoney, MISSING } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { type ColumnMeta, type FlatColumn, flattenMeta, type TableRow } from '@/frame/tables/columns';
import type { CustomerCardListRow, CustomerCardListSummary } from './records';

/** The columns that a card shows as values; name and code head it. */
export const VALUE_FIELDS: readonly string[] = [
  'creditAmountStr',
  'creditStr',
  'debitStr',
  'remCreditStr',
  'remDebitStr',
  'maxOverdueDays',
];

/**
 * The filter keeps the order that `flattenMeta` gives, not the order of `VALUE_FIELDS`.
 */
export const valueLeavesOf = (meta: readonly ColumnMeta[]): FlatColumn[] =>
  flattenMeta(meta).filter(({ field }) => VALUE_FIELDS.includes(field));

/**
 * Goes by the ending of the name: of the value fields, only `maxOverdueDays` is not money.
 */
export const isMoneyField = (field: string) => field.endsWith('Str');

export function nameWithCity({ detailName, city }: Pick<CustomerCardListRow, 'detailName' | 'city'>): string {
  // A city of blanks counts as none: 'A' with ' B ' gives 'A | B', and 'A' with ' ' gives 'A'.
  const name = typeof detailName === 'string' ? detailName : '';
  const place = typeof city === 'string' ? city.trim() : '';
  return place ? `${name} | ${place}` : name;
}

/**
 * Anchored at the start only, so a date followed by a time matches as well.
 */
const DATE_START = /^\d{4}-\d{2}-\d{2}/;

/** A value of a card as text. The server may send a text of its own beside it. */
export function displayValueOf(
  row: TableRow,
  field: string,
  formatAmount: (amount: number) => string = formatMoney,
): string {
  // For `maxOverdueDays` this looks at `maxOverdueDaysStr`, then `maxOverdueDaysstr`. The first
  // text that is not blank wins over the raw value.
  const ownText = [row[`${field}Str`], row[`${field}str`]].find(
    (text): text is string => typeof text === 'string' && text.trim() !== '',
  );
  if (ownText) return toPersianDigits(ownText.trim());
  const value = row[field];
  switch (typeof value) {
    case 'number':
      // `formatAmount` gets numbers only; an amount that came as text takes the string case below.
      return isMoneyField(field) ? formatAmount(value) : formatCode(value);
    case 'boolean':
      return value ? 'بله' : 'خیر';
    case 'string':
      return DATE_START.test(value) ? formatJalaliDate(value) : formatCode(value);
    default:
      // Reached by undefined and also by null, whose `typeof` is 'object'.
      return MISSING;
  }
}

type ValueLook = { icon: FaIconName; tone: Tone };

/** By the words of a column's header; the first that suits counts. */
const VALUE_LOOKS: readonly (ValueLook & { words: RegExp })[] = [
  { words: /تأخیر|تاخیر|روز/, icon: 'calendarClock', tone: 'accent' },
  { words: /اعتبار/, icon: 'coins', tone: 'info' },
  { words: /مانده.*بستانکار|بستانکار.*مانده/, icon: 'wallet', tone: 'success' },
  { words: /مانده/, icon: 'wallet', tone: 'danger' },
  { words: /بدهکار/, icon: 'arrowUp', tone: 'danger' },
  { words: /بستانکار/, icon: 'arrowDown', tone: 'success' },
];

/**
 * Order matters: a header with both مانده and بستانکار must meet its own entry before the plain
 * مانده, which would colour it as danger.
 */
export const valueLookOf = (header: string): ValueLook =>
  VALUE_LOOKS.find(({ words }) => words.test(header)) ?? { icon: 'wallet', tone: 'neutral' };

export type SummaryCardItem = {
  key: 'count' | 'debtor' | 'creditor' | 'activeCredit' | 'net';
  label: string;
  value: string;
  unit?: string;
  money: AmountView | null;
  note: string;
};

/**
 * Key, field of the summary, label and note. `as const` keeps the field names literal, so
 * `summary[field]` is type-checked.
 */
const AMOUNT_ITEMS = [
  ['debtor', 'debtorTotalStr', 'جمع بدهکار', 'مجموع مانده‌های بدهکار'],
  ['creditor', 'creditorTotalStr', 'جمع بستانکار', 'مجموع مانده‌های بستانکار'],
  ['activeCredit', 'activeCreditTotalStr', 'جمع اعتبار فعال', 'اعتبار تخصیص‌یافته به مشتریان'],
  ['net', 'netBalanceStr', 'مانده خالص', 'مثبت: بدهکار، منفی: بستانکار'],
] as const;

export const summaryCardsOf = (summary: CustomerCardListSummary): SummaryCardItem[] => [
  {
    key: 'count',
    label: 'تعداد طرف حساب',
    value: toPersianDigits(summary.counterpartyCount),
    money: null,
    note: 'با فیلترهای فعلی',
  },
  ...AMOUNT_ITEMS.map(([key, field, label, note]) => {
    // When no amount view comes back, the card shows `MISSING` and has no unit.
    const money = amountViewOf(summary[field]);
    return { key, label, value: money?.value ?? MISSING, unit: money?.unit, money, note };
  }),
];
