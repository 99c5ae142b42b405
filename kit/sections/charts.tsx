/*
 * Draws the chart components with fixed data, from ordinary series down to a single point and no
 * data at all. The line and donut charts take their data directly; the general chart is driven by
 * a table that pairs a dataset with a spec. Fixed values make the drawings comparable from one run
 * to the next.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { everyKindDataset } from '@/design/charts/everyKind.fixture';
import {
  BI_CHART_KINDS,
  type ChartDataset,
  type ChartSpec,
  createCorrelationDataset,
  DonutChart,
  LineChart,
  SolvaneChart,
} from '@/design/charts/library';
import { formatMoney } from '@/design/format/money';
import { Card } from '@/design/layout/Card';

const MONTHS = ['فروردین', 'اردیبهشت', 'خرداد', 'تیر', 'مرداد', 'شهریور'];
/**
 * Each list runs parallel to `MONTHS`. The null leaves the fifth month without an outgoing amount,
 * so a gap is drawn next to a complete series.
 */
const CASH = [
  { id: 'in', name: 'دریافت', values: [12e6, 18e6, 9e6, 22e6, 25e6, 21e6], tone: 'success' as const },
  { id: 'out', name: 'پرداخت', values: [8e6, 11e6, 14e6, 12e6, null, 19e6], tone: 'danger' as const },
];
/**
 * A single point has no second one to join it to, and its lowest and highest values are the same.
 */
const ONE = [{ id: 'price', name: 'قیمت', values: [950_000] }];
const TODAY = ['امروز'];
/**
 * The values add up to 1000 (420 + 310 + 150 + 90 + 20 + 10), which is the number written by hand
 * in the donut's centre; change both together.
 */
const SLICES = [
  { key: 'cash', label: 'نقد', value: 420 },
  { key: 'card', label: 'کارت‌خوان', value: 310 },
  { key: 'cheque', label: 'چک', value: 150 },
  { key: 'transfer', label: 'حواله بانکی', value: 90 },
  { key: 'credit', label: 'اعتباری', value: 20 },
  { key: 'barter', label: 'تهاتر', value: 10 },
];
/**
 * Outgoing amounts are negative, so their columns go below zero. The balance is the running sum of
 * both: 12 - 8 = 4, then 4 + 18 - 11 = 11, and so on to 34 (all in 1e9). Editing a month means
 * redoing the balances from there on.
 */
const FLOW: ChartDataset = {
  categories: MONTHS,
  series: [
    { id: 'in', label: 'ورودی', values: [12e9, 18e9, 9e9, 22e9, 25e9, 21e9], kind: 'column' },
    { id: 'out', label: 'خروجی', values: [-8e9, -11e9, -14e9, -12e9, -9e9, -19e9], kind: 'column' },
    { id: 'balance', label: 'مانده', values: [4e9, 11e9, 6e9, 16e9, 32e9, 34e9], kind: 'line' },
  ],
};
/**
 * The timestamps match the categories by position and are 31 and 62 days apart, so a time axis
 * spaces the points unevenly where a category axis does not. The share has its own axis, since 30
 * next to 5e6 would lie flat on the zero line.
 */
const SHARES: ChartDataset = {
  categories: ['۱۴۰۳/۰۱', '۱۴۰۳/۰۲', '۱۴۰۳/۰۳'],
  timestamps: ['2024-03-20', '2024-04-20', '2024-06-21'],
  series: [
    { id: 'amount', label: 'فروش', values: [5e6, 2e6, 4e6] },
    { id: 'share', label: 'سهم (درصد)', values: [10, 20, 30], axis: 'secondary', kind: 'line' },
  ],
};
/**
 * The heatmap gets this matrix, built from the three `FLOW` series, instead of the dataset that
 * the other kinds share.
 */
const MATRIX = createCorrelationDataset(
  { categories: MONTHS, series: FLOW.series },
  { value: 'همبستگی', x: 'ستون', y: 'ردیف', count: 'تعداد' },
);

/**
 * The title is also the React key and part of the test id. The rows by hand cover settings that a
 * bare kind doesn't reach; the spread then adds a row for each listed kind, so a new one appears
 * here by itself.
 */
const SPECS: { title: string; dataset: ChartDataset; spec: ChartSpec }[] = [
  { title: 'combo', dataset: FLOW, spec: { kind: 'combo' } },
  { title: 'combo, second axis', dataset: SHARES, spec: { kind: 'combo' } },
  { title: 'line, time axis', dataset: SHARES, spec: { kind: 'line', axisType: 'time' } },
  { title: 'column, shares', dataset: SHARES, spec: { kind: 'column', percentStacked: true } },
  { title: 'bar', dataset: SHARES, spec: { kind: 'bar' } },
  { title: 'pie, legend', dataset: FLOW, spec: { kind: 'pie' } },
  ...BI_CHART_KINDS.map((kind) => ({
    title: kind,
    dataset: kind === 'heatmap' ? MATRIX : everyKindDataset,
    spec: { kind },
  })),
];

export function ChartsSection() {
  return (
    <>
      <Card>
        <LineChart testID="kit-line" labels={MONTHS} series={CASH} formatValue={formatMoney} />
      </Card>
      <Card>
        <LineChart labels={TODAY} series={ONE} formatValue={formatMoney} height={120} />
      </Card>
      <Card>
        <LineChart labels={[]} series={[]} formatValue={formatMoney} height={80} />
      </Card>
      <Card>
        <DonutChart
          testID="kit-donut"
          slices={SLICES}
          formatValue={formatMoney}
          centerLabel="۱٬۰۰۰"
          centerCaption="عملیات"
        />
      </Card>
      <Card>
        <DonutChart slices={[]} formatValue={formatMoney} centerLabel="۰" centerCaption="ریال" size={120} />
      </Card>
      {SPECS.map(({ title, dataset, spec }) => (
        <Card key={title}>
          <View testID={`kit-chart-${title}`}>
            <AppText variant="heading6">{title}</AppText>
            <SolvaneChart dataset={dataset} spec={spec} formatValue={formatMoney} />
          </View>
        </Card>
      ))}
    </>
  );
}
