import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef } from 'react';
import { View } from 'react-native';
import { useAnswerFromTop } from '@/design/lists/answerFromTop';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { ScrollToTopButton, useScrollToTop } from '@/design/text/ScrollToTopButton';
import { useTheme } from '@/design/theme';

type CardListProps<Row> = {
  rows: readonly Row[];
  keyOf: (row: Row, index: number) => string;
  renderCard: (row: Row, index: number) => ReactElement;
  /** What the rows answer: a search, a filter. The answer to another question is shown from its top. */
  question: string;
  query: { isRefetching: boolean; refetch: () => unknown };
  empty: ReactElement;
  /** Offers the way back to the top, by a button of this name. It lies over the view around the list. */
  topTestID?: string;
} & Pick<FlashListProps<Row>, 'testID' | 'ListHeaderComponent' | 'ListFooterComponent'>;

/** Cards that the service sends all at once. */
export function CardList<Row>({
  rows,
  keyOf,
  renderCard,
  question,
  query,
  empty,
  topTestID,
  ...list
}: CardListProps<Row>) {
  const { space } = useTheme();
  const ref = useRef<FlashListRef<Row>>(null);
  useAnswerFromTop(question, ref);
  const { visible, onScroll } = useScrollToTop();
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
        ListEmptyComponent={empty}
        // Holding on to a row of the last answer would open the next one in its middle.
        maintainVisibleContentPosition={{ disabled: true }}
        refreshControl={<PullToRefresh query={query} />}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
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
