/*
 * Pins down the plain functions behind the follow-up report: the request built from filters, the
 * search among groups, the share of each age and the penalty rate as text.
 */
import type { FollowupRow } from './records';
import {
  agingSlicesOf,
  followupRequestOf,
  formatPenaltyRate,
  INITIAL_FILTERS,
  rowsMatchingLabel,
} from './rules';

test('what is asked for', () => {
  const initial = {
    groupBy: 'customer',
    isSeller: true,
    kind: null,
    detailId: null,
    onlyOverdue: false,
    overdueAmountsOnly: false,
  };
  expect(followupRequestOf(INITIAL_FILTERS)).toEqual(initial);
  // The number of the first kind is 0, which is not the same as none.
  expect(followupRequestOf({ groupBy: 'city', kind: 'nesiyeh', onlyOverdue: true })).toEqual({
    ...initial,
    groupBy: 'city',
    kind: 0,
    onlyOverdue: true,
    overdueAmountsOnly: true,
  });
});

/**
 * The last row has neither a name nor a code, so it can be found only by the fallback name.
 */
const ROWS: FollowupRow[] = [
  { groupBy: 'customer', groupLabel: 'فروشگاه کیان 12', detailCode: 1001 },
  { groupBy: 'customer', groupLabel: 'شرکت یکتا', detailCode: 1234 },
  { groupBy: 'customer', groupLabel: '' },
];

// The number ۱۲ matches the first row by name and the second by its code 1234. Once a word stands
// before the number, codes are no longer searched, so یکتا 1234 finds nothing.
test.each([
  ['  ', [0, 1, 2]],
  ['۱۲', [0, 1]],
  ['كيان', [0]],
  ['کیان ۱۲', [0]],
  ['کیان  ۱۲', []],
  ['کیان فروشگاه', []],
  ['یکتا 1234', []],
  ['نامشخص', [2]],
])('the search for "%s"', (search, places) => {
  expect(rowsMatchingLabel(ROWS, search)).toEqual(places.map((place) => ROWS[place]));
});

test('what is owed too little neither shows nor shrinks the other ages', () => {
  const sharesOf = (row: Partial<FollowupRow>) =>
    agingSlicesOf({ groupBy: 'city', ...row }).map(({ share }) => share);
  // The -50 counts as 0, so the total is 300 + 100 = 400 and the shares are 300 / 400 and 100 /
  // 400.
  expect(sharesOf({ notDueAmount: 300, week2Amount: -50, bucket60Plus: 100 })).toEqual([
    0.75, 0, 0, 0, 0, 0, 0.25,
  ]);
  expect(sharesOf({ notDueAmount: 0, week1Amount: -5 })).toEqual([0, 0, 0, 0, 0, 0, 0]);
});

test('the penalty rate keeps its decimals, and says when there is none', () => {
  expect([1.25, 3, 0, null, undefined].map(formatPenaltyRate)).toEqual(['۱٫۲۵٪', '۳٪', '۰٪', '—', '—']);
});
