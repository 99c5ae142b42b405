/*
 * Runs the prompt and the bridge for push notifications against a simulated device. The tests
 * cover when the prompt appears, how the device follows the business and the stored choice, and
 * where a tapped notification leads. The mocks read mockDevice at the time of each call, so a test
 * can set the token or play a tap while the components are mounted. Session and stored choice are
 * the real stores, changed directly by the tests.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import type { PushPayload, PushToken } from '@/core/session/push';
import { sessionStore } from '@/core/session/session';
import { keyValueStore } from '@/platform/keyValueStore';
import { showInApp } from '@/testing/render';
import { router } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { PushBridge } from './PushBridge';
import { PushPrompt } from './PushPrompt';
import { setPushChoice } from './pushChoice';

/**
 * The name has to begin with "mock": jest lifts the jest.mock calls above this line and lets their
 * factories refer to outer variables with that prefix alone.
 */
const mockDevice = {
  token: null as PushToken | null,
  // Replaced by the bridge's own callback once it subscribes through onOpen.
  open: (_payload: PushPayload) => {},
  unregister: jest.fn(async () => {}),
};
jest.mock('@/core/config', () => {
  const actual = jest.requireActual('@/core/config');
  // pushChoice.ts compares the provider with 'none' while it loads, so the value must be in place
  // before the imports run.
  return { ...actual, appConfig: { ...actual.appConfig, pushProvider: 'fcm' } };
});
jest.mock('@/platform/network', () => ({ network: { onChange: () => () => {} } }));
jest.mock('@/core/session/push', () => ({
  ...jest.requireActual('@/core/session/push'),
  pushProvider: {
    register: async () => mockDevice.token,
    // Wrapped, not passed on directly: the factory can run before mockDevice has its value.
    unregister: () => mockDevice.unregister(),
    onTokenChange: () => () => {},
    onMessage: () => () => {},
    onOpen: (callback: typeof mockDevice.open) => {
      mockDevice.open = callback;
      return () => {};
    },
  },
}));

const TOKEN: PushToken = { provider: 'fcm', token: 't' };
const profileOf = (shopId: string) => ({
  shopId,
  ownerUserInfoId: 'o',
  title: '',
  logoUrl: null,
  ownerTypeCode: null,
});
const signedIn = (shopId: string) =>
  ({
    status: 'signedIn',
    tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 },
    profile: profileOf(shopId),
  }) as const;
const signedOut = { status: 'signedOut', tokens: null, profile: null } as const;

it('offers notifications once, after the start, and remembers a refusal', async () => {
  jest.useFakeTimers();
  sessionStore.set(signedIn('1'));
  await showInApp(<PushPrompt ready />);
  // One millisecond short of the 1500 at which the sheet is due.
  await act(async () => jest.advanceTimersByTime(1499));
  expect(screen.queryByTestId('sheet-push-prompt')).toBeNull();
  await act(async () => jest.advanceTimersByTime(1));
  expect(screen.getByTestId('sheet-push-prompt')).toBeTruthy();
  // The device still has no token here, so allowing fails and 'off' is what gets stored.
  await fireEvent.press(screen.getByTestId('btn-push-allow'));
  // Long past the first delay, to show that the sheet does not come back.
  await act(async () => jest.advanceTimersByTime(5000));
  expect(screen.queryByTestId('sheet-push-prompt')).toBeNull();
  // Read under its full key, so a changed prefix, which would lose the answers already stored,
  // fails here.
  expect(await keyValueStore.get('tejor.pref.push.enabled')).toBe('off');
  jest.useRealTimers();
});

it('registers the device for each business, and removes it when switched off', async () => {
  const sent = answerClient(api.user, {});
  mockDevice.token = TOKEN;
  sessionStore.set(signedIn('1'));
  await setPushChoice('on');
  await showInApp(<PushBridge />);
  await waitFor(() => expect(sent.devices).toHaveLength(1));
  // Changes the business alone; the session stays signed in.
  await act(async () => sessionStore.set({ profile: profileOf('2') }));
  await waitFor(() => expect(sent.devices).toHaveLength(2));
  await act(() => setPushChoice('off'));
  await waitFor(() => expect(mockDevice.unregister).toHaveBeenCalledTimes(1));
  // One removal, although the device was registered for two businesses.
  expect(sent['devices/delete']).toHaveLength(1);
});

it('opens the latest tapped notification as soon as somebody is signed in', async () => {
  sessionStore.set(signedOut);
  await showInApp(<PushBridge />);
  await act(async () => mockDevice.open({ userMessageId: null, link: '/orders/1' }));
  // The second tap replaces the first while both wait. Its scheme is in capitals and must still
  // come out as the path /orders/2.
  await act(async () => mockDevice.open({ userMessageId: null, link: 'TEJORIX://orders/2' }));
  expect(router.navigate).not.toHaveBeenCalled();
  // Over a screen above the tabs a second set of tabs would open.
  router.canDismiss.mockReturnValue(true);
  await act(async () => sessionStore.set(signedIn('1')));
  // A later change of business must not open the same notification again, hence the single path
  // counted below.
  await act(async () => sessionStore.set(signedIn('2')));
  expect(router.navigate.mock.calls.at(-1)).toEqual(['/orders/2', { withAnchor: true }]);
  expect(router.navigate.mock.calls.filter(([to]) => String(to).startsWith('/'))).toHaveLength(1);
  expect(router.dismissAll).toHaveBeenCalledTimes(1);
});
