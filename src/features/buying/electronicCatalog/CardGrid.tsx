import type { ReactElement } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { PressableCard } from '@/design/layout/PressableCard';
import { FlashList } from '@/design/lists/FlashList';
import { useTheme } from '@/design/theme';

const LEVEL_IMAGE = 96;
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

type CardGridProps<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  renderCard: (item: Item) => ReactElement;
  /** Scrolls away with the cards. */
  header: ReactElement;
  /** Shown when there are no cards. */
  empty: ReactElement;
  testID?: string;
};

/** Cards in two columns. */
export function CardGrid<Item>({ items, keyOf, renderCard, header, empty, testID }: CardGridProps<Item>) {
  return (
    <FlashList
      testID={testID}
      data={cardRowsOf(items)}
      keyExtractor={([first], index) => (first === undefined ? String(index) : keyOf(first))}
      renderItem={({ item: row }) => <CardRow items={row} renderCard={renderCard} />}
      // Holding on to a card of the last search would open the next one in its middle.
      maintainVisibleContentPosition={{ disabled: true }}
      ListHeaderComponent={header}
      ListEmptyComponent={empty}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}

type LevelCardProps = {
  title: string;
  subtitle: string;
  imagePath: string | null | undefined;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
};

/** A brand or a category: one step down in the catalog. */
export function LevelCard({ title, subtitle, imagePath, disabled, onPress, testID }: LevelCardProps) {
  const { space } = useTheme();
  return (
    <PressableCard
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={`${title}، ${subtitle}`}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={[styles.card, { gap: space[2] }]}
    >
      <ServerThumbnail path={imagePath} size={LEVEL_IMAGE} />
      <AppText variant="label" numberOfLines={2} style={styles.text}>
        {title}
      </AppText>
      <AppText variant="caption" tone="muted" numberOfLines={1} style={styles.text}>
        {subtitle}
      </AppText>
    </PressableCard>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  cell: { flex: 1, minWidth: 0 },
  card: { flex: 1, alignItems: 'center' },
  text: { textAlign: 'center' },
});
