import type { ReactElement } from 'react';
import { View } from 'react-native';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView, type ShownQuery } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';

type OrderCardListProps<Order> = {
  /** What the list shows of the query's orders. */
  orders: readonly Order[];
  renderCard: (order: Order) => ReactElement;
  /** Read anew by a pull. */
  query: ShownQuery<unknown> & { isRefetching: boolean };
  /** Said of a failure when the server says nothing. */
  failed: string;
  /** Shown when there are no orders. */
  empty: ReactElement;
  /** Scrolls away with the orders; it stays while they are read, and when that fails. */
  header?: ReactElement;
  testID: string;
};

/** Baskets or requests, the newest on top. A failed refresh takes their place. */
export function OrderCardList<Order extends { orderHeaderId: string }>({
  orders,
  renderCard,
  query,
  failed,
  empty,
  header,
  testID,
}: OrderCardListProps<Order>) {
  const { space } = useTheme();
  return (
    <FlashList
      testID={testID}
      data={query.error ? [] : orders}
      keyExtractor={({ orderHeaderId }) => orderHeaderId}
      renderItem={({ item }) => <View style={{ paddingBottom: space[3] }}>{renderCard(item)}</View>}
      // What has just come in stands on top, and must show.
      maintainVisibleContentPosition={{ disabled: true }}
      ListHeaderComponent={header && <View style={{ gap: space[3], paddingBottom: space[3] }}>{header}</View>}
      ListEmptyComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <QueryView query={query} failed={failed} hidesOldData>
            {() => empty}
          </QueryView>
        </View>
      }
      refreshControl={<PullToRefresh query={query} />}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}
