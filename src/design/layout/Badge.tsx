import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { type Tone, toneColors, useTheme } from '../theme';

type BadgeProps = { label: string; tone?: Tone; testID?: string };

export function Badge({ label, tone = 'neutral', testID }: BadgeProps) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, tone);
  return (
    <View
      testID={testID}
      style={[
        styles.badge,
        {
          backgroundColor: bg,
          borderRadius: theme.component.badgeRadius,
          paddingHorizontal: theme.space[2],
        },
      ]}
    >
      <AppText variant="caption" numberOfLines={1} style={{ color: fg }}>
        {label}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: { alignSelf: 'flex-start', flexShrink: 0, maxWidth: '100%', paddingVertical: 2 },
});
