import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import type { TonedText } from '../rules';

export type InfoRow = { key: string; label: string; value: string; unit?: string; note?: TonedText | null };

/** Figures of an item, one a line. */
export function InfoRows({ rows }: { rows: readonly InfoRow[] }) {
  const { color, space } = useTheme();
  return (
    <View>
      {rows.map(({ key, label, value, unit, note }, place) => (
        <View
          key={key}
          accessible
          accessibilityLabel={[label, value, unit, note?.label].filter(Boolean).join('، ')}
          style={[
            styles.row,
            { columnGap: space[2], paddingVertical: space[2], borderColor: color.borderSubtle },
            place > 0 && styles.divided,
          ]}
        >
          <AppText variant="label" tone="secondary" style={styles.label}>
            {label}
          </AppText>
          {note && <Badge {...note} />}
          <View style={[styles.figure, { gap: space[1] }]}>
            <FigureText>{value}</FigureText>
            {!!unit && (
              <AppText variant="caption" tone="muted">
                {unit}
              </AppText>
            )}
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  // A long amount goes to a line of its own rather than squeeze its label.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' },
  divided: { borderTopWidth: 1 },
  label: { flexGrow: 1, flexShrink: 1, flexBasis: 110 },
  figure: { flexShrink: 1, flexDirection: 'row', alignItems: 'baseline' },
});
