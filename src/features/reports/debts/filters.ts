/*
 * Turns the choices and texts of the debt filters into the values the list is asked with, and
 * counts how many restrict it. The inputs stay texts until advancedOf, flagOf and agingBucketOf
 * read them. In their results null means no restriction, while 0 is a real value, and the code
 * keeps the two apart.
 */
import { toLatinDigits } from '@/core/text/digits';
import { plainNumberText } from '@/core/text/numberText';
import { toServerDate } from '@/design/format/dates';
import { AGING_BUCKET_LABELS } from '../aging';
import type { AdvancedDebtFilters, DebtFilterInput, DebtSheetFilters } from './records';

/** The choice that lifts a restriction. */
export const ALL = 'all';

export const FLAG_CHOICES = [
  { value: ALL, label: 'همه', flag: null },
  { value: 'overdue', label: 'تاخیر', flag: -1 },
  { value: 'today', label: 'امروز', flag: 0 },
  { value: 'remaining', label: 'مانده', flag: 1 },
] as const;
export type FlagChoice = (typeof FLAG_CHOICES)[number]['value'];

/**
 * A bucket's value is its position in the labels as text, which agingBucketOf reads back, so the
 * order of the labels matters.
 */
export const AGING_CHOICES: readonly { value: string; label: string }[] = [
  { value: ALL, label: 'همه بازه‌ها' },
  ...AGING_BUCKET_LABELS.map((label, bucket) => ({ value: String(bucket), label })),
];

export const EMPTY_DRAFT: DebtFilterInput = {
  buyerDetailCode: '',
  description: '',
  salesInvoiceNo: '',
  amountFrom: '',
  amountTo: '',
  overdueFrom: '',
  overdueTo: '',
  dueFrom: null,
  dueTo: null,
};
/**
 * One shared object serves as the starting state and as the cleared one, so it must be copied for
 * a change and not written to.
 */
export const EMPTY_SHEET_FILTERS: DebtSheetFilters = { advanced: EMPTY_DRAFT, aging: ALL };

/**
 * Today's flag is 0, which ?? keeps; with || it would turn into null and lift the restriction.
 */
export const flagOf = (choice: string): number | null =>
  FLAG_CHOICES.find(({ value }) => value === choice)?.flag ?? null;

export const agingBucketOf = (choice: string): number | null => {
  // Looks the choice up among the known positions instead of converting it: '4' gives 4 if there
  // is such a bucket, while 'all' is not found and gives null.
  const bucket = AGING_BUCKET_LABELS.findIndex((_, index) => String(index) === choice);
  return bucket < 0 ? null : bucket;
};

/** A typed number; null when the text is none. */
export function numberOf(text: string): number | null {
  const clean = plainNumberText(text);
  // The pattern comes first because Number('') is 0, which would make an empty field a
  // restriction. "12", "-3", "12." and ".5" pass; a lone "." or "1e3" doesn't.
  return /^[-+]?(?:\d+\.?\d*|\.\d+)$/.test(clean) ? Number(clean) : null;
}

/** Fields that can't be read restrict nothing. */
export const advancedOf = (typed: DebtFilterInput): AdvancedDebtFilters => ({
  buyerDetailCode: numberOf(typed.buyerDetailCode),
  description: typed.description.trim() || null,
  salesInvoiceNo: toLatinDigits(typed.salesInvoiceNo).trim() || null,
  amountFrom: numberOf(typed.amountFrom),
  amountTo: numberOf(typed.amountTo),
  overdueFrom: numberOf(typed.overdueFrom),
  overdueTo: numberOf(typed.overdueTo),
  dueFrom: typed.dueFrom && toServerDate(typed.dueFrom),
  dueTo: typed.dueTo && toServerDate(typed.dueTo),
});

/** A range counts once, whichever of its ends are set. */
export function activeAdvancedCount(filters: AdvancedDebtFilters): number {
  const { buyerDetailCode, description, salesInvoiceNo } = filters;
  // Comparing with null lets 0 count: overdue from 0 is one restriction. Amounts from 500 to 900
  // add 1, since ?? takes the second end only when the first is missing.
  return [
    buyerDetailCode,
    description,
    salesInvoiceNo,
    filters.amountFrom ?? filters.amountTo,
    filters.overdueFrom ?? filters.overdueTo,
    filters.dueFrom ?? filters.dueTo,
  ].filter((value) => value !== null).length;
}
