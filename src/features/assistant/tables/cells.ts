import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { formatMoney, MISSING } from '@/design/format/money';
import { percentText } from '@/design/format/texts';
import { withOwnSigns } from '../cards/text/ownSigns';
import type { StructuredTableData, TableColumn } from '../protocol/records';

type ColumnKind = Pick<TableColumn, 'type'>;

const NUMERIC: readonly unknown[] = ['money', 'number', 'percent'];
export const isNumericColumn = ({ type }: ColumnKind) => NUMERIC.includes(type);

export const isMissing = (value: unknown) => value === undefined || value === null || value === '';

const MARKS = /[\u200c\u200e\u200f\u2066-\u2069]/g;
const ANY_UNIT = /\s*(?:ریال|[%٪])$/;
const UNITS: Readonly<Record<string, RegExp>> = { money: /\s*ریال$/, percent: /\s*[%٪]$/ };
const NO_UNIT = /$^/;
const NUMBER = /^-?(?:\d+|\d{1,3}(?:,\d{3})+)(?:\.\d+)?$/;

/** The number that a cell holds, also as a text like "۱۲٬۵۰۰ ریال"; null for all else, such as "۱۲ از ۲۰". */
export function numberIn(value: unknown, unit = ANY_UNIT): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value !== 'string') return null;
  const text = toLatinDigits(value)
    .replace(MARKS, '')
    .replace(/[٬،]/g, ',')
    .replace(/٫/g, '.')
    .replace(/−/g, '-')
    .trim()
    .replace(unit, '');
  return NUMBER.test(text) ? Number(text.replace(/,/g, '')) : null;
}

/** Finer than anything that is counted, and coarse enough to hide how fractions are stored. */
const DECIMALS = 6;

/** What a cell shows, in every view. Only percentages keep their fraction. */
export function formatCell({ type }: ColumnKind, value: unknown): string {
  if (isMissing(value)) return MISSING;
  const number = isNumericColumn({ type }) ? numberIn(value, UNITS[type ?? ''] ?? NO_UNIT) : null;
  if (number === null) return withOwnSigns(toPersianDigits(String(value)));
  return type === 'percent' ? percentText(number, DECIMALS) : formatMoney(number);
}

/** Of one column in the total row. */
export function totalCell(
  { total, total_label: label }: StructuredTableData,
  column: TableColumn,
  isFirst: boolean,
): string {
  if (isFirst) return label ?? '';
  return total && column.key in total ? formatCell(column, total[column.key]) : '';
}

const lengthOf = (value: unknown, { type }: TableColumn) =>
  String(
    ((type === 'money' || type === 'number') && typeof value === 'number' ? Math.round(value) : value) ?? '',
  ).length;

/** Wide enough for a text of that length, within reason. */
export const columnWidth = (length: number) => Math.min(260, Math.max(96, length * 9 + 24));

/** By the longest text of each column. */
export function columnWidths(table: StructuredTableData): number[] {
  return table.columns.map((column, index) => {
    let longest: unknown;
    let length = 0;
    // Only the longest is formatted: a long table would take too long.
    for (const { [column.key]: value } of table.rows) {
      const own = lengthOf(value, column);
      if (own > length) [longest, length] = [value, own];
    }
    const texts = [String(column.label), formatCell(column, longest), totalCell(table, column, index === 0)];
    return columnWidth(Math.max(...texts.map((text) => text.length)));
  });
}
