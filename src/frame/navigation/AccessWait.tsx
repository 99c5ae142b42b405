import { useState } from 'react';
import { ApiError } from '@/core/http/envelope';
import type { AccessState } from '@/core/session/access';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';

const SKELETONS = [120, 120] as const;

type AccessWaitProps = {
  access: AccessState;
  /** Heights of the blocks that stand here meanwhile. */
  skeletons?: readonly number[];
};

/** The rights are not to blame for a lack of network. */
const isCut = (failure: unknown): failure is ApiError =>
  failure instanceof ApiError && (failure.kind === 'network' || failure.kind === 'timeout');

/** Stands in a screen while it is not known what the user may open. */
export function AccessWait({ access, skeletons = SKELETONS }: AccessWaitProps) {
  const [failure, setFailure] = useState(access.failure);
  if (access.failure && access.failure !== failure) setFailure(access.failure);
  return access.failed ? (
    <ErrorState
      testID="access-error"
      message={isCut(failure) ? failure.message : 'دریافت دسترسی‌های شما انجام نشد.'}
      onRetry={access.retry}
      retrying={access.retrying}
    />
  ) : (
    skeletons.map((height, index) => <Skeleton key={index} height={height} />)
  );
}
