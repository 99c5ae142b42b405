/*
 * Holds the rules of the financial statements as pure functions, apart from any rendering or
 * fetching. On the way out, the edited form is validated by whole days and turned into a request.
 * On the way back, the lines are classified by type, code and amount, and from that come the
 * headline totals, the alerts and the amounts under each column. The remaining functions word the
 * applied parameters and the refusals. The views and the tests both build on these, so a changed
 * predicate here shows in several places at once.
 */
import type { FiscalYear } from '@/core/lookups/fiscalYears';
import {
  formatJalaliDate,
  parseServerDate,
  type ServerDateValue,
  toServerDayStart,
} from '@/design/format/dates';
import { startOfDay } from '@/design/format/jalali';
import { formatCode } from '@/design/format/money';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { ColumnMeta, FlatColumn } from '@/frame/tables/columns';
import type { Refusal, ReportGuidance } from '../ReportFailure';
import {
  BALANCE_CHECK_LINE_CODE,
  STATEMENT_KIND,
  STATEMENT_LINE_TYPE,
  type StatementHeader,
  type StatementLine,
  type StatementRequest,
} from './records';

export const FINANCIAL_STATEMENTS_MENU_PATH: string = MENU_PATHS.financialStatements;

export const STATEMENT_TABS = [
  { value: 'income', label: 'سود و زیان', kind: STATEMENT_KIND.incomeStatement },
  { value: 'balance', label: 'ترازنامه', kind: STATEMENT_KIND.balanceSheet },
] as const;
export type StatementTab = (typeof STATEMENT_TABS)[number];

/**
 * A measure without an entry yields undefined, which appliedTextOf filters out.
 */
const MEASURE_LABELS: Record<number, string> = {
  1: 'گردش طی دوره',
  2: 'مانده انباشته تا تاریخ پایان',
};

/** The parameters of a statement as they are edited; one form serves both kinds. */
export type StatementForm = {
  fromDate: Date | null;
  toDate: Date | null;
  isBalanced: boolean;
  /**
   * Switching this off leaves the two comparison dates in the form; the functions below ignore
   * them until it is on again.
   */
  withCompare: boolean;
  compareFromDate: Date | null;
  compareToDate: Date | null;
};

export const DEFAULT_STATEMENT_FORM: StatementForm = {
  fromDate: null,
  toDate: null,
  isBalanced: true,
  withCompare: false,
  compareFromDate: null,
  compareToDate: null,
};

/** The last day of a range is sent like the first: the service takes it as a whole. */
const dateParamOf = (day: Date | null) => day && toServerDayStart(day);

/**
 * Comparison dates are sent only while withCompare is on. Otherwise null goes out even if the form
 * still holds dates, so forms that differ only in unused dates give equal requests.
 */
export const statementRequestOf = (form: StatementForm, includeHiddenLines = false): StatementRequest => ({
  fiscalYearId: null,
  fromDate: dateParamOf(form.fromDate),
  toDate: dateParamOf(form.toDate),
  compareFromDate: form.withCompare ? dateParamOf(form.compareFromDate) : null,
  compareToDate: form.withCompare ? dateParamOf(form.compareToDate) : null,
  isBalanced: form.isBalanced,
  includeHiddenLines,
});

/**
 * The period counts once, whether one or both ends are set. isBalanced is on by default, so
 * turning it off is what counts. The result runs from 0 to 3.
 */
export const activeFilterCount = ({ fromDate, toDate, isBalanced, withCompare }: StatementForm) =>
  [fromDate || toDate, !isBalanced, withCompare].filter(Boolean).length;

export type StatementRangeErrors = { period?: string; compare?: string };

const RANGE_ERRORS = {
  reversed: 'تاریخ پایان نباید پیش از تاریخ شروع باشد.',
  compareMissing: 'برای بازه مقایسه هر دو تاریخ لازم است.',
  compareReversed: 'تاریخ پایان مقایسه نباید پیش از تاریخ شروع آن باشد.',
  outsideYear: 'بازه مقایسه باید داخل همان سال مالی باشد.',
} as const;

/**
 * Cuts a value to the start of its day in milliseconds, so comparisons ignore the time: 09:00 and
 * 00:00 of one day are equal. A value that gives no date stays null.
 */
function dayOf(value: ServerDateValue): number | null {
  const date = parseServerDate(value);
  return date && startOfDay(date).getTime();
}

/**
 * The two ranges are checked independently, so both errors can be returned together. The period
 * may be open at either end and is compared only when both are set. An empty object means the form
 * is valid; a null fiscal year merely skips the check against the year.
 */
export function validateStatementRange(
  form: StatementForm,
  fiscalYear: FiscalYear | null,
): StatementRangeErrors {
  const errors: StatementRangeErrors = {};
  const [from, to] = [dayOf(form.fromDate), dayOf(form.toDate)];
  if (from !== null && to !== null && from > to) errors.period = RANGE_ERRORS.reversed;
  const compare = form.withCompare && compareErrorOf(form, fiscalYear);
  if (compare) errors.compare = compare;
  return errors;
}

/**
 * The order matters: the missing check comes first because the later ones need both days, and a
 * reversed range is reported as such even if it also lies outside the year. Returns undefined when
 * nothing is wrong.
 */
function compareErrorOf({ compareFromDate, compareToDate }: StatementForm, fiscalYear: FiscalYear | null) {
  const [from, to] = [dayOf(compareFromDate), dayOf(compareToDate)];
  if (from === null || to === null) return RANGE_ERRORS.compareMissing;
  if (from > to) return RANGE_ERRORS.compareReversed;
  const [start, finish] = [dayOf(fiscalYear?.startFiscalDate), dayOf(fiscalYear?.finishFiscalDate)];
  // Without known limits of the year there is nothing to compare with, so the range passes.
  if (start === null || finish === null) return undefined;
  // Both limits are inclusive. For a year from 2026-03-21 to 2027-03-20, a range ending on
  // 2027-03-20 is accepted and one ending a day later is not.
  return from < start || to > finish ? RANGE_ERRORS.outsideYear : undefined;
}

export const isSectionLine = ({ lineType }: StatementLine) => lineType === STATEMENT_LINE_TYPE.header;
export const isFormulaLine = ({ lineType }: StatementLine) => lineType === STATEMENT_LINE_TYPE.formula;
export const isSpacerLine = ({ lineType }: StatementLine) => lineType === STATEMENT_LINE_TYPE.spacer;

/**
 * The row number tells lines with the same code apart: row 3 with code A becomes 3-A.
 */
export const lineKeyOf = ({ rowNumber, lineCode }: StatementLine) => `${rowNumber}-${lineCode}`;

/**
 * An amount of 0, null or undefined counts as balanced; any other amount, negative ones included,
 * is an imbalance.
 */
const isUnbalancedBalanceCheck = ({ lineCode, amount }: StatementLine) =>
  lineCode === BALANCE_CHECK_LINE_CODE && !!amount;

/** The endings by which the lines of documents that were written on a group account are known. */
const isDirectPostingLine = ({ lineCode }: StatementLine) => /_(?:DIRECT|DIR)$/.test(lineCode);

export const isAlertLine = (line: StatementLine) =>
  isUnbalancedBalanceCheck(line) || isDirectPostingLine(line);

/**
 * Applied after the filter, so lines that are no totals don't use up places.
 */
const MAX_TOTALS = 6;

/** The lines that stand above the statement as its headline figures. */
export const totalLinesOf = (lines: readonly StatementLine[]): StatementLine[] =>
  lines
    .filter(
      (line) =>
        isFormulaLine(line) &&
        (line.indent ?? 0) <= 0 &&
        line.amount != null &&
        line.lineCode !== BALANCE_CHECK_LINE_CODE,
    )
    .slice(0, MAX_TOTALS);

const UNBALANCED_EXPLANATION =
  'جمع دارایی‌ها با جمع بدهی‌ها و حقوق مالکانه برابر نیست. معمولا ریشه‌اش ثبت یک‌طرفه در حساب‌های انتظامی است — این حساب‌ها عمدا در ترازنامه نمی‌آیند چون دارایی و بدهی واقعی نیستند.';
const DIRECT_POSTING_EXPLANATION = 'سندی مستقیما روی حساب سرگروه ثبت شده و در ریز صورت دیده نمی‌شود.';

export type StatementAlert = { line: StatementLine; explanation: string };

/** What needs looking into; that the balance sheet doesn't balance comes first. */
export function alertsOf(lines: readonly StatementLine[]): StatementAlert[] {
  // The line found here is excluded from the second pass by identity, so it is not listed twice.
  // The other alerts keep the order of the statement.
  const unbalanced = lines.find(isUnbalancedBalanceCheck);
  return [
    ...(unbalanced ? [{ line: unbalanced, explanation: UNBALANCED_EXPLANATION }] : []),
    ...lines
      .filter((line) => line !== unbalanced && isAlertLine(line))
      .map((line) => ({ line, explanation: DIRECT_POSTING_EXPLANATION })),
  ];
}

/**
 * Ties a text field to its number: amountStr belongs to amount, varianceStr to variance. Only a
 * trailing Str counts, and a field without it is no amount column.
 */
const TEXT_TWIN = /Str$/;

/** The service names the columns of amounts after their texts. The first holds a line's main amount. */
export const amountColumnsOf = (columns: readonly ColumnMeta[]): FlatColumn[] =>
  columns.flatMap(({ field, headerName }) =>
    field && TEXT_TWIN.test(field) ? [{ field, header: headerName ?? '' }] : [],
  );

/** The amount of a line under a column; null when it has none. */
export function numericValueOf(line: StatementLine, field: string): number | null {
  // The field is known only at run time, hence the cast. The typeof check turns absent, null and
  // textual values into null but keeps 0. A field without the ending is looked up as it is.
  const value = (line as Record<string, unknown>)[field.replace(TEXT_TWIN, '')];
  return typeof value === 'number' ? value : null;
}

const rangeText = (from: ServerDateValue, to: ServerDateValue) =>
  `${formatJalaliDate(from)} تا ${formatJalaliDate(to)}`;

/**
 * Parts that are unknown or don't apply become undefined or false and are filtered out before
 * joining, so no stray separators remain. The year and the range are always present; an unknown
 * date shows as a dash within the range.
 */
export const appliedTextOf = ({ fiscalYear, measure, fromDate, toDate, isBalancedOnly }: StatementHeader) =>
  [
    `سال مالی ${formatCode(fiscalYear)}`,
    MEASURE_LABELS[measure ?? 0],
    `از ${rangeText(fromDate, toDate)}`,
    isBalancedOnly === true && 'فقط اسناد تراز',
  ]
    .filter(Boolean)
    .join(' · ');

/**
 * One date alone is not enough to describe a comparison, so both are required.
 */
export const compareTextOf = ({ compareFromDate, compareToDate }: StatementHeader): string | null =>
  compareFromDate && compareToDate ? `مقایسه با ${rangeText(compareFromDate, compareToDate)}` : null;

const HINTS = {
  accountTree: 'درخت‌واره حساب را در نسخه وب (حسابداری › درخت‌واره حساب) کامل کنید.',
  fiscalYear: 'سال مالی را در نسخه وب (حسابداری › سال مالی) تعریف کنید.',
} as const;

/** What helps against a refusal: without its own words there is nothing to advise. */
export function statementGuidanceOf(
  { status, description }: Refusal,
  hasFiscalYear: boolean,
): ReportGuidance {
  // The service's own words take precedence over the status, even for a 404. An empty description
  // counts as none and falls through to the fixed messages, which carry no hint.
  if (description)
    return { message: description, hint: hasFiscalYear ? HINTS.accountTree : HINTS.fiscalYear };
  return {
    message: status === 404 ? 'سرویس صورت‌های مالی روی این محیط در دسترس نیست.' : 'گزارش در دسترس نیست.',
    hint: null,
  };
}
