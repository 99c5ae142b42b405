/*
 * Checks, with a faked clock and a `check` call that fails until `isConnected` is set, that a wait
 * ends with its session even without an answer, and that a wait begun in the next session needs
 * its own.
 */
import { ApiError } from '../http/envelope';
import { api } from '../http/services';
import { sessionStore } from '../session/session';
import { whenReachable } from './reachable';

test('whoever waits for the service ends with the session; the next one waits by itself', async () => {
  jest.useFakeTimers();
  let isConnected = false;
  jest.spyOn(api.sec, 'post').mockImplementation(async () => {
    if (!isConnected) throw new ApiError('network', 'قطع');
  });
  const hasEnded = [jest.fn(), jest.fn()] as const;
  sessionStore.set({ status: 'signedIn' });
  void whenReachable().then(hasEnded[0]);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(hasEnded[0]).not.toHaveBeenCalled();
  sessionStore.set({ status: 'signedOut' });
  await jest.advanceTimersByTimeAsync(0);
  expect(hasEnded[0]).toHaveBeenCalled();

  sessionStore.set({ status: 'signedIn' });
  void whenReachable().then(hasEnded[1]);
  // The service is asked 4 s and 12 s after the start, so 10 s covers one failed check and the
  // next one finds it connected.
  await jest.advanceTimersByTimeAsync(10_000);
  expect(hasEnded[1]).not.toHaveBeenCalled();
  isConnected = true;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(hasEnded[1]).toHaveBeenCalled();
  jest.useRealTimers();
});
