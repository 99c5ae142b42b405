/*
 * Checks the executive dashboard through its rendered text and bar widths, and two of its
 * calculations, `provinceRows` and `queueTotals`, by calling them directly. The rendered cases
 * share one fixture and override only the part under test.
 */
import { fireEvent, screen, within } from '@testing-library/react-native';
import { executiveReply } from '@/fixtures/home';
import { showWidget } from '@/testing/render';
import { ExecutiveDashboard } from './ExecutiveDashboard';
import { provinceRows } from './provinces';
import { queueTotals } from './queueTotals';
import type { ExecutiveDashboardReply, SalesKpi } from './records';

jest.mock('@/design/charts/engineModules');

const data = executiveReply({ fromDate: '2026-10-01', toDate: '2026-10-03' });
/**
 * `getByText` throws when the text is absent or appears twice within the widget, so the lookup is
 * already the real check and `toBeTruthy` merely closes it.
 */
const textIn = (testID: string, text: string | RegExp) => within(screen.getByTestId(testID)).getByText(text);
const barOf = (key: string) => screen.getByTestId(`bar-fill-${key}`);

// An empty object and an undefined `today` reach each card, so this fails as soon as one of them
// reads a nested field without a guard.
test('a reply without anything still makes a dashboard', async () => {
  await showWidget(<ExecutiveDashboard data={{}} today={undefined} />);
  expect(textIn('executive-marquee', 'فروش امروز: — ریال')).toBeTruthy();
  expect(textIn('widget-today', 'در این بازه داده‌ای نیست')).toBeTruthy();
  expect(textIn('widget-commission', 'جمع پورسانت: — ریال · — برنامه')).toBeTruthy();
  expect(barOf('settled')).toHaveStyle({ width: '0%' });
});

// Zero counts as a change and gets the upward arrow, a loss drops its minus sign for the downward
// one, and 25 is ignored because no previous day exists to compare with.
test.each<[string, SalesKpi, string]>([
  ['an unchanged day', { previous: {}, saleAmountChangePercent: 0 }, '▲ ۰٪'],
  ['a worse day', { previous: {}, saleAmountChangePercent: -3.2 }, '▼ ۳٫۲٪'],
  ['a day without one to compare with', { saleAmountChangePercent: 25 }, 'جدید'],
])('the card of today tells of %s', async (_what, kpi, note) => {
  await showWidget(
    <ExecutiveDashboard data={data} today={{ kpi: { current: { saleAmount: 5 }, ...kpi } }} />,
  );
  expect(textIn('widget-today', note)).toBeTruthy();
});

// In progress are 10 drafts and 3 collecting, hence 13; the 900 archived orders are unknown and
// left out even of the scale. By number, the draft bar is 10 of 40, or 25%. By amount it becomes
// the largest, and the invoices fill 50 of 100 million.
test('orders are in progress in the known open stages, measured by number or amount', async () => {
  const orderPipeline: ExecutiveDashboardReply['orderPipeline'] = [
    { key: 'archived', title: 'بایگانی', count: 900, amount: 900 },
    { key: 'invoice', title: 'فاکتور', count: 40, amount: 50_000_000 },
    { key: 'draft', title: 'پیش‌نویس', count: 10, amount: 100_000_000 },
    { key: 'collecting', title: 'جمع‌آوری', count: 3, amount: 0 },
  ];
  await showWidget(<ExecutiveDashboard data={{ ...data, orderPipeline }} today={data} />);
  expect(textIn('kpi-inProgress', '۱۳')).toBeTruthy();
  expect(screen.queryByText('بایگانی')).toBeNull();
  expect(barOf('draft')).toHaveStyle({ width: '25%' });
  await fireEvent.press(screen.getByTestId('pipeline-mode-amount'));
  expect(barOf('draft')).toHaveStyle({ width: '100%' });
  expect(barOf('invoice')).toHaveStyle({ width: '50%' });
  expect(barOf('collecting')).toHaveStyle({ width: '0%' });
});

// The input is unsorted on purpose. Places 2 and 1 fall behind the first five, so the last row
// holds 2 + 1 = 3 in sales and 4 + 2 = 6 per cent.
test('the provinces after the first five are one', () => {
  const provinces = [1, 7, 3, 6, 2, 5, 4].map((place) => ({
    label: `${place}`,
    saleAmount: place,
    sharePercent: place * 2,
  }));
  const rows = provinceRows(provinces);
  expect(rows.map(({ label }) => label)).toEqual(['7', '6', '5', '4', '3', 'سایر استان‌ها']);
  expect(rows.at(-1)).toMatchObject({ saleAmount: 3, sharePercent: 6 });
  expect(provinceRows(provinces.slice(0, 5))).toHaveLength(5);
});

// 28.6% of 7 is 2.002, which rounds to 2 over and leaves 5 within. Percentages outside 0 to 100
// are clamped, and statuses 2 and 3 put the whole queue under attention.
test.each([
  [
    { openCount: 7, overSlaPercent: 28.6, status: 3 },
    { within: 5, over: 2, attention: 7 },
  ],
  [
    { openCount: 7, overSlaPercent: 150, status: 2 },
    { within: 0, over: 7, attention: 7 },
  ],
  [
    { openCount: 7, overSlaPercent: -5, status: 1 },
    { within: 7, over: 0, attention: 0 },
  ],
])('the queue %j adds %j', (queue, totals) => {
  expect(queueTotals([{ key: 'q', title: '', ...queue }])).toEqual(totals);
});
