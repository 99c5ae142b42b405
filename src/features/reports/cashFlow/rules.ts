/*
 * Holds the decisions of the report as pure functions and tables, so the screen and its cards only
 * draw. Summary texts become numbers through cardAmountOf; bucket rows pass through
 * visibleCashFlowRows, and through chartCashFlowRows for the chart. Labels prefer what the service
 * sends and fall back to the app's own. Failures become a message with an optional hint.
 */
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { signedAmount } from '@/design/format/money';
import type { ChipOption } from '@/design/inputs/ChipGroup';
import type { MdiName } from '@/design/MdiIcon';
import type { Tone } from '@/design/theme';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { ColumnMeta } from '@/frame/tables/columns';
import type { Refusal, ReportGuidance } from '../ReportFailure';
import type { CashFlowBucket, CashFlowSummary } from './records';

export const CASH_FLOW_MENU_PATH: string = MENU_PATHS.cashFlow;

export const MONTH_OPTIONS = [6, 12, 24, 36] as const;
/**
 * Has to be one of MONTH_OPTIONS, or no chip would be ticked when the sheet opens.
 */
export const DEFAULT_MONTHS = 12;
export const MONTH_CHOICES: readonly ChipOption<number>[] = MONTH_OPTIONS.map((months) => ({
  value: months,
  label: `${toPersianDigits(months)} ماه`,
}));

type SummaryCard = {
  key: string;
  label: string;
  /**
   * The type admits only keys ending in Str, so monthCount or a flag can't be set as the amount of
   * a card.
   */
  field: keyof CashFlowSummary & `${string}Str`;
  /** Without one the card goes by the sign of its amount. */
  tone?: Tone;
  icon: MdiName;
};

export const CASH_FLOW_CARDS: readonly SummaryCard[] = [
  {
    key: 'overdueReceivable',
    label: 'مطالبات سررسیدگذشته',
    field: 'overdueReceivableStr',
    tone: 'warning',
    icon: 'timer-sand',
  },
  {
    key: 'overduePayable',
    label: 'بدهی سررسیدگذشته',
    field: 'overduePayableStr',
    tone: 'danger',
    icon: 'alert-circle-outline',
  },
  {
    key: 'futureReceivable',
    label: 'مطالبات سررسیدنشده',
    field: 'futureReceivableStr',
    tone: 'info',
    icon: 'calendar-clock',
  },
  {
    key: 'finalBalance',
    label: 'مانده نهایی با گذشته',
    field: 'finalBalanceWithPastStr',
    icon: 'scale-balance',
  },
];

/**
 * Used when the reply has no column for a field or a blank header.
 */
const FIELD_LABELS: Readonly<Record<string, string>> = {
  bucketLabel: 'دوره',
  receivableAmountStr: 'مطالبات',
  payableAmountStr: 'بدهی',
  netAmountStr: 'خالص',
  cumulativeWithPastStr: 'مانده تجمعی با گذشته',
  cumulativeFutureOnlyStr: 'مانده تجمعی بدون گذشته',
  receivableCount: 'تعداد مطالبات',
  payableCount: 'تعداد بدهی',
};
const GROSS_PAYABLE = 'بدهی (تعهد)';

/**
 * These marks are invisible but would stand before a minus and hide it from the test for a leading
 * sign.
 */
const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** The number in an amount text of the summary, which may carry its sign at either end; 0 without one. */
export function cardAmountOf(summary: CashFlowSummary | null, field: SummaryCard['field']): number {
  // From here on a negative amount is expected to start with a plain minus, wherever the service
  // wrote it.
  const text = signedAmount(toLatinDigits(summary?.[field] ?? '').replace(DIRECTION_MARKS, ''));
  // The decimal marks must become points before the rest is stripped. The other way round
  // «۱۲۵۰۰۰۰٫۰۰» would lose its mark and read as 125000000 instead of 1250000.
  const amount = Number(text.replace(/[٫/]/g, '.').replace(/[^0-9.]/g, ''));
  // Catches both 0 and NaN, and keeps a text such as "-0" from giving negative zero.
  if (!amount) return 0;
  return text.startsWith('-') ? -amount : amount;
}

/**
 * The net alone wouldn't do: a receivable of 5 and a payable of 5 net to 0, but the bucket isn't
 * empty.
 */
const isEmpty = ({ receivableAmount, payableAmount, netAmount }: CashFlowBucket) =>
  receivableAmount === 0 && payableAmount === 0 && netAmount === 0;

/** The buckets in their order, without an empty one beyond the window. */
export const visibleCashFlowRows = (rows: readonly CashFlowBucket[]): CashFlowBucket[] =>
  rows
    .filter((row) => !(row.isBeyondWindow && isEmpty(row)))
    .sort((one, other) => one.sortOrder - other.sortOrder);

/**
 * Builds on the visible rows, so the chart keeps the order of the cards. Filtering comes before
 * sorting there and makes a new array, which leaves the order of the report's own rows untouched.
 */
export const chartCashFlowRows = (rows: readonly CashFlowBucket[], hidePast: boolean): CashFlowBucket[] =>
  visibleCashFlowRows(rows).filter(({ isPast }) => !(hidePast && isPast));

/**
 * Either source is enough: a missing or false flag in the summary is overruled by one gross row.
 */
export const isPayableGross = (
  rows: readonly CashFlowBucket[],
  summaryIsGross: boolean | null | undefined,
): boolean => summaryIsGross === true || rows.some(({ payableIsGross }) => payableIsGross);

/** What the service calls a figure, else the app's own name for it. */
export function fieldLabelOf(columns: readonly ColumnMeta[], field: string): string {
  const header = columns.find((column) => column.field === field)?.headerName?.trim();
  // The first fallback also catches an empty text; the second returns the field name itself.
  return header || (FIELD_LABELS[field] ?? field);
}

/**
 * For gross payables the app's wording overrides even a header sent by the service.
 */
export const payableLabelOf = (columns: readonly ColumnMeta[], isGross: boolean): string =>
  isGross ? GROSS_PAYABLE : fieldLabelOf(columns, 'payableAmountStr');

export function netToneOf(amount: number): 'neutral' | 'danger' | 'success' {
  if (amount === 0) return 'neutral';
  return amount < 0 ? 'danger' : 'success';
}

/**
 * The service's own description goes first, whatever the status, and then no hint is added.
 * Without it only a 404 gets a hint; a failure with no status gets the general message.
 */
export function cashFlowGuidanceOf({ status, description }: Refusal): ReportGuidance {
  if (description) return { message: description, hint: null };
  return status === 404
    ? {
        message: 'گزارش جریان نقدی روی این محیط در دسترس نیست.',
        hint: 'سرویس مالی هنوز روی این محیط مستقر نشده است.',
      }
    : { message: 'گزارش جریان نقدی در دسترس نیست.', hint: null };
}
