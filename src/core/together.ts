import type { UseQueryResult } from '@tanstack/react-query';

/** Several queries as one. `error` is set when one of them has failed and none is loading any more. */
export function together<Data>(queries: readonly UseQueryResult<unknown>[], data: Data | undefined) {
  const isRefetching = queries.some(({ isFetching }) => isFetching);
  const isLoading = queries.some((query) => query.isLoading);
  return {
    data,
    error: isLoading ? null : (queries.find(({ error }) => error)?.error ?? null),
    fetchStatus: isRefetching ? ('fetching' as const) : ('idle' as const),
    isRefetching,
    refetch: () => Promise.all(queries.map((query) => query.refetch())),
  };
}
