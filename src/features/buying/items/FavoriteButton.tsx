/*
 * Shows a heart that adds an item to the buyer's favorites or removes it. The shared favorites
 * list decides how the heart looks, and a press sends the opposite state through the toggle
 * mutation. The heart has no state of its own, so a change shows once that list has it.
 */
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { useFavorites, useToggleFavorite } from './favorites';

type FavoriteButtonProps = {
  marketSourceBaseItemId: string | null | undefined;
  ownerNetworkId: string;
  /** The item's name, for screen readers. */
  title: string;
  testID?: string;
};

/**
 * The check sits outside Heart because hooks can't follow an early return; an item without an id
 * renders nothing and runs none of them.
 */
export function FavoriteButton({ marketSourceBaseItemId, ...rest }: FavoriteButtonProps) {
  return marketSourceBaseItemId ? <Heart marketSourceBaseItemId={marketSourceBaseItemId} {...rest} /> : null;
}

type HeartProps = FavoriteButtonProps & { marketSourceBaseItemId: string };

function Heart({ marketSourceBaseItemId, ownerNetworkId, title, testID }: HeartProps) {
  const { color } = useTheme();
  const favorites = useFavorites();
  const toggle = useToggleFavorite();
  // False while the list loads. The button is disabled for that time, so a press can't act on a
  // state not yet known.
  const isFavorite = favorites.data?.has(marketSourceBaseItemId) ?? false;
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={isFavorite ? `حذف ${title} از منتخب‌ها` : `افزودن ${title} به منتخب‌ها`}
      accessibilityState={{ selected: isFavorite, busy: toggle.isPending }}
      disabled={toggle.isPending || favorites.isLoading}
      hitSlop={6}
      onPress={() => toggle.mutate({ marketSourceBaseItemId, ownerNetworkId, on: !isFavorite })}
      style={styles.button}
    >
      {toggle.isPending ? (
        <ActivityIndicator size="small" color={color.statusDangerText} />
      ) : (
        <MdiIcon
          // The icon is filled for a favourite.
          name={isFavorite ? 'heart' : 'heart-outline'}
          size={22}
          color={isFavorite ? color.statusDangerText : color.textMuted}
        />
      )}
    </Pressable>
  );
}

/**
 * With the slop of 6 on each side, the 32 square takes touches over 44 by 44.
 */
const styles = StyleSheet.create({
  button: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});
