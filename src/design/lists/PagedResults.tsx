import type { ReactElement } from 'react';
import { shownText } from '@/core/writes/failures';
import { AppButton } from '../feedback/AppButton';
import { ErrorState } from '../feedback/ErrorState';
import { Skeleton } from '../feedback/Skeleton';
import type { PagesQuery } from './PagedList';

type PagedResultsProps = {
  query: PagesQuery & { isPending: boolean };
  /** The rows of all pages. */
  children: ReactElement[];
  /** The text for an error that isn't an `ApiError`. */
  failed: string;
  /** Shown when nothing was found. */
  empty: ReactElement;
  more: { title: string; testID: string };
  skeletonHeight?: number;
  testID?: string;
};

/** What a search in a sheet has found. The sheet scrolls, not this list, so a button loads the next page. */
export function PagedResults({
  query,
  children,
  failed,
  empty,
  more,
  skeletonHeight = 72,
  testID,
}: PagedResultsProps) {
  if (!children.length) {
    if (query.isPending) return [0, 1, 2].map((key) => <Skeleton key={key} height={skeletonHeight} />);
    if (!query.isError) return empty;
    return (
      <ErrorState
        testID={testID && `${testID}-error`}
        message={shownText(query.error, failed)}
        retrying={query.isFetching}
        onRetry={() => void query.refetch()}
      />
    );
  }
  return (
    <>
      {children}
      {query.hasNextPage && (
        <AppButton
          testID={more.testID}
          variant="secondary"
          title={more.title}
          loading={query.isFetchingNextPage}
          onPress={() => void query.fetchNextPage()}
        />
      )}
    </>
  );
}
