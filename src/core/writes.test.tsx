/*
 * Runs `useWrite` with a write whose answer is always lost, and lets `find` decide how it ends. A
 * row that is found makes it a success without a report; finding nothing leaves the error,
 * reported once. Both cases share one client.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { ApiError } from './envelope';
import { reportFailure } from './lostAnswers';
import { useWrite } from './writes';

/**
 * With an infinite `gcTime` no clean-up timer is left to keep Jest waiting.
 */
const client = new QueryClient({ defaultOptions: { mutations: { gcTime: Infinity } } });
const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);

/** A write that arrives or not, and whose answer is lost as the client reports it. */
function lostWrite(report: () => void) {
  return async () => {
    const error = new ApiError('timeout', 'late');
    // The same error object is reported and then thrown, so the report is already pending when
    // `find` runs.
    reportFailure(error, report);
    throw error;
  };
}

test.each([
  ['arrived', 'row', 'success', 0],
  ['never arrived', undefined, 'error', 1],
] as const)('looks for a write whose answer was lost: %s', async (_, found, status, reports) => {
  const report = jest.fn();
  const invalidated = jest.spyOn(client, 'invalidateQueries');
  const { result } = await renderHook(
    () =>
      useWrite({
        write: lostWrite(report),
        outdates: [['orders']],
        find: async () => {
          // The search takes longer than the toast would have waited.
          await new Promise((resolve) => setTimeout(resolve, 20));
          expect(report).not.toHaveBeenCalled();
          return found;
        },
      }),
    { wrapper },
  );
  await act(async () => {
    result.current.mutate(undefined);
  });
  await waitFor(() => expect(result.current.status).toBe(status));
  await waitFor(() => expect(report).toHaveBeenCalledTimes(reports));
  // Holds in both cases, as `onSuccess` and `onError` both read again.
  expect(invalidated).toHaveBeenCalledWith({ queryKey: ['orders'] });
  // Otherwise the second case could pass on calls from the first.
  invalidated.mockRestore();
});
