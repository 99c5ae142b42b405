import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLastingFailure } from '@/core/lastingFailure';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { InfoHint } from '@/design/feedback/InfoHint';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { type MoneyFormat, useMoneyFormat } from '@/design/format/amountDisplay';
import { MISSING } from '@/design/format/money';
import { Screen } from '@/design/layout/Screen';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { ReportFailure, refusalOf } from '../ReportFailure';
import { CashFlowBucketCard } from './CashFlowBucketCard';
import { CashFlowChartCard } from './CashFlowChartCard';
import { CashFlowFilterSheet } from './CashFlowFilterSheet';
import { useCashFlow } from './queries';
import type { CashFlowReport, CashFlowSummary } from './records';
import {
  CASH_FLOW_CARDS,
  CASH_FLOW_MENU_PATH,
  cardAmountOf,
  cashFlowGuidanceOf,
  chartCashFlowRows,
  DEFAULT_MONTHS,
  isPayableGross,
  payableLabelOf,
  visibleCashFlowRows,
} from './rules';

const TEXTS = {
  title: 'جریان نقدی',
  subtitle: 'پیش‌بینی مطالبات و بدهی‌ها',
  updating: 'در حال به‌روزرسانی…',
  status: (date: string, months: number) =>
    `گزارش تا تاریخ ${toPersianDigits(date)} · بازه ${toPersianDigits(months)} ماهه`,
  noSummary: 'خلاصه جریان نقدی در دسترس نیست.',
  beyond: 'مبالغی با سررسید دورتر از بازه انتخابی وجود دارد. برای دیدنشان تعداد ماه را افزایش دهید.',
  byMonth: 'ریز ماه‌به‌ماه',
} as const;

/**
 * Shared by MenuScreen and the report's own Screen, so both carry the same id.
 */
const SCREEN = 'screen-cash-flow';

/**
 * The query lives in the child and not here. Were its hook called in this component, the report
 * would be requested even for a user without the menu.
 */
export const CashFlowScreen = () => (
  <MenuScreen
    keepsVisit
    title={TEXTS.title}
    subtitle={TEXTS.subtitle}
    menuPaths={[CASH_FLOW_MENU_PATH]}
    headerTestID="cash-flow-header"
    screenTestID={SCREEN}
    skeletons={[44, 180]}
  >
    <CashFlow />
  </MenuScreen>
);

function CashFlow() {
  const { space } = useTheme();
  // The window in force, not the chip being tried in the sheet.
  const [months, setMonths] = useState(DEFAULT_MONTHS);
  const [isFiltering, setIsFiltering] = useState(false);
  // Held here and not in Report, which unmounts when a failure replaces it; the choice thus
  // outlasts a failed load.
  const [hidePast, setHidePast] = useState(false);
  const query = useCashFlow(months);
  // This failure outlasts the start of a retry, which keeps the error and its busy button on the
  // page until an answer comes.
  const { failure, retry } = useLastingFailure(query);

  const { isFetching, isPlaceholderData: isStandIn } = query;
  // The report of another window stands in while this one loads, not once it has failed.
  const report = failure && isStandIn ? undefined : query.data;
  // May be missing even when there is a report. The status line then shows a dash for the date and
  // the months asked for.
  const summary = report?.header;
  return (
    <Screen
      testID={SCREEN}
      insetTop={false}
      onRefresh={() => void retry()}
      refreshing={isFetching && (failure !== null || (!!report && !isStandIn))}
    >
      <View style={[styles.line, { gap: space[3] }]}>
        <FilterButton
          testID="btn-cash-flow-filter"
          count={months === DEFAULT_MONTHS ? 0 : 1}
          onPress={() => setIsFiltering(true)}
        />
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite" style={styles.fill}>
          {report && isStandIn
            ? TEXTS.updating
            : TEXTS.status(summary?.asOfDateStr || MISSING, summary?.monthCount ?? months)}
        </AppText>
      </View>
      {report ? (
        <Report report={report} hidePast={hidePast} onHidePastChange={setHidePast} />
      ) : failure ? (
        <ReportFailure
          testID="cash-flow-error"
          guidance={cashFlowGuidanceOf(refusalOf(failure))}
          query={{ isFetching, refetch: retry }}
        />
      ) : (
        [180, 260, 80].map((height) => <Skeleton key={height} height={height} />)
      )}
      <SheetHolder sheet={isFiltering}>
        {() => (
          <CashFlowFilterSheet
            months={months}
            onApply={(next) => {
              // Choosing the window already in force leaves the query key as it was, so the sheet
              // just closes.
              setMonths(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
    </Screen>
  );
}

type ReportProps = {
  report: CashFlowReport;
  hidePast: boolean;
  onHidePastChange: (hidePast: boolean) => void;
};

/**
 * The gross flag is worked out from all rows, before the chart drops any. Ticking the checkbox
 * therefore can't change the payable label, and chart, cards and hint agree on it. The hint needs
 * both a gross report and a note.
 */
function Report({ report: { header, columns, rows }, hidePast, onHidePastChange }: ReportProps) {
  const { space } = useTheme();
  const format = useMoneyFormat();
  const isGross = isPayableGross(rows, header?.payableIsGross);
  const payableLabel = payableLabelOf(columns, isGross);
  return (
    <>
      {header ? (
        <KpiGrid testID="cash-flow-kpis" items={figuresOf(header, format)} />
      ) : (
        <InlineMessage testID="cash-flow-no-summary" tone="neutral" text={TEXTS.noSummary} />
      )}
      {header?.hasBeyondWindowItems === true && (
        <InlineMessage testID="cash-flow-beyond-notice" tone="warning" text={TEXTS.beyond} />
      )}
      <CashFlowChartCard
        rows={chartCashFlowRows(rows, hidePast)}
        hidePast={hidePast}
        onHidePastChange={onHidePastChange}
        payableLabel={payableLabel}
      />
      <View style={[styles.line, { gap: space[2] }]}>
        <AppText variant="heading5" accessibilityRole="header" style={styles.fill}>
          {TEXTS.byMonth}
        </AppText>
        {isGross && !!header?.payableNote && (
          <InfoHint testID="cash-flow-payable-note" title={payableLabel} text={header.payableNote} />
        )}
      </View>
      {visibleCashFlowRows(rows).map((row) => (
        <CashFlowBucketCard key={row.bucketKey} row={row} columns={columns} payableLabel={payableLabel} />
      ))}
    </>
  );
}

/**
 * A card's fixed tone wins; without one the sign decides, and 0 counts as success. For the final
 * balance, -5 gives danger. The result of kpi is spread last, so its fields would replace any of
 * the same name.
 */
const figuresOf = (summary: CashFlowSummary, { kpi }: MoneyFormat): KpiItem[] =>
  CASH_FLOW_CARDS.map(({ key, label, field, tone, icon }) => {
    const amount = cardAmountOf(summary, field);
    return { key, label, icon, tone: tone ?? (amount < 0 ? 'danger' : 'success'), ...kpi(amount) };
  });

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
