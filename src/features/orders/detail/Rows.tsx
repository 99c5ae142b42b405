import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { useTheme } from '@/design/theme';
import type { Fact } from './blocks';

/** Facts of a request, one a line. */
export function Rows({ rows }: { rows: readonly Fact[] }) {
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
            style={[
              styles.row,
              { gap: space[3], paddingVertical: space[2], borderColor: color.borderSubtle },
              place > 0 && styles.divided,
            ]}
          >
            <AppText variant="caption" tone="secondary" style={styles.label}>
              {label}
            </AppText>
            <FigureText style={styles.value}>{value ?? ''}</FigureText>
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  divided: { borderTopWidth: 1 },
  label: { flexShrink: 0, maxWidth: '50%' },
  value: { textAlign: 'end' },
});
