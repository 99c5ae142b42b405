/*
 * Lets a salesperson pick a Shamsi month and read its commission statement in a bottom sheet. The
 * sheet keeps no choice of its own: month, year and range live with the caller, and a change goes
 * up through onChoice as a whole new choice. The pickers touch only month and year; the button
 * turns these into a range, and the range is what the query reads. Until the button is pressed,
 * the figures can therefore belong to another month than the pickers show. A reply goes to
 * Statement, which sets the totals above the cards of the lines.
 */
import { View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { type JalaliMonth, MONTH_NAMES } from '@/design/calendar/month';
import { AppButton } from '@/design/feedback/AppButton';
import { ErrorState } from '@/design/feedback/ErrorState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { KpiGrid } from '@/design/figures/KpiGrid';
import { formatMoney, MISSING } from '@/design/format/money';
import { withoutDiacritics } from '@/design/format/texts';
import { SheetList } from '@/design/lists/SheetList';
import { MdiIcon } from '@/design/MdiIcon';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { CommissionLineCard } from './CommissionLineCard';
import type { MetricLookup } from './metrics';
import { previousShamsiYearMonth, shamsiMonthRange, statementYears } from './months';
import { useMyCommissionStatement } from './queries';
import type { CommissionLine, CommissionStatement, MonthRange } from './records';
import { isNotDeployed, lineKeyOf, periodText } from './rules';

/**
 * Shown when unapprovedCount is above 0, so one unapproved line is enough to mark the whole
 * statement as a draft.
 */
const DRAFT_BANNER = 'پیش‌نویس — هنوز تأیید مدیر فروش ندارد';
const TEXTS = {
  title: 'صورتحساب پورسانت من',
  show: 'نمایش صورتحساب',
  hint: 'برنامه‌های بسته‌شده‌ای که پایانشان در ماه انتخابی است',
  month: 'ماه',
  year: 'سال',
  notDeployed: 'صورتحساب هنوز روی سرور فعال نشده است.',
  failed: 'صورتحساب دریافت نشد.',
  commission: 'پورسانت',
  adjustments: 'جمع تعدیل',
  payable: 'قابل پرداخت',
  unit: 'ریال',
  empty: 'در این ماه برنامه بسته‌شده‌ای نیست.',
} as const;

/** More lines scroll by themselves, a few drawn at a time. */
const MOST_AT_ONCE = 20;
/**
 * The values are month numbers as text and start at 1, not 0: index 0 becomes "1" and index 11
 * becomes "12". show() turns them back with Number.
 */
const MONTH_OPTIONS = MONTH_NAMES.map((label, index) => ({ value: String(index + 1), label }));

/** What was chosen, and the month that is shown. It belongs to the screen, as it outlives the closing of the sheet. */
type StatementChoice = { start: JalaliMonth; month: string; year: string; range: MonthRange | null };

/**
 * The pickers start on the previous month, while range stays null, so opening the sheet shows a
 * proposal and loads nothing. The start month is kept apart from month and year because the list
 * of years is built from it and must not move with the pickers.
 */
export function firstStatementChoice(): StatementChoice {
  const start = previousShamsiYearMonth();
  return { start, month: String(start.month), year: String(start.year), range: null };
}

type StatementSheetProps = {
  choice: StatementChoice;
  onChoice: (choice: StatementChoice) => void;
  metrics: MetricLookup;
  onClose: () => void;
};

/** The results of the plans that ended in one month. */
export function CommissionStatementSheet({ choice, onChoice, metrics, onClose }: StatementSheetProps) {
  const { space } = useTheme();
  const { start, month, year, range } = choice;
  // The range is null before the first press of the button, and no request goes out until it is
  // set.
  const statement = useMyCommissionStatement(range);
  // The last argument turns false for a not-deployed error, which gets a plain message below
  // instead of an error with a retry button.
  const { failure, retry } = useLastingFailure(statement, true, !isNotDeployed(statement.error));
  // Passes the year of the month that follows start, so the new year can be picked in its first
  // month. With start at month 12 of 1403 this is 1404; with month 5 of 1403 it stays 1403.
  const years = statementYears(start.month === 12 ? start.year + 1 : start.year);

  // Fixes the picked month as the one to show. A new month changes the range, and that alone makes
  // the query ask. The same month gives an equal range and asks nothing, so after a failure it
  // needs the explicit retry. Here range is still the one from before this press: on the first
  // press it is null, the comparison fails and retry is not called.
  function show() {
    const chosen = shamsiMonthRange({ year: Number(year), month: Number(month) });
    onChoice({ ...choice, range: chosen });
    if (failure && chosen.fromDate === range?.fromDate) void retry();
  }

  // The order of the branches matters: a failure is tested before loading and data, so figures
  // read earlier are never drawn beside it. The pickers drop an empty value, which keeps month and
  // year convertible to numbers in show().
  return (
    <BottomSheet
      testID="sheet-commission-statement"
      visible
      title={TEXTS.title}
      onClose={onClose}
      footer={
        <AppButton
          testID="btn-commission-statement-show"
          title={TEXTS.show}
          icon={(color) => <MdiIcon name="file-document-outline" size={20} color={color} />}
          loading={statement.isFetching}
          onPress={show}
        />
      }
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.hint}
      </AppText>
      <View style={{ flexDirection: 'row', gap: space[3] }}>
        <View style={{ flex: 3 }}>
          <SelectField
            testID="select-commission-month"
            label={TEXTS.month}
            required
            value={month}
            options={MONTH_OPTIONS}
            onChange={(value) => value && onChoice({ ...choice, month: value })}
          />
        </View>
        <View style={{ flex: 2 }}>
          <SelectField
            testID="select-commission-year"
            label={TEXTS.year}
            required
            value={year}
            options={years.map((value) => ({ value: String(value), label: toPersianDigits(value) }))}
            onChange={(value) => value && onChoice({ ...choice, year: value })}
          />
        </View>
      </View>
      {failure ? (
        isNotDeployed(failure) ? (
          <InlineMessage testID="commission-statement-not-deployed" text={TEXTS.notDeployed} />
        ) : (
          <ErrorState
            testID="commission-statement-error"
            message={withoutDiacritics(failureText(failure, TEXTS.failed))}
            retrying={statement.isFetching}
            onRetry={retry}
          />
        )
      ) : statement.isLoading ? (
        <Skeleton height={160} />
      ) : (
        statement.data && <Statement statement={statement.data} metrics={metrics} />
      )}
    </BottomSheet>
  );
}

type StatementProps = { statement: CommissionStatement; metrics: MetricLookup };

/**
 * Draws one loaded statement. The three totals are taken from the reply and not summed from the
 * lines, so a change to how lines are drawn cannot alter them.
 */
function Statement({ statement, metrics }: StatementProps) {
  const { space } = useTheme();
  const { salespersonName, fromDateStr, toDateStr, lines, unapprovedCount } = statement;
  // Spread into an item of the grid, so that the three figures share one format and one unit.
  const amount = (value: number) => ({ value: formatMoney(value), unit: TEXTS.unit });
  // Takes (line, index) so that it can be handed to map as it is and also be called from the rows
  // of the list. The index goes into the key and the testID, so both ways of drawing give a line
  // the same names.
  const cardOf = (line: CommissionLine, index: number) => (
    <CommissionLineCard
      key={lineKeyOf(line, index)}
      testID={`commission-statement-line-${index}`}
      line={line}
      locked
      open
      metrics={metrics}
    />
  );
  // Up to 20 lines are drawn directly and spaced by the gap of this View; from 21 on they go into
  // SheetList. The gap does not reach the rows inside that list, so there each row brings its own
  // bottom padding.
  return (
    <View testID="commission-statement" style={{ gap: space[3] }}>
      {unapprovedCount > 0 && (
        <InlineMessage testID="commission-statement-draft" tone="warning" text={DRAFT_BANNER} />
      )}
      <AppText variant="caption" tone="secondary">
        {`${salespersonName ?? MISSING} · ${periodText(fromDateStr, toDateStr)}`}
      </AppText>
      <KpiGrid
        testID="commission-statement-kpis"
        items={[
          {
            key: 'totalCommission',
            label: TEXTS.commission,
            icon: 'cash-multiple',
            ...amount(statement.totalCommission),
          },
          {
            key: 'totalAdjustments',
            label: TEXTS.adjustments,
            icon: 'cash-sync',
            ...amount(statement.totalAdjustments),
          },
          {
            key: 'totalPayable',
            label: TEXTS.payable,
            icon: 'cash-check',
            wide: true,
            ...amount(statement.totalPayable),
          },
        ]}
      />
      {lines.length === 0 && <AppText tone="muted">{TEXTS.empty}</AppText>}
      {lines.length > MOST_AT_ONCE ? (
        <SheetList
          data={lines}
          keyExtractor={lineKeyOf}
          renderItem={({ item, index }) => (
            <View style={{ paddingBottom: space[3] }}>{cardOf(item, index)}</View>
          )}
        />
      ) : (
        lines.map(cardOf)
      )}
    </View>
  );
}
