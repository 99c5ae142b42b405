import { type ReactNode, use } from 'react';
import { RefreshControl, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '../theme';
import { BottomBarHeight } from './bottomBarHeight';
import { useKeyboardHeight } from './keyboard';
import { TypingScroll } from './TypingScroll';

type ScreenProps = {
  children?: ReactNode;
  /** Off for screens that scroll a list of their own; there is no pull-to-refresh then. */
  scroll?: boolean;
  /** Off under a header that already keeps clear of the status bar. */
  insetTop?: boolean;
  onRefresh?: () => void;
  refreshing?: boolean;
  avoidKeyboard?: boolean;
  testID?: string;
};

export function Screen({
  children,
  scroll = true,
  insetTop = true,
  onRefresh,
  refreshing = false,
  avoidKeyboard = true,
  testID,
}: ScreenProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  // The keyboard lies over the bottom bar too.
  const coveredHeight = Math.max(0, useKeyboardHeight() - use(BottomBarHeight));
  const content = (
    <View
      style={[
        scroll ? styles.grow : styles.fill,
        // A list of the screen's own runs down to the bottom bar.
        { padding: theme.space[4], paddingBottom: scroll ? theme.space[4] : 0, gap: theme.space[3] },
      ]}
    >
      {children}
    </View>
  );
  return (
    <View
      testID={testID}
      style={[
        styles.fill,
        {
          backgroundColor: theme.color.bgCanvas,
          paddingTop: insetTop ? insets.top : 0,
          paddingBottom: avoidKeyboard ? coveredHeight : 0,
        },
      ]}
    >
      {scroll ? (
        <TypingScroll
          style={styles.fill}
          contentContainerStyle={styles.grow}
          refreshControl={
            onRefresh && (
              <RefreshControl
                refreshing={refreshing}
                onRefresh={onRefresh}
                colors={[theme.color.accentDefault]}
                tintColor={theme.color.accentDefault}
              />
            )
          }
        >
          {content}
        </TypingScroll>
      ) : (
        content
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, grow: { flexGrow: 1 } });
