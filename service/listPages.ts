/*
 * Rewrites the text filters of a list request with searchFormOf, does the same to the cells they
 * are compared with, and leaves the rest to the fixtures' paging.
 */
import { type ListRequest, listPageOf as pageOf } from '../src/fixtures/gridRequest';
import { searchFormOf } from './books/catalog';

/** As the fixtures page a list; a text is found whatever digits and letters either side is written in. */
export function listPageOf<Row extends object>(
  rows: readonly Row[],
  request: ListRequest,
  valueIn = (row: Row, column: string): unknown => row[column as keyof Row],
) {
  // The grid's part may be nested or lie bare in the request; both end up in one shape.
  const { pageNumber, pageSize, agGridRequest, ...bare } = request;
  const grid = agGridRequest ?? bare;
  const searched = new Set<string>();
  const filters = Object.entries(grid.filterModel ?? {}).map(([column, filter]) => {
    if (filter.filterType !== 'text') return [column, filter];
    searched.add(column);
    return [column, { ...filter, filter: filter.filter && searchFormOf(String(filter.filter)) }];
  });
  const folded = { ...grid, pageNumber, pageSize, filterModel: Object.fromEntries(filters) };
  // Only columns with a text filter are folded; other columns and values that aren't text pass
  // unchanged.
  return pageOf(rows, folded, (row, column) => {
    const value = valueIn(row, column);
    return searched.has(column) && typeof value === 'string' ? searchFormOf(value) : value;
  });
}
