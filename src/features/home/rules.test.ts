/*
 * Pins down the pure rules behind the home screen: which dashboards may be switched between, which
 * one is shown, what a request carries and how refusals are recognised. No rendering or server is
 * needed, as each rule depends on its arguments alone.
 */
import { kindLabel } from './kinds';
import type { HomeResolve } from './records';
import {
  dashboardRequest,
  forecastPendingOf,
  isNoDashboardMessage,
  isNotAllowedMessage,
  pickView,
  viewsOf,
} from './rules';

const PERIOD = { preset: 'today', fromDate: '2026-10-01', toDate: '2026-10-02' } as const;
const DAYS = { fromDate: '2026-10-01', toDate: '2026-10-02' };

test('the views are those that the role may see and the business has', () => {
  // Kind 12 is in both lists but unknown to the app, so it drops out. The rest keep the order of
  // allowed, not that of available: 5, 1, 3.
  const resolve: HomeResolve = { kind: 1, kindTitle: '', allowed: [5, 1, 12, 3], available: [3, 5, 1, 12] };
  expect(viewsOf(resolve)).toEqual([5, 1, 3]);
  expect([kindLabel(4), kindLabel(9)]).toEqual(['عملکرد فروشنده', 'انباردار']);
});

// A stored choice wins only while it is among the views; then comes the service's kind, then the
// first view. Without views a known kind such as 7 is still taken, while the unknown 12 leaves
// null.
test.each([
  { stored: 7, views: [1, 3], server: 3, shown: 3 },
  { stored: null, views: [1, 3], server: 7, shown: 1 },
  { stored: null, views: [], server: 7, shown: 7 },
  { stored: 3, views: [1, 3], server: 1, shown: 3 },
  { stored: null, views: [], server: 12, shown: null },
] as const)(
  '$shown is shown when $stored is stored, $views are there and the service says $server',
  (row) => {
    expect(pickView(row.stored, row.views, row.server)).toBe(row.shown);
  },
);

test('each kind asks for what it needs', () => {
  // Kind 5 neither compares nor has warehouses, so the given warehouse is dropped and only the
  // dates remain.
  expect(dashboardRequest(5, PERIOD, ['w'])).toEqual(DAYS);
  expect(dashboardRequest(2, PERIOD, ['w'])).toEqual({ ...DAYS, compareWithPrevious: true });
  expect(dashboardRequest(8, PERIOD)).toEqual({ ...DAYS, warehouseIds: null });
  expect(dashboardRequest(8, PERIOD, ['w'])).toEqual({ ...DAYS, warehouseIds: ['w'] });
});

test('the refusals of the service are known however they are spaced', () => {
  // A joiner and a double space here, a vowel mark in the next text: both are stripped from
  // message and phrase alike before comparing.
  expect(isNoDashboardMessage('برای شما داشبوردی\u200cتعریف  نشده است')).toBe(true);
  expect(isNotAllowedMessage('این داشبورد بَرای نقش  شما مجاز\u200c نیست.')).toBe(true);
  expect([isNotAllowedMessage(''), isNoDashboardMessage(undefined)]).toEqual([false, false]);
  // Only the boolean true counts as pending; the text 'true' does not.
  expect(forecastPendingOf({ commission: { forecastPending: 'true' as unknown as boolean } })).toBe(false);
});
