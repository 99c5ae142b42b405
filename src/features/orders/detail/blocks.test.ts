/*
 * Checks the block builders and the choice of columns on plain data, without rendering. The first
 * two tests share ITEMS, whose three items differ in what they lack: the second has an empty name
 * and its own price text, the third a numeric id and neither a price nor a row number.
 */
import type { OrderItems } from '../records';
import { attributionColumns, hasAttribution } from './attribution';
import { attributionBlocksOf, itemBlocksOf } from './blocks';

const ITEMS: OrderItems = {
  list: [
    { orderDetailId: 'd-0', rowNumber: 1, itemName: 'روغن', code: 'A-12', price: 1200, isNew: true },
    { orderDetailId: 'd-1', rowNumber: 2, itemName: '', code: 'B-7', price: 5, priceStr: '5 دلار' },
    { orderDetailId: 3, itemName: 'بی‌شناسه', code: '' },
  ],
  meta: [
    { field: 'itemName', headerName: 'شرح' },
    { field: 'code', headerName: 'کد' },
    { field: 'price', headerName: 'فی' },
    { field: 'isNew' },
  ],
};

// The number 1200 is formatted, but the second price shows priceStr instead of the bare 5. An
// absent value and an empty one both read as a dash.
test('an item is named by the first column, and prefers the texts of the server', () => {
  expect(
    itemBlocksOf(ITEMS, '').map(({ title, facts }) => [title, ...facts.map(([, value]) => value)]),
  ).toEqual([
    ['روغن', 'A-۱۲', '۱٬۲۰۰', 'بله'],
    ['—', 'B-۷', '۵ دلار', '—'],
    ['بی‌شناسه', '—', '—', '—'],
  ]);
  // Words of a search may match different columns, and Persian digits find the Latin ones in
  // 'A-12'. All words must match the same item: 'روغن' and 'b' each occur, but in two items.
  expect(itemBlocksOf(ITEMS, 'روغن ۱۲')).toHaveLength(1);
  expect(itemBlocksOf(ITEMS, 'روغن b')).toEqual([]);
});

// The credit for 'gone' has no item and the third item has no string id, so neither gives a block.
// Source 9 is not in SOURCE_TONE, hence the undefined tone. With an empty meta the default columns
// apply.
test('every credit of an item has a block, and an item without any says so', () => {
  const credits = [
    { orderDetailId: 'd-0', salespersonName: 'سارا', sharePercentStr: '60', attributionSource: 4 },
    { orderDetailId: 'gone', salespersonName: 'نیما', sharePercentStr: '100' },
    { orderDetailId: 'd-0', salespersonName: '', sharePercentStr: '40', attributionSource: 9 },
  ];
  const blocks = attributionBlocksOf(ITEMS, { attribution: { credits }, meta: [] });
  expect(
    blocks.map(({ key, title, badge, facts }) => [key, title, badge?.tone, ...facts.map(([, v]) => v)]),
  ).toEqual([
    ['d-0-0', '۱ · روغن', 'warning', 'سارا', '۶۰٪'],
    ['d-0-1', '۱ · روغن', undefined, 'نامشخص', '۴۰٪'],
    ['d-1', '۲ · —', undefined, 'نامشخص', '—'],
  ]);
});

// A column inside a group carries the group's name in its label, and the unknown 'other' is
// dropped.
test('the columns of the attribution are those of the server that are known', () => {
  expect(
    attributionColumns([
      { headerName: 'فروش', children: [{ field: 'share', headerName: 'سهم' }, { field: 'other' }] },
    ]),
  ).toEqual([{ field: 'share', label: 'فروش · سهم' }]);
  expect(attributionColumns([{ field: 'other' }])).toEqual([]);
  expect(attributionColumns(null)).toHaveLength(5);
  expect([
    hasAttribution('sale', 'IN-1'),
    hasAttribution('sale', ''),
    hasAttribution('purchase', 'IN-1'),
  ]).toEqual([true, false, false]);
});
