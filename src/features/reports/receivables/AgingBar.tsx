/*
 * Draws the ages of what somebody owes as a bar of coloured segments, and a legend for those
 * colours. Both index the same theme-dependent colour list by bucket code, so a segment and its
 * legend entry agree.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { type Theme, useTheme } from '@/design/theme';
import { AGING_BUCKETS, type AgingSlice } from './rules';

const TEXTS = {
  // Spoken in place of the colours, which a screen reader can't convey.
  bar: (name: string) => `وضعیت مطالبات ${name}`,
  emptyBar: (name: string) => `وضعیت مطالبات ${name}: بدون مانده`,
  legend: 'راهنمای رنگ بازه‌های سنی',
} as const;

/** By bucket: the older, the darker. */
const bucketColors = ({ color }: Theme) => [
  color.statusSuccessText,
  color.warning300,
  color.warning500,
  color.warning700,
  color.danger600,
  color.danger900,
  color.neutral950,
];

/** How what somebody owes is spread over the ages. */
export function AgingBar({ slices, label }: { slices: readonly AgingSlice[]; label: string }) {
  // A bucket's code is its position in the colour list, which holds seven entries for codes 0 to
  // 6; a new bucket needs a colour at its own index.
  const theme = useTheme();
  const colors = bucketColors(theme);
  // Buckets of zero or less get no segment. If none is left, the sunken background shows as an
  // empty track and the label says that there is no balance. A share is a fraction: 0.25 becomes a
  // width of 25%.
  const filled = slices.filter(({ amount }) => amount > 0);
  return (
    <View
      accessibilityLabel={filled.length ? TEXTS.bar(label) : TEXTS.emptyBar(label)}
      style={[styles.bar, { backgroundColor: theme.color.bgSurfaceSunken }]}
    >
      {filled.map(({ code, share }) => (
        <View key={code} style={{ width: `${share * 100}%`, backgroundColor: colors[code] }} />
      ))}
    </View>
  );
}

/** What the colours of the bars mean. */
export function AgingLegend() {
  const theme = useTheme();
  const colors = bucketColors(theme);
  return (
    <View
      accessibilityRole="summary"
      accessibilityLabel={TEXTS.legend}
      style={[styles.legend, { columnGap: theme.space[3], rowGap: theme.space[1] }]}
    >
      {AGING_BUCKETS.map(({ code, label }) => (
        <View key={code} style={[styles.entry, { gap: theme.space[1] }]}>
          <View style={[styles.dot, { backgroundColor: colors[code] }]} />
          <AppText variant="caption" tone="secondary">
            {label}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', height: 8, borderRadius: 4, overflow: 'hidden' },
  legend: { flexDirection: 'row', flexWrap: 'wrap' },
  entry: { flexDirection: 'row', alignItems: 'center' },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
