/*
 * Draws one small set of amounts through the widgets that show money, once for each display mode.
 * The section puts the mode in a context, and the widgets below it take their formatter from a
 * hook, so the same numbers can be compared in both forms. Keys and test ids carry the mode,
 * because both copies are on the page together.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { DonutChart, LineChart } from '@/design/charts/library';
import { BarList } from '@/design/figures/BarList';
import { KpiGrid } from '@/design/figures/KpiGrid';
import { RankedList } from '@/design/figures/RankedList';
import { StatTiles } from '@/design/figures/StatTiles';
import { SummaryTile } from '@/design/figures/SummaryTile';
import { AmountDisplayContext, useMoneyFormat } from '@/design/format/amountDisplay';
import { Money } from '@/design/format/Money';
import { type AmountDisplayMode, amountViewOf, formatMoney } from '@/design/format/money';
import { Card } from '@/design/layout/Card';

/**
 * Still far below `Number.MAX_SAFE_INTEGER` (about 9.007e15), so the amount and its negative are
 * exact integers.
 */
const LARGE = 98_765_432_100_000;
/**
 * Read by position together with `KEYS` and `TITLES`: place 1 is `-LARGE`, 'minus' and the second
 * title. A new amount needs an entry in both.
 */
const AMOUNTS = [LARGE, -LARGE, 850_000_000, -850_000_000];
const KEYS = ['plus', 'minus', 'less', 'owed'];
const TITLES = ['فروش سال', 'بدهی شعبه‌ها', 'نقد صندوق', 'چک برگشتی'];
const MONTHS = ['فروردین', 'اردیبهشت', 'خرداد', 'تیر'];
/**
 * One value for each entry of `MONTHS`. The null in second place is a month without a value, which
 * is not the same as zero, and the line swings between both extremes around it.
 */
const GAPS = [{ id: 'balance', name: 'مانده', values: [-LARGE, null, LARGE, -LARGE] }];

function Widgets({ mode }: { mode: AmountDisplayMode }) {
  // The hook has to run below the context provider, which is why this is a component of its own
  // and not part of `AmountsSection`.
  const { kpi } = useMoneyFormat();
  // The formatter's fields are spread in last and reach the widgets as `value`, `unit` and `full`.
  // For the first amount in compact mode the key becomes 'compact-plus'.
  const figures = AMOUNTS.map((amount, place) => ({
    key: `${mode}-${KEYS[place]}`,
    label: TITLES[place] ?? '',
    ...kpi(amount),
  }));
  // The grid gets eight items from four figures: one hero, the four themselves, and three in a
  // named group. The suffixes '-hero' and '-three' keep the repeated figures' keys apart. In the
  // ranked list the row at place 3 has no full value, so that case is drawn beside the others.
  return (
    <>
      <KpiGrid
        items={[
          ...figures.slice(0, 1).map((item) => ({ ...item, key: `${item.key}-hero`, hero: true })),
          ...figures,
          ...figures
            .slice(0, 3)
            .map((item) => ({ ...item, key: `${item.key}-three`, group: 'سه در یک ردیف' })),
        ]}
      />
      <StatTiles tiles={figures} />
      <View style={{ flexDirection: 'row', gap: 12 }}>
        {AMOUNTS.slice(0, 2).map((amount, place) => (
          <SummaryTile
            key={amount}
            label={TITLES[place] ?? ''}
            icon="wallet"
            money={amountViewOf(amount)}
            testID={`${mode}-tile-${KEYS[place]}`}
          />
        ))}
      </View>
      <Card>
        <RankedList
          rows={figures.map(({ key, label, value, unit, full }, place) => ({
            key,
            lead: '۱',
            title: label,
            subtitle: 'تهران',
            value,
            valueFull: place === 3 ? undefined : full,
            valueNote: unit,
          }))}
        />
      </Card>
      <Card>
        <BarList
          items={figures.map(({ key, label, value, full }) => ({
            key,
            label,
            valueText: value,
            valueFull: full,
            percentText: '۴۵٪',
            percent: 45,
          }))}
        />
      </Card>
      <Card>
        {AMOUNTS.map((amount, place) => (
          <Money
            key={amount}
            amount={amount}
            unit="ریال"
            variant="heading2"
            testID={`${mode}-money-${KEYS[place]}`}
          />
        ))}
      </Card>
      <Card>
        <DonutChart
          slices={[{ key: 'all', label: 'همه', value: LARGE }]}
          formatValue={formatMoney}
          centerLabel={kpi(-LARGE).value}
          centerCaption={kpi(-LARGE).unit}
          size={120}
        />
      </Card>
      <Card>
        <LineChart
          testID={`${mode}-gaps`}
          labels={MONTHS}
          series={GAPS}
          formatValue={formatMoney}
          height={120}
        />
      </Card>
    </>
  );
}

/** Every widget that draws amounts, with the longest that occur. */
export function AmountsSection() {
  // `satisfies` checks the names against the mode type while the array is written in place, so a
  // renamed mode fails to compile here.
  return (['compact', 'exact'] satisfies AmountDisplayMode[]).map((mode) => (
    <AmountDisplayContext key={mode} value={mode}>
      <AppText variant="heading5">{mode}</AppText>
      <Widgets mode={mode} />
    </AmountDisplayContext>
  ));
}
