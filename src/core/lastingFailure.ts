import { useState } from 'react';

type Asked = { error: unknown; refetch: () => unknown };

/**
 * A query without data forgets its failure as soon as it is asked again, and the error would blink away. Here the
 * failure stays until the answer has come: ask again through `retry`.
 */
export function useLastingFailure({ error, refetch }: Asked) {
  const [retried, setRetried] = useState<unknown>(null);
  const failure = error ?? retried;

  async function retry() {
    setRetried(failure);
    await refetch();
    setRetried(null);
  }

  return { failure, retry };
}
