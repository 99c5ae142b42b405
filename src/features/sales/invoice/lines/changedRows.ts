import { toPersianDigits } from '@/core/text/digits';
import type { InvoiceLine } from '../records';

/** The rows that are no more as the user saw them, in words; null when there are none. */
export function changedRowsOf(
  lines: readonly InvoiceLine[],
  seen: readonly InvoiceLine[],
  standOf: (line: InvoiceLine) => unknown = ({ qty }) => qty ?? 0,
): string | null {
  const textOf = (line: InvoiceLine) => JSON.stringify(standOf(line));
  const known = new Map(seen.map((line) => [line.orderDetailId, textOf(line)]));
  const changed = lines.filter((line) => known.get(line.orderDetailId) !== textOf(line));
  if (!changed.length && lines.length === seen.length) return null;
  const rows = changed.map(({ rowNumber }) => toPersianDigits(rowNumber ?? 0)).join('، ');
  return rows ? `ردیف ${rows}` : 'ردیف‌ها';
}
