/*
 * Draws a bordered box in the danger colours, with a title and a caption for each detail, and
 * marks it as an alert for screen readers. It holds no state, so the caller decides whether it
 * appears and splits the text beforehand.
 */
import { View } from 'react-native';
import { AppText } from '@/design/AppText';
import { toneColors, useTheme } from '@/design/theme';

/**
 * With no details the title stands alone.
 */
type ProblemBoxProps = { title: string | undefined; details: readonly string[]; testID: string };

/** Why something was not confirmed, point by point. */
export function ProblemBox({ title, details, testID }: ProblemBoxProps) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, 'danger');
  return (
    <View
      testID={testID}
      accessibilityRole="alert"
      accessibilityLiveRegion="polite"
      style={{
        gap: theme.space[1],
        padding: theme.space[3],
        borderWidth: 1,
        borderRadius: theme.radius.md,
        borderColor: border,
        backgroundColor: bg,
      }}
    >
      <AppText variant="label" style={{ color: fg }}>
        {title}
      </AppText>
      {details.map((detail, index) => (
        <AppText key={index} variant="caption" style={{ color: fg }}>
          {detail}
        </AppText>
      ))}
    </View>
  );
}
