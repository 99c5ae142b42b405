/*
 * Pins down how server data becomes what the cardex shows: products in each mode, the match
 * between modes, date presets, and the wording of times and quantities. The item helper builds one
 * bought item per supplier, whose fields a test can override.
 */
import type { PurchasedItem } from './records';
import {
  amountText,
  matchProductAcrossModes,
  presetDates,
  presetOf,
  timeText,
  toProductOptions,
} from './rules';

const item = (id: string, supplier: string, fields: Partial<PurchasedItem> = {}): PurchasedItem => ({
  buyerOwnerMarketSourceBaseItemId: id,
  purchaseOwnerMarketSourceBaseItemId: `${id}-${supplier}`,
  partNumber: 'ab-1',
  baseItemName: 'كليد',
  sourceName: `برند ${id}`,
  sellerName: supplier,
  ...fields,
});

test('an item of several suppliers is one product, or one for each of them', () => {
  // Item a comes from two suppliers, the second time with a line of its own; the third has an
  // empty business id.
  const items = [item('a', 's1'), item('a', 's2', { display: 'با نام خودش' }), item('', 's3')];
  const labels = (mode: 'aggregate' | 'supplier') =>
    toProductOptions(items, mode).map(({ value, label, sellerName }) => [value, label, sellerName]);
  // Both suppliers of a fold into one product without a seller, and the item with the empty id
  // drops out. By supplier all three stay, and a display text takes the place of the composed
  // label.
  expect(labels('aggregate')).toEqual([['a', 'ab-1 / كليد / برند a', '']]);
  expect(labels('supplier')).toEqual([
    ['a-s1', 'ab-1 / كليد / برند a', 's1'],
    ['a-s2', 'با نام خودش', 's2'],
    ['-s3', 'ab-1 / كليد / برند ', 's3'],
  ]);
});

test.each<[string, Partial<Parameters<typeof matchProductAcrossModes>[0]>, string | undefined]>([
  ['the same item, not the same name of another brand', { itemId: 'b' }, 'b-s'],
  ['no other item in the place of one that is missing', { itemId: 'z' }, undefined],
  ['by number and name where no item is named', { itemId: '' }, 'a-s'],
  ['by number alone', { itemId: '', baseItemName: '' }, 'a-s'],
  ['nothing without number and name', { itemId: '', partNumber: ' ', baseItemName: '' }, undefined],
])('a product goes along to the other mode: %s', (_, wanted, found) => {
  // Items a and b share number and name, so only the id can tell them apart. Item c has no number,
  // which a blank wanted number must not match.
  const options = toProductOptions(
    [item('a', 's'), item('b', 's'), item('c', 's', { partNumber: '' })],
    'supplier',
  );
  // The wanted number is in capitals and the name uses other forms of its letters, so a match
  // shows that both are evened out first. An id that is given rules out the search by name: 'z'
  // finds nothing although number and name would fit a.
  expect(
    matchProductAcrossModes({ itemId: '', partNumber: 'AB-1', baseItemName: 'کلید', ...wanted }, options)
      ?.value,
  ).toBe(found);
});

test('dates chosen by hand count as the preset that they equal', () => {
  // The hour must not matter: from 1 March 2024 at 17:00, thirty days back is 31 January at
  // midnight, counted over a February of 29 days.
  const today = new Date(2024, 2, 1, 17);
  expect(presetDates('days30', today)).toEqual({ from: new Date(2024, 0, 31), to: new Date(2024, 2, 1) });
  expect(presetOf({ from: new Date(2023, 11, 2), to: new Date(2024, 2, 1) }, today)).toBe('days90');
  expect(presetOf({ from: null, to: null }, today)).toBe('all');
  expect(presetOf({ from: new Date(2023, 11, 2), to: null }, today)).toBeNull();
});

test('the server words a quantity; without its words the number is written out', () => {
  const quantities = [
    { quantity: 1, quantityStr: '2 عدد' },
    { quantity: -1234567.25 },
    { quantity: 0 },
    null,
  ];
  // The server's '2 عدد' wins over the number 1. Zero is a quantity and is written out, while null
  // becomes a dash.
  expect(quantities.map(amountText)).toEqual(['۲ عدد', '-۱٬۲۳۴٬۵۶۷٫۲۵', '۰', '—']);
  expect(['08:05', '8:05', '08:05:00', null].map(timeText)).toEqual(['۰۸:۰۵', '', '', '']);
});
