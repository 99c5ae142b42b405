import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { KpiGrid } from '@/design/figures/KpiGrid';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { formatMoney } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import type { FinancialStatement, StatementHeader, StatementLine } from './records';
import { alertsOf, appliedTextOf, compareTextOf, lineKeyOf, totalLinesOf } from './rules';
import { StatementLinesCard } from './StatementLinesCard';

const TEXTS = {
  lines: 'ریز صورت',
  linesUnit: 'مبالغ به ریال',
  showHidden: 'نمایش خطوط کنترلی',
  showHiddenCount: (count: number) => `نمایش ${toPersianDigits(count)} خط کنترلی`,
  hideHidden: 'پنهان کردن خطوط کنترلی',
} as const;

type StatementViewProps = {
  statement: FinancialStatement;
  header: StatementHeader;
  /** The control lines of the statement, which come on request. */
  hiddenLines: { shown: boolean; loading: boolean; toggle: () => void };
};

export function StatementView({ statement, header, hiddenLines }: StatementViewProps) {
  const totals = totalLinesOf(statement.lines);
  const hiddenCount = header.hiddenLineCount ?? 0;
  return (
    <>
      <AppliedParameters header={header} />
      {totals.length > 0 && <Totals lines={totals} />}
      {alertsOf(statement.lines).map(({ line, explanation }) => (
        <InlineMessage
          key={lineKeyOf(line)}
          testID={`financial-statements-alert-${line.lineCode}`}
          tone="danger"
          text={`${line.label ?? ''}: ${formatMoney(line.amount)} — ${explanation}`}
        />
      ))}
      <StatementLinesCard result={statement} title={TEXTS.lines} subtitle={TEXTS.linesUnit} />
      {(hiddenLines.shown || hiddenCount > 0) && (
        <AppButton
          testID="btn-financial-statements-hidden-lines"
          variant="secondary"
          title={hiddenLines.shown ? TEXTS.hideHidden : TEXTS.showHiddenCount(hiddenCount)}
          accessibilityLabel={hiddenLines.shown ? TEXTS.hideHidden : TEXTS.showHidden}
          loading={hiddenLines.loading}
          onPress={hiddenLines.toggle}
        />
      )}
    </>
  );
}

/** What the service has reported on, which may differ from what was asked for. */
function AppliedParameters({ header }: { header: StatementHeader }) {
  const { space } = useTheme();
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

function Totals({ lines }: { lines: readonly StatementLine[] }) {
  const { kpi } = useMoneyFormat();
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
