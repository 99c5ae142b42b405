import { FlashList } from '@shopify/flash-list';
import type { ReactElement } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/design/theme';
import { PullToRefresh } from './PullToRefresh';

type OrderCardListProps<Order> = {
  orders: readonly Order[];
  renderCard: (order: Order) => ReactElement;
  empty?: ReactElement;
  /** Read anew by a pull. */
  query: { isRefetching: boolean; refetch: () => unknown };
  testID: string;
};

/** Baskets or requests, the newest on top. */
export function OrderCardList<Order extends { orderHeaderId: string }>({
  orders,
  renderCard,
  empty,
  query,
  testID,
}: OrderCardListProps<Order>) {
  const { space } = useTheme();
  return (
    <FlashList
      testID={testID}
      data={orders}
      keyExtractor={({ orderHeaderId }) => orderHeaderId}
      renderItem={({ item }) => <View style={{ paddingBottom: space[3] }}>{renderCard(item)}</View>}
      // What has just come in stands on top, and must show.
      maintainVisibleContentPosition={{ disabled: true }}
      ListEmptyComponent={empty}
      refreshControl={<PullToRefresh query={query} />}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}
