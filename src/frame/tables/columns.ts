import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { formatJalaliDateTime, type ServerDateValue } from '@/design/format/dates';
import { formatMoney, MISSING } from '@/design/format/money';

/** How a server reply describes one column of its own table, or a group of them. */
export type ColumnMeta = {
  field?: string | null;
  headerName?: string | null;
  children?: readonly (ColumnMeta | null)[] | null;
};

export type FlatColumn = { field: string; header: string };
export type TableRow = Readonly<Record<string, unknown>>;

const GROUP_SEPARATOR = ' · ';
/** The server may send a text of its own beside a value, under the value's name and one of these. */
const TEXT_SUFFIXES = ['Str', 'str'] as const;
const AMOUNT_WORDS = ['مبلغ', 'ریال', 'بدهکار', 'بستانکار', 'کارمزد', 'جمع'] as const;
const DATE_START = /^(\d{4}-\d{2}-\d{2})(?:[T ](?=\d{2}:\d{2}))?/;

/** A column's header names the group that it lies in directly, and no group above that. */
export function flattenMeta(
  meta: readonly (ColumnMeta | null)[] | null | undefined,
  groupName?: string | null,
): FlatColumn[] {
  return (meta ?? []).flatMap((column) => {
    if (!column) return [];
    const { field, headerName, children } = column;
    if (children?.length) return flattenMeta(children, headerName);
    if (!field) return [];
    const header = headerName ?? field;
    return [{ field, header: groupName ? groupName + GROUP_SEPARATOR + header : header }];
  });
}

export function jalaliText(value: ServerDateValue): string {
  // The server writes some times after a blank.
  const { date, time } = formatJalaliDateTime(
    typeof value === 'string'
      ? value.replace(DATE_START, (start, day) => (start === day ? day : `${day}T`))
      : value,
  );
  return [date, time].filter(Boolean).join(' ');
}

export function displayValue(row: TableRow, field: string, formatNumber: (value: number) => string): string {
  const [first, second] = TEXT_SUFFIXES.map((suffix) => row[field + suffix]);
  const ownText = first ?? second;
  if (typeof ownText === 'string' && ownText) return ownText;

  const value = row[field];
  if (value === undefined || value === null || value === '') return MISSING;
  if (typeof value === 'number') return formatNumber(value);
  if (value === true || value === 'true') return 'بله';
  if (value === false || value === 'false') return 'خیر';
  if (typeof value !== 'string' || !DATE_START.test(value)) return String(value);
  return jalaliText(value);
}

export const amountText = (row: TableRow, field: string) => displayValue(row, field, formatMoney);
export const codeText = (row: TableRow, field: string) => displayValue(row, field, toPersianDigits);

export const isAmountHeader = (header: string) => AMOUNT_WORDS.some((word) => header.includes(word));

export const columnText = (row: TableRow, { field, header }: FlatColumn) =>
  isAmountHeader(header) ? amountText(row, field) : codeText(row, field);

/** The rows whose values hold every word of the search; what is searched is the values, not the shown texts. */
export function filterRowsBySearch<Row extends TableRow>(
  rows: readonly Row[],
  columns: readonly FlatColumn[],
  search: string,
): Row[] {
  const words = normalizeSearchText(search).split(' ').filter(Boolean);
  if (words.length === 0) return [...rows];
  return rows.filter((row) => {
    const text = normalizeSearchText(columns.map(({ field }) => String(row[field] ?? '')).join(' '));
    return words.every((word) => text.includes(word));
  });
}
