import { InfiniteQueryObserver, QueryObserver } from '@tanstack/react-query';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import { useWarehouses } from '@/core/lookups/warehouses';
import { preferences } from '@/core/preferences';
import { nextPageOf, usePages } from '@/core/queries';
import { SessionProvider } from '@/core/session/SessionProvider';
import { sessionStore } from '@/core/session/session';
import { reportFailure, setFailureTeller } from '@/core/writes/failures';
import { fatalErrors } from '@/platform/fatalErrors';
import { queryFrame } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { AppIntro } from './AppIntro';
import { crashEntryOf, installCrashLog, setCrashScreen, takeLastCrash } from './crashLog';
import { bindQueryManagers, createQueryClient } from './queryClient';
import { createStoredChoice } from './storedChoice';

const mockNetwork = { tell: (_online: boolean) => {} };
jest.mock('@/platform/network', () => ({
  network: {
    onChange(callback: (online: boolean) => void) {
      mockNetwork.tell = callback;
      return () => {};
    },
  },
}));

const WAIT_MS = 800;

describe('the crash log', () => {
  it('keeps the gist of whatever was thrown', () => {
    const error = new RangeError('x'.repeat(501));
    error.stack = Array.from({ length: 20 }, (_, line) => `line ${line}`).join('\n');
    const moment = new Date('2025-01-02T03:04:05.678Z');
    expect(crashEntryOf(error, moment, '/orders/12')).toEqual({
      at: '2025-01-02T03:04:05.678Z',
      screen: '/orders/12',
      name: 'RangeError',
      message: 'x'.repeat(500),
      stack: 'line 0\nline 1\nline 2\nline 3\nline 4\nline 5\nline 6\nline 7',
    });
    expect(crashEntryOf('oops', moment, null)).toMatchObject({
      name: 'Error',
      message: 'oops',
      screen: null,
    });
  });

  it('writes a fatal error before the app ends, and gives it once', async () => {
    const end = jest.fn();
    fatalErrors.replaceHandler(end);
    installCrashLog();
    installCrashLog();
    setCrashScreen('/more');
    const report = fatalErrors.currentHandler();

    report?.(new Error('mild'), false);
    expect(end).toHaveBeenCalledTimes(1);
    expect(await takeLastCrash()).toBeNull();

    report?.(new Error('fatal'), true);
    expect(end).toHaveBeenCalledTimes(1);
    await act(async () => {});
    expect(end).toHaveBeenCalledTimes(2);
    expect(await takeLastCrash()).toMatchObject({ message: 'fatal', screen: '/more' });
    expect(await takeLastCrash()).toBeNull();

    jest.useFakeTimers();
    const write = jest.spyOn(preferences, 'set').mockReturnValue(new Promise(() => {}));
    report?.(new Error('stuck'), true);
    jest.advanceTimersByTime(WAIT_MS - 1);
    expect(end).toHaveBeenCalledTimes(2);
    jest.advanceTimersByTime(1);
    expect(end).toHaveBeenCalledTimes(3);
    write.mockRestore();
    jest.useRealTimers();
  });
});

const OF_BUSINESS = { CheckUser: true, ForTransferRequest: true };
const useOwnAndCustomers = () => ({
  own: useWarehouses(OF_BUSINESS).data,
  sameInOtherOrder: useWarehouses({ ForTransferRequest: true, CheckUser: true }).data,
  ofCustomer: useWarehouses({ ...OF_BUSINESS, OwnerNetworkId: undefined }, false).data,
});

const readPage = jest.fn<Promise<{ currentPage: number; totalPages: number }>, [page: number]>();
const useList = () => ({
  ...usePages({
    queryKey: ['list'],
    queryFn: ({ pageParam }) => readPage(pageParam),
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
    retryDelay: 0,
  }),
});

describe('the server cache', () => {
  const failing = (error: Error) => jest.fn(() => Promise.reject(error));

  it('tries again once, and only what a second try can mend', async () => {
    const client = createQueryClient();
    client.setDefaultOptions({
      queries: { ...client.getDefaultOptions().queries, retryDelay: 0, gcTime: 0 },
    });
    const cases = [
      [new ApiError('timeout', ''), 2],
      [new ApiError('business', ''), 1],
      [new Error(), 1],
    ] as const;
    for (const [error, tries] of cases) {
      const queryFn = failing(error);
      // A plain fetch retries only when told to; a mounted query does by itself.
      const retry = client.getDefaultOptions().queries?.retry;
      await client
        .fetchQuery({ queryKey: [tries, error.message, error.name], queryFn, retry })
        .catch(() => {});
      expect(queryFn).toHaveBeenCalledTimes(tries);
      client.clear();
    }
  });

  it('asks whatever the phone says of the network, and what had failed again when it returns', async () => {
    const client = createQueryClient();
    const unbind = bindQueryManagers(client);
    client.mount();
    mockNetwork.tell(false);
    let isDown = true;
    const queryFn = jest.fn(async () => {
      if (isDown) throw new ApiError('business', 'نشد');
      return 'reply';
    });
    const observer = new QueryObserver(client, { queryKey: ['offline'], queryFn });
    const stop = observer.subscribe(() => {});
    await waitFor(() => expect(observer.getCurrentResult().isError).toBe(true));
    expect(queryFn).toHaveBeenCalledTimes(1);
    isDown = false;
    mockNetwork.tell(true);
    await waitFor(() => expect(observer.getCurrentResult().data).toBe('reply'));
    stop();
    client.unmount();
    client.clear();
    unbind();
  });

  it('asks again for what found no network once the service answers, though the phone says nothing', async () => {
    const client = createQueryClient();
    const unbind = bindQueryManagers(client);
    jest.useFakeTimers();
    sessionStore.set({ status: 'signedIn' });
    let isConnected = false;
    const answer = async () => {
      if (!isConnected) throw new ApiError('network', '');
      return 'reply';
    };
    jest.spyOn(api.sec, 'post').mockImplementation(answer);
    client.mount();
    const observer = new QueryObserver(client, { queryKey: ['header'], queryFn: answer, retry: false });
    const stop = observer.subscribe(() => {});
    readPage.mockImplementation(async (currentPage) => {
      if (currentPage > 1) await answer();
      return { currentPage, totalPages: 2 };
    });
    const list = new InfiniteQueryObserver(client, {
      queryKey: ['list'],
      queryFn: ({ pageParam }) => readPage(pageParam),
      initialPageParam: 1,
      getNextPageParam: nextPageOf,
      staleTime: 0,
      retry: false,
    });
    const stopList = list.subscribe(() => {});
    await jest.advanceTimersByTimeAsync(1_000);
    void list.fetchNextPage();
    await jest.advanceTimersByTimeAsync(9_000);
    expect(observer.getCurrentResult().isError).toBe(true);
    expect(list.getCurrentResult().isFetchNextPageError).toBe(true);
    isConnected = true;
    await jest.advanceTimersByTimeAsync(60_000);
    expect(observer.getCurrentResult().data).toBe('reply');
    expect(list.getCurrentResult().data?.pages).toHaveLength(2);
    // A page that is read again without need may fail, and the list would lose its place.
    expect(readPage.mock.calls.flat()).toEqual([1, 2, 2]);

    // What never gets through, though the service answers, isn't asked for all the time.
    const broken = jest.fn().mockRejectedValue(new ApiError('network', ''));
    const stopBroken = new QueryObserver(client, {
      queryKey: ['broken'],
      queryFn: broken,
      retry: false,
    }).subscribe(() => {});
    await jest.advanceTimersByTimeAsync(10 * 60_000);
    expect(broken.mock.calls.length).toBeGreaterThan(2);
    expect(broken.mock.calls.length).toBeLessThan(8);
    expect(readPage.mock.calls.flat()).toEqual([1, 2, 2]);
    stopBroken();
    stopList();
    stop();
    client.unmount();
    client.clear();
    unbind();
    jest.restoreAllMocks();
    jest.useRealTimers();
  });

  it('asks once more for each lost page of a list that it reads again, and says nothing of it', async () => {
    const tell = jest.fn();
    setFailureTeller(tell);
    const client = createQueryClient();
    const lost = new Map<number, number>();
    readPage.mockImplementation(async (currentPage) => {
      const wait = lost.get(currentPage);
      if (wait === undefined) return { currentPage, totalPages: 3 };
      lost.delete(currentPage);
      await new Promise((resolve) => setTimeout(resolve, wait));
      const error = new ApiError('network', '');
      reportFailure(error);
      throw error;
    });
    const { result } = await renderHook(useList, { wrapper: queryFrame(client) });
    await waitFor(() => expect(result.current.data).toBeDefined());
    for (const page of [2, 3]) {
      await act(async () => void (await result.current.fetchNextPage()));
      expect(result.current.data?.pages).toHaveLength(page);
    }
    readPage.mockClear();
    // One is lost while the list waits for it, the other before.
    lost.set(2, 50).set(3, 0);
    await act(async () => void (await result.current.refetch()));
    expect(result.current.isError).toBe(false);
    expect(readPage.mock.calls.flat()).toEqual([1, 2, 3, 2, 3]);
    expect(tell).not.toHaveBeenCalled();
    client.clear();
  });

  it('knows nothing of a customer who is not chosen yet, whatever it knows of the business itself', async () => {
    const sent = answerRequests({ 'GET warehouse': () => [{ warehouseId: 'own' }] });
    const client = createQueryClient();
    const Frame = queryFrame(client);
    const wrapper = ({ children }: PropsWithChildren) => (
      <Frame>
        <SessionProvider>{children}</SessionProvider>
      </Frame>
    );
    const { result, unmount } = await renderHook(useOwnAndCustomers, { wrapper });
    const own = [{ warehouseId: 'own' }];
    await waitFor(() => expect(result.current.own).toEqual(own));
    const known = result.current;
    await unmount();
    client.clear();
    expect(known).toEqual({ own, sameInOtherOrder: own, ofCustomer: undefined });
    expect(sent).toHaveLength(1);
  });
});

it('ends the intro once', async () => {
  jest.useFakeTimers();
  const first = jest.fn();
  const latest = jest.fn();
  const { rerender } = await render(<AppIntro onDone={first} />);
  await act(async () => jest.advanceTimersByTime(2499));
  await rerender(<AppIntro onDone={latest} />);
  expect(screen.getByTestId('app-intro')).toBeTruthy();
  expect(latest).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(5000));
  expect(first).not.toHaveBeenCalled();
  expect(latest).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});

it('does not lay the stored choice over one that was made while it was read', async () => {
  let finishRead = (_text: string) => {};
  const read = jest.spyOn(preferences, 'get').mockReturnValue(
    new Promise((resolve) => {
      finishRead = resolve;
    }),
  );
  const colour = createStoredChoice<string | null>({
    key: 'colour',
    parse: (text) => text,
    format: (value) => value,
  });
  const { result } = await renderHook(colour.useChoice);
  expect(result.current).toEqual({ value: null, loaded: false });
  await act(() => colour.choose('blue'));
  await act(async () => finishRead('red'));
  expect(result.current).toEqual({ value: 'blue', loaded: true });
  read.mockRestore();
  expect(await preferences.get('colour')).toBe('blue');
});
