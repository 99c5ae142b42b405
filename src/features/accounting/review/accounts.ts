import { toLatinDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { searchTextsOf } from '@/design/pickers/searchOptions';
import { amountValueOf } from './cells';
import type { AccountListRow } from './records';

export const ACCOUNT_SORTS = [
  { value: 'code', label: 'کد حساب' },
  { value: 'name', label: 'نام حساب' },
  { value: 'debit', label: 'بدهکار' },
  { value: 'credit', label: 'بستانکار' },
  { value: 'remDebit', label: 'مانده بدهکار' },
  { value: 'remCredit', label: 'مانده بستانکار' },
] as const;
export type AccountSort = (typeof ACCOUNT_SORTS)[number]['value'];

const byCode = new Intl.Collator('en', { numeric: true }).compare;
const byName = new Intl.Collator('fa').compare;

/** Each value is read once, not at every comparison. */
function sortBy<Key>(
  rows: readonly AccountListRow[],
  keyOf: (row: AccountListRow) => Key,
  compare: (a: Key, b: Key) => number,
): AccountListRow[] {
  return rows
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ row }) => row);
}

/** Amounts go from the largest down. */
function sortAccounts(rows: readonly AccountListRow[], sort: AccountSort): AccountListRow[] {
  switch (sort) {
    case 'code':
      return sortBy(rows, ({ accountCode }) => toLatinDigits(String(accountCode ?? '')), byCode);
    case 'name':
      return sortBy(rows, ({ accountName }) => accountName ?? '', byName);
    default:
      return sortBy(
        rows,
        (row) => amountValueOf(row[`${sort}Str`]),
        (a, b) => b - a,
      );
  }
}

const searchTextOf = ({ accountCode, accountName }: AccountListRow) =>
  `${accountCode ?? ''} ${accountName ?? ''}`;

/** The order of a list is worked out once, not at every key of a search. */
const lastOrders = new WeakMap<readonly AccountListRow[], { sort: AccountSort; ordered: AccountListRow[] }>();

/** The accounts whose code and name hold the search as one piece, in order. */
export function arrangeAccounts(
  rows: readonly AccountListRow[],
  search: string,
  sort: AccountSort,
): readonly AccountListRow[] {
  const last = lastOrders.get(rows);
  const ordered = last?.sort === sort ? last.ordered : sortAccounts(rows, sort);
  lastOrders.set(rows, { sort, ordered });

  const wanted = normalizeSearchText(search);
  if (!wanted) return ordered;
  const texts = searchTextsOf(ordered, searchTextOf);
  return ordered.filter((_, place) => texts[place]?.includes(wanted));
}
