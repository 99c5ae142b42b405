import { type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { createObservable, type Observable } from './observable';

/**
 * A value that outlives its screen, such as what was typed and not sent. It stands in the cache of the server's data,
 * in memory alone, and goes with it when the user signs out or changes the business.
 */
export function keptValueOf<T>(client: QueryClient, queryKey: QueryKey, initial: T): Observable<T> {
  const entry = client
    .getQueryCache()
    .build<Observable<T>>(client, { queryKey, gcTime: Number.POSITIVE_INFINITY });
  return entry.state.data ?? entry.setData(createObservable(initial));
}

/** Whoever gives another key needs another `key` too. */
export function useKeptValue<T>(queryKey: QueryKey, initial: T): Observable<T> {
  const client = useQueryClient();
  const [kept] = useState(() => keptValueOf(client, queryKey, initial));
  return kept;
}
