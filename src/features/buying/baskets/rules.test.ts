/*
 * Checks when a line has no price of its own to show, and how its unit prices follow from the
 * figures.
 */
import { isSalePolicyLine, linePricing } from './rules';

test.each([
  [{ priceStr: '۱۲٬۰۰۰' }, false],
  [{ priceStr: 'توافقی' }, true],
  [{ priceStr: '12', hasDisplayColor: true }, true],
  [{}, true],
])('tells a price set by the sale policy: %j', (line, isPolicy) =>
  expect(isSalePolicyLine(line)).toBe(isPolicy),
);

// With a quantity, the net unit price is the total spread over it: 2500 / 3 rounds to 833. Without
// one, it is 1000 - 200 = 800.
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
