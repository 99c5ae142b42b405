/*
 * Draws a dashboard's title with, beside it, the time its figures were read. The time comes from
 * HomeUpdatedAtContext, so a screen can provide it without passing it through the dashboard in
 * between.
 */
import { createContext, use } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatTime } from '@/design/format/dates';
import { useTheme } from '@/design/theme';

/** When the figures of the dashboard inside it were read, in milliseconds. */
export const HomeUpdatedAtContext = createContext<number | null>(null);

export function SectionHeader({ title }: { title: string }) {
  const { space } = useTheme();
  // Null outside a provider. The double negation below also turns 0 into false; a bare 0 would be
  // rendered as text outside a Text element, which React Native rejects.
  const updatedAt = use(HomeUpdatedAtContext);
  return (
    <View style={[styles.row, { gap: space[2] }]}>
      <AppText variant="heading4" accessibilityRole="header" numberOfLines={2} style={styles.title}>
        {title}
      </AppText>
      {!!updatedAt && (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {`آخرین به‌روزرسانی: ${formatTime(updatedAt)}`}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { flexShrink: 1 },
});
