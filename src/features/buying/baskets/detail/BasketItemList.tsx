import type { ReactElement, ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { DISMISS_ON_DRAG } from '@/design/lists/dismissOnDrag';
import { PagedList, type PagedListProps } from '@/design/lists/PagedList';
import { useTheme } from '@/design/theme';

/** What the list of a basket shows: its lines, or the items found for it. */
export type BasketItems<Row> = Omit<PagedListProps<Row>, 'renderRow' | 'ListHeaderComponent'> & {
  renderRow: (row: Row) => ReactElement;
  /** Says how much of it is shown. */
  caption?: string;
  captionTestID?: string;
};

type BasketItemListProps<Row> = BasketItems<Row> & {
  /** Scrolls away with the rows. */
  header: ReactNode;
  /** Free space under the last row. */
  spaceBelow: number;
};

/** The one list of a basket, so that its header stays as it is when other rows take their place under it. */
export function BasketItemList<Row>({
  header,
  spaceBelow,
  caption,
  captionTestID,
  keyOf,
  renderRow,
  ...list
}: BasketItemListProps<Row>) {
  const { space } = useTheme();
  return (
    <PagedList
      keyboardDismissMode={DISMISS_ON_DRAG}
      {...list}
      keyOf={keyOf}
      renderRow={(row) => (
        // The list reuses its rows; the key gives each item its own quantity.
        <View key={keyOf(row)} style={{ paddingBottom: space[3] }}>
          {renderRow(row)}
        </View>
      )}
      contentContainerStyle={{ paddingTop: space[3], paddingHorizontal: space[4], paddingBottom: spaceBelow }}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[2] }}>
          {header}
          {caption && (
            <AppText testID={captionTestID} variant="caption" tone="muted">
              {caption}
            </AppText>
          )}
        </View>
      }
    />
  );
}
