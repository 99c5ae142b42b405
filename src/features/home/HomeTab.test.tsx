/*
 * Checks where the home tab takes a user after signing in: to the greeting, to nothing while the
 * setup of the business is unfinished, to an error with a retry, or on to the catalogue. Each test
 * overrides one of the faked services set up before it and then drives the reply, the clock or the
 * route.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { showInApp } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { HomeTab } from './HomeTab';

beforeEach(() => {
  sessionStore.set({ status: 'signedIn', tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 } });
  answerClient(api.sec, { check: () => ({ roleList: [] }) });
  // The null entry makes sure that a gap in the list of menus doesn't break the screen.
  answerClient(api.user, { menus: () => [null, { path: '/accounting' }] });
  answerClient(api.sal, {});
});

it('greets while the state of the setup is unknown, and hides from a manager who has to finish it', async () => {
  let reply = (_status: object) => {};
  // Keeps the request open until the test calls `reply`, which gives it time to see the greeting
  // first.
  answerClient(api.buz, { onboarding: () => new Promise((resolve) => (reply = resolve)) });
  await showInApp(<HomeTab />);
  await waitFor(() => screen.getByTestId('screen-home-welcome'));
  await act(async () => reply({ header: { canManage: true, isLegacy: false, isComplete: false } }));
  await waitFor(() => expect(screen.queryByTestId('screen-home-welcome')).toBeNull());
});

it('offers to read the rights again when that failed', async () => {
  jest.useFakeTimers();
  // Read anew at each call, so flipping it later lets the retry succeed without another handler.
  let isBroken = true;
  answerClient(api.user, {
    menus: () => {
      if (isBroken) throw new Error('no');
      return [];
    },
  });
  await showInApp(<HomeTab />);
  expect(screen.getByTestId('screen-home-loading')).toBeTruthy();
  // Two more attempts are made before it counts as failed.
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  jest.useRealTimers();
  expect(screen.getByTestId('access-error')).toBeTruthy();
  isBroken = false;
  await fireEvent.press(screen.getByTestId('btn-retry'));
  await waitFor(() => screen.getByTestId('screen-home-welcome'));
});

it('sends a buyer on to the goods, unless he is on his way elsewhere', async () => {
  answerClient(api.sec, { check: () => ({ roleList: ['ShoppingCart'] }) });
  // The path alone would allow the redirect, so only the navigation under way can hold it back.
  await standAt({ isNavigating: true });
  await showInApp(<HomeTab />);
  await waitFor(() => expect(screen.queryByTestId('screen-home-loading')).toBeNull());
  await standAt({ path: '/settings' });
  expect(router.replace).not.toHaveBeenCalled();
  await standAt({ path: '/' });
  // The full list of calls is compared, so a second redirect would fail the test too.
  expect(router.replace.mock.calls).toEqual([['/seller-catalog']]);
});
