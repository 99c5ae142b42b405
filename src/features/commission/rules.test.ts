/*
 * Checks the wording, number formats, grouping and month arithmetic of the commission feature
 * without rendering a screen. Lines are sent through the same normalizers as server replies, and
 * the rules are then applied to the result, so a change in either can make a test here fail.
 */
import { ApiError } from '@/core/http/envelope';
import { normalizeLine, normalizeMyCommission } from './api';
import { formatDecimal, formatMetric, formatStepResult, metricLookup } from './metrics';
import { previousShamsiYearMonth, shamsiMonthRange } from './months';
import type { CommissionLineReply } from './records';
import {
  commissionSections,
  isNotSalesperson,
  memberSalesText,
  nextTierText,
  periodText,
  pooledPairs,
  poolShareText,
} from './rules';

/**
 * Normalizing fills in the lists that a reply leaves out, so rules that read `variables` also work
 * on a line made without them.
 */
const lineOf = (fields: Partial<CommissionLineReply> & Record<string, unknown> = {}) =>
  normalizeLine({ planName: '', fromDateStr: '', toDateStr: '', ...fields });

test('each line stands in the section of its kind, and live pool lines in none', () => {
  const ofKinds = (...kinds: (number | undefined)[]) => kinds.map((kind) => lineOf({ kind }));
  // The live pool line (3) vanishes while the locked one stays, and the line without a kind lands
  // beside kind 1 in `sales`.
  const sections = commissionSections(
    normalizeMyCommission({ live: { lines: ofKinds(undefined, 1, 2, 3) }, locked: ofKinds(3, 2) }),
  );
  const kindsIn = Object.entries(sections).map(([name, lines]) => [name, lines.map(({ kind }) => kind)]);
  expect(Object.fromEntries(kindsIn)).toEqual({
    sales: [undefined, 1],
    locked: [3],
    supervisorLive: [2],
    supervisorLocked: [2],
  });
  expect(normalizeMyCommission(null)).toEqual({ live: null, locked: [], lockedTotal: 0 });
});

test.each([
  [1234.5, '۱٬۲۳۴٫۵'],
  [2, '۲'],
  [0.126, '۰٫۱۳'],
  [0.125, '۰٫۱۳'],
  // Stored as a little less than it reads.
  [1.005, '۱'],
  [-1234.5, '-۱٬۲۳۴٫۵'],
  [-0.004, '۰'],
  [null, '—'],
])('writes the decimal %p', (value, text) => expect(formatDecimal(value)).toBe(text));

// SharePercent already holds hundredths, so 60 isn't multiplied even though its unit means a
// ratio. The unit of Bonus is spelled with an Arabic yeh and is recognised as money only after
// normalizing; money also loses its fraction, so 1234.5 reads ۱٬۲۳۵.
test.each([
  ['SharePercent', 60, 'نسبت', '۶۰٪'],
  ['CommissionRate', 0.025, null, '۲٫۵٪'],
  ['Achievement', 0.82, 'نسبت', '۸۲٪'],
  ['NetSales', 820_000_000, 'ریال', '۸۲۰٬۰۰۰٬۰۰۰'],
  ['Bonus', 1234.5, 'ريال', '۱٬۲۳۵'],
  ['Days', 12.5, null, '۱۲٫۵'],
  ['NetSales', null, 'ریال', '—'],
])('writes the metric %s of %p %s', (code, value, unit, text) =>
  expect(formatMetric(code, value, unit)).toBe(text),
);

test('large results of steps are amounts', () => {
  // The limit is 1000 by absolute value: 999.5 keeps its fraction, 1000.4 drops it.
  expect([1000.4, -1000, 999.5, null].map(formatStepResult)).toEqual(['۱٬۰۰۰', '-۱٬۰۰۰', '۹۹۹٫۵', '—']);
});

test('metrics go by their code where the catalogue has no name', () => {
  // B is listed without a title and C isn't listed at all; both fall back to the code.
  const { titleOf, unitOf } = metricLookup([{ code: 'A', title: 'نرخِ' }, { code: 'B' }]);
  expect(['A', 'B', 'C'].map(titleOf)).toEqual(['نرخ', 'B', 'C']);
  expect(unitOf('C')).toBeNull();
});

test('a sentence names what is missing, and falls away when all is', () => {
  expect(nextTierText(lineOf({ amountToNextTierStr: '۵' }))).toBe(
    '۵ ریال فروش دیگر به این مشتری تا رسیدن به پله —',
  );
  expect(nextTierText(lineOf())).toBeUndefined();
  expect(periodText(null, null)).toBe('—');
  expect(periodText('۱۴۰۵/۰۱/۰۱', null)).toBe('۱۴۰۵/۰۱/۰۱ تا —');

  // A collected sum of 0 is a known figure and is written as ۰, while the absent share and net
  // sales get the placeholder.
  const pool = lineOf({ kind: 3, variables: { PoolAmount: 8_000_000, MemberCollected: 0 } });
  expect(poolShareText(pool, true)).toBe('سهم شما —٪ از استخر ۸٬۰۰۰٬۰۰۰ ریال');
  expect(memberSalesText(pool, false)).toBe('فروش عضو — · وصول عضو ۰ ریال');
  // The first line has the figures but the wrong kind, the second the right kind but no figures.
  for (const line of [{ ...pool, kind: 2 }, lineOf({ kind: 3 })]) {
    expect([poolShareText(line), memberSalesText(line)]).toEqual([undefined, undefined]);
  }
});

test('a pool line shows the columns that the reply describes, but for its amount', () => {
  // The amount column is recognised whatever its letter case, and the column with an empty field
  // gives no pair.
  const columns = ['CommissionStr', 'target', 'toDateStr', 'other', ''];
  const meta = columns.map((field) => ({ field, headerName: `(${field})` }));
  expect(pooledPairs(lineOf({ target: 4_800_000, toDateStr: '1405/09/30' }), meta)).toEqual([
    { field: 'target', label: '(target)', value: '۴٬۸۰۰٬۰۰۰' },
    { field: 'toDateStr', label: '(toDateStr)', value: '۱۴۰۵/۰۹/۳۰' },
    { field: 'other', label: '(other)', value: '—' },
  ]);
});

test('months keep to the Jalali calendar', () => {
  // Date counts months from 0, so this is 3 April 2024, in the first month of 1403; the month
  // before lies in the previous year.
  expect(previousShamsiYearMonth(new Date(2024, 3, 3))).toEqual({ year: 1402, month: 12 });
  expect(shamsiMonthRange({ year: 1403, month: 12 })).toEqual({
    fromDate: '2025-02-19T00:00:00',
    toDate: '2025-03-20T00:00:00',
  });
});

test('no active salesperson is told by the message, however it is written', () => {
  const isTold = (message: string) => isNotSalesperson(new ApiError('server', message));
  // The hamza mark and the double space would both break a plain text search for the phrase.
  expect(isTold('شما فروشندهٔ  فعال نيستید')).toBe(true);
  expect(isTold('فروشنده یافت نشد')).toBe(false);
});
