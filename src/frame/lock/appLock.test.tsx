/*
 * Runs the lock gate against a faked phone: the answers of its lock, the app-state events and the
 * clock are all set by the tests. Each test calls `open`, which stores a session, switches the
 * lock on and renders the gate around a text that plays the app. It then moves time and state with
 * `tell` or `beAway` and looks for the lock screen. The answer to the first question must be
 * arranged before `open`, because the lock asks as soon as it mounts.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState, type AppStateStatus, Text } from 'react-native';
import { sessionStore } from '@/core/session/session';
import { deviceAuth } from '@/platform/deviceAuth';
import { keyValueStore } from '@/platform/keyValueStore';
import { showInApp } from '@/testing/render';
import { AppLockGate } from './AppLockGate';
import { setAppLockEnabled } from './appLock';

jest.mock('@/platform/deviceAuth', () => ({
  deviceAuth: { enrolledLevel: jest.fn(), authenticate: jest.fn() },
}));
jest.mock('../start/designFonts', () => ({ useDesignFontsSettled: () => true }));

const { enrolledLevel, authenticate } = jest.mocked(deviceAuth);
const MINUTES = 60_000;

/**
 * Filled by the spy on `addEventListener`. `tell` sets the current state first, so a listener that
 * reads it sees the new one, and walks over a copy, so a listener added during the round is not
 * told of the same change.
 */
const listeners = new Set<(state: AppStateStatus) => void>();
function tell(state: AppStateStatus) {
  AppState.currentState = state;
  for (const listener of [...listeners]) listener(state);
}
/**
 * Runs on from test to test without a reset; that does no harm, since the lock compares times and
 * needs no fixed start.
 */
let now = 1_000_000;

const SIGNED_IN = {
  status: 'signedIn',
  tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 },
  profile: null,
  user: null,
} as const;

// The default phone has a strong biometric lock and a person who dismisses the question, so a test
// that arranges nothing stays locked without a note.
beforeEach(() => {
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  AppState.currentState = 'active';
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_type, listener) => {
    const own = listener as typeof tell;
    listeners.add(own);
    return { remove: () => void listeners.delete(own) } as ReturnType<typeof AppState.addEventListener>;
  });
  enrolledLevel.mockResolvedValue('biometricStrong');
  authenticate.mockResolvedValue({ success: false, error: 'user_cancel' });
});
// The reset also drops the call count and any one-time answer that a test left unused, which would
// otherwise reach the next test.
afterEach(() => {
  jest.restoreAllMocks();
  authenticate.mockReset();
});

async function open(session: Parameters<typeof sessionStore.set>[0] = SIGNED_IN) {
  sessionStore.set(session);
  await setAppLockEnabled(true);
  await showInApp(
    <AppLockGate>
      <Text>orders</Text>
    </AppLockGate>,
  );
}
const isLocked = () => screen.queryByTestId('screen-app-lock') !== null;
const pressUnlock = () => fireEvent.press(screen.getByTestId('btn-app-unlock'));
/**
 * 'background' is told twice, with the time passing in between, so the absence has to be counted
 * from the first. Counted from the second, an absence of 300,000 ms would measure 0 and lock
 * nothing.
 */
const beAway = (ms: number) =>
  act(async () => {
    tell('background');
    now += ms;
    tell('background');
    tell('active');
  });

it('hides the app at the start, and opens when the phone says so', async () => {
  await open();
  expect(isLocked()).toBe(true);
  expect(screen.queryByText('orders')).toBeNull();
  // The person dismissed the question that came by itself: no reproach, and another try.
  expect(screen.queryByTestId('app-lock-note')).toBeNull();
  authenticate.mockResolvedValue({ success: true });
  await pressUnlock();
  await waitFor(() => expect(isLocked()).toBe(false));
  expect(screen.getByText('orders')).toBeTruthy();
});

it('asks whoever left at the start once they are back', async () => {
  AppState.currentState = 'background';
  await open();
  expect(isLocked()).toBe(true);
  // `authenticate` waits for 'active' before it turns to the phone, so the lock is up but nothing
  // has been asked yet.
  expect(authenticate).not.toHaveBeenCalled();
  authenticate.mockResolvedValue({ success: true });
  await act(async () => tell('active'));
  expect(authenticate).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(isLocked()).toBe(false));
});

it('can be opened, and signed out of, after a question that got no answer', async () => {
  // A promise that never settles plays the question lost when the app was left.
  authenticate.mockReturnValueOnce(new Promise(() => {}));
  await open();
  expect(screen.getByTestId('btn-app-lock-sign-out')).toBeDisabled();
  await act(async () => {
    tell('background');
    tell('active');
  });
  // The give-up comes 1000 ms after 'active' in real time, so the usual one-second limit of
  // `waitFor` would be too tight.
  await waitFor(() => expect(screen.getByTestId('btn-app-lock-sign-out')).toBeEnabled(), { timeout: 2000 });
  // Giving up just frees the buttons; the next question needs a press.
  expect(authenticate).toHaveBeenCalledTimes(1);
  authenticate.mockResolvedValue({ success: true });
  await pressUnlock();
  await waitFor(() => expect(isLocked()).toBe(false));
});

it('locks again after five minutes in the background', async () => {
  authenticate.mockResolvedValueOnce({ success: true });
  await open();
  await waitFor(() => expect(isLocked()).toBe(false));
  // 299,999 ms is one short of `LOCK_AFTER_MS`. The next absence is exactly 300,000 ms and locks,
  // as the comparison is "at least".
  await beAway(5 * MINUTES - 1);
  expect(isLocked()).toBe(false);
  await beAway(5 * MINUTES);
  expect(isLocked()).toBe(true);
});

it('locks when the clock was set back, whatever it says by now', async () => {
  // Holds the awake count at 0, so the first half locks on the clock alone, which is 1 ms behind
  // the moment of leaving. In the second half the clock stands still and 300,000 awake ms do it.
  const awake = jest.spyOn(performance, 'now').mockReturnValue(0);
  authenticate.mockResolvedValueOnce({ success: true });
  await open();
  await waitFor(() => expect(isLocked()).toBe(false));
  await beAway(-1);
  expect(isLocked()).toBe(true);

  authenticate.mockResolvedValueOnce({ success: true });
  await pressUnlock();
  await waitFor(() => expect(isLocked()).toBe(false));
  await act(async () => tell('background'));
  awake.mockReturnValue(5 * MINUTES);
  await act(async () => tell('active'));
  expect(isLocked()).toBe(true);
});

it.each([
  ['cannot tell its locks', () => enrolledLevel.mockRejectedValue(new Error()), /دوباره امتحان کنید/],
  ['fails to ask', () => authenticate.mockRejectedValue(new Error()), /دوباره امتحان کنید/],
  ['refuses for now', () => authenticate.mockResolvedValue({ success: false, error: 'lockout' }), /زیاد بود/],
])('stays locked when the phone %s', async (_case, arrange, note) => {
  // Set before `arrange`, which may replace it. When the levels cannot be read, support is
  // 'unknown' and the phone is still asked, so this failure is what brings up the general text.
  authenticate.mockResolvedValue({ success: false, error: 'unknown' });
  arrange();
  await open();
  await waitFor(() => expect(screen.getByTestId('app-lock-note')).toHaveTextContent(note));
  expect(isLocked()).toBe(true);
  authenticate.mockResolvedValue({ success: true });
  await pressUnlock();
  await waitFor(() => expect(isLocked()).toBe(false));
});

it('gives up the lock on a phone that has none left', async () => {
  enrolledLevel.mockResolvedValue('none');
  await open();
  await waitFor(() => expect(isLocked()).toBe(false));
  // Off is stored as nothing at all: the choice formats `false` to null.
  expect(await keyValueStore.get('tejor.pref.appLock')).toBeNull();
});

it('shows nothing of the app while signing out, and no lock to the next who signs in', async () => {
  await open();
  await fireEvent.press(screen.getByTestId('btn-app-lock-sign-out'));
  // Sign-out may or may not be through at this moment. Both are fine, as long as the app is not
  // visible while the session still lasts.
  expect(isLocked() || sessionStore.get().status === 'signedOut').toBe(true);
  await waitFor(() => expect(sessionStore.get().status).toBe('signedOut'));
  // A new session in the same running gate, with no second `open`: the lock choice of the person
  // before must not carry over.
  await act(async () => sessionStore.set(SIGNED_IN));
  expect(isLocked()).toBe(false);
});
