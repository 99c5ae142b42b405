/*
 * Wraps PagedList for browsing a long list. The scroll events that PagedList passes on feed
 * useScrollToTop, whose visible flag drives the button over the list. Pressing that button goes
 * through the shared listRef back to offset 0. The same query object feeds both the rows and the
 * footer, which replaces PagedList's own and tells of loading, failure or the end.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { ScrollToTopButton, useScrollToTop, useScrollToTopSpace } from '../text/ScrollToTopButton';
import { useTheme } from '../theme';
import { DISMISS_ON_DRAG } from './dismissOnDrag';
import { PagedList, type PagedListProps, type PagesQuery } from './PagedList';

const TEXTS = {
  end: 'پایان فهرست',
  nextFailed: 'دریافت ادامهٔ فهرست ناموفق بود — تلاش دوباره',
  nextLabel: 'تلاش دوباره برای دریافت ادامهٔ فهرست',
  refreshFailed: 'تازه کردن فهرست ناموفق بود — تلاش دوباره',
} as const;

/**
 * The three omitted properties are set here after the caller's are spread, so a value given for
 * them would be lost. keyboardDismissMode stands before the spread and can be overridden.
 */
type LongListProps<Row> = Omit<PagedListProps<Row>, 'listRef' | 'onScroll' | 'ListFooterComponent'> & {
  topTestID?: string;
} & Partial<FooterOptions>;

type FooterOptions = { retryTestID: string; saysEnd: boolean };

/** A paged list to browse in: it says where it ends, and offers the way back to its top. */
export function LongList<Row>({
  topTestID,
  retryTestID = 'btn-list-retry',
  saysEnd = true,
  ...list
}: LongListProps<Row>) {
  const listRef = useRef<FlashListRef<Row>>(null);
  const { visible, onScroll } = useScrollToTop();
  return (
    <View style={styles.fill}>
      <PagedList
        keyboardDismissMode={DISMISS_ON_DRAG}
        {...list}
        listRef={listRef}
        onScroll={onScroll}
        ListFooterComponent={
          list.rows.length ? (
            <ListFooter query={list.query} retryTestID={retryTestID} saysEnd={saysEnd} />
          ) : (
            <View />
          )
        }
      />
      <ScrollToTopButton
        testID={topTestID}
        visible={visible}
        onPress={() => listRef.current?.scrollToOffset({ offset: 0, animated: true })}
      />
    </View>
  );
}

function ListFooter({ query, retryTestID, saysEnd }: FooterOptions & { query: PagesQuery }) {
  const { color } = useTheme();
  // Loading is checked before the error, so a running request for the next page shows the spinner
  // even while isError is set. PagedList doesn't ask for pages by itself during an error, so the
  // button has to: it repeats the next page if that failed, and otherwise refetches the query.
  const { isError, isFetchNextPageError, isFetchingNextPage, hasNextPage } = query;
  // Kept free below the footer, in addition to its minimum height of 44.
  const buttonSpace = useScrollToTopSpace();
  return (
    <View style={[styles.footer, { paddingBottom: buttonSpace }]}>
      {isFetchingNextPage ? (
        <ActivityIndicator color={color.accentDefault} />
      ) : isError ? (
        <Pressable
          testID={retryTestID}
          accessibilityRole="button"
          accessibilityLabel={isFetchNextPageError ? TEXTS.nextLabel : undefined}
          hitSlop={12}
          onPress={() => void (isFetchNextPageError ? query.fetchNextPage() : query.refetch())}
        >
          <AppText variant="label" tone="accent">
            {isFetchNextPageError ? TEXTS.nextFailed : TEXTS.refreshFailed}
          </AppText>
        </Pressable>
      ) : (
        saysEnd &&
        !hasNextPage && (
          <AppText variant="caption" tone="muted">
            {TEXTS.end}
          </AppText>
        )
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  footer: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
