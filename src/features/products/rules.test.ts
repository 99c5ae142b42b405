/*
 * Checks the rules behind the product screens with fixed inputs, without drawing or sending
 * anything: typed numbers, the list's request, stock and profit, the pricing form, log entries and
 * amounts in words. The two error texts below repeat those of rules.ts, so a new wording there, or
 * another number of decimals, has to be made here too.
 */
import {
  activeFilterCount,
  EMPTY_FILTERS,
  effectiveSort,
  filterModelFor,
  itemRequest,
  nextPageOf,
  type ProductListQuery,
  priceRangeErrors,
  priceViewRequest,
} from './list/request';
import { amountInWords } from './pricing/amountInWords';
import { priceLogEntryOf } from './pricing/PriceLogCard';
import {
  lossWarning,
  marginsView,
  type PricingForm,
  priceChangeText,
  readPricing,
  timesThousand,
} from './pricing/rules';
import type { PriceViewItem } from './records';
import { parseNumberInput, profitView, stockStatus } from './rules';

const NOT_A_NUMBER = 'فقط عدد وارد کنید.';
const TOO_MANY_DECIMALS = 'حداکثر 3 رقم اعشار مجاز است.';

// Persian digits, grouping marks, blanks and a direction mark are accepted, and both '/' and '٫'
// stand for the decimal point. '5.' passes, so a number that is still being typed shows no error,
// but '.5' lacks the leading digit.
test.each([
  ['۱۲٬۵۰۰', { value: 12_500 }],
  ['\u200f1,250,000 ', { value: 1_250_000 }],
  ['12/5', { value: 12.5 }],
  ['۱۲٫۵', { value: 12.5 }],
  ['5.', { value: 5 }],
  [' ', { value: null }],
  ['12.3456', { value: null, error: TOO_MANY_DECIMALS }],
  ['-5', { value: null, error: NOT_A_NUMBER }],
  ['.5', { value: null, error: NOT_A_NUMBER }],
  ['1.2.3', { value: null, error: NOT_A_NUMBER }],
])('a typed %j is read as %j', (text, result) => expect(parseNumberInput(text)).toEqual(result));

describe('the list is asked for', () => {
  const query: ProductListQuery = { kind: 'goods', search: null, sort: 'code', filters: EMPTY_FILTERS };

  test('without a grid request in its usual order, and with one in any other', () => {
    expect(priceViewRequest(query, 2)).not.toHaveProperty('agGridRequest');
    expect(itemRequest('service', 's-1')).toMatchObject({ omsbiId: 's-1', pageSize: 1, pageNumber: 1 });
    // With 20 rows a page, page 3 starts at (3 − 1) × 20 = 40 and ends before 60.
    expect(priceViewRequest({ ...query, sort: 'name' }, 3).agGridRequest).toMatchObject({
      startRow: 40,
      endRow: 60,
      sortModel: [{ colId: 'itemDesc', sort: 'asc' }],
    });
  });

  test('without what services lack', () => {
    const filters = { ...EMPTY_FILTERS, stock: 'inStock', brand: 'الف', belowCost: true } as const;
    // The same three filters count for goods and vanish for a service, whose sort by stock also
    // falls back to the code.
    expect(activeFilterCount(filters, 'goods')).toBe(3);
    expect(filterModelFor(filters, 'service')).toEqual({});
    expect([effectiveSort('stockDesc', 'service'), effectiveSort('stockDesc', 'goods')]).toEqual([
      'code',
      'stockDesc',
    ]);
  });

  // A bound that can't be read gets an error and is left out, while the other one still filters. A
  // reversed range keeps both bounds as typed and only gains an error.
  test.each([
    ['100', '۱۰۰', { type: 'inRange', filter: 100, filterTo: 100 }, {}],
    ['', '100', { type: 'lessThanOrEqual', filter: 100 }, {}],
    ['100', 'x', { type: 'greaterThanOrEqual', filter: 100 }, { maxPrice: NOT_A_NUMBER }],
    [
      '500',
      '100',
      { type: 'inRange', filter: 500, filterTo: 100 },
      { maxPrice: 'حداکثر قیمت باید از حداقل بیشتر باشد.' },
    ],
  ])('with prices from %j to %j', (minPrice, maxPrice, filter, errors) => {
    const filters = { ...EMPTY_FILTERS, minPrice, maxPrice };
    expect(filterModelFor(filters, 'goods')).toEqual({ salePrice: { filterType: 'number', ...filter } });
    expect(priceRangeErrors(filters)).toEqual(errors);
  });

  test('up to its last page or an empty one', () => {
    const page = { list: [{}], totalRecords: 57, totalPages: 3 };
    // The second argument is the number of pages loaded. After 2 of 3 comes page 3, after 3 of 3
    // nothing, and an empty page ends the list even if totalPages promises more.
    expect([nextPageOf(page, 2), nextPageOf(page, 3), nextPageOf({ ...page, list: [] }, 1)]).toEqual([
      3,
      undefined,
      undefined,
    ]);
  });
});

test('the stock of goods and the profit on a known cost', () => {
  // Missing amounts count as 0, so an item without any is out of stock, while one with 5 in
  // transit is on its way.
  expect(stockStatus({ stock: 0, inTransitQty: 5 }, 'goods')).toEqual({ label: 'در راه', tone: 'warning' });
  expect(stockStatus({}, 'goods')?.tone).toBe('danger');
  expect(stockStatus({ stock: 3 }, 'service')).toBeNull();
  // Without a known cost there is nothing to show, even if the service gives a profit.
  expect(profitView({ prc: null, profit: 1 })).toBeNull();
  expect(profitView({ prc: 100, profit: 0 })?.isZero).toBe(true);
  expect(profitView({ prc: 100, profit: -0.125, changeType: 'negative' })).toMatchObject({
    text: '-۱۲٫۵٪',
    tone: 'danger',
  });
});

describe('a price change', () => {
  // The price has five decimals, more than may be typed, to show that a value already stored is
  // still accepted when it comes back unchanged.
  const ITEM: PriceViewItem = { itemNumber: 'i', salePrice: 1000.12345, mrq: 2, showPrice: 'shown' };

  // Each row holds what is typed, the values read and the errors. The 17-digit price lies above
  // 2^53, where a number can no longer hold every integer, so it is refused rather than rounded.
  // Of the emptied fields only batchSize gives no error, as the item has none to begin with.
  test.each<[string, Partial<PricingForm>, object, object]>([
    ['nothing', {}, {}, {}],
    ['another field alone', { cartonQty: '۲۴' }, { cartonQty: 24 }, {}],
    ['the display price alone', { displayPrice: null }, { displayPrice: null }, {}],
    ['a first value that none could type', { salePrice: '1000.12345' }, { salePrice: 1000.12345 }, {}],
    ['three decimals', { salePrice: '1250000.125' }, { salePrice: 1_250_000.125 }, {}],
    ['no lost digits', { salePrice: '12345678901234567' }, {}, { salePrice: expect.any(String) }],
    ['four decimals', { salePrice: '1250000.1255' }, {}, { salePrice: TOO_MANY_DECIMALS }],
    [
      'emptied fields',
      { salePrice: '', mrq: '', batchSize: ' ' },
      {},
      { salePrice: 'قیمت فروش را وارد کنید.', mrq: 'مقدار را وارد کنید.' },
    ],
  ])('reads %s', (_, typed, values, errors) =>
    expect(readPricing(ITEM, typed, 'goods')).toEqual({ errors, values }),
  );

  // The unreadable mrq causes no error, since the quantities of a service aren't looked at.
  test('of a service has no quantities', () =>
    expect(readPricing(ITEM, { salePrice: '5', mrq: 'x' }, 'service')).toEqual({
      errors: {},
      values: { salePrice: 5 },
    }));

  test('tells what it means', () => {
    const costs = { averagePrice: { prc: 1000 }, lastPrice: { prc: 800 } };
    // 900 is 10% below the average of 1000 and 12.5% above the last cost of 800. One loss among
    // the two is enough for isLoss.
    expect(marginsView(900, costs)).toEqual({
      text: 'زیان ۱۰٪ نسبت به میانگین خرید · سود ۱۲٫۵٪ نسبت به آخرین خرید',
      isLoss: true,
    });
    // A cost of 0 is left out, as no percentage can be taken of it.
    expect(marginsView(1000, { averagePrice: { prc: 1000 }, lastPrice: { prc: 0 } })).toEqual({
      text: 'سود ۰٪ نسبت به میانگین خرید',
      isLoss: false,
    });
    expect(lossWarning(900, 1000)).toContain('(۱٬۰۰۰ ریال)');
    // Selling at exactly the cost is no loss.
    expect(lossWarning(1000, 1000)).toBeNull();
    expect(priceChangeText(900, 1000)).toBe('کاهش: ۱۰۰ ریال · نسبت به قیمت فعلی: ۱۰٪');
    expect(priceChangeText(900, 0)).toBeNull();
  });

  test('times a thousand keeps to the decimals that a price may have', () => {
    // Plain multiplication would give 1004.9999999999999 for 1.005, and 1e21 would be written with
    // an exponent.
    expect([1.005, 0.0015, 1e18].map(timesThousand)).toEqual(['1005', '1.5', `1${'0'.repeat(21)}`]);
  });

  test('in the log shows its direction, and other changes the price alone', () => {
    const row = { salePrice: 900, prevSalePrice: 1000, salePriceChangePercent: -10, insertDateStr: 'd' };
    // The flag decides and not the two prices: the same row with salePriceChanged false shows no
    // arrow, badge or earlier price.
    expect(priceLogEntryOf({ ...row, salePriceChanged: true }, 0)).toMatchObject({
      title: '۱٬۰۰۰ ← ۹۰۰ ریال',
      badge: { label: '▼ ۱۰٪', tone: 'danger' },
      date: 'd',
      time: undefined,
    });
    expect(priceLogEntryOf({ ...row, salePriceChanged: false }, 0)).toMatchObject({
      title: '۹۰۰ ریال',
      badge: undefined,
      tone: 'neutral',
    });
  });
});

// Fractions are rounded first, so 0.4 becomes zero and 12.5 thirteen. An amount as large as 1e18
// gives an empty text, just like null.
test.each([
  [0.4, 'صفر ریال'],
  [12.5, 'سیزده ریال'],
  [1000, 'هزار ریال'],
  [1001, 'هزار و یک ریال'],
  [101_000, 'صد و یک هزار ریال'],
  [-2500, 'منفی دو هزار و پانصد ریال'],
  [1_250_000, 'یک میلیون و دویست و پنجاه هزار ریال'],
  [1e12, 'یک هزار میلیارد ریال'],
  [1e18, ''],
  [null, ''],
])('%p in words', (amount, words) => expect(amountInWords(amount)).toBe(words));
