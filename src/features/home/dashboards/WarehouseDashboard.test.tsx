/*
 * Renders WarehouseDashboard with a manager's fixture reply and checks the empty state, the choice
 * of staff card, the limit for late orders and the count of open requisitions. Each test goes
 * through show, which lays its changes over the shared reply.
 */
import { screen, within } from '@testing-library/react-native';
import { warehouseManagerReply } from '@/fixtures/home';
import { showWidget } from '@/testing/render';
import type { WarehouseDashboardReply } from './records';
import { WarehouseDashboard } from './WarehouseDashboard';

jest.mock('@/design/charts/engineModules');

const data = warehouseManagerReply({ fromDate: '2026-10-01', toDate: '2026-10-03' });
type View = { staffView?: 'self' | 'team'; currentUserId?: string };
/**
 * The merge is shallow: a changed key replaces the fixture's whole value, so a test that wants to
 * extend a list must spread the old one.
 */
const show = (changes: WarehouseDashboardReply, { staffView = 'team', currentUserId }: View = {}) =>
  showWidget(
    <WarehouseDashboard data={{ ...data, ...changes }} staffView={staffView} currentUserId={currentUserId} />,
  );

test('nothing is shown to a user without a warehouse', async () => {
  await show({ warehouses: [] });
  expect(screen.getByText('انباری به شما اختصاص داده نشده است')).toBeTruthy();
  expect(screen.queryByTestId('warehouse-kpis')).toBeNull();
});

test.each<[string, boolean, View, string | null]>([
  ['who leads a team sees its work', true, { staffView: 'team' }, 'سارا رستمی'],
  ['who leads nobody sees no work', false, { staffView: 'team', currentUserId: 'u1' }, null],
  ['a keeper sees the own work', true, { staffView: 'self', currentUserId: 'u2' }, '۳۰۳'],
  ['a keeper may have done nothing', true, { staffView: 'self' }, 'در این بازه فعالیتی از شما ثبت نشده است'],
])('%s', async (_what, isSupervisor, view, text) => {
  await show({ isSupervisor }, view);
  // The pattern matches either staff card, and the query throws if both are drawn, so the cases
  // also prove that the two exclude each other.
  const card = screen.queryByTestId(/^widget-(staff|my-performance)$/);
  if (text) expect(within(card!).getByText(text)).toBeTruthy();
  else expect(card).toBeNull();
});

// Exactly 24 hours is not late, 24.5 is, hence one badge. The second order also shows the dashes
// for an unknown warehouse and customer, and its age rounded to 25.
test('an order is late after a day', async () => {
  const priorityOrders = [
    { orderHeaderId: 'a', ageHours: 24, warehouseId: 'w1' },
    { orderHeaderId: 'b', ageHours: 24.5, warehouseId: 'gone', totalAmount: 5 },
  ];
  await show({ priorityOrders });
  expect(screen.getAllByText('تأخیر')).toHaveLength(1);
  expect(screen.getByLabelText('— · —، — · ۵ ریال، ۲۵ ساعت، تأخیر')).toBeTruthy();
});

// The added state brings 5 to the 19 of the fixture, giving 24.
test('requisitions in further states count as open, without a bar', async () => {
  await show({ requisitionStates: [...data.requisitionStates, { key: 'held', title: 'معطل', count: 5 }] });
  expect(within(screen.getByTestId('kpi-openReq')).getByText('۲۴')).toBeTruthy();
  expect(screen.queryByText('معطل')).toBeNull();
});
