import type { ReactElement } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { ErrorState } from '../feedback/ErrorState';
import { Skeleton } from '../feedback/Skeleton';
import { useTheme } from '../theme';

export type ListStateProps = {
  query: { error: unknown; isPending: boolean; isFetching: boolean; refetch: () => unknown };
  /** The text for an error that isn't an `ApiError`; for every error if `tellsReason` is false. */
  failed: string;
  /**
   * Shows the text of an `ApiError`: the server's reason, or the general text of its kind. False by default, unlike in
   * `QueryView` and `PagedList`.
   */
  tellsReason?: boolean;
  skeletons: readonly number[];
  empty: ReactElement;
  testID?: string;
  loadingTestID?: string;
};

/** Stands in the place of rows that are not there, and says why. */
export function ListState({
  query,
  failed,
  tellsReason = false,
  skeletons,
  empty,
  testID,
  loadingTestID,
}: ListStateProps) {
  const { space } = useTheme();
  const { failure, retry } = useLastingFailure(query, true, tellsReason);
  if (failure) {
    return (
      <ErrorState
        testID={testID}
        message={tellsReason ? failureText(failure, failed) : failed}
        retrying={query.isFetching}
        onRetry={retry}
      />
    );
  }
  if (!query.isPending) return empty;
  return (
    <View testID={loadingTestID} style={{ gap: space[3] }}>
      {skeletons.map((height, index) => (
        <Skeleton key={index} height={height} />
      ))}
    </View>
  );
}
