/*
 * Checks how a list query becomes the body sent to the server, with a fixed clock so that the
 * dates hold on any day. The first two tables are two halves of one rule: a search ends up either
 * as a column filter or as free text. The later tests cover periods, the whole body, the filter
 * count and paging.
 */
import {
  activeFilterCount,
  EMPTY_FILTERS,
  filterModelFor,
  nextPageOf,
  type OrderListQuery,
  orderListRequest,
  rangeOf,
  searchFilterFor,
  searchTextFor,
} from './request';

const QUERY: OrderListQuery = {
  kind: 'sale',
  range: 'last7',
  search: null,
  sort: 'newest',
  filters: EMPTY_FILTERS,
};
/**
 * Months count from 0 here, so 9 is October.
 */
const NOW = new Date(2026, 9, 14, 18, 30);

test.each([
  ['in-12', 'invoiceNoStr', 'IN-12'],
  ['IN12', 'invoiceNoStr', 'IN12'],
  [' ۱۲۳۴ ', 'poNoStr', '1234'],
  ['so', 'poNoStr', 'SO'],
  ['po-7', 'poNoStr', 'PO-7'],
])('"%s" is searched for in %s alone', (search, column, filter) => {
  expect(searchFilterFor(search)).toEqual({ [column]: { filterType: 'text', type: 'contains', filter } });
  expect(searchTextFor(search)).toBeNull();
});

// "INA" fails because a letter follows the prefix, "-12" because it starts with a dash. The text
// keeps its Persian digits and Arabic letters; only its outer blanks go.
test.each([
  ['-12', '-12'],
  [' یدکی ۲۲ ', 'یدکی ۲۲'],
  ['INA', 'INA'],
  ['مهدي كريمي', 'مهدي كريمي'],
  ['', null],
])('"%s" is no number', (search, text) => {
  expect(searchFilterFor(search)).toBeNull();
  expect(searchTextFor(search)).toBe(text);
});

test('periods hold both their ends, and a month that is too short gives its last day', () => {
  expect(rangeOf('last7', NOW)).toEqual({ fromDate: '2026-10-08', toDate: '2026-10-14' });
  expect(rangeOf('last12m', NOW).fromDate).toBe('2025-10-14');
  // 31 Khordad 1405; Esfand 1404 has 29 days.
  expect(rangeOf('last3m', new Date(2026, 5, 21)).fromDate).toBe('2026-03-20');
});

test('a page is asked for with its window, order, filters and search', () => {
  const filters = { ...EMPTY_FILTERS, status: 'فاکتور' };
  expect(orderListRequest({ ...QUERY, search: 'in-1', sort: 'oldest', filters }, 3, NOW)).toEqual({
    fromDate: '2026-10-08',
    toDate: '2026-10-14',
    requestKind: 1,
    agGridRequest: {
      startRow: 40,
      endRow: 60,
      sortModel: [{ colId: 'insertDate', sort: 'asc' }],
      filterModel: {
        orderStateStr: { filterType: 'set', values: ['فاکتور'] },
        invoiceNoStr: { filterType: 'text', type: 'contains', filter: 'IN-1' },
      },
    },
    searchText: null,
  });
  // "newest" has no column, so no sort is sent.
  expect(orderListRequest(QUERY, 1).agGridRequest.sortModel).toEqual([]);
});

test('filters count once each, those of sales only for sales, and the status never', () => {
  const filters = {
    ...EMPTY_FILTERS,
    status: 'فاکتور',
    faceToFace: true,
    province: 'تهران',
    days: '2to5',
  } as const;
  expect(Object.keys(filterModelFor(filters, 'sale'))).toEqual([
    'orderStateStr',
    'isFaceToFace',
    'prev',
    'daysInCurrentState',
    'isOpen',
  ]);
  // Face to face, province and days make 3; the isOpen that comes with the days is left out.
  expect(activeFilterCount(filters, 'sale')).toBe(3);
  expect(activeFilterCount(filters, 'purchase')).toBe(1);
  // "closed" sends isOpen alone, so here it does count.
  expect(activeFilterCount({ ...EMPTY_FILTERS, days: 'closed' }, 'purchase')).toBe(1);
});

// Two pages cover 40 rows: a total of 40 is used up, 41 leaves one more. A short page of 19 ends
// the list whatever the total says.
test.each([
  [20, 40, undefined],
  [20, 41, 3],
  [19, 100, undefined],
])('after two pages, the last with %i rows of %i in all, comes page %s', (rows, totalRecords, next) => {
  const list = Array.from({ length: rows }, (_, i) => ({ orderHeaderId: String(i) }));
  expect(nextPageOf({ list, totalRecords }, 2)).toBe(next);
});
