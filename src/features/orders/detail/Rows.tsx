/*
 * Draws label and value pairs as lines and drops those whose value is null, undefined or empty, so
 * callers can list a fact without checking it. A screen reader meets each line as one element.
 */
import { View } from 'react-native';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { Fact } from './blocks';

/** Facts of a request, one a line. */
export function Rows({ rows }: { rows: readonly Fact[] }) {
  // The filter runs before the map, so `place` counts visible lines: the first one shown has no
  // border even if facts before it were dropped.
  const { color, space } = useTheme();
  return (
    <View>
      {rows
        .filter(([, value]) => value)
        .map(([label, value], place) => (
          <View
            // Two columns can have one name.
            key={place}
            accessible
            accessibilityLabel={`${label}، ${value}`}
            style={{
              paddingVertical: space[1],
              borderTopWidth: place > 0 ? 1 : 0,
              borderColor: color.borderSubtle,
            }}
          >
            <FactRow label={label} value={value ?? ''} />
          </View>
        ))}
    </View>
  );
}
