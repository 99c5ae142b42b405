import type { ReactElement } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTheme } from '@/design/theme';

const SMALLEST_IMAGE = 96;

/** The side of the pictures where two cards fill the width of the screen. */
export function useCardImageSize(): number {
  const { space } = useTheme();
  const { width } = useWindowDimensions();
  return Math.max(SMALLEST_IMAGE, (width - 2 * space[4] - space[3]) / 2 - 2 * space[3]);
}

/**
 * The entries of a list of cards are rows, so that the cards of a row are equally high. The list's own columns would
 * start on the left in the browser, whatever the direction.
 */
export function cardRowsOf<Item>(items: readonly Item[], columns = 2): Item[][] {
  return Array.from({ length: Math.ceil(items.length / columns) }, (_, row) =>
    items.slice(row * columns, (row + 1) * columns),
  );
}

type CardRowProps<Item> = {
  items: readonly Item[];
  columns?: number;
  renderCard: (item: Item) => ReactElement;
};

export function CardRow<Item>({ items, columns = 2, renderCard }: CardRowProps<Item>) {
  const { space } = useTheme();
  return (
    <View style={[styles.row, { gap: space[3], paddingBottom: space[3] }]}>
      {Array.from({ length: columns }, (_, column) => {
        const item = items[column];
        // Keyed by the place, so that a row that is used again keeps its views.
        return (
          <View key={column} style={styles.cell}>
            {item !== undefined && renderCard(item)}
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  cell: { flex: 1, minWidth: 0 },
});
