import { searchOptions, searchTextsOf } from '@/design/pickers/searchOptions';
import type { ConfirmedOrderRow } from '../records';

/** Stands between the texts of a row, and in no query: a word lies within one of them. */
const BORDER = '\u0000';

const searchTextOf = ({ poNo, ownerBusinessName, purchaseNo }: ConfirmedOrderRow) =>
  [poNo, ownerBusinessName, purchaseNo].join(BORDER);

/** Worth calling ahead: it takes longer than a search. */
export const prepareSearch = (rows: readonly ConfirmedOrderRow[]) => searchTextsOf(rows, searchTextOf);

/** The rows whose order number, customer or purchase request hold each word of the query. */
export const searchSales = (rows: readonly ConfirmedOrderRow[], query: string): ConfirmedOrderRow[] =>
  searchOptions(rows, query, searchTextOf, rows.length).items;
