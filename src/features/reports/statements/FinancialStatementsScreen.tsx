/*
 * Shows the income statement or the balance sheet for a set of parameters. The tab, the form and
 * the switch for hidden lines are local state, and together they decide what the query asks for.
 * The filter sheet starts from the form and hands a whole new one back when it is applied. The
 * result of the query then settles whether the view gets a statement, with a placeholder prepared
 * for the empty, failed and loading cases.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLastingFailure } from '@/core/lastingFailure';
import { defaultFiscalYearOf, useFiscalYears } from '@/core/lookups/fiscalYears';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { ReportFailure, refusalOf } from '../ReportFailure';
import { useFinancialStatement } from './queries';
import {
  activeFilterCount,
  DEFAULT_STATEMENT_FORM,
  FINANCIAL_STATEMENTS_MENU_PATH,
  STATEMENT_TABS,
  type StatementTab,
  statementGuidanceOf,
  statementRequestOf,
} from './rules';
import { StatementFilterSheet } from './StatementFilterSheet';
import { StatementView } from './StatementView';

const SCREEN = 'screen-financial-statements';

const TEXTS = {
  title: 'صورت‌های مالی',
  subtitle: 'سود و زیان و ترازنامه',
  kind: 'نوع صورت مالی',
  updating: 'در حال به‌روزرسانی…',
  parameters: 'پارامترها و بازه گزارش',
  loading: 'در حال بارگذاری صورت مالی',
  empty: 'برای این بازه خطی در صورت مالی نیست.',
  emptyHelp: 'بازه تاریخ را تغییر دهید یا تیک «فقط اسناد تراز» را بردارید و دوباره «نمایش گزارش» را بزنید.',
} as const;

export const FinancialStatementsScreen = () => (
  <MenuScreen
    keepsVisit
    title={TEXTS.title}
    subtitle={TEXTS.subtitle}
    menuPaths={[FINANCIAL_STATEMENTS_MENU_PATH]}
    headerTestID="financial-statements-header"
    screenTestID={SCREEN}
    skeletons={[44, 240]}
  >
    <Statements />
  </MenuScreen>
);

/**
 * Holds the hooks apart from the exported screen, so without the menu entry neither a statement
 * nor the fiscal years are asked for.
 */
function Statements() {
  const { space } = useTheme();
  const [tab, setTab] = useState<StatementTab['value']>(STATEMENT_TABS[0].value);
  const [form, setForm] = useState(DEFAULT_STATEMENT_FORM);
  const [isFiltering, setIsFiltering] = useState(false);
  const [withHiddenLines, setWithHiddenLines] = useState(false);

  // The fallback covers the undefined that find may return, so kind has a value on each render.
  const { kind } = STATEMENT_TABS.find(({ value }) => value === tab) ?? STATEMENT_TABS[0];
  // The request is derived on each render instead of being stored, so it can't drift from the form
  // and the switch.
  const statement = useFinancialStatement(kind, statementRequestOf(form, withHiddenLines));
  // Serves two places: the guidance after a refusal depends on whether there is a default year,
  // and the sheet holds the comparison period against it.
  const fiscalYear = defaultFiscalYearOf(useFiscalYears().data);
  // The error is shown from this failure and not from the query's own, because it has to stay
  // visible while a retry is under way.
  const { failure, retry } = useLastingFailure(statement);
  const { data, isFetching, isRefetching } = statement;

  const controls = (
    <>
      <SegmentedControl
        testID="financial-statements-kind"
        accessibilityLabel={TEXTS.kind}
        options={STATEMENT_TABS}
        value={tab}
        onChange={(next) => {
          setTab(next);
          // Hidden lines are a choice for one statement and don't carry over to the next. React
          // batches both updates of this handler into one render, so the new tab is not asked for
          // with the old switch.
          setWithHiddenLines(false);
        }}
      />
      <View style={[styles.controls, { gap: space[3] }]}>
        <FilterButton
          testID="btn-financial-statements-filter"
          count={activeFilterCount(form)}
          onPress={() => setIsFiltering(true)}
        />
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite" style={styles.caption}>
          {isRefetching ? TEXTS.updating : TEXTS.parameters}
        </AppText>
      </View>
    </>
  );
  // The order of the cases matters: data comes before failure, so a failed refetch doesn't replace
  // a report that is still held. The skeletons are left for when there is neither.
  const placeholder = data ? (
    <EmptyState testID="financial-statements-empty" title={TEXTS.empty} description={TEXTS.emptyHelp} />
  ) : failure ? (
    <ReportFailure
      testID="financial-statements-error"
      guidance={statementGuidanceOf(refusalOf(failure), !!fiscalYear)}
      query={{ isFetching, refetch: retry }}
    />
  ) : (
    <View accessibilityLabel={TEXTS.loading} style={{ gap: space[3] }}>
      {[64, 140, 360].map((height) => (
        <Skeleton key={height} height={height} />
      ))}
    </View>
  );

  // A statement is passed on only with a header and at least one line; in other cases the view
  // gets null beside the placeholder.
  return (
    <Screen testID={SCREEN} insetTop={false} scroll={false}>
      <StatementView
        controls={controls}
        placeholder={placeholder}
        statement={data?.header && data.lines.length ? data : null}
        query={{ isRefetching, refetch: retry }}
        hiddenLines={{
          shown: withHiddenLines,
          loading: isFetching,
          // Flipping the switch changes the request, so the hidden lines come with a new reply and
          // are not picked out of the loaded one.
          toggle: () => setWithHiddenLines(!withHiddenLines),
        }}
      />
      <SheetHolder sheet={isFiltering}>
        {() => (
          <StatementFilterSheet
            value={form}
            fiscalYear={fiscalYear}
            onApply={(next) => {
              // Storing the form is what leads to a new request. A form from the apply button has
              // passed the range check, while the defaults from the reset come without it.
              setForm(next);
              setIsFiltering(false);
            }}
            onClose={() => setIsFiltering(false)}
          />
        )}
      </SheetHolder>
    </Screen>
  );
}

const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center' },
  caption: { flex: 1 },
});
