/*
 * Draws the periods as a combined chart: receivables and payables as columns, the two running
 * balances as lines. datasetOf turns the rows into parallel lists, so position n in the
 * categories, their ids and each series belongs to the same row. The card holds no state: the
 * checkbox reports a change to the caller, which filters the rows and passes them back.
 */
import { useMemo } from 'react';
import { AppText } from '@/design/AppText';
import { SolvaneChart } from '@/design/charts/SolvaneChart';
import type { ChartDataset, ChartSpec } from '@/design/charts/types';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { CheckRow } from '@/design/sheets/CheckRow';
import { CollapsibleCard } from '@/design/text/CollapsibleCard';
import type { CashFlowBucket } from './records';

const TEXTS = {
  title: 'نمودار جریان نقدی',
  subtitle: 'ورود و خروج هر دوره و مانده تجمعی',
  hidePast: 'پنهان کردن سررسیدگذشته در نمودار',
  empty: 'داده‌ای برای رسم نمودار نیست.',
} as const;

/**
 * Kept outside the component, so each render passes the same object. The kind of each series in
 * the dataset says whether it is a column or a line.
 */
const COMBO: ChartSpec = { kind: 'combo' };

/** Payables hang below the zero line. */
const datasetOf = (rows: readonly CashFlowBucket[], payableLabel: string): ChartDataset => ({
  categories: rows.map(({ bucketLabel }) => bucketLabel),
  categoryIds: rows.map(({ bucketKey }) => bucketKey),
  series: [
    {
      id: 'receivable',
      label: 'مطالبات',
      kind: 'column',
      values: rows.map(({ receivableAmount }) => receivableAmount),
      appearance: { color: { tone: 'success' } },
    },
    {
      id: 'payable',
      label: payableLabel,
      kind: 'column',
      values: rows.map(({ payableAmount }) => -payableAmount),
      appearance: { color: { tone: 'danger' } },
    },
    {
      id: 'cumulativeWithPast',
      label: 'مانده تجمعی با گذشته',
      kind: 'line',
      values: rows.map(({ cumulativeWithPast }) => cumulativeWithPast),
      appearance: { color: { tone: 'accent' } },
    },
    {
      id: 'cumulativeFutureOnly',
      label: 'مانده تجمعی بدون گذشته',
      kind: 'line',
      values: rows.map(({ cumulativeFutureOnly }) => cumulativeFutureOnly),
      appearance: { color: { tone: 'info' } },
    },
  ],
});

type CashFlowChartCardProps = {
  /**
   * Already in order and already filtered by hidePast; a row is drawn just as it comes.
   */
  rows: readonly CashFlowBucket[];
  /**
   * Sets only the tick of the checkbox here.
   */
  hidePast: boolean;
  onHidePastChange: (hidePast: boolean) => void;
  /**
   * Names the payable series, in the same words as the bucket cards.
   */
  payableLabel: string;
};

export function CashFlowChartCard({
  rows,
  hidePast,
  onHidePastChange,
  payableLabel,
}: CashFlowChartCardProps) {
  // Formats the values of the chart, which reach it as plain numbers.
  const { display } = useMoneyFormat();
  // The chart is drawn anew for every other dataset.
  const dataset = useMemo(() => datasetOf(rows, payableLabel), [rows, payableLabel]);
  // The checkbox stays outside the test for rows. If hiding the past empties the chart, the user
  // can still untick it and bring the past back.
  return (
    <CollapsibleCard
      testID="cash-flow-chart-card"
      title={TEXTS.title}
      subtitle={TEXTS.subtitle}
      defaultExpanded
    >
      <CheckRow
        testID="cash-flow-chart-hide-past"
        label={TEXTS.hidePast}
        checked={hidePast}
        onChange={onHidePastChange}
      />
      {rows.length ? (
        <SolvaneChart
          testID="cash-flow-chart"
          spec={COMBO}
          dataset={dataset}
          height={240}
          formatValue={display}
        />
      ) : (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {TEXTS.empty}
        </AppText>
      )}
    </CollapsibleCard>
  );
}
