/*
 * Lays out cards as a virtualized list whose entries are whole rows, and provides the card used
 * for one level of the catalog. The grid groups the items into rows and leaves drawing each card
 * to the caller, so it works for any kind of item. Header and empty state are elements handed in
 * by the caller.
 */
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { PressableCard } from '@/design/layout/PressableCard';
import { FlashList } from '@/design/lists/FlashList';
import { useTheme } from '@/design/theme';
import { CardRow, cardRowsOf } from '../catalog/CardRow';

const LEVEL_IMAGE = 96;

type CardGridProps<Item> = {
  items: readonly Item[];
  /**
   * Must be unique among the items, because the key of a row's first card stands for the whole
   * row. Cards A, B, C, D give rows keyed A and C; with X put in front, the rows are keyed X, B
   * and D.
   */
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
      showsVerticalScrollIndicator={false}
    />
  );
}

type LevelCardProps = {
  title: string;
  subtitle: string;
  imagePath: string | null | undefined;
  /**
   * Blocks the press and is also announced to screen readers; the card's look isn't changed here.
   */
  disabled?: boolean;
  onPress: () => void;
  testID: string;
};

/** A brand or a category: one step down in the catalog. */
export function LevelCard({ title, subtitle, imagePath, disabled, onPress, testID }: LevelCardProps) {
  // Title and subtitle are cut to two lines and one line on screen, while the accessibility label
  // carries both in full.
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
  card: { flex: 1, alignItems: 'center' },
  text: { textAlign: 'center' },
});
