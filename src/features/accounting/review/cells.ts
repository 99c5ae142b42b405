import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { MISSING } from '@/design/format/money';
import type { Tone } from '@/design/theme';
import { columnText, type FlatColumn, flattenMeta, type TableRow } from '@/frame/tables/columns';
import type { DetailListRow, DocumentTurnoverRow, ReviewColumn } from './records';

/** Each amount with the sum that the server gives of it. The running balance has none. */
const SUM_FIELD_OF: Readonly<Record<string, string | null>> = {
  debitStr: 'sumDebitStr',
  creditStr: 'sumCreditStr',
  remDebitStr: 'sumRemDebitStr',
  remCreditStr: 'sumRemCreditStr',
  runningBalance_ScopedStr: null,
};
export const isAmountField = (field: string) => field in SUM_FIELD_OF;

/** What a party is to the business. */
export const RECORD_TYPE_OPTIONS = [
  { value: 'Personnel', label: 'پرسنل' },
  { value: 'Vendor', label: 'تامین‌کننده' },
  { value: 'CustomerPrivate', label: 'مشتری حقیقی' },
  { value: 'CustomerLegal', label: 'مشتری حقوقی' },
] as const;
const CUSTOMER_ROLES: readonly unknown[] = ['CustomerPrivate', 'CustomerLegal'];

export const TEMPORARY_DOCUMENT_STATE = '95de3612-f748-414e-bdc6-89db9a3b9b75';
export const APPROVED_DOCUMENT_STATE = 'd5b91cf4-2be8-4dde-b106-27ceb10e3e66';

/** A customer is told by the place too. */
export function detailTitleOf({ recordType, detailName, city, province }: DetailListRow): string {
  if (!CUSTOMER_ROLES.includes(recordType)) return (detailName ?? '').trim();
  return [detailName, city, province].filter(Boolean).join(' | ');
}

const recordTypeLabel = (recordType: string | null | undefined): string =>
  RECORD_TYPE_OPTIONS.find(({ value }) => value === recordType)?.label ?? (recordType || 'سایر');

const activeLabelOf = (value: unknown) => (value === true || value === 'true' ? 'فعال' : 'غیرفعال');

export function documentStateToneOf(state: string | null | undefined): Tone {
  switch (state?.toLowerCase()) {
    case undefined:
    case '':
      return 'neutral';
    case TEMPORARY_DOCUMENT_STATE:
      return 'warning';
    case APPROVED_DOCUMENT_STATE:
      return 'info';
    default:
      return 'success';
  }
}

/** The server writes a negative amount in parentheses, or with a minus at either end. */
export function amountValueOf(value: unknown): number {
  if (typeof value === 'number') return value;
  const text = toLatinDigits(String(value ?? '')).trim();
  const size = Number(text.replace(/[^\d.]/g, '')) || 0;
  return size && /^[(-]|-$/.test(text) ? -size : size;
}

/** The text of a cell on the cards and in the files. */
export function cellText(row: TableRow, column: FlatColumn): string {
  const value = row[column.field];
  switch (column.field) {
    case 'recordType':
      return recordTypeLabel((row as DetailListRow).recordType);
    case 'isActive':
      return activeLabelOf(value);
    case 'detailName':
      return detailTitleOf(row as DetailListRow) || MISSING;
    default:
      if (!isAmountField(column.field)) return toPersianDigits(columnText(row, column));
      return value === undefined || value === null || value === '' ? MISSING : toPersianDigits(String(value));
  }
}

export type TotalLine = { field: string; label: string; value: string };

export function totalsOf(header: TableRow | null | undefined, columns: readonly FlatColumn[]): TotalLine[] {
  return columns.flatMap(({ field, header: name }) => {
    const sum = header?.[SUM_FIELD_OF[field] ?? ''];
    if (sum === undefined || sum === null || sum === '') return [];
    return [{ field, label: `جمع ${name}`, value: String(sum) }];
  });
}

/** They hold no data of the row. */
const CONTROLS = ['action', 'actions', 'checkbox'] as const;

const columnsBut = (meta: readonly ReviewColumn[], fields: readonly string[]) =>
  flattenMeta(meta).filter(({ field }) => !fields.includes(field));

/** What the rows of a file hold: all there is, whatever is on screen. */
export const fileColumnsOf = (meta: readonly ReviewColumn[], ...without: string[]) =>
  columnsBut(meta, [...CONTROLS, ...without]);

/** What a card lists, besides the fields that it shows in a place of their own. */
export const cardColumnsOf = (
  meta: readonly ReviewColumn[],
  isFull: boolean,
  shownApart: readonly string[],
) =>
  columnsBut(
    meta.filter(({ inSummary }) => isFull || inSummary !== false),
    [...CONTROLS, 'rowNumber', ...shownApart],
  );

/** What the lines of one document have in common, from the document down to the account. */
export const MERGED_FIELDS = [
  'tempRegNumberStr',
  'regNumberStr',
  'regDate',
  'description',
  'documentTypeDesc',
  'documentStateDesc',
  'grandParentAccountCode',
  'grandParentAccountName',
  'parentAccountCode',
  'parentAccountName',
  'accountCode',
] as const;

/** How many of these fields each line repeats from the line before. */
export const repeatedDepthsOf = (rows: readonly DocumentTurnoverRow[]): number[] =>
  rows.map((row, place) => {
    const previous = rows[place - 1];
    if (!previous?.documentId || previous.documentId !== row.documentId) return 0;
    const changed = MERGED_FIELDS.findIndex((field) => row[field] !== previous[field]);
    return changed < 0 ? MERGED_FIELDS.length : changed;
  });
