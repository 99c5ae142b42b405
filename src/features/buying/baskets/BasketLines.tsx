/*
 * Shows a basket's lines in a list that fetches further pages as the end comes near. Failure,
 * first load and an empty result each return early, so the list itself always has rows. The caller
 * supplies the query, the rows to show and the drawing of a line.
 */
import { FlashList } from '@shopify/flash-list';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { failureText } from '@/core/envelope';
import { AppText, EmptyState, ErrorState, Skeleton, useTheme } from '@/design';
import { PullToRefresh } from '../PullToRefresh';
import type { useBasketLines } from '../queries';
import type { BasketLine } from '../records';

const TEXTS = {
  failed: 'دریافت اقلام این سبد با خطا مواجه شد.',
  noMatch: (noun: string) => `هیچ ${noun}ی با این فیلترها یافت نشد.`,
  empty: (noun: string) => `این سبد ${noun}ی ندارد.`,
  // Same parameters as loading below, so that the status line can pick either function and call it
  // once. Both expect digits already converted.
  shown: (loaded: string, total: string) => `نمایش ${loaded} از ${total}`,
  loading: (loaded: string, total: string) => `در حال بارگذاری… (${loaded} از ${total})`,
} as const;

type BasketLinesProps = {
  lines: ReturnType<typeof useBasketLines>;
  loaded: BasketLine[];
  isFiltered: boolean;
  noun: string;
  emptyHint: string | undefined;
  onScroll: () => void;
  renderLine: (line: BasketLine) => React.ReactElement;
};

/** The lines of a basket as they come in, page by page. */
export function BasketLines({
  lines,
  loaded,
  isFiltered,
  noun,
  emptyHint,
  onScroll,
  renderLine,
}: BasketLinesProps) {
  const { space } = useTheme();
  const { isFetchingNextPage, hasNextPage, isFetching } = lines;

  // Checked first, so an error takes the place of rows that had already arrived.
  if (lines.isError) {
    return (
      <ErrorState
        message={failureText(lines.error, TEXTS.failed)}
        retrying={isFetching}
        onRetry={() => lines.refetch()}
      />
    );
  }
  if (lines.isPending) {
    return (
      <>
        <Skeleton height={140} />
        <Skeleton height={140} />
      </>
    );
  }
  // Loading is over here, so no rows means either that the filters exclude them or that the basket
  // has none; only the latter gets the hint.
  if (!loaded.length) {
    return isFiltered ? (
      <EmptyState title={TEXTS.noMatch(noun)} />
    ) : (
      <EmptyState title={TEXTS.empty(noun)} description={emptyHint} />
    );
  }

  const status = isFetchingNextPage ? TEXTS.loading : TEXTS.shown;
  // The first page speaks for the total: 20 rows of 57 read as 20 of 57. Without a total the
  // loaded count stands in, giving 20 of 20.
  const total = lines.data.pages[0]?.totalRecords ?? loaded.length;
  return (
    <FlashList
      testID="basket-lines"
      data={loaded}
      keyExtractor={({ orderDetailId }) => orderDetailId}
      renderItem={({ item }) => (
        // The list reuses its rows; the key gives each line its own quantity.
        <View key={item.orderDetailId} style={{ paddingBottom: space[3] }}>
          {renderLine(item)}
        </View>
      )}
      ListHeaderComponent={
        <AppText
          testID="basket-lines-status"
          variant="caption"
          tone="muted"
          style={{ paddingBottom: space[2] }}
        >
          {status(toPersianDigits(loaded.length), toPersianDigits(total))}
        </AppText>
      }
      ListFooterComponent={isFetchingNextPage ? <Skeleton height={80} /> : null}
      onEndReachedThreshold={0.4}
      onEndReached={() => {
        // The end can be reported repeatedly while scrolling. Testing isFetching also covers a
        // refresh under way, which a page request should not cut across.
        if (hasNextPage && !isFetching) lines.fetchNextPage();
      }}
      onScroll={onScroll}
      scrollEventThrottle={100}
      refreshControl={<PullToRefresh query={lines} />}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}
