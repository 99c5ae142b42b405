import { notifyManager, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { createTestClient } from '@/testing/render';
import { ApiError } from './http/envelope';
import { useLastingFailure } from './lastingFailure';
import { reportFailure, setFailureTeller } from './writes/failures';

// The app sets the same scheduler.
beforeAll(() => notifyManager.setScheduler(queueMicrotask));

test('a failure in the place of the data gets no toast, one behind older data does', async () => {
  const client = createTestClient();
  const wrapper = ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  const toast = jest.fn();
  setFailureTeller(toast);
  let fails = true;
  const queryFn = async () => {
    if (!fails) return 'rows';
    const error = new ApiError('server', 'failed');
    reportFailure(error);
    throw error;
  };
  const { result } = await renderHook(
    () => {
      const query = useQuery({ queryKey: ['rows'], queryFn });
      return { query, ...useLastingFailure(query) };
    },
    { wrapper },
  );
  await waitFor(() => expect(result.current.failure).toBeTruthy());
  expect(toast).not.toHaveBeenCalled();

  fails = false;
  await act(() => result.current.retry());
  expect(result.current.query.data).toBe('rows');
  fails = true;
  await act(() => result.current.retry());
  await waitFor(() => expect(toast).toHaveBeenCalledTimes(1));
  client.clear();
});
