/*
 * Checks the arithmetic of order units on plain numbers: which unit an item is ordered in, the
 * smallest order, and how steps, snapping and warnings follow from the two.
 */
import {
  type ItemPack,
  minOrderQtyOf,
  orderQtyError,
  orderUnitOf,
  packSummary,
  snapOrderQty,
  stepOrderQty,
} from './orderUnits';

// The larger of pack and carton wins, and a tie goes to the carton. A minimum of 10 in packs of 4
// becomes 12, though the summary still says 10. A carton of 1.5 is rounded down to 1 but stays a
// carton.
test.each<[ItemPack, string, number, number, string]>([
  [{}, 'piece', 1, 1, ''],
  [{ batchSize: 12, cartonQty: 48 }, 'carton', 48, 48, 'در بسته ۱۲ | در کارتن ۴۸'],
  [{ batchSize: 12, cartonQty: 12 }, 'carton', 12, 12, 'در بسته ۱۲ | در کارتن ۱۲'],
  [{ batchSize: 50, cartonQty: 24 }, 'pack', 50, 50, 'در بسته ۵۰ | در کارتن ۲۴'],
  [{ batchSize: 4, mrq: 10 }, 'pack', 4, 12, 'در بسته ۴ | حداقل سفارش ۱۰'],
  [{ mrq: 5 }, 'piece', 1, 5, 'حداقل سفارش ۵'],
  [{ cartonQty: 1.5, mrq: 1 }, 'carton', 1, 1, 'در کارتن ۱'],
])('%j is ordered by the %s', (pack, kind, size, minimum, summary) => {
  expect(orderUnitOf(pack)).toEqual({ kind, size });
  expect(minOrderQtyOf(pack)).toBe(minimum);
  expect(packSummary(pack)).toBe(summary);
  // One step up from nothing and down again.
  expect(stepOrderQty(0, 1, pack)).toBe(minimum);
  // A step that would land under the minimum goes to 0: from 12 in packs of 4 it would be 8, below
  // 12.
  expect(stepOrderQty(minimum, -1, pack)).toBe(0);
});

test('brings a typed quantity back onto whole units', () => {
  const pack = { batchSize: 12 };
  expect([stepOrderQty(13, 1, pack), stepOrderQty(13, -1, pack), snapOrderQty(13, pack)]).toEqual([
    36, 12, 24,
  ]);
  expect([stepOrderQty(24, 1, pack), snapOrderQty(-1, pack), snapOrderQty(1, pack)]).toEqual([36, 0, 12]);
});

test('warns of a quantity that cannot be ordered', () => {
  expect(orderQtyError(13, { batchSize: 12, cartonQty: 48 })).toBe('تعداد باید مضربی از ۴۸ (یک کارتن) باشد');
  // 8 is whole packs of 4, so only the minimum is left to complain of.
  expect(orderQtyError(8, { batchSize: 4, mrq: 10 })).toBe('حداقل سفارش ۱۰ عدد است');
  expect(orderQtyError(1.5, {})).toBe('تعداد باید مضربی از ۱ (یک عدد) باشد');
  expect([orderQtyError(12, { batchSize: 4, mrq: 10 }), orderQtyError(0, { mrq: 5 })]).toEqual([null, null]);
});
