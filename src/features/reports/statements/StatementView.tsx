/*
 * Lays out the statement screen as one virtualized list whose rows are the statement's lines.
 * Everything above the lines, from the controls to the applied parameters, totals and alerts,
 * lives in the list header and so scrolls with them; the button for the control lines sits in the
 * footer. The presence of statement.header decides whether the summary or the placeholder is
 * shown. The view holds no state: the statement, the refresh query and the toggle for the control
 * lines come from the caller, while filtering and wording are left to rules.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { KpiGrid } from '@/design/figures/KpiGrid';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { formatMoney } from '@/design/format/money';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { useTheme } from '@/design/theme';
import type { FinancialStatement, StatementHeader, StatementLine } from './records';
import {
  alertsOf,
  amountColumnsOf,
  appliedTextOf,
  compareTextOf,
  isSpacerLine,
  lineKeyOf,
  totalLinesOf,
} from './rules';
import { LinesHeading, StatementLineRow } from './StatementLines';

const TEXTS = {
  showHidden: 'نمایش خطوط کنترلی',
  // The count goes into the visible title only; the accessibility label uses the text without a
  // number.
  showHiddenCount: (count: number) => `نمایش ${toPersianDigits(count)} خط کنترلی`,
  hideHidden: 'پنهان کردن خطوط کنترلی',
} as const;

/** The control lines of a statement, which come on request. */
type HiddenLines = { shown: boolean; loading: boolean; toggle: () => void };

type StatementViewProps = {
  /** Scrolls away with the statement. */
  controls: ReactNode;
  /** Stands in place of a statement that isn't there. */
  placeholder: ReactNode;
  statement: FinancialStatement | null;
  query: { isRefetching: boolean; refetch: () => unknown };
  hiddenLines: HiddenLines;
};

/**
 * One shared array, so that without a statement the list receives the same data reference on each
 * render. A fresh [] would look like new data.
 */
const NO_LINES: StatementLine[] = [];

/** One list for the whole screen: a statement can have thousands of lines. */
export function StatementView({ controls, placeholder, statement, query, hiddenLines }: StatementViewProps) {
  const { space } = useTheme();
  const lines = statement?.lines ?? NO_LINES;
  // The rows read the columns too, but these are not part of data, so they are also passed as
  // extraData; otherwise a change of columns alone might not redraw the rows.
  const columns = amountColumnsOf(statement?.columns ?? []);
  // Null both when there is no statement and when the statement came without a header; either way
  // the placeholder takes the summary's place and the footer button is left out.
  const header = statement?.header;
  // Spacers and ordinary lines report different item types, so the list doesn't recycle the view
  // of one for the other. The last row is recognised by its index in the same array that is passed
  // as data.
  return (
    <FlashList
      testID="financial-statements-list"
      data={lines}
      extraData={columns}
      keyExtractor={lineKeyOf}
      getItemType={(line) => (isSpacerLine(line) ? 'spacer' : 'line')}
      renderItem={({ item, index }) => (
        <StatementLineRow line={item} columns={columns} isLast={index === lines.length - 1} />
      )}
      maintainVisibleContentPosition={{ disabled: true }}
      showsVerticalScrollIndicator={false}
      refreshControl={<PullToRefresh query={query} />}
      ListHeaderComponent={
        <View style={{ gap: space[3] }}>
          {controls}
          {header ? (
            <>
              <AppliedParameters header={header} />
              <Totals lines={totalLinesOf(lines)} />
              <Alerts lines={lines} />
              <LinesHeading />
            </>
          ) : (
            placeholder
          )}
        </View>
      }
      ListFooterComponent={
        <View style={{ paddingVertical: space[3] }}>
          {header && <HiddenLinesButton count={header.hiddenLineCount ?? 0} {...hiddenLines} />}
        </View>
      }
    />
  );
}

/** What the service has reported on, which may differ from what was asked for. */
function AppliedParameters({ header }: { header: StatementHeader }) {
  const { space } = useTheme();
  // Null unless both comparison dates are present, in which case the row is left out.
  const compared = compareTextOf(header);
  return (
    <View testID="financial-statements-applied" style={{ gap: space[1] }}>
      {!!header.ownerBusinessName && (
        <AppText variant="caption" tone="muted">
          {header.ownerBusinessName}
        </AppText>
      )}
      <AppText variant="heading4" accessibilityRole="header">
        {header.title}
      </AppText>
      <AppText variant="caption" tone="secondary">
        {appliedTextOf(header)}
      </AppText>
      {compared && (
        <AppText variant="caption" tone="secondary">
          {compared}
        </AppText>
      )}
    </View>
  );
}

/**
 * Expects lines already chosen by totalLinesOf and draws no grid when there are none. A negative
 * total gets the danger tone; zero counts as accent. The result of kpi is spread last, so its
 * fields win over any of the same name set before.
 */
function Totals({ lines }: { lines: readonly StatementLine[] }) {
  const { kpi } = useMoneyFormat();
  if (!lines.length) return null;
  return (
    <KpiGrid
      testID="financial-statements-totals"
      items={lines.map((line) => ({
        key: lineKeyOf(line),
        label: line.label ?? '',
        icon: 'sigma',
        tone: (line.amount ?? 0) < 0 ? 'danger' : 'accent',
        ...kpi(line.amount),
      }))}
    />
  );
}

/**
 * Maps straight to an array, so a statement without alerts adds nothing to the header. Each
 * message joins the label, the formatted amount and the explanation from alertsOf, in the order
 * given there.
 */
const Alerts = ({ lines }: { lines: readonly StatementLine[] }) =>
  alertsOf(lines).map(({ line, explanation }) => (
    <InlineMessage
      key={lineKeyOf(line)}
      testID={`financial-statements-alert-${line.lineCode}`}
      tone="danger"
      text={`${line.label ?? ''}: ${formatMoney(line.amount)} — ${explanation}`}
    />
  ));

/**
 * The button must outlive the count: once the control lines are shown it stays even at count 0, or
 * there would be no way to hide them again. With count 0 and nothing shown it disappears; with
 * count 3 it offers to show them.
 */
function HiddenLinesButton({ count, shown, loading, toggle }: HiddenLines & { count: number }) {
  if (!shown && count <= 0) return null;
  return (
    <AppButton
      testID="btn-financial-statements-hidden-lines"
      variant="secondary"
      title={shown ? TEXTS.hideHidden : TEXTS.showHiddenCount(count)}
      accessibilityLabel={shown ? TEXTS.hideHidden : TEXTS.showHidden}
      loading={loading}
      onPress={toggle}
    />
  );
}
