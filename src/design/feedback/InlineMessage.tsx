/*
 * Shows a message in a bordered box whose icon and colours both follow from its tone. Changes are
 * announced politely, and only the danger tone takes the alert role.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { type Tone, toneColors, useTheme } from '../theme';

const successIcon = 'check-circle-outline';
const warningIcon = 'alert-outline';
const dangerIcon = 'alert-circle-outline';
const infoIcon = 'information-outline';

/**
 * `Record<Tone, MdiName>` makes the compiler ask for an icon when a tone is added. The fallback in
 * the render covers a tone that gets past the types at run time.
 */
const TONE_ICONS: Record<Tone, MdiName> = {
  info: infoIcon,
  success: successIcon,
  warning: warningIcon,
  danger: dangerIcon,
  accent: infoIcon,
  neutral: infoIcon,
};

type InlineMessageProps = { text: string; tone?: Tone; testID?: string };

/** A toned message in the flow of a screen or form. */
export function InlineMessage({ text, tone = 'info', testID }: InlineMessageProps) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, tone);
  return (
    <View
      testID={testID}
      accessibilityLiveRegion="polite"
      accessibilityRole={tone === 'danger' ? 'alert' : undefined}
      style={[
        styles.box,
        {
          gap: theme.space[2],
          padding: theme.space[3],
          borderRadius: theme.radius.md,
          borderColor: border,
          backgroundColor: bg,
        },
      ]}
    >
      <View style={styles.icon}>
        <MdiIcon name={TONE_ICONS[tone] ?? infoIcon} size={20} color={fg} />
      </View>
      <AppText variant="label" style={[styles.text, { color: fg }]}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * `flex-start` keeps the icon beside the first line when the text wraps, and `flex: 1` makes the
 * text wrap within the box.
 */
const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'flex-start', borderWidth: 1 },
  icon: { marginTop: 1 },
  text: { flex: 1 },
});
