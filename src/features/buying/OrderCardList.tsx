import type { ReactElement } from 'react';
import { View } from 'react-native';
import { CardList } from '@/design/lists/CardList';
import type { ListStateProps } from '@/design/lists/ListState';
import { useTheme } from '@/design/theme';

const SKELETONS = [120, 120] as const;

type OrderCardListProps<Order> = {
  /** What the list shows of the query's orders. */
  orders: readonly Order[];
  renderCard: (order: Order) => ReactElement;
  /** The search and the filters that they answer. */
  question: string;
  /** Read anew by a pull. */
  query: ListStateProps['query'] & { isRefetching: boolean };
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
  question,
  query,
  failed,
  empty,
  header,
  testID,
}: OrderCardListProps<Order>) {
  const { space } = useTheme();
  return (
    <CardList
      testID={testID}
      rows={query.error ? [] : orders}
      keyOf={({ orderHeaderId }) => orderHeaderId}
      renderCard={renderCard}
      question={question}
      query={query}
      ListHeaderComponent={header && <View style={{ gap: space[3], paddingBottom: space[3] }}>{header}</View>}
      listState={{ failed, tellsReason: true, skeletons: SKELETONS }}
      empty={empty}
    />
  );
}
