/*
 * Pins down how inventory rows are searched and filtered, how typed bounds are read and how
 * quantities are shown. The cases lean on Persian and Arabic spellings, missing values and exact
 * limits.
 */
import type { InventoryReportRow } from './records';
import {
  activeInventoryFilterCount,
  filterInventoryRows,
  formatQuantity,
  NO_FILTERS,
  parseQuantityBound,
  type StockFilters,
} from './rules';

/**
 * Row a has Arabic letter forms and a brand with a trailing space, and row c has nothing but its
 * key, so it shows what happens to missing values.
 */
const ROWS: InventoryReportRow[] = [
  { rowKey: 'a', partNumber: 'ABC-120', baseItemName: 'كليد برق', sourceName: 'بوش ', invQty: 10 },
  { rowKey: 'b', partNumber: 'X', baseItemName: 'لنت 12', sellerName: 'پخش', invQty: 12.5, blockQty: 0 },
  { rowKey: 'c' },
];

// The last column joins the keys of the rows found, so "abc" is all of them and an empty one is
// none. A brand typed as a search finds nothing, and a bound that is no number, like "ده", narrows
// nothing.
test.each<[string, Partial<StockFilters>, string]>([
  ['', {}, 'abc'],
  ['۱۲۰ کلید', {}, 'a'],
  ['بوش', {}, ''],
  ['', { sourceNames: ['بوش'] }, 'a'],
  ['', { sellerNames: ['پخش', 'دیگر'] }, 'b'],
  ['', { minQuantity: '۱۰', maxQuantity: '10' }, 'a'],
  ['', { minQuantity: '۱۲٫۵' }, 'b'],
  ['', { minQuantity: '۱٬۰۰۰' }, ''],
  ['', { minQuantity: 'ده' }, 'abc'],
  ['', { quantityField: 'blockQty', maxQuantity: '0' }, 'b'],
])('the search "%s" with %j finds "%s"', (search, filters, found) => {
  const rows = filterInventoryRows(ROWS, search, { ...NO_FILTERS, ...filters });
  expect(rows.map(({ rowKey }) => rowKey).join('')).toBe(found);
});

test('only a bound that can be read counts as a filter', () => {
  expect(['', '-', '1.2.3', '0x1f', '-5', '1,000'].map(parseQuantityBound)).toEqual([
    null,
    null,
    null,
    null,
    -5,
    1000,
  ]);
  const count = (filters: Partial<StockFilters>) => activeInventoryFilterCount({ ...NO_FILTERS, ...filters });
  // Neither the year nor the choice of quantity counts by itself, and the bound cannot be read.
  expect(count({ minQuantity: 'الف', quantityField: 'blockQty', fiscalYearId: 'y' })).toBe(0);
  // Four: suppliers apart, in stock, brands, and quantity. Two brands count once, and so do two
  // bounds.
  expect(
    count({
      withoutSource: false,
      onlyInStock: true,
      sourceNames: ['a', 'b'],
      minQuantity: '1',
      maxQuantity: '2',
    }),
  ).toBe(4);
});

test('stock is shown with three decimals at most', () => {
  // A tiny negative rounds to a zero without a sign, and a missing quantity becomes a dash.
  expect([5000, 12.3456, -0.0001, -1234.5, undefined].map(formatQuantity)).toEqual([
    '۵٬۰۰۰',
    '۱۲٫۳۴۶',
    '۰',
    '-۱٬۲۳۴٫۵',
    '—',
  ]);
});
