/*
 * Pins how a typed line filter becomes request parameters, how its filters are counted, and how
 * the same filter judges search results.
 */
import {
  EMPTY_LINE_QUERY,
  type LineQuery,
  lineQueryCount,
  lineQueryParams,
  searchItemMatches,
} from './lineQuery';

const query = (patch: Partial<LineQuery>): LineQuery => ({ ...EMPTY_LINE_QUERY, ...patch });

test('sends the filled filters of the lines only', () => {
  expect(lineQueryParams(query({ sortDir: 'desc' }))).toEqual({});
  // A discount keeps its decimals and is widened outwards, 7.5 to 7 and 12.5 to 13; in an amount
  // of money the dot only groups, so `12.500` is 12500.
  const filled = query({
    partNumber: ' ۱۲ ',
    producer: '  ',
    ranges: {
      price: { from: '۱٬۰۰۰' },
      qty: { from: 'abc' },
      netAmount: { to: '12.500' },
      discount: { from: '۷٫۵', to: '12.5' },
    },
    hasQty: true,
    vehicleIds: ['a,b', 'c'],
    sortField: 'price',
  });
  expect(lineQueryParams(filled)).toEqual({
    partNumber: '۱۲',
    priceFrom: '1000',
    netAmountTo: '12500',
    discountFrom: '7',
    discountTo: '13',
    hasQty: 'true',
    vehicleIds: 'a,b,c',
    sortField: 'price',
    sortDir: 'asc',
  });
  // Part number, price, net amount, discount, `hasQty` and vehicles: two bounds of one range count
  // once, and `abc` not at all.
  expect(lineQueryCount(filled)).toBe(6);
  expect(lineQueryCount(query({ sortField: 'price' }))).toBe(0);
});

test('holds search results to the same filter', () => {
  const item = { itemPartNumber: 'AB-12', display: 'Pump', salePrice: 500, vehicleIds: ['b'] };
  expect(searchItemMatches(item, query({ partNumber: ' ab ', vehicleIds: ['a,b'] }))).toBe(true);
  expect(searchItemMatches(item, query({ producer: 'x' }))).toBe(false);
  expect(searchItemMatches(item, query({ vehicleIds: ['c'] }))).toBe(false);
  expect(searchItemMatches(item, query({ ranges: { price: { to: '499' } } }))).toBe(false);
  // An item without a price fails as soon as a price bound is set.
  expect(searchItemMatches({ display: 'Pump' }, query({ ranges: { price: { from: '1' } } }))).toBe(false);
});
