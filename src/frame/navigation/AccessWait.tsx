import type { AccessState } from '@/core/access';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';

const PLACEHOLDER_HEIGHT = 120;

/** Stands in a screen while it is not known what the user may open. */
export function AccessWait({ access }: { access: AccessState }) {
  return access.failed ? (
    <ErrorState
      testID="access-error"
      message="دریافت دسترسی‌های شما انجام نشد."
      onRetry={access.retry}
      retrying={access.retrying}
    />
  ) : (
    <>
      <Skeleton height={PLACEHOLDER_HEIGHT} />
      <Skeleton height={PLACEHOLDER_HEIGHT} />
    </>
  );
}
