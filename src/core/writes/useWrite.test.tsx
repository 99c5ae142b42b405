/*
 * Runs `useWrite` in a rendered hook and checks when the user is told of a failure, against what
 * the write or its follow-up reading comes to. The functions under test pass failures to
 * `reportFailure`, and a mock set through `setFailureTeller` records which of them reach the user.
 * Both tests share one query client, and each sets a teller of its own before it renders the hook.
 */
import { QueryClient } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { queryFrame } from '@/testing/render';
import { ApiError } from '../http/envelope';
import { READABLE_MS, reportFailure, setFailureTeller } from './failures';
import { setting } from './kinds';
import { useWrite } from './useWrite';

/**
 * Finished mutations stay in the cache without a garbage collection timer, which could otherwise
 * keep Jest waiting after the last test.
 */
const client = new QueryClient({ defaultOptions: { mutations: { gcTime: Infinity } } });

test.each([
  ['arrived', true, 'success', 0],
  ['never arrived', false, 'error', 1],
] as const)(
  'tells of a lost answer only once it is clear that the write %s',
  async (_, isHeld, status, told) => {
    const tell = jest.fn();
    setFailureTeller(tell);
    const invalidated = jest.spyOn(client, 'invalidateQueries');
    const write = setting({
      send: async () => {
        const error = new ApiError('timeout', 'late');
        // Reported before it is thrown, so the failure is already pending when the search for the
        // lost write begins.
        reportFailure(error);
        throw error;
      },
      isHeld: async () => {
        // The search takes longer than the toast would have waited.
        await new Promise((resolve) => setTimeout(resolve, 20));
        expect(tell).not.toHaveBeenCalled();
        return isHeld;
      },
    });
    const { result } = await renderHook(() => useWrite(write, { outdates: [['orders']] }), {
      wrapper: queryFrame(client),
    });
    await act(async () => {
      result.current.mutate(undefined);
    });
    await waitFor(() => expect(result.current.status).toBe(status));
    await waitFor(() => expect(tell).toHaveBeenCalledTimes(told));
    // What the write outdates is read again in both cases, after the failure too.
    expect(invalidated).toHaveBeenCalledWith({ queryKey: ['orders'] });
    invalidated.mockRestore();
  },
);

test('a reading that fails after a while is told after the outcome that waited for it', async () => {
  const tell = jest.fn();
  setFailureTeller(tell);
  jest.useFakeTimers();
  const outdates = async () => {
    await new Promise((resolve) => setTimeout(resolve, 2 * READABLE_MS));
    // The reading reports its failure but doesn't throw, so the mutation still succeeds.
    reportFailure(new ApiError('timeout', 'late'));
  };
  const { result } = await renderHook(() => useWrite(async () => {}, { outdates }), {
    wrapper: queryFrame(client),
  });
  const hasEnded = jest.fn();
  await act(async () => {
    void result.current.mutateAsync(undefined).then(hasEnded);
    await jest.advanceTimersByTimeAsync(2 * READABLE_MS + 100);
  });
  expect(hasEnded).toHaveBeenCalled();
  expect(tell).not.toHaveBeenCalled();
  // The reading failed 100 ms before this point, so its failure gets a wait of its own, counted
  // from then.
  await act(() => jest.advanceTimersByTimeAsync(READABLE_MS));
  expect(tell).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
