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
  /** Said of a failure when the server says nothing. */
  failed: string;
  /** Says why, where the server tells it. */
  tellsReason?: boolean;
  /** Heights of the blocks that stand in place of what is being loaded. */
  skeletons?: readonly number[];
  /** A failed refresh takes the place of what was read before. */
  hidesOldData?: boolean;
  testID?: string;
  children: (data: Data) => ReactNode;
};

const SKELETONS = [120, 120] as const;

/** What a query came to: the data, its placeholder, or the failure with a retry. A query that waits shows nothing. */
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
