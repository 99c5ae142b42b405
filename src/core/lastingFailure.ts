import { useLayoutEffect, useState } from 'react';
import { ApiError } from './http/envelope';
import { markShown } from './writes/failures';

const hasReason = (error: unknown) => error instanceof ApiError && !!error.serverMessage?.description;

type Asked = { data?: unknown; error: unknown; refetch: () => unknown };

/**
 * A failure that the screen shows gets no toast besides, but for the reason that the service gave where the screen says
 * something else (`tellsReason`).
 */
export function useShownFailure(error: unknown, isShown: boolean, tellsReason = true): void {
  // Told while the failure is drawn: the toast waits no longer than that.
  useLayoutEffect(() => {
    if (isShown && (tellsReason || !hasReason(error))) markShown(error);
  }, [error, isShown, tellsReason]);
}

/**
 * A query without data forgets its failure as soon as it is asked again, and the error would blink away. Here the
 * failure stays until the answer has come: ask again through `retry`. One behind older data still gets its toast.
 */
export function useLastingFailure(
  { data, error, refetch }: Asked,
  isShown = data === undefined,
  tellsReason = true,
) {
  const [retried, setRetried] = useState<unknown>(null);
  const failure = error ?? retried;

  useShownFailure(error, isShown, tellsReason);

  async function retry() {
    setRetried(failure);
    await refetch();
    setRetried(null);
  }

  return { failure, retry };
}
