import { fireEvent, screen, within } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { createTheme } from '../theme';
import { KpiGrid } from './KpiGrid';
import { blocksOf, rowsOf, trendHeights, withTones } from './kpiRows';
import { StatusHistory, type StatusHistoryEntry, stagePalette } from './StatusHistory';
import { SummaryTile } from './SummaryTile';

describe('the rows of a KPI grid', () => {
  const layout = (text: string) =>
    blocksOf(
      text.split(' ').map((word) => {
        const [name = '', group] = word.split(':');
        return { name, group, hero: name.startsWith('H'), wide: name.startsWith('W') };
      }),
    ).map((block) =>
      rowsOf(block)
        .map((row) => row.map(({ name }) => name).join('+'))
        .join(' '),
    );

  test.each([
    ['A H B W C', ['H A+B W C']],
    ['A W B', ['A W B']],
    ['a:X b:X c:X d:X', ['a+b+c d']],
    ['a:X b:X c:Y d:X', ['a+b', 'c', 'd']],
  ])('%s', (items, rows) => expect(layout(items)).toEqual(rows));

  test('tones follow the place in the whole list', () => {
    const tones = withTones([{}, {}, { tone: 'neutral' as const }, {}, {}, {}]).map(({ tone }) => tone);
    expect(tones).toEqual(['info', 'success', 'neutral', 'accent', 'danger', 'info']);
  });

  test('the trend shows the latest values, none lower than the lowest bar', () => {
    expect(trendHeights(Array.from({ length: 20 }, (_, value) => value + 1))).toHaveLength(14);
    expect(trendHeights([0, -5, 0.5, 1])).toEqual([4, 4, 20, 40]);
  });
});

test('a figure is spoken with its unit', async () => {
  await showWidget(
    <>
      <KpiGrid items={[{ key: 'a', label: 'فروش', value: '۱۲', unit: 'ریال', change: { text: '۲٪' } }]} />
      <SummaryTile
        testID="tile"
        label="مانده"
        icon="wallet"
        money={{ value: '۱٫۲ میلیارد', unit: 'ریال', full: '۱٬۲۰۰٬۰۰۰٬۰۰۰ ریال', compact: true }}
      />
    </>,
  );
  expect(screen.getByLabelText('فروش، ۱۲، ریال، ۲٪')).toBeTruthy();
  expect(screen.getByLabelText('مانده، ۱٫۲ میلیارد، ریال')).toBeTruthy();
});

describe('StatusHistory', () => {
  const history = (entries: StatusHistoryEntry[], limit?: number) => (
    <StatusHistory entries={entries} testID="h" limit={limit} />
  );
  const rows = () => screen.queryAllByTestId(/^h-row-/).length;
  const entries: StatusHistoryEntry[] = [
    { id: '1', stage: 'سفارش', toState: 'باز 1', date: '1403/05/01', user: 'رضا' },
    { id: '2', stage: 'حواله' },
    { id: '3', stage: 'سفارش' },
    { id: '4' },
  ];

  test('filters by stage, from the chips and from the rows', async () => {
    await showWidget(history(entries));
    await fireEvent.press(screen.getByTestId('h-filter-حواله'));
    expect(rows()).toBe(1);
    expect(screen.getByText('۱ رویداد')).toBeTruthy();
    await fireEvent.press(screen.getByTestId('h-stage-2'));
    expect(rows()).toBe(4);
    const first = within(screen.getByTestId('h-row-1'));
    expect(first.getByText('به «باز 1»')).toBeTruthy();
    expect(first.getByText('۱۴۰۳/۰۵/۰۱ · رضا')).toBeTruthy();
  });

  test('a chosen stage that new entries lack chooses nothing', async () => {
    const { rerender } = await showWidget(history(entries));
    await fireEvent.press(screen.getByTestId('h-filter-حواله'));
    await rerender(history(entries.filter(({ stage }) => stage !== 'حواله')));
    expect(rows()).toBe(3);
  });

  test('folds what exceeds the limit', async () => {
    await showWidget(history(entries, 3));
    expect(rows()).toBe(3);
    await fireEvent.press(screen.getByText('مشاهده همه (۴)'));
    expect(rows()).toBe(4);
    await fireEvent.press(screen.getByTestId('h-filter-سفارش'));
    expect(screen.queryByTestId('h-toggle')).toBeNull();
  });

  test('an unknown stage is neutral, whatever its name', () => {
    const theme = createTheme('tejorix');
    expect(stagePalette(theme, 'constructor')).toEqual(stagePalette(theme));
    expect(stagePalette(theme, 'چک').dot).toBe(theme.color.primary600);
  });
});
