import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

export function formatBadgeCount(count: number): string {
  return count > 9 ? '۹+' : toPersianDigits(count);
}

/** What the control that carries a `CountBadge` says after its label. */
export const spokenCount = (count = 0) => (count > 0 ? { text: toPersianDigits(count) } : undefined);

/** Hidden from screen readers: the control that carries it says the count itself. */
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
      <AppText
        variant="caption"
        tone="onAccent"
        numberOfLines={1}
        // The bubble keeps its size.
        allowFontScaling={false}
        style={styles.count}
      >
        {formatBadgeCount(count)}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    height: 20,
    minWidth: 20,
    // With the border, 5 on either side of the text.
    paddingHorizontal: 3,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { lineHeight: 14 },
});
