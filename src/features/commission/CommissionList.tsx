/*
 * Turns a commission overview into one flat list of typed rows, so that figures, headings, cards
 * and the pooled forecast scroll together and are drawn as needed. The rows are built anew on
 * every render, and the type of a row picks what is drawn for it. Which cards are open is kept
 * here, by row key, and not in the cards. Keys therefore have to be unique and stay the same for a
 * line between renders.
 */
import { type ReactElement, useState } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { KpiGrid, type KpiItem } from '@/design/figures/KpiGrid';
import { formatMoney } from '@/design/format/money';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { useTheme } from '@/design/theme';
import { CommissionLineCard } from './CommissionLineCard';
import type { MetricLookup } from './metrics';
import { type Forecast, PooledForecast } from './PooledForecast';
import type { CommissionLine, CommissionOverview } from './records';
import { commissionSections, lineKeyOf } from './rules';
import { Section } from './Section';

const TEXTS = {
  open: 'برنامه‌های باز',
  noOpen: 'امروز برنامه بازی برای شما در جریان نیست.',
  supervisor: 'سهم سرپرستی',
  locked: 'نتیجه‌های قفل‌شده',
  noLocked: 'هنوز برنامه بسته‌شده‌ای ندارید.',
} as const;

/**
 * The type tells which other fields a row has; figures and pool carry none, as their content comes
 * from the props of the list.
 */
type Row = { key: string } & (
  | { type: 'figures' | 'pool' }
  | { type: 'heading' | 'empty'; text: string }
  | { type: 'line'; line: CommissionLine; locked: boolean; testID: string }
);

/** Sections bring the space above them, so that a pool without a forecast takes none. */
const SPACED: ReadonlySet<Row['type']> = new Set(['empty', 'line']);

/**
 * The order of the returned array is the order on the screen. Open and locked plans keep their
 * heading and get a text when empty, whereas the supervisor's section disappears altogether
 * without lines.
 */
function rowsOf(overview: CommissionOverview): Row[] {
  const { sales, locked, supervisorLive, supervisorLocked } = commissionSections(overview);
  const heading = (key: string, text: string): Row => ({ type: 'heading', key, text });
  // Shared by the groups of lines, so a key is checked against those given out before it.
  const keys = new Set<string>();
  const linesOf = (name: string, lines: readonly CommissionLine[], isLocked = false): Row[] =>
    lines.map((line, index) => {
      const testID = `${name}-${index}`;
      const identity = `${name} ${lineKeyOf(line, index)}`;
      // A supervisor can have several shares of one plan.
      const key = keys.has(identity) ? testID : identity;
      // With two supervisor lines of the same identity, the first keeps it and the second, at
      // index 1, gets 'commission-supervisor-live-1'. Without that both cards would open together.
      keys.add(key);
      return { type: 'line', key, testID, line, locked: isLocked };
    });
  const orEmpty = (rows: Row[], key: string, text: string): Row[] =>
    rows.length ? rows : [{ type: 'empty', key, text }];
  // Live shares come first, then the locked ones, under a single heading.
  const supervisor = [
    ...linesOf('commission-supervisor-live', supervisorLive),
    ...linesOf('commission-supervisor-locked', supervisorLocked, true),
  ];
  return [
    { type: 'figures', key: 'commission-kpis' },
    heading('commission-open', TEXTS.open),
    ...orEmpty(linesOf('commission-open', sales), 'no-open', TEXTS.noOpen),
    { type: 'pool', key: 'pool' },
    ...(supervisor.length ? [heading('commission-supervisor', TEXTS.supervisor), ...supervisor] : []),
    heading('commission-locked', TEXTS.locked),
    ...orEmpty(linesOf('commission-locked', locked, true), 'no-locked', TEXTS.noLocked),
  ];
}

type CommissionListProps = {
  overview: CommissionOverview;
  query: { isRefetching: boolean; refetch: () => unknown };
  metrics: MetricLookup;
  forecast: Forecast;
};

export function CommissionList({ overview, query, metrics, forecast }: CommissionListProps) {
  const { space } = useTheme();
  // A card that is scrolled away is drawn anew when it comes back.
  const [openKeys, setOpenKeys] = useState<ReadonlySet<string>>(new Set());

  function toggle(key: string) {
    // A copy, because React would not see a change made inside the same set.
    const keys = new Set(openKeys);
    // Deleting returns true if the key was there, which closes the card; otherwise the key is
    // added and the card opens.
    if (!keys.delete(key)) keys.add(key);
    setOpenKeys(keys);
  }

  // There is no default case: the declared return type makes the compiler point here when a new
  // row type is added.
  function contentOf(row: Row): ReactElement {
    switch (row.type) {
      case 'figures':
        return <KpiGrid testID={row.key} items={figuresOf(overview)} />;
      case 'pool':
        return <PooledForecast {...forecast} />;
      case 'heading':
        return <Section testID={row.key} title={row.text} />;
      case 'empty':
        return <AppText tone="muted">{row.text}</AppText>;
      case 'line':
        return (
          <CommissionLineCard
            testID={row.testID}
            line={row.line}
            locked={row.locked}
            metrics={metrics}
            open={openKeys.has(row.key)}
            onToggle={() => toggle(row.key)}
          />
        );
    }
  }

  // Open keys, metrics and forecast are not part of the rows, so they go into extraData for the
  // cells to be drawn again when one of them changes. The item type keeps a recycled cell among
  // rows of its own kind.
  return (
    <FlashList
      data={rowsOf(overview)}
      extraData={[openKeys, metrics, forecast]}
      keyExtractor={({ key }) => key}
      getItemType={({ type }) => type}
      renderItem={({ item }) => (
        <View style={{ paddingTop: SPACED.has(item.type) ? space[3] : 0 }}>{contentOf(item)}</View>
      )}
      maintainVisibleContentPosition={{ disabled: true }}
      refreshControl={<PullToRefresh query={query} />}
      showsVerticalScrollIndicator={false}
      ListFooterComponent={<View style={{ height: space[4] }} />}
    />
  );
}

/**
 * A missing live part or amount is shown as 0, so the four figures keep their places.
 */
function figuresOf({ live, lockedTotal }: CommissionOverview): KpiItem[] {
  const amount = (value: number | null | undefined) => ({ value: formatMoney(value ?? 0), unit: 'ریال' });
  return [
    {
      key: 'commission',
      label: 'پورسانت تا امروز',
      icon: 'cash-multiple',
      note: TEXTS.open,
      hero: true,
      ...amount(live?.commission),
    },
    { key: 'netSales', label: 'فروش خالص', icon: 'trending-up', ...amount(live?.netSales) },
    { key: 'collected', label: 'وصول‌شده', icon: 'cash-check', ...amount(live?.collected) },
    {
      key: 'locked',
      label: 'قفل‌شده',
      icon: 'lock-outline',
      note: 'برنامه‌های بسته',
      wide: true,
      ...amount(lockedTotal),
    },
  ];
}
