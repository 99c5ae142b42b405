/*
 * Draws a title bar with a back button or an equal gap, the titles and an optional action. The
 * outer view holds the status bar's inset and the background, while the bar itself sits in
 * `StepsAside`. When that hides the bar during typing, the inset remains, so what follows doesn't
 * slide under the status bar.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { StepsAside } from './StepsAside';

/**
 * Serves both as the border's width and in the minimum height, which includes padding and border.
 * With a control height of 48 and a space of 8, say, the bar is at least 48 + 16 + 1 = 65 high.
 */
const LINE = 1;

type ScreenHeaderProps = {
  title: string;
  subtitle?: string;
  /**
   * Without it an empty view of the button's size takes its place, so titles start at the same
   * position on every screen.
   */
  onBack?: () => void;
  /** Under the tab layout's header, which already keeps clear of the status bar. */
  belowAppHeader?: boolean;
  action?: ReactNode;
  testID?: string;
};

export function ScreenHeader({
  title,
  subtitle,
  onBack,
  belowAppHeader = false,
  action,
  testID,
}: ScreenHeaderProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  return (
    <View
      testID={testID}
      style={{
        paddingTop: belowAppHeader ? 0 : insets.top,
        backgroundColor: theme.color.bgSurface,
      }}
    >
      <StepsAside
        style={[
          styles.bar,
          {
            gap: theme.space[2],
            padding: theme.space[2],
            // As high without an action as with one.
            minHeight: theme.controlHeight.lg + 2 * theme.space[2] + LINE,
            borderBottomColor: theme.color.borderSubtle,
          },
        ]}
      >
        {onBack ? (
          <Pressable
            testID="btn-back"
            onPress={onBack}
            hitSlop={8}
            accessibilityRole="button"
            accessibilityLabel="بازگشت"
            style={({ pressed }) => [styles.back, pressed && { backgroundColor: theme.color.accentSubtle }]}
          >
            <MdiIcon name="arrow-right" size={24} color={theme.color.textPrimary} />
          </Pressable>
        ) : (
          <View style={styles.back} />
        )}
        <View style={styles.titles}>
          <AppText variant="heading5" numberOfLines={1} accessibilityRole="header">
            {title}
          </AppText>
          {!!subtitle && (
            <AppText variant="caption" tone="muted" numberOfLines={1}>
              {subtitle}
            </AppText>
          )}
        </View>
        {action}
      </StepsAside>
    </View>
  );
}

/**
 * The radius is half of the 40 by 40 size, which makes the pressed background a circle.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: LINE },
  back: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  titles: { flex: 1, minWidth: 0 },
});
