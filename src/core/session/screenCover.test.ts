/*
 * Checks that `share` hands a result over once the app is uncovered and in front, and drops it if
 * its session has ended. `beforeEach` catches the app-state listener in `tellAppState`, and `beIn`
 * calls it by hand. The cover is reset before each test, but the session store is shared and keeps
 * its state.
 */
import { AppState, type AppStateStatus } from 'react-native';
import { beginSharing, screenCover } from './screenCover';
import { SIGNED_OUT, sessionStore } from './session';

let tellAppState = (_state: AppStateStatus) => {};
const beIn = (state: AppStateStatus) => {
  // Set before the listener is told: `isInSight` reads `currentState`, not the argument.
  AppState.currentState = state;
  tellAppState(state);
};

beforeEach(() => {
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_type, listener) => {
    tellAppState = listener as typeof tellAppState;
    return { remove() {} } as ReturnType<typeof AppState.addEventListener>;
  });
  beIn('active');
  screenCover.set(false);
});

/**
 * `setImmediate` fires after the pending promise callbacks, so a `send` let through too early
 * would show by then.
 */
const settle = () => new Promise(setImmediate);

it('shares nothing over the lock, nor from behind, where the lock may be due', async () => {
  const send = jest.fn(async () => {});
  const share = beginSharing();
  beIn('background');
  // Not awaited yet: it can't resolve until the app is in sight.
  const isDone = share(send);
  await settle();
  // `AppLockGate` sets the cover before anything else learns that the app is back.
  screenCover.set(true);
  beIn('active');
  await settle();
  expect(send).not.toHaveBeenCalled();
  screenCover.set(false);
  await isDone;
  expect(send).toHaveBeenCalledTimes(1);
});

it.each([
  ['ended under the lock', () => sessionStore.set(SIGNED_OUT)],
  ['became that of another business', () => sessionStore.set({ status: 'signedIn' })],
])('drops what was made for a session that %s', async (_case, end) => {
  const send = jest.fn(async () => {});
  const share = beginSharing();
  screenCover.set(true);
  const isDone = share(send);
  end();
  screenCover.set(false);
  await isDone;
  expect(send).not.toHaveBeenCalled();
  // A token that is renewed belongs to the same session.
  const next = beginSharing();
  sessionStore.set({ tokens: null });
  await next(send);
  expect(send).toHaveBeenCalledTimes(1);
});
