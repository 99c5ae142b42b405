/*
 * Checks the sales dashboard for several values of `kind`, and three of its cards on their own
 * where a whole screen would only get in the way. The fixtures supply complete replies, and each
 * case replaces just the fields it is about.
 */
import { fireEvent, screen, within } from '@testing-library/react-native';
import { saleManagerReply, salesBase } from '@/fixtures/home';
import { showWidget } from '@/testing/render';
import type { CommissionSummary, TeamMember } from './records';
import { SalesDashboard } from './SalesDashboard';
import { CommissionWidget, FORECAST_LABEL } from './widgets/CommissionWidget';
import { SaleTypeMixWidget } from './widgets/SaleTypeMixWidget';
import { TargetWidgets } from './widgets/TargetWidgets';

// Jest hoists this call above the imports, so the charts are replaced before the dashboard loads
// them.
jest.mock('@/design/charts/engineModules');

const PERIOD = { fromDate: '2026-10-01', toDate: '2026-10-03' };
const base = salesBase(PERIOD);
/**
 * Lists the headline figures in drawn order, with the prefix `kpi-` of four characters cut off.
 * The pattern allows letters only, which skips ids with a further dash, and `queryAll` gives an
 * empty list instead of throwing.
 */
const keysOf = () => screen.queryAllByTestId(/^kpi-[a-zA-Z]+$/).map(({ props }) => props.testID.slice(4));

// A commission of 0 is falsy but known, so its figure must be there. The whole list is compared,
// which fixes the order too. The expected change contains the invisible direction marks around the
// number; without them the text wouldn't match.
test('a supervisor sees the own commission where it is known, zero too', async () => {
  const data = { ...base, team: [], activeCustomerCount: 96 };
  await showWidget(<SalesDashboard kind={3} data={data} myCommission={0} mySeries={base.series} />);
  expect(keysOf()).toEqual(['teamSale', 'mySale', 'myCommission', 'teamCommission', 'target', 'customers']);
  expect(within(screen.getByTestId('widget-sales-trend')).getByText('فروش من')).toBeTruthy();
  expect(within(screen.getByTestId('kpi-teamSale')).getByText('▲ \u2066۱۱٫۲٪\u2069 افزایش')).toBeTruthy();
});

test('a supervisor without a group is told so', async () => {
  await showWidget(<SalesDashboard kind={3} data={{ team: [] }} />);
  expect(screen.getByText('گروه فروشی به شما اختصاص داده نشده است')).toBeTruthy();
});

// The figure stays in place with a dash, so a missing commission is neither hidden nor shown as 0.
test('a reply without anything still makes a dashboard', async () => {
  await showWidget(<SalesDashboard kind={4} data={{}} />);
  expect(within(screen.getByTestId('kpi-commission')).getByText('—')).toBeTruthy();
});

// All six sellers share one name on purpose, so the rows can be told apart only by their ids. None
// has a collection rate, and each row shows a dash for it. The last check needs exactly one region
// without a target in the fixture, as `getByText` fails on two.
test('the sellers card opens beyond the first five', async () => {
  const member = (place: number): TeamMember => ({
    ownerUserInfoId: `s${place}`,
    name: 'مینا',
    saleAmount: 0,
  });
  const data = { ...saleManagerReply(PERIOD), sellers: [0, 1, 2, 3, 4, 5].map(member) };
  await showWidget(<SalesDashboard kind={2} data={data} />);
  expect(screen.getAllByTestId(/^seller-/)).toHaveLength(5);
  await fireEvent.press(screen.getByText('نمایش همه ۶ فروشنده'));
  expect(screen.getAllByTestId(/^seller-/)).toHaveLength(6);
  expect(screen.getAllByText('نرخ وصول —')).toHaveLength(6);
  // A region without a target has no bar.
  expect(within(screen.getByTestId('widget-regions')).getByText('بی‌هدف')).toBeTruthy();
});

// Three renders of one tree. With both targets given, the region's percentage is the one expected.
// Next, a remaining 5 is forced into a target whose minimum is reached, and the line must stay
// away all the same. Last, the own target alone must not bring up the main card.
test('the target of the region comes first, and a reached minimum has nothing missing', async () => {
  const { target, regionTarget, myTarget } = base;
  const { rerender } = await showWidget(
    <TargetWidgets target={target} regionTarget={regionTarget} myTarget={undefined} />,
  );
  expect(screen.getByText('۶۷٫۸٪')).toBeTruthy();
  expect(screen.getByText('مانده تا حداقل')).toBeTruthy();
  await rerender(
    <TargetWidgets target={{ ...target, minRemainingAmount: 5 }} regionTarget={null} myTarget={null} />,
  );
  expect(screen.queryByText('مانده تا حداقل')).toBeNull();
  await rerender(<TargetWidgets target={null} regionTarget={null} myTarget={myTarget} />);
  expect(screen.queryByTestId('widget-target')).toBeNull();
});

// `tile` is the text looked for, `shows` whether it is expected, and `isExplained` whether the
// footnote is. A pending forecast hides the explanation even though an amount of 5 is there. A
// conditional amount equal to the forecast, 5 and 5, gets no tile of its own but keeps the
// footnote.
test.each<[string, CommissionSummary, { tile: string; shows: boolean; isExplained: boolean }]>([
  [
    'a pending forecast',
    { forecastPending: true, forecastAmount: 5 },
    { tile: 'در حال محاسبه…', shows: true, isExplained: false },
  ],
  [
    'a condition that changes nothing',
    { forecastAmount: 5, forecastConditionalAmount: 5 },
    { tile: 'در صورت رسیدن به حداقل', shows: false, isExplained: true },
  ],
])('%s', async (_what, commission, { tile, shows, isExplained }) => {
  await showWidget(<CommissionWidget commission={commission} />);
  expect(screen.queryAllByText(tile)).toHaveLength(shows ? 1 : 0);
  expect(screen.queryAllByText(`${FORECAST_LABEL}. با قطعی و در انتظار جمع نمی‌شود.`)).toHaveLength(
    isExplained ? 1 : 0,
  );
});

// The plain sum of the two rows would be 2 million; 3 million is expected because the negative row
// counts as 0.
test('returns that exceed the sales count as none in the mix', async () => {
  const rows = [
    { label: 'نقدی', saleAmount: 3_000_000 },
    { label: 'اعتباری', saleAmount: -1_000_000 },
  ];
  await showWidget(<SaleTypeMixWidget rows={rows} />);
  expect(screen.getByText('۳ میلیون')).toBeTruthy();
});
