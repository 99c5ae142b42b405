/*
 * Runs the home screen against a faked sales service, from reading the list of dashboards to the
 * dashboard, the greeting or the error that follows. The tests cover what stays on screen during a
 * new attempt, the switch between warehouses, the recovery from a refused dashboard and the second
 * reading of a pending forecast. The number and content of the recorded requests matter as much as
 * the texts on screen.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';
import { api } from '@/core/http/services';
import { preferences } from '@/core/preferences';
import { sessionStore } from '@/core/session/session';
import { saleManagerReply, warehouseManagerReply } from '@/fixtures/home';
import { showInApp } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { HomeScreen } from './HomeScreen';
import { FORECAST_RETRY_MS } from './queries';
import type { HomeDashboardRequest } from './records';
import { storedView } from './storedView';

const HEADER = <Text>header</Text>;
const PERIOD = { fromDate: '2026-10-01', toDate: '2026-10-02' };
/**
 * Makes a handler that fails with the given message. The wording matters, as the screen tells "no
 * dashboard" and "not allowed" from other failures by it.
 */
const refuse = (message: string) => () => {
  throw new Error(message);
};
/**
 * Allows and offers the same views, so that none is lost between the two lists.
 */
const resolveTo = (kind: number, views: number[]) => () => ({ kind, allowed: views, available: views });

const RESOLVE = 'home/dashboard/resolve';
const MANAGER = 'home/dashboard/saleManager';

beforeEach(async () => {
  sessionStore.set({ status: 'signedIn', tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 } });
  answerClient(api.sec, { check: () => ({ roleList: [] }) });
  answerClient(api.user, { menus: () => [] });
  // The choice outlives a single test, so it is cleared here, or one test would open the dashboard
  // that another has picked.
  await act(() => storedView.choose(null));
});

// The first message has a zero-width non-joiner where the next table of cases has a space; both
// spellings must lead to the greeting. In the second case kind 3 is allowed but not available,
// which leaves nothing to show.
test.each([
  [
    'welcomes whoever has no dashboard',
    refuse('برای شما داشبوردی\u200cتعریف نشده است'),
    'screen-home-welcome',
  ],
  ['welcomes where the business lacks it', () => ({ allowed: [3], available: [] }), 'screen-home-welcome'],
  ['offers another attempt after a failure', refuse('خطا'), 'btn-retry'],
])('%s', async (_what, resolve, testID) => {
  answerClient(api.sal, { [RESOLVE]: resolve });
  const { queryClient } = await showInApp(<HomeScreen header={HEADER} />);
  await waitFor(() => screen.getByTestId(testID));
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  await act(async () => {});
});

test.each([
  ['the greeting', refuse('برای شما داشبوردی تعریف نشده است'), 'screen-home-welcome'],
  ['a failure', refuse('خطا'), 'btn-retry'],
])('%s stays while the dashboards are asked for again', async (_what, resolve, testID) => {
  answerClient(api.sal, { [RESOLVE]: resolve });
  const { queryClient } = await showInApp(<HomeScreen />);
  await waitFor(() => screen.getByTestId(testID));
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  await act(async () => {});
  // A promise that never settles keeps the new attempt in flight, so the checks below see the
  // screen in the middle of it.
  answerClient(api.sal, { [RESOLVE]: () => new Promise(() => {}) });
  const retry = screen.queryByTestId('btn-retry');
  // The error has a button for trying again. The greeting has none, so its queries are invalidated
  // by hand.
  if (retry) await fireEvent.press(retry);
  else await act(async () => void queryClient.invalidateQueries());
  expect(queryClient.isFetching()).toBeGreaterThan(0);
  expect(screen.getByTestId(testID)).toBeTruthy();
});

test('a supervisor of warehouses sees one of them at a time', async () => {
  // The reply gives away which request it answers: 99 without a warehouse, 5 with one. Seeing ۵
  // and not ۹۹ shows that the screen has moved on to a single warehouse.
  const sent = answerClient(api.sal, {
    [RESOLVE]: resolveTo(8, [8]),
    'home/dashboard/warehouseSupervisor': ({ warehouseIds }) => ({
      ...warehouseManagerReply(PERIOD),
      awaitingCollectionCount: warehouseIds ? 5 : 99,
    }),
  });
  const { queryClient } = await showInApp(<HomeScreen />);
  await waitFor(() => screen.getByText('۵'));
  expect(screen.queryByText('۹۹')).toBeNull();
  expect(screen.queryByTestId('home-warehouse-__all')).toBeNull();
  await fireEvent.press(screen.getByTestId('home-warehouse-w2'));
  const requests = sent['home/dashboard/warehouseSupervisor'] as HomeDashboardRequest[];
  // Both numbers are checked together, so the wait ends only when the third request has been sent
  // and nothing is loading.
  await waitFor(() => expect([requests.length, queryClient.isFetching()]).toEqual([3, 0]));
  await act(async () => {});
  // The first request names no warehouse, then `w1` is taken without a press, and `w2` follows the
  // press above.
  expect(requests.map(({ warehouseIds }) => warehouseIds)).toEqual([null, ['w1'], ['w2']]);
});

test('a dashboard that the role has lost gives way to another', async () => {
  // The stored 5 wins over the 2 that the service suggests, so the accountant's dashboard is asked
  // for first and refused. The choice is then cleared, the list is read a second time, and 2 is
  // shown.
  await act(() => storedView.choose(5));
  const sent = answerClient(api.sal, {
    [RESOLVE]: resolveTo(2, [2, 5]),
    'home/dashboard/accountant': refuse('این داشبورد برای نقش شما مجاز نیست.'),
    [MANAGER]: () => saleManagerReply(PERIOD),
  });
  await showInApp(<HomeScreen />);
  await waitFor(() => screen.getByText('خلاصه فروش'));
  expect(sent[RESOLVE]).toHaveLength(2);
  expect(await preferences.get('home.view.v1')).toBeNull();
});

test('the only dashboard, refused, says so instead of leaving the screen blank', async () => {
  answerClient(api.sal, {
    [RESOLVE]: resolveTo(2, [2]),
    [MANAGER]: refuse('این داشبورد برای نقش شما مجاز نیست.'),
  });
  // Reading the list again brings back the same single dashboard, so the error has to appear in
  // place of endless skeletons.
  await showInApp(<HomeScreen />);
  await waitFor(() => screen.getByTestId('btn-retry'));
});

test('a pending forecast is read again once, and only while it is shown', async () => {
  const sent = answerClient(api.sal, {
    [RESOLVE]: resolveTo(2, [2]),
    [MANAGER]: () => ({ ...saleManagerReply(PERIOD), commission: { forecastPending: true } }),
  });
  await showInApp(<HomeScreen />);
  await waitFor(() => screen.getByText('در حال محاسبه…'));
  // Goes 100 ms past the delay, so a reading that is due has surely begun.
  const wait = () => act(() => jest.advanceTimersByTimeAsync(FORECAST_RETRY_MS + 100));
  // Faked only now, because the first load above waits in real time.
  jest.useFakeTimers();
  try {
    await standAt({ isFocused: false });
    await wait();
    // The delay has passed with the screen out of focus, and still there is only the first
    // request.
    expect(sent[MANAGER]).toHaveLength(1);
    await standAt({ isFocused: true });
    await wait();
    await wait();
    // Two more delays add one request, not two, though the reply still says that the forecast is
    // pending.
    expect(sent[MANAGER]).toHaveLength(2);
  } finally {
    // In `finally`, so that a failed check doesn't leave fake timers to the tests after it.
    jest.useRealTimers();
  }
});
