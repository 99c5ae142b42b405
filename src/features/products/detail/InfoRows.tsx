/*
 * Draws label and value pairs as a divided column, each line with an optional unit and an optional
 * badge. Each line is one accessible element whose spoken label joins the same texts, skipping
 * those that are missing.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { Badge } from '@/design/layout/Badge';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { TonedText } from '../rules';

/**
 * The key must be unique within one set of rows, as React tells the lines apart by it. A null or
 * absent note draws no badge, and an empty unit draws no caption.
 */
export type InfoRow = { key: string; label: string; value: string; unit?: string; note?: TonedText | null };

/** Figures of an item, one a line. */
export function InfoRows({ rows }: { rows: readonly InfoRow[] }) {
  // The divider is a top border from the second line on, so three rows get two dividers and none
  // at the outer edges.
  const { color, space } = useTheme();
  return (
    <View>
      {rows.map(({ key, label, value, unit, note }, place) => (
        <View
          key={key}
          accessible
          accessibilityLabel={[label, value, unit, note?.label].filter(Boolean).join('، ')}
          style={[
            { paddingVertical: space[1], borderColor: color.borderSubtle },
            place > 0 && styles.divided,
          ]}
        >
          <FactRow label={label}>
            {note && <Badge {...note} />}
            <View style={[styles.figure, { gap: space[1] }]}>
              <FigureText>{value}</FigureText>
              {!!unit && (
                <AppText variant="caption" tone="muted">
                  {unit}
                </AppText>
              )}
            </View>
          </FactRow>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  divided: { borderTopWidth: 1 },
  figure: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
});
