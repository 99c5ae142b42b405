/*
 * Checks the pure rules of the report without rendering: reading amounts, choosing and ordering
 * buckets, and naming figures. The last cases pass the fixture's reply through readReport, so the
 * mock used by the screen tests is held to the same shape.
 */
import { cashFlowFixtures } from '@/fixtures/cashFlow';
import { readReport } from '../reply';
import type { CashFlowBucket, CashFlowSummary } from './records';
import {
  cardAmountOf,
  chartCashFlowRows,
  fieldLabelOf,
  isPayableGross,
  payableLabelOf,
  visibleCashFlowRows,
} from './rules';

// The sign may trail, be a true minus or follow an invisible direction mark. Two points, as in
// 1.250.000, make no valid number and so give 0, as do words, an empty text and null.
test.each([
  ['۱٬۲۵۰٬۰۰۰-', -1_250_000],
  ['−۱٬۲۵۰٬۰۰۰', -1_250_000],
  ['\u200e-1,250,000', -1_250_000],
  ['\u2066-۱۲۳\u2069', -123],
  ['1250000.00', 1_250_000],
  ['۱۲۵۰۰۰۰٫۰۰', 1_250_000],
  ['1.250.000', 0],
  ['نامشخص', 0],
  ['', 0],
  [null, 0],
])('reads %s in the summary as %s', (text, amount) =>
  expect(cardAmountOf({ finalBalanceWithPastStr: text }, 'finalBalanceWithPastStr')).toBe(amount),
);

/**
 * An empty month by default; each test states only the fields it is about.
 */
const bucket = (bucketKey: string, more: Partial<CashFlowBucket>): CashFlowBucket => ({
  bucketKey,
  bucketLabel: bucketKey,
  sortOrder: 0,
  isPast: false,
  isBeyondWindow: false,
  receivableAmount: 0,
  payableAmount: 0,
  netAmount: 0,
  cumulativeWithPast: 0,
  cumulativeFutureOnly: 0,
  payableIsGross: false,
  ...more,
});

test('buckets come in their order; an empty one is left out only beyond the window', () => {
  const beyond = bucket('beyond', { sortOrder: 2, isBeyondWindow: true });
  // Deliberately out of order. The past bucket keeps the default order of 0 and is as empty as the
  // others, yet it stays.
  const rows = [beyond, bucket('month', { sortOrder: 1 }), bucket('past', { isPast: true })];
  const keysOf = (shown: readonly CashFlowBucket[]) => shown.map(({ bucketKey }) => bucketKey);
  expect(keysOf(visibleCashFlowRows(rows))).toEqual(['past', 'month']);
  expect(keysOf(chartCashFlowRows(rows, true))).toEqual(['month']);
  // A single amount other than zero is enough to keep the bucket, even with a net of 0.
  expect(keysOf(visibleCashFlowRows([{ ...beyond, payableAmount: 1 }]))).toEqual(['beyond']);
});

test('figures go by the names of the service, but gross payables by their own', () => {
  const columns = [
    { field: 'netAmountStr', headerName: ' ' },
    { field: 'payableAmountStr', headerName: ' دیون ' },
  ];
  // A blank header counts as none, so the app's own label is used. A field unknown to both lists
  // comes back as its raw name.
  expect(fieldLabelOf(columns, 'netAmountStr')).toBe('خالص');
  expect(fieldLabelOf(columns, 'other')).toBe('other');
  expect(payableLabelOf(columns, isPayableGross([], false))).toBe('دیون');
  // One gross bucket outweighs a summary that says false.
  expect(payableLabelOf(columns, isPayableGross([bucket('b', { payableIsGross: true })], false))).toBe(
    'بدهی (تعهد)',
  );
});

test.each([
  [undefined, 12],
  [100, 60],
  [-3, 1],
])('the mock report for %s months has %s', async (months, count) => {
  const reply = await cashFlowFixtures()[0]?.reply({ months }, '');
  const { header, rows } = readReport<CashFlowSummary, CashFlowBucket>(reply);
  // Besides the months there is one row for the past and one for what lies beyond; 100 months are
  // cut to 60 and -3 raised to 1.
  expect(rows).toHaveLength(count + 2);
  expect(header?.monthCount).toBe(count);
  // The labels and totals below hold for the default window only.
  if (count !== 12) return;
  expect([rows[1]?.bucketLabel, rows[12]?.bucketLabel]).toEqual(['آبان ۱۴۰۵', 'مهر ۱۴۰۶']);
  expect(cardAmountOf(header, 'finalBalanceWithPastStr')).toBe(1_110_000_000);
  expect(cardAmountOf(header, 'finalBalanceFutureOnlyStr')).toBe(230_000_000);
});
