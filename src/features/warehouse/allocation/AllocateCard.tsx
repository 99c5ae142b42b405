/*
 * Shows one stored item as a card with its code, status, name, vehicles and location. Pressing the
 * card and pressing its button for more actions are reported separately, and what happens then is
 * up to the parent. The wording of the main action depends on whether the item has a location, and
 * is exported so that other places can name it alike.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { vehiclesFrom } from '../../orders/items/uses';
import { MORE_SIZE, MoreButton } from '../cards/MoreButton';
import { LocationTable } from './LocationTable';
import { hasLocation, statusBadgeOf } from './location';
import type { StoredItem } from './records';

export const locationActionOf = (item: StoredItem) => (hasLocation(item) ? 'ویرایش آدرس' : 'ثبت آدرس');

type AllocateCardProps = { item: StoredItem; onPress: () => void; onMore: () => void; testID: string };

/**
 * The button for more actions lies beside the pressable card, not inside it, so each has its own
 * press target. The end padding of `MORE_SIZE` keeps the badge from running under that button. The
 * inner test ids are derived from `testID`, which therefore has to be unique per item.
 */
export function AllocateCard({ item, onPress, onMore, testID }: AllocateCardProps) {
  const { space } = useTheme();
  // Trimmed first, so stray spaces reach neither the text nor the spoken label.
  const code = formatCode(item.partNumber?.trim());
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
          <AppText {...DIRECTION.ltr} variant="label" numberOfLines={1} side="start" style={styles.code}>
            {code}
          </AppText>
          <Badge {...statusBadgeOf(item)} />
        </View>
        <AppText numberOfLines={2}>{item.ownerMarketSourceBaseItemName?.trim() || MISSING}</AppText>
        <VehicleBadges vehicles={vehiclesFrom(item.vehicles)} testID={`${testID}-vehicles`} />
        <LocationTable location={item.omsbiLocation} />
      </PressableCard>
      <MoreButton onCard testID={`${testID}-more`} label={`عملیات کالای ${code}`} onPress={onMore} />
    </View>
  );
}

/**
 * The code gives way and is cut to one line when it is long, while the badge keeps its width,
 * because views do not shrink by default.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  code: { flexShrink: 1 },
});
