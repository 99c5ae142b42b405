import { useLayoutEffect, useState } from 'react';
import { ApiError } from './http/envelope';
import { skipToast } from './writes/failures';

const hasReason = (error: unknown) => error instanceof ApiError && !!error.serverMessage?.description;

type Asked = { data?: unknown; error: unknown; refetch: () => unknown };

/**
 * Holds back the toast of a failure if the screen shows the failure (`isShown`). `tellsReason` is false where the
 * screen shows a text of its own instead of the service's reason: then a failure with a reason still gets its toast.
 */
export function useShownFailure(error: unknown, isShown: boolean, tellsReason = true): void {
  // In a layout effect, as the toast may come right after the failure is drawn.
  useLayoutEffect(() => {
    if (isShown && (tellsReason || !hasReason(error))) skipToast(error);
  }, [error, isShown, tellsReason]);
}

/**
 * A query without data drops its error as soon as it is read again, and the message would vanish for a moment. Here
 * `failure` stays until the answer has come, if the query is read again through `retry`. Where the screen shows older
 * data instead of the failure (`isShown` is false), the failure gets its toast.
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
