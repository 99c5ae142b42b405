/*
 * Pins down the pure rules for quantities, prices, filters, categories and brand cards with small
 * tables of input and expected result. Nothing is mocked, since the functions under test work on
 * their arguments alone. Shared helpers build a query, a line, a category or a card from the few
 * fields that a case is about.
 */
import type { BasketLine, BrandCard, FacetCategory } from './records';
import {
  brandChoicesOf,
  EMPTY_LINE_QUERY,
  galleryCommit,
  htmlToText,
  isSalePolicyLine,
  type LineQuery,
  linePricing,
  lineQueryCount,
  lineQueryParams,
  parseQty,
  searchItemMatches,
  topMostCategories,
  usesIndex,
  usesOf,
  validBrandCards,
  vehicleChoices,
  vehicleOptions,
  vehiclesFrom,
  withRial,
} from './rules';

/**
 * Starts from the empty query, so a case names only the filters it sets.
 */
const query = (patch: Partial<LineQuery>): LineQuery => ({ ...EMPTY_LINE_QUERY, ...patch });

// Signs and decimal points are dropped like separators, which is why -5 reads as 5 and 1.5 as 15.
// Four hundred nines exceed what a number can hold and become null instead of infinity.
test.each([
  ['۱۲', 12],
  ['-5', 5],
  ['1.5', 15],
  ['abc', null],
  ['', null],
  ['9'.repeat(400), null],
])('reads the typed quantity %s as %s', (text, qty) => expect(parseQty(text)).toBe(qty));

test('writes the currency once', () => {
  expect(withRial('1,000')).toBe('1,000 ریال');
  expect(withRial('1,000 ریال ')).toBe('1,000 ریال');
});

describe('one quantity change of an item', () => {
  // Leaving `current` out means the basket has no line for the item; passing null means there is a
  // line without a quantity. The two lead to an add and to an update.
  const commit = (qty: number, current?: number | null, keepZero = false) => {
    const line: BasketLine = { orderDetailId: 'line', msbiId: 'item', qty: current };
    return galleryCommit('item', qty, new Map(current === undefined ? [] : [['item', line]]), keepZero);
  };

  test.each([
    ['no line and no quantity', commit(0), null],
    ['no line', commit(2), { kind: 'add', marketSourceBaseItemId: 'item', qty: 2 }],
    ['down to nothing', commit(0, 3), { kind: 'remove', orderDetailId: 'line' }],
    ['down to nothing, kept', commit(0, 3, true), { kind: 'update', orderDetailId: 'line', qty: 0 }],
    ['nothing already, kept', commit(0, 0, true), null],
    ['the same quantity', commit(3, 3), null],
    ['a line without a quantity', commit(2, null), { kind: 'update', orderDetailId: 'line', qty: 2 }],
  ])('%s', (_, result, expected) => expect(result).toEqual(expected));
});

test('sends the filled filters of the lines only', () => {
  // A direction without a sort field is not sent.
  expect(lineQueryParams(query({ sortDir: 'desc' }))).toEqual({});
  const filled = query({
    partNumber: ' 12 ',
    producer: '  ',
    ranges: { price: { from: '۱٬۰۰۰' }, qty: { from: 'abc' }, netAmount: { to: '5' } },
    hasQty: true,
    vehicleIds: ['a,b', 'c'],
    sortField: 'price',
  });
  // The blank producer and the bound without digits disappear, and the Persian digits with their
  // separator arrive as plain 1000.
  expect(lineQueryParams(filled)).toEqual({
    partNumber: '12',
    priceFrom: '1000',
    netAmountTo: '5',
    hasQty: 'true',
    vehicleIds: 'a,b,c',
    sortField: 'price',
    sortDir: 'asc',
  });
  // The five are the part number, the price range, the net amount range, the quantity switch and
  // the vehicles; the sort is not counted.
  expect(lineQueryCount(filled)).toBe(5);
  expect(lineQueryCount(query({ sortField: 'price' }))).toBe(0);
});

test('holds search results to the same filter', () => {
  const item = { itemPartNumber: 'AB-12', display: 'Pump', salePrice: 500, vehicleIds: ['b'] };
  // Case and outer spaces do not matter, and one id out of a joined group is enough to match the
  // item's vehicle.
  expect(searchItemMatches(item, query({ partNumber: ' ab ', vehicleIds: ['a,b'] }))).toBe(true);
  expect(searchItemMatches(item, query({ producer: 'x' }))).toBe(false);
  expect(searchItemMatches(item, query({ vehicleIds: ['c'] }))).toBe(false);
  expect(searchItemMatches(item, query({ ranges: { price: { to: '499' } } }))).toBe(false);
  // An item without a price fails any price bound, even the lowest.
  expect(searchItemMatches({ display: 'Pump' }, query({ ranges: { price: { from: '1' } } }))).toBe(false);
});

test.each([
  [{ priceStr: '۱۲٬۰۰۰' }, false],
  [{ priceStr: 'توافقی' }, true],
  [{ priceStr: '12', hasDisplayColor: true }, true],
  [{}, true],
])('tells a price set by the sale policy: %j', (line, isPolicy) =>
  expect(isSalePolicyLine(line)).toBe(isPolicy),
);

// The net unit price is 1000 - 200 = 800 without a quantity, and 2500 / 3 rounded to 833 with one.
// Under the sale policy the percentage is hidden although 5 was passed in.
test.each([
  ['policy', { price: 10 }, { policy: true, percent: 5, total: 7 }, [null, null, null]],
  [
    'no quantity',
    { price: 1000, qty: 0, campaignUnitDiscount: 200 },
    { policy: false, percent: 20, total: 0 },
    [1000, 20, 800],
  ],
  ['quantity', { price: 1000, qty: 3 }, { policy: false, percent: 10, total: 2500 }, [1000, 10, 833]],
  ['no discount', { price: 1000, qty: 3 }, { policy: false, percent: 0, total: 3000 }, [1000, null, 1000]],
])('prices a line: %s', (_, line, figures, [unit, percent, unitNet]) => {
  expect(linePricing(line, figures)).toEqual({ unit, percent, unitNet, total: figures.total });
});

describe('uses of an item', () => {
  const node = (id: string, title: string, ...children: FacetCategory[]) => ({ id, title, children });
  // Two roots, of which only the one with the vehicles title is indexed, even with spaces around
  // it. `model` and `twin` share a title on purpose.
  const index = usesIndex([
    node('other', 'لوازم', node('x', 'x')),
    node(
      'root',
      ' خودروهای سبک ',
      node('makers', 'سازندگان', node('maker', 'ی', node('model', 'پ'), node('twin', 'پ'))),
      node('places', 'محل مصرف', node('engine', 'موتور')),
    ),
  ]);

  test('keeps the deepest categories and one of each title', () => {
    // `x` lies under the other root and `makers` is a heading, so both are passed over. `maker` is
    // dropped as the parent of two listed ids, and `twin` wins over `model` because it comes first
    // in the list.
    expect(usesOf(['maker', 'twin', 'model', 'engine', 'x', 'makers'], index)).toEqual({
      vehicles: [{ id: 'twin', title: 'پ' }],
      places: [{ id: 'engine', title: 'موتور' }],
    });
    expect(usesOf(null, index)).toEqual({ vehicles: [], places: [] });
  });

  test('joins the vehicles of one title', () => {
    // The choices are sorted by the Persian alphabet, whereas `vehicleOptions` below keeps the
    // order of its input.
    expect(vehicleChoices(index)).toEqual([
      { value: 'model,twin', label: 'پ' },
      { value: 'maker', label: 'ی' },
    ]);
    const vehicles = [
      { id: '1', title: 'ی' },
      { id: '2', title: 'پ' },
    ];
    expect(vehicleOptions(vehicles).map(({ label }) => label)).toEqual(['ی', 'پ']);
  });

  test('a selected category hides those below it', () => {
    const tree = [node('a', 'a', node('b', 'b')), node('c', 'c', node('d', 'd'))];
    // `b` is covered by `a`, while `d` stays because its parent `c` is not selected.
    expect(topMostCategories(tree, new Set(['a', 'b', 'd']))).toEqual(['a', 'd']);
  });
});

test('brand cards count when they name one market source at most', () => {
  const card = (patch: Partial<BrandCard>): BrandCard => ({
    kind: 'brand',
    key: 'k',
    logoPath: '/l',
    ...patch,
  });
  const cards = [
    card({ marketSourceIds: ['a', 'b'] }),
    card({ kind: 'source', key: ' ' }),
    card({ key: 'twice', marketSourceIds: ['a', ' a '], sourceIds: ['s'] }),
    card({ key: 'plain', logoPath: null }),
    card({ kind: 'others', key: 'others', sourceIds: ['s'] }),
  ];
  // The first card names two sources and the second a blank one. In `twice` the two ids are equal
  // once trimmed, so it counts as naming one.
  expect(validBrandCards(cards).map(({ key }) => key)).toEqual(['twice', 'plain', 'others']);
  // `plain` is valid but has no logo, so it gives no choice. `twice` loses its `sourceIds` because
  // its market source takes their place.
  expect(brandChoicesOf({ ownerNetworkId: 'store', cards })).toEqual([
    {
      key: 'twice',
      title: '',
      logoPath: '/l',
      sourceIds: [],
      galleryOthersOnly: false,
      marketSourceIds: ['a'],
    },
    {
      key: 'others',
      title: '',
      logoPath: '/l',
      sourceIds: ['s'],
      galleryOthersOnly: true,
      marketSourceIds: [],
    },
  ]);
});

// Five breaks in a row shrink to one blank line, and a doubly escaped sign is decoded by one level
// only.
test.each([
  ['<p>a</p><p class="x">b</p>', 'a\nb'],
  ['<ul><li>a</li><li>b</li></ul>', '• a\n• b'],
  ['a<br><br/>< BR /><br><br>b', 'a\n\nb'],
  ['1&nbsp;&lt;&nbsp;2 &amp;lt;', '1 < 2 &lt;'],
  [null, ''],
])('turns %j into plain text', (html, text) => expect(htmlToText(html)).toBe(text));

test('reads vehicles from what may be anything', () => {
  // An object with numeric keys is not an array and gives nothing; in the list below, the numeric
  // id is dropped and not converted.
  expect(vehiclesFrom({ 0: { id: 'a', title: 'b' } })).toEqual([]);
  expect(vehiclesFrom([null, { id: 1, title: 'b' }, { id: 'a', title: 'b' }])).toEqual([
    { id: 'a', title: 'b' },
  ]);
});
