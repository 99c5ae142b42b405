/*
 * Pins the texts and edge cases of the dashboard figures: changes that are missing, zero or nearly
 * zero, rates without sales, and sales without a known seller.
 */
import { changeView, collectionRate, debtorRisk, kpiChange, sellerName, shareOf } from './figures';

test.each([
  [11.2, undefined, '▲ ۱۱٫۲٪ افزایش'],
  [-2.1, undefined, '▼ ۲٫۱٪ کاهش'],
  [0.6, 'points', '▲ ۰٫۶ واحد درصد افزایش'],
  [0.04, undefined, '▲ ۰٪ افزایش'],
  [0, undefined, 'بدون تغییر'],
  [null, undefined, 'جدید'],
] as const)('a change of %s in %s reads %s', (change, mode, text) => {
  expect(changeView(change, true, mode)?.text).toBe(text);
});

test('nothing is compared without a period before', () => {
  // An absent previous period gives no view at all, while an empty object already counts as one.
  expect(kpiChange({ current: {}, saleAmountChangePercent: 25 }, 25)).toBeUndefined();
  expect(kpiChange({ previous: {} }, 25)?.direction).toBe('up');
});

test('rates, shares and risks', () => {
  // 610 of 820 is 74.39 percent and becomes 74.4; zero sales give null, a missing collected sum
  // counts as zero.
  expect([collectionRate(610, 820), collectionRate(610, 0), collectionRate(null, 5)]).toEqual([
    74.4,
    null,
    0,
  ]);
  expect([shareOf(5, 0), shareOf(1, 4)]).toEqual([0, 25]);
  expect([0.5, 60, 61].map((days) => debtorRisk(days).label)).toEqual(['پایین', 'متوسط', 'بالا']);
});

test('sales without a known seller', () => {
  const nobody = '00000000-0000-0000-0000-000000000000';
  expect([sellerName('مینا', nobody), sellerName('', 's'), sellerName('مینا', 's')]).toEqual([
    'نامشخص',
    'نامشخص',
    'مینا',
  ]);
});
