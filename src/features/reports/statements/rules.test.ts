/*
 * Pins down the pure rules behind the statement screen: building and counting filters, validating
 * date ranges, choosing totals and alerts, reading amounts, and wording the applied parameters and
 * refusals. The small builders day, formOf, compared and line fill in defaults, so a case spells
 * out only what matters to it. Nothing is rendered or requested here.
 */
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import { STATEMENT_LINE_TYPE, type StatementLine } from './records';
import {
  activeFilterCount,
  alertsOf,
  appliedTextOf,
  compareTextOf,
  DEFAULT_STATEMENT_FORM,
  numericValueOf,
  type StatementForm,
  statementGuidanceOf,
  statementRequestOf,
  totalLinesOf,
  validateStatementRange,
} from './rules';

/**
 * The text carries no zone, so it is parsed as local time, the same basis on which the rules cut
 * days.
 */
const day = (text: string, hour = 0) => new Date(`${text}T${String(hour).padStart(2, '0')}:00:00`);
const formOf = (part: Partial<StatementForm>) => ({ ...DEFAULT_STATEMENT_FORM, ...part });
const YEAR: FiscalYear = {
  fiscalYearId: 1,
  startFiscalDate: '2026-03-21T00:00:00',
  finishFiscalDate: '2027-03-20T00:00:00',
};

// Dates stay in the form when the comparison is switched off, so the request must equal that of an
// untouched form.
test('a comparison that is switched off is neither sent nor counted', () => {
  const dates = { compareFromDate: day('2026-04-01'), compareToDate: day('2026-05-01') };
  expect(statementRequestOf(formOf(dates))).toEqual(statementRequestOf(DEFAULT_STATEMENT_FORM));
  expect(activeFilterCount(formOf(dates))).toBe(0);

  // The end date is set at 23:00 to show that the hour is dropped: it is sent as
  // 2026-06-01T00:00:00.
  const form = formOf({ ...dates, withCompare: true, isBalanced: false, toDate: day('2026-06-01', 23) });
  expect(statementRequestOf(form, true)).toEqual({
    fiscalYearId: null,
    fromDate: null,
    toDate: '2026-06-01T00:00:00',
    compareFromDate: '2026-04-01T00:00:00',
    compareToDate: '2026-05-01T00:00:00',
    isBalanced: false,
    includeHiddenLines: true,
  });
  // One for the period, although only its end is set, one for isBalanced being off and one for the
  // comparison.
  expect(activeFilterCount(form)).toBe(3);
});

/**
 * Switches the comparison on with the given ends; null leaves an end open, which is an error for a
 * comparison but not for the period.
 */
const compared = (from: string | null, to: string | null) =>
  formOf({ withCompare: true, compareFromDate: from ? day(from) : null, compareToDate: to ? day(to) : null });

// Each row holds a name, the form, the fiscal year and the expected pair of period and comparison
// errors. An undefined first entry means that only the comparison is wrong, and an empty array
// that nothing is.
test.each<[string, StatementForm, FiscalYear | null, (string | undefined)[]]>([
  [
    'one day, whatever the times',
    formOf({ fromDate: day('2026-05-01', 9), toDate: day('2026-05-01') }),
    YEAR,
    [],
  ],
  [
    'both ranges wrong',
    { ...compared(null, '2026-05-01'), fromDate: day('2026-05-02'), toDate: day('2026-05-01') },
    YEAR,
    ['تاریخ پایان نباید پیش از تاریخ شروع باشد.', 'برای بازه مقایسه هر دو تاریخ لازم است.'],
  ],
  [
    'reversed and outside the year',
    compared('2025-05-02', '2025-05-01'),
    YEAR,
    [undefined, 'تاریخ پایان مقایسه نباید پیش از تاریخ شروع آن باشد.'],
  ],
  ['up to the last day of the year', compared('2026-03-21', '2027-03-20'), YEAR, []],
  [
    'a day beyond the year',
    compared('2026-03-21', '2027-03-21'),
    YEAR,
    [undefined, 'بازه مقایسه باید داخل همان سال مالی باشد.'],
  ],
  ['no known year', compared('2020-01-01', '2027-03-21'), null, []],
])('ranges: %s', (_, form, year, [period, compare]) => {
  // Keys are added only for expected messages, so a valid form has to yield an empty object.
  expect(validateStatementRange(form, year)).toEqual({
    ...(period && { period }),
    ...(compare && { compare }),
  });
});

/**
 * By default a line that qualifies as a total: a formula at indent 0 with an amount. Cases
 * override just the property that should disqualify it.
 */
const line = (lineCode: string, part: Partial<StatementLine> = {}): StatementLine => ({
  rowNumber: 1,
  lineCode,
  lineType: STATEMENT_LINE_TYPE.formula,
  indent: 0,
  amount: 5,
  ...part,
});
const codesOf = (lines: readonly StatementLine[]) => lines.map(({ lineCode }) => lineCode);

test('the first six totals are the headline figures, and what is no total takes no place', () => {
  // Each of these fails exactly one condition of totalLinesOf. They come first in the input, so if
  // one slipped through it would push a real total out of the six.
  const others = [
    line('BALANCE_CHECK'),
    line('inner', { indent: 1 }),
    line('none', { amount: null }),
    line('plain', { lineType: STATEMENT_LINE_TYPE.accountRange }),
  ];
  // Seven candidates, so the limit has to cut g. Their indent of -1 shows that levels below zero
  // count as top level.
  const totals = ['a', 'b', 'c', 'd', 'e', 'f', 'g'].map((code) => line(code, { indent: -1 }));
  expect(codesOf(totalLinesOf([...others, ...totals]))).toEqual(['a', 'b', 'c', 'd', 'e', 'f']);
});

test('that the sheet does not balance is the first alert', () => {
  // Only the first two match: the ending must be _DIRECT or _DIR, so DIRECT_COST fails, and case
  // matters, so x_direct fails as well.
  const direct = [line('OPEX_DIRECT'), line('X_DIR'), line('DIRECT_COST'), line('x_direct')];
  const alertCodes = (lines: StatementLine[]) => codesOf(alertsOf(lines).map((alert) => alert.line));
  expect(alertCodes([...direct, line('BALANCE_CHECK')])).toEqual(['BALANCE_CHECK', 'OPEX_DIRECT', 'X_DIR']);
  // A difference of zero or an unknown one is no imbalance.
  expect(alertCodes([line('BALANCE_CHECK', { amount: 0 }), line('BALANCE_CHECK', { amount: null })])).toEqual(
    [],
  );
});

test('amounts are read from the number beside the text', () => {
  // The amount of 0 must come back as 0 and not as null; the empty variance has to be null
  // although its text field exists.
  const one = line('A', { amount: 0, amountStr: '۰', varianceStr: '', variance: null });
  expect([numericValueOf(one, 'amountStr'), numericValueOf(one, 'varianceStr')]).toEqual([0, null]);
});

test('the applied parameters are described as far as they are known', () => {
  expect(
    appliedTextOf({
      fiscalYear: 1405,
      measure: 1,
      fromDate: '2026-03-21T00:00:00',
      toDate: '2026-10-28T00:00:00',
      isBalancedOnly: true,
    }),
  ).toBe('سال مالی ۱۴۰۵ · گردش طی دوره · از ۱۴۰۵/۰۱/۰۱ تا ۱۴۰۵/۰۸/۰۶ · فقط اسناد تراز');
  // Measure 7 has no label and drops out, while the missing start date is still shown, as a dash.
  expect(appliedTextOf({ fiscalYear: 1405, measure: 7, toDate: '2026-10-28' })).toBe(
    'سال مالی ۱۴۰۵ · از — تا ۱۴۰۵/۰۸/۰۶',
  );
  expect(compareTextOf({ compareFromDate: '2026-03-21' })).toBeNull();
});

// The second argument says whether a fiscal year is known and picks which advice is given; without
// a description it has no effect.
test('a refusal in the words of the service comes with advice, any other without', () => {
  expect(statementGuidanceOf({ status: 400, description: 'کامل نیست' }, true).hint).toMatch(/درخت‌واره/);
  expect(statementGuidanceOf({ description: 'کامل نیست' }, false).hint).toMatch(/سال مالی/);
  expect(statementGuidanceOf({ status: 404 }, true)).toEqual({
    message: 'سرویس صورت‌های مالی روی این محیط در دسترس نیست.',
    hint: null,
  });
  expect(statementGuidanceOf({}, true)).toEqual({ message: 'گزارش در دسترس نیست.', hint: null });
});
