import type { ReactNode } from 'react';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { ErrorState } from '../feedback/ErrorState';
import { Skeleton } from '../feedback/Skeleton';

export type ShownQuery<Data> = {
  data: Data | undefined;
  error: unknown;
  fetchStatus: 'fetching' | 'paused' | 'idle';
  refetch: () => unknown;
};

type QueryViewProps<Data> = {
  query: ShownQuery<Data>;
  /** The text for an error that isn't an `ApiError`; for every error if `tellsReason` is false. */
  failed: string;
  /** Shows the text of an `ApiError`: the server's reason, or the general text of its kind. */
  tellsReason?: boolean;
  /** Heights of the blocks that stand in place of what is being loaded. */
  skeletons?: readonly number[];
  /** The message of a failed refresh takes the place of the data that was read before. */
  hidesOldData?: boolean;
  testID?: string;
  children: (data: Data) => ReactNode;
};

const SKELETONS = [120, 120] as const;

/** What a query came to: the data, its placeholder, or the failure with a retry. A disabled query shows nothing. */
export function QueryView<Data>({
  query,
  failed,
  tellsReason = true,
  skeletons = SKELETONS,
  hidesOldData = false,
  testID,
  children,
}: QueryViewProps<Data>) {
  const { data, fetchStatus } = query;
  const { failure, retry } = useLastingFailure(query, data === undefined || hidesOldData, tellsReason);
  if (data !== undefined && !(failure && hidesOldData)) return children(data);
  if (failure) {
    return (
      <ErrorState
        testID={testID}
        message={tellsReason ? failureText(failure, failed) : failed}
        retrying={fetchStatus === 'fetching'}
        onRetry={retry}
      />
    );
  }
  if (fetchStatus === 'idle') return null;
  return skeletons.map((height, index) => <Skeleton key={index} height={height} />);
}
