import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef } from 'react';
import { View } from 'react-native';
import { ScrollToTopButton, useScrollToTop, useScrollToTopSpace } from '../text/ScrollToTopButton';
import { useTheme } from '../theme';
import { useAnswerFromTop } from './answerFromTop';
import { DISMISS_ON_DRAG } from './dismissOnDrag';
import { FlashList } from './FlashList';
import { ListState, type ListStateProps } from './ListState';
import { PullToRefresh } from './PullToRefresh';

type Pulled = { isRefetching: boolean; refetch: () => unknown };

type CardListProps<Row> = {
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  renderCard: (row: Row, index: number) => ReactElement;
  /** The search and the filters that the rows answer, as one text. When it changes, the list scrolls to its top. */
  question: string;
  /** Shown when there are no cards. */
  empty: ReactElement;
  /**
   * The test ID of the button that leads back to the top; without it there is no such button. The button lies over the
   * view around the list.
   */
  topTestID?: string;
} & (
  | { query: Pulled; listState?: undefined }
  /** For a list that is on screen before its rows are loaded: `ListState` then shows placeholders or the failure. */
  | { query: Pulled & ListStateProps['query']; listState: Omit<ListStateProps, 'query' | 'empty'> }
) &
  Pick<FlashListProps<Row>, 'testID' | 'ListHeaderComponent' | 'ListFooterComponent'>;

/** Cards that the service sends all at once. */
export function CardList<Row>({
  rows,
  keyOf,
  renderCard,
  question,
  empty,
  topTestID,
  ...others
}: CardListProps<Row>) {
  const { query, listState: _, ...list } = others;
  const { space } = useTheme();
  const ref = useRef<FlashListRef<Row>>(null);
  useAnswerFromTop(question, ref);
  const { visible, onScroll } = useScrollToTop();
  const buttonSpace = useScrollToTopSpace();
  return (
    <>
      <FlashList
        {...list}
        ref={ref}
        data={rows}
        keyExtractor={keyOf}
        renderItem={({ item, index }) => (
          <View style={{ paddingBottom: space[3] }}>{renderCard(item, index)}</View>
        )}
        ListEmptyComponent={
          others.listState ? <ListState {...others.listState} query={others.query} empty={empty} /> : empty
        }
        // Otherwise the list would keep a row of the last answer in place, and show the next answer from its middle.
        maintainVisibleContentPosition={{ disabled: true }}
        ListFooterComponent={
          list.ListFooterComponent ?? (topTestID ? <View style={{ height: buttonSpace }} /> : null)
        }
        refreshControl={<PullToRefresh query={query} />}
        keyboardDismissMode={DISMISS_ON_DRAG}
        showsVerticalScrollIndicator={false}
        onScroll={topTestID ? onScroll : undefined}
      />
      <ScrollToTopButton
        testID={topTestID}
        visible={visible}
        onPress={() => ref.current?.scrollToOffset({ offset: 0, animated: true })}
      />
    </>
  );
}
