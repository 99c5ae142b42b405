import type { TableColumn, TableRow } from '../protocol/records';
import { isMissing, isNumericColumn, numberIn } from './cells';

export type TableSort = { key: string; direction: 'asc' | 'desc' } | null;

/** After a press on the header of a column. Numbers begin with the largest. */
export function nextSort(sort: TableSort, column: TableColumn): TableSort {
  const { key } = column;
  if (sort?.key !== key) return { key, direction: isNumericColumn(column) ? 'desc' : 'asc' };
  return sort.direction === 'desc' ? { key, direction: 'asc' } : null;
}

const { compare } = new Intl.Collator('fa');

/** Rows without a value stand last in both directions; numbers stand before texts. */
export function sortRows(rows: readonly TableRow[], sort: TableSort): readonly TableRow[] {
  if (!sort) return rows;
  const { key, direction } = sort;
  const factor = direction === 'asc' ? 1 : -1;
  const keyed = rows.map((row) => {
    const value = row[key];
    return { row, isMissing: isMissing(value), number: numberIn(value), text: String(value) };
  });
  keyed.sort((a, b) => {
    if (a.isMissing || b.isMissing) return Number(a.isMissing) - Number(b.isMissing);
    if (a.number !== null && b.number !== null) return factor * (a.number - b.number);
    if (a.number === null && b.number === null) return factor * compare(a.text, b.text);
    return factor * (a.number === null ? 1 : -1);
  });
  return keyed.map(({ row }) => row);
}
