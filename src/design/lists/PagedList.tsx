import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type RefObject, useRef } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { ErrorState } from '../feedback/ErrorState';
import { Skeleton } from '../feedback/Skeleton';
import { useTheme } from '../theme';
import { useAnswerFromTop } from './answerFromTop';
import { FlashList } from './FlashList';
import { PullToRefresh } from './PullToRefresh';

export type PagesQuery = {
  error: unknown;
  isError: boolean;
  isFetchNextPageError: boolean;
  isFetching: boolean;
  isFetchingNextPage: boolean;
  isRefetching: boolean;
  hasNextPage: boolean;
  refetch: () => unknown;
  fetchNextPage: () => unknown;
};

export type PagedListProps<Row> = Omit<
  FlashListProps<Row>,
  'data' | 'renderItem' | 'keyExtractor' | 'onEndReached'
> & {
  query: PagesQuery;
  /** The rows of all pages, each key once: see `uniqueRows`. */
  rows: readonly Row[];
  keyOf: (row: Row) => string;
  renderRow: (row: Row, index: number) => ReactElement | null;
  /** The text for an error that isn't an `ApiError`; for every error if `tellsReason` is false. */
  failed: string;
  /** Shows the text of an `ApiError`: the server's reason, or the general text of its kind. */
  tellsReason?: boolean;
  failedTestID?: string;
  /** Shown when there are no rows. */
  empty: ReactElement;
  /** The search and the filters that the rows answer, as one text. When it changes, the list scrolls to its top. */
  question?: string;
  skeletonHeight?: number;
  listRef?: RefObject<FlashListRef<Row> | null>;
};

/**
 * A list that is read page by page. It keeps its rows when a page fails, and asks for no other until the user
 * tries again. `renderRow` adds the space between the rows and beside them.
 */
export function PagedList<Row>({
  query,
  rows,
  keyOf,
  renderRow,
  failed,
  tellsReason = true,
  failedTestID,
  empty,
  question = '',
  skeletonHeight = 120,
  listRef: givenRef,
  ...list
}: PagedListProps<Row>) {
  const { space } = useTheme();
  const { isError, isFetching, isFetchingNextPage, isFetchNextPageError, hasNextPage } = query;
  const { failure: lastFailure, retry } = useLastingFailure(
    query,
    !rows.length || isFetchNextPageError,
    tellsReason,
  );

  const ownRef = useRef<FlashListRef<Row>>(null);
  const listRef = givenRef ?? ownRef;
  useAnswerFromTop(question, listRef);

  const failure = !!lastFailure && (
    <ErrorState
      testID={failedTestID}
      message={tellsReason ? failureText(lastFailure, failed) : failed}
      retrying={isFetching}
      onRetry={() => void (isFetchNextPageError ? query.fetchNextPage() : retry())}
    />
  );
  const placeholder = <Skeleton height={skeletonHeight} />;
  return (
    <FlashList
      ref={listRef}
      // Otherwise the list would keep a row of the last answer in place, and show the next answer from its middle.
      maintainVisibleContentPosition={{ disabled: true }}
      showsVerticalScrollIndicator={false}
      refreshControl={<PullToRefresh query={query} />}
      onEndReachedThreshold={0.5}
      {...list}
      // For the same rows the list says only once that its end is reached. After a failure it must say so again.
      data={isError ? [...rows] : rows}
      keyExtractor={keyOf}
      renderItem={({ item, index }) => renderRow(item, index)}
      onEndReached={() => {
        if (hasNextPage && !isFetching && !isError) query.fetchNextPage();
      }}
      ListEmptyComponent={
        failure ||
        (isFetching ? (
          <View style={{ gap: space[3] }}>
            {placeholder}
            {placeholder}
          </View>
        ) : (
          empty
        ))
      }
      ListFooterComponent={
        list.ListFooterComponent ??
        (rows.length === 0 ? null : (
          <View style={{ paddingBottom: space[4] }}>
            {isFetchingNextPage ? placeholder : failure || null}
          </View>
        ))
      }
    />
  );
}
