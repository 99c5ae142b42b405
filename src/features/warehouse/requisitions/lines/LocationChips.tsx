/*
 * Turns one raw location text into a caption with a row of chips, one for each place that
 * parseWarehouseLocations finds in it. A chip shows row, column and shelf, and is a single element
 * with its own label for a screen reader. Where no place is found the caption stays and the sign
 * for a missing value stands under it, so the block keeps its place in the card.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { parseWarehouseLocations, warehouseLocationLabel } from '../rules';

type LocationChipsProps = { label: string; value: string | null | undefined };

/** Where an item lies in the warehouse. */
export function LocationChips({ label, value }: LocationChipsProps) {
  const { color, radius, space } = useTheme();
  // Only the length of the result decides between chips and the missing sign. The places bring no
  // id, so their position serves as the key; the chips hold no state that a change of order could
  // mix up.
  const locations = parseWarehouseLocations(value);
  return (
    <View style={{ gap: space[1] }}>
      <AppText variant="caption" tone="muted">
        {label}
      </AppText>
      {locations.length ? (
        <View style={[styles.row, { gap: space[2] }]}>
          {locations.map((location, index) => (
            <View
              key={index}
              accessible
              accessibilityLabel={warehouseLocationLabel(location)}
              style={[
                styles.chip,
                {
                  gap: space[1],
                  paddingHorizontal: space[2],
                  borderRadius: radius.full,
                  borderColor: color.borderDefault,
                },
              ]}
            >
              <MdiIcon name="map-marker-radius-outline" size={14} color={color.textSecondary} />
              <AppText variant="caption">
                {[location.row, location.column, location.shelf].map(formatCode).join(' / ')}
              </AppText>
            </View>
          ))}
        </View>
      ) : (
        <AppText variant="caption" tone="muted">
          {MISSING}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, paddingVertical: 2, maxWidth: '100%' },
});
