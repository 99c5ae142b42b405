import { type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { createObservable, type Observable } from './observable';

/**
 * A value that outlives its screen, such as a text that was typed but not sent. It is kept in the query cache, so only
 * in memory, and is lost when that cache is cleared: when the user signs out or changes the business.
 */
export function keptValueOf<T>(client: QueryClient, queryKey: QueryKey, initial: T): Observable<T> {
  const entry = client
    .getQueryCache()
    .build<Observable<T>>(client, { queryKey, gcTime: Number.POSITIVE_INFINITY });
  return entry.state.data ?? entry.setData(createObservable(initial));
}

/** Reads `queryKey` only at the first render. Where it can change, let the component's React `key` change with it. */
export function useKeptValue<T>(queryKey: QueryKey, initial: T): Observable<T> {
  const client = useQueryClient();
  const [kept] = useState(() => keptValueOf(client, queryKey, initial));
  return kept;
}
