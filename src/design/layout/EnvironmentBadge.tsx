/*
 * Draws a small label with the environment's name in capitals, or nothing for `production`. The
 * comparison is exact, so a differently written name still gets a label.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

/**
 * Fixed, so the demo label looks the same in every theme; other environments take their colours
 * from the theme.
 */
const DEMO_COLORS = { background: '#38BDF8', text: '#0C4A6E' } as const;

/** Marks every build but the production one, over all screens; touches fall through it. */
export function EnvironmentBadge({ env }: { env: string }) {
  const theme = useTheme();
  if (env === 'production') return null;
  const colors =
    env === 'demo'
      ? DEMO_COLORS
      : { background: theme.color.legacySecondaryDefault, text: theme.color.legacySecondaryOn };
  return (
    <View
      testID="badge-environment"
      style={[
        styles.badge,
        {
          end: theme.space[2],
          paddingHorizontal: theme.space[2],
          borderRadius: theme.radius.sm,
          zIndex: theme.zIndex.toast,
          backgroundColor: colors.background,
        },
      ]}
    >
      <AppText variant="caption" style={{ color: colors.text }}>
        {env.toUpperCase()}
      </AppText>
    </View>
  );
}

/**
 * Being absolute, the label shifts nothing around it; its distances count from the parent's edges.
 */
const styles = StyleSheet.create({ badge: { position: 'absolute', bottom: 72, pointerEvents: 'none' } });
