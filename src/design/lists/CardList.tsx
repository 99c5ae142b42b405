import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef } from 'react';
import { View } from 'react-native';
import { ScrollToTopButton, useScrollToTop, useScrollToTopSpace } from '../text/ScrollToTopButton';
import { useTheme } from '../theme';
import { useAnswerFromTop } from './answerFromTop';
import { FlashList } from './FlashList';
import { ListState, type ListStateProps } from './ListState';
import { LEAVES_FIELDS } from './leavesFields';
import { PullToRefresh } from './PullToRefresh';

type Pulled = { isRefetching: boolean; refetch: () => unknown };

type CardListProps<Row> = {
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  renderCard: (row: Row, index: number) => ReactElement;
  /** What the rows answer: a search, a filter. The answer to another question is shown from its top. */
  question: string;
  /** Shown when there are no cards. */
  empty: ReactElement;
  /** Offers the way back to the top, by a button of this name. It lies over the view around the list. */
  topTestID?: string;
} & (
  | { query: Pulled; waits?: undefined }
  /** A list that also stands while its rows load or have failed; `waits` is what it shows then. */
  | { query: Pulled & ListStateProps['query']; waits: Omit<ListStateProps, 'query' | 'empty'> }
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
  const { query, waits: _, ...list } = others;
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
          others.waits ? <ListState {...others.waits} query={others.query} empty={empty} /> : empty
        }
        // Holding on to a row of the last answer would open the next one in its middle.
        maintainVisibleContentPosition={{ disabled: true }}
        ListFooterComponent={
          list.ListFooterComponent ?? (topTestID ? <View style={{ height: buttonSpace }} /> : null)
        }
        refreshControl={<PullToRefresh query={query} />}
        keyboardDismissMode={LEAVES_FIELDS}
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
