/*
 * Edits a quantity whose write times out but is stored after all, and checks that the user isn't
 * told otherwise. `held` plays the service, while the hook is given 1 throughout, like a screen
 * that hasn't read the 60 yet.
 */
import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '../http/envelope';
import { useWaitingEdit } from './debouncedQty';
import { setFailureTeller } from './failures';
import { change } from './kinds';
import { LATE_MS } from './late';

test('a late value that was stored is not called unstored while the screen is slow to read it', async () => {
  jest.useFakeTimers();
  const tell = jest.fn();
  setFailureTeller(tell);
  let held = 1;
  const write = change<
    { seen: { qty: number }; typed: { qty: number } },
    { qty: number },
    { qty: number },
    void
  >({
    record: () => ['q'],
    read: async () => ({ qty: held }),
    valuesOf: (row) => row,
    names: { qty: 'q' },
    isOneField: true,
    send: async () => {
      throw new ApiError('timeout', 'late');
    },
  });
  const { result } = await renderHook(() =>
    useWaitingEdit<number>(1, (qty, seen) => write({ seen: { qty: seen }, typed: { qty } })),
  );
  await act(async () => {
    result.current.change(60, 0);
    await jest.advanceTimersByTimeAsync(10);
  });
  // Forgets what was told about the timeout itself; just later messages count.
  tell.mockClear();
  held = 60;
  await act(async () => {
    // Well past `READ_AGAIN_MS`, after which `commitWaiting` would report the value as not stored.
    await jest.advanceTimersByTimeAsync(10_000);
  });
  expect(tell.mock.calls.map(([e]) => e.message)).toEqual([]);
  await jest.advanceTimersByTimeAsync(LATE_MS);
  jest.useRealTimers();
});
