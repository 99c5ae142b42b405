import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

export function formatBadgeCount(count: number): string {
  return count > 9 ? '۹+' : toPersianDigits(count);
}

/** A decoration: the control that carries it speaks the count itself. */
export function CountBadge({ count, testID }: { count: number; testID?: string }) {
  const theme = useTheme();
  if (!(count > 0)) return null;
  return (
    <View
      testID={testID}
      aria-hidden
      style={[
        styles.bubble,
        {
          borderRadius: theme.radius.full,
          borderColor: theme.color.bgSurface,
          backgroundColor: theme.color.statusDangerText,
        },
      ]}
    >
      <AppText variant="caption" tone="onAccent" numberOfLines={1} style={styles.count}>
        {formatBadgeCount(count)}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    height: 20,
    minWidth: 20,
    // With the ring, five on either side of the text.
    paddingHorizontal: 3,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { lineHeight: 14 },
});
