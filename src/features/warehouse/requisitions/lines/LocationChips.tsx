import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MISSING_VALUE, parseWarehouseLocations, textOf, warehouseLocationLabel } from '../rules';

/** Where an item lies in the warehouse. */
export function LocationChips({ value }: { value: string | null | undefined }) {
  const { color, radius, space } = useTheme();
  const locations = parseWarehouseLocations(value);
  if (!locations.length) {
    return (
      <AppText variant="caption" tone="muted">
        {MISSING_VALUE}
      </AppText>
    );
  }
  return (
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
            {[location.row, location.column, location.shelf].map(textOf).join(' / ')}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, paddingVertical: 2, maxWidth: '100%' },
});
