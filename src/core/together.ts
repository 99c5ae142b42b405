import type { UseQueryResult } from '@tanstack/react-query';

/** Several queries as one. It has failed once none of them is loading and one has failed. */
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
