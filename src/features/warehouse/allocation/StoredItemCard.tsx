/*
 * Shows a stored item as a card with its code, address status, name, vehicles and address table.
 * The card itself and a small button over its corner are two separate targets, which report
 * through onPress and onMore. The status badge, the spoken action and the table all derive from
 * the item's omsbiLocation, so they change together once a new item is passed in.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { useTheme } from '@/design/theme';
import { vehiclesFrom } from '../../buying/items/uses';
import { MISSING_VALUE, textOf } from '../requisitions/rules';
import { LocationTable } from './LocationTable';
import { hasLocation, statusBadgeOf } from './location';
import type { StoredItem } from './records';

/**
 * Used for both the button's size and the space kept free at the end of the head line. Change them
 * together, or the badge slides under the button.
 */
const MORE_SIZE = 32;

/**
 * Names the action by whether there is an address: edit if so, register if not. Text of spaces
 * only counts as none.
 */
export const locationActionOf = (item: StoredItem) => (hasLocation(item) ? 'ویرایش آدرس' : 'ثبت آدرس');

type StoredItemCardProps = { item: StoredItem; onPress: () => void; onMore: () => void; testID: string };

/**
 * The button for more is laid beside the PressableCard and not inside it, so a press on it calls
 * onMore without opening the item. The outer View is what its absolute position is measured from.
 */
export function StoredItemCard({ item, onPress, onMore, testID }: StoredItemCardProps) {
  const { color, space } = useTheme();
  // One text for the visible code and both spoken labels, so that they can't differ.
  const code = textOf(item.partNumber?.trim());
  return (
    <View testID={testID}>
      <PressableCard
        testID={`${testID}-open`}
        accessibilityRole="button"
        accessibilityLabel={`${locationActionOf(item)} کالای ${code}`}
        onPress={onPress}
        style={{ gap: space[2] }}
      >
        <View style={[styles.row, { gap: space[2], paddingEnd: MORE_SIZE }]}>
          <AppText variant="label" numberOfLines={1} selectable style={styles.code}>
            {code}
          </AppText>
          <Badge {...statusBadgeOf(item)} />
        </View>
        <AppText numberOfLines={2}>{item.ownerMarketSourceBaseItemName?.trim() || MISSING_VALUE}</AppText>
        <VehicleBadges vehicles={vehiclesFrom(item.vehicles)} testID={`${testID}-vehicles`} />
        <LocationTable location={item.omsbiLocation} />
      </PressableCard>
      <Pressable
        testID={`${testID}-more`}
        accessibilityRole="button"
        accessibilityLabel={`عملیات کالای ${code}`}
        hitSlop={8}
        onPress={onMore}
        style={({ pressed }) => [styles.more, { top: space[2], end: space[1], opacity: pressed ? 0.5 : 1 }]}
      >
        <MdiIcon name="dots-vertical" size={22} color={color.textSecondary} />
      </Pressable>
    </View>
  );
}

/**
 * The code is set left to right even within right-to-left text, and may shrink to one line so that
 * the badge keeps its room.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  code: { flexShrink: 1, writingDirection: 'ltr' },
  more: {
    position: 'absolute',
    width: MORE_SIZE,
    height: MORE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
