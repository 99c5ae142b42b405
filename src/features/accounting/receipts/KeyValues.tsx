/*
 * Draws label and value pairs as lines with a thin border between them, each read out as one
 * phrase.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { KeyValue } from './rules';

/** The pairs that have a value, one a line. */
export function KeyValues({ rows }: { rows: readonly KeyValue[] }) {
  const { color, space } = useTheme();
  // Filtering comes before the index is used, so the first visible line has no top border even
  // when earlier pairs were empty.
  const shown = rows.filter(([, value]) => value);
  return (
    <View>
      {shown.map(([label, value], index) => (
        <View
          key={index}
          accessible
          accessibilityLabel={`${label}، ${value}`}
          style={{
            paddingVertical: space[2],
            borderTopWidth: index ? 1 : 0,
            borderTopColor: color.borderSubtle,
          }}
        >
          <FactRow label={label} value={toPersianDigits(value ?? '')} />
        </View>
      ))}
    </View>
  );
}
