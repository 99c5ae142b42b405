import { FlashList } from '@shopify/flash-list';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { PressableCard } from '@/design/layout/PressableCard';
import { useTheme } from '@/design/theme';

const LEVEL_IMAGE = 96;

type CardGridProps<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  renderCard: (item: Item) => ReactElement;
  footer?: ReactElement | null;
  onEndReached?: () => void;
  testID?: string;
};

/** Cards in two columns. The list's entries are the rows, so that both cards of a row are equally high. */
export function CardGrid<Item>({
  items,
  keyOf,
  renderCard,
  footer,
  onEndReached,
  testID,
}: CardGridProps<Item>) {
  const { space } = useTheme();
  const rows: Item[][] = [];
  for (let start = 0; start < items.length; start += 2) rows.push(items.slice(start, start + 2));
  return (
    <FlashList
      testID={testID}
      data={rows}
      keyExtractor={(row, index) => (row[0] === undefined ? String(index) : keyOf(row[0]))}
      renderItem={({ item: row }) => (
        <View style={[styles.row, { gap: space[3], paddingBottom: space[3] }]}>
          {row.map((item, column) => (
            <View key={column} style={styles.cell}>
              {renderCard(item)}
            </View>
          ))}
          {row.length === 1 && <View style={styles.cell} />}
        </View>
      )}
      // Holding on to a card of the last search would open the next one in its middle.
      maintainVisibleContentPosition={{ disabled: true }}
      ListFooterComponent={footer}
      onEndReached={onEndReached}
      onEndReachedThreshold={0.5}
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
