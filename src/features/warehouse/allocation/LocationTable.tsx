/*
 * Draws a stored address as a small read-only table: a heading line, then a line for each slot
 * that holds something. The address text is parsed by filledSlots, and both the heading and the
 * lines walk SLOT_PARTS, so the columns stay in the same order.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatCode } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import { filledSlots, SLOT_PARTS } from './location';

/**
 * Spoken for the table as a whole, with the number of lines drawn and not of the pieces in the
 * text.
 */
const spoken = (count: number) => `جایگاه‌های کالا: ${toPersianDigits(count)} جایگاه`;

/** Where an item lies, a line for each slot. */
export function LocationTable({ location }: { location: string | null | undefined }) {
  const { color, radius } = useTheme();
  // Pieces without a row, column or cell are dropped: "A-1-2||B" gives two lines. Each parse hands
  // out new slot keys, so a line can't keep state of its own from one parse to the next.
  const slots = filledSlots(location);
  // Null, blank or separator-only text draws nothing, not even the heading.
  if (!slots.length) return null;
  const line = { borderTopColor: color.borderSubtle };
  return (
    <View
      accessibilityLabel={spoken(slots.length)}
      style={[styles.table, { borderRadius: radius.md, borderColor: color.borderSubtle }]}
    >
      <View style={[styles.row, { backgroundColor: color.bgSurfaceSunken }]}>
        {SLOT_PARTS.map(({ part, label }) => (
          <AppText key={part} variant="caption" tone="muted" style={styles.cell}>
            {label}
          </AppText>
        ))}
      </View>
      {slots.map((slot) => (
        <View key={slot.key} style={[styles.row, styles.line, line]}>
          {SLOT_PARTS.map(({ part }) => (
            <AppText key={part} variant="caption" style={styles.cell}>
              {formatCode(slot[part].trim())}
            </AppText>
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  table: { borderWidth: 1, overflow: 'hidden' },
  row: { flexDirection: 'row' },
  line: { borderTopWidth: 1 },
  cell: { flex: 1, paddingVertical: 4, textAlign: 'center' },
});
