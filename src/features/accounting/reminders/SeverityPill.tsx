/*
 * Shows a severity as a small label whose look depends on severityToneOf: an ordinary tone gives
 * the shared Badge, a strong one a filled pill drawn here.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Badge } from '@/design/layout/Badge';
import { toneColors, useTheme } from '@/design/theme';
import { severityToneOf } from './rules';

type SeverityPillProps = { severity: number | null | undefined; label: string; testID: string };

export function SeverityPill({ severity, label, testID }: SeverityPillProps) {
  const theme = useTheme();
  const { tone, strong } = severityToneOf(severity);
  if (!strong) return <Badge testID={testID} tone={tone} label={label} />;
  // The tone's foreground colour serves as the fill, with the text in the on-accent tone, so it
  // stands out from a Badge of the same tone.
  return (
    <View
      testID={testID}
      style={[
        styles.pill,
        {
          paddingHorizontal: theme.space[2],
          borderRadius: theme.radius.full,
          backgroundColor: toneColors(theme, tone).fg,
        },
      ]}
    >
      <AppText variant="caption" tone="onAccent" numberOfLines={1}>
        {label}
      </AppText>
    </View>
  );
}

/**
 * Without `flexShrink: 0` a wide neighbour in the same row could squeeze the label.
 */
const styles = StyleSheet.create({ pill: { flexShrink: 0, paddingVertical: 2 } });
