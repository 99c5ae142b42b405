import type { BasketLine } from './records';
import { galleryCommit, isSalePolicyLine, linePricing } from './rules';

describe('one quantity change of an item', () => {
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

test.each([
  [{ priceStr: '۱۲٬۰۰۰' }, false],
  [{ priceStr: 'توافقی' }, true],
  [{ priceStr: '12', hasDisplayColor: true }, true],
  [{}, true],
])('tells a price set by the sale policy: %j', (line, isPolicy) =>
  expect(isSalePolicyLine(line)).toBe(isPolicy),
);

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
