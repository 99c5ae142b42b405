/*
 * Draws a text action that gives way to a spinner while its work runs. Either disabled or loading
 * stops presses, so a running export can't be started twice from the same button.
 */
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

type TextButtonProps = {
  title: string;
  accessibilityLabel: string;
  onPress: () => void;
  disabled?: boolean;
  loading?: boolean;
  testID: string;
};

/** A small action beside the caption of a list. */
export function TextButton({
  title,
  accessibilityLabel,
  onPress,
  disabled = false,
  loading = false,
  testID,
}: TextButtonProps) {
  const { color, controlHeight } = useTheme();
  // The hitSlop widens the touch area by 8 on each side, as the text alone is a small target.
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled, busy: loading }}
      disabled={disabled || loading}
      hitSlop={8}
      onPress={onPress}
      style={[styles.button, { minHeight: controlHeight.md }]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={color.accentDefault} />
      ) : (
        <AppText variant="label" tone={disabled ? 'muted' : 'accent'}>
          {title}
        </AppText>
      )}
    </Pressable>
  );
}

/**
 * The button keeps its width, so in a LevelCaption it is the caption that gives way.
 */
const styles = StyleSheet.create({ button: { flexShrink: 0, justifyContent: 'center' } });
