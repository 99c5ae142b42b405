import type { AccessState } from '@/core/session/access';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';

const SKELETONS = [120, 120] as const;

type AccessWaitProps = {
  access: AccessState;
  /** Heights of the blocks that stand here meanwhile. */
  skeletons?: readonly number[];
};

/** Stands in a screen while it is not known what the user may open. */
export function AccessWait({ access, skeletons = SKELETONS }: AccessWaitProps) {
  return access.failed ? (
    <ErrorState
      testID="access-error"
      message="دریافت دسترسی‌های شما انجام نشد."
      onRetry={access.retry}
      retrying={access.retrying}
    />
  ) : (
    skeletons.map((height, index) => <Skeleton key={index} height={height} />)
  );
}
