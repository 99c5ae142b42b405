import { focusManager, notifyManager, onlineManager, QueryCache, QueryClient } from '@tanstack/react-query';
import { AppState } from 'react-native';
import { ApiError } from '@/core/http/envelope';
import { networkReturn } from '@/core/networkReturn';
import { hashOfKey, triesAgain } from '@/core/queries';
import { sessionStore } from '@/core/session/session';
import { whenReachable } from '@/core/writes/reachable';
import { network } from '@/platform/network';

const FRESH_MS = 30_000;
/** Screens that were left keep their lists, and with them the place where one was reading. */
const KEPT_MS = 30 * 60_000;

/** How long the next try of a reading waits, where the service answers and only this reading finds no network. */
const pauses = new WeakMap<object, number>();
const SECOND_PAUSE_MS = 10_000;

/**
 * A reading that has failed without a network is done again when there is one. The phone may tell of that too early,
 * or never.
 */
async function awaitNetwork(error: Error, reading: object): Promise<void> {
  const isOffline = error instanceof ApiError && error.kind === 'network';
  if (!isOffline || sessionStore.get().status !== 'signedIn') return;
  const pause = pauses.get(reading) ?? 0;
  pauses.set(reading, 2 * pause || SECOND_PAUSE_MS);
  await new Promise((resolve) => setTimeout(resolve, pause));
  await whenReachable();
  networkReturn.set();
}

/** Whether another try may help. Readings that don't go through the service's client fail in ways of their own. */
const mayHelp = (error: Error | null) => !!error && !(error instanceof ApiError && !error.isRetryable);

/**
 * Does again what has failed; of a list whose next page has failed, only that page. What is in order is left alone: a list
 * that is read again without need may fail, and lose its place.
 */
function readFailedAgain(client: QueryClient): void {
  const failed = client.getQueryCache().findAll({
    type: 'active',
    predicate: ({ state, observers }) =>
      mayHelp(state.error) && observers.some(({ options }) => options.refetchOnReconnect !== false),
  });
  for (const query of failed) {
    query.fetch(undefined, { meta: query.state.fetchMeta ?? undefined }).catch(() => {});
  }
}

export function createQueryClient(): QueryClient {
  return new QueryClient({
    queryCache: new QueryCache({
      onError: (error, reading) => void awaitNetwork(error, reading),
      onSuccess: (_, reading) => void pauses.delete(reading),
    }),
    defaultOptions: {
      queries: {
        queryKeyHashFn: hashOfKey,
        // What the phone thinks of the network is a guess: only a request can tell.
        networkMode: 'always',
        retry: triesAgain(1),
        staleTime: FRESH_MS,
        gcTime: KEPT_MS,
        refetchOnReconnect: true,
        refetchOnWindowFocus: true,
      },
      // Without a network a write fails at once; it must not wait and go out when nobody expects it.
      mutations: { retry: 0, networkMode: 'always' },
    },
  });
}

/** Tells the cache when the network comes and goes, and when the app is in front. */
export function bindQueryManagers(client: QueryClient): () => void {
  // A write shows as running before the next tap is handled; with the usual timer a double tap writes twice.
  notifyManager.setScheduler(queueMicrotask);
  onlineManager.setEventListener((setOnline) => network.onChange(setOnline));
  const ends = [
    onlineManager.subscribe((isOnline) => {
      if (isOnline) networkReturn.set();
    }),
    networkReturn.subscribe(() => readFailedAgain(client)),
  ];
  const subscription = AppState.addEventListener('change', (state) => {
    focusManager.setFocused(state === 'active');
  });
  return () => {
    subscription.remove();
    for (const end of ends) end();
  };
}
