/*
 * Draws a centred, pill-shaped text button whose label and action come from the caller.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

type ShowMoreButtonProps = { label: string; onPress: () => void; testID?: string };

export function ShowMoreButton({ label, onPress, testID }: ShowMoreButtonProps) {
  // The style is a function of the press, so the fill appears only while the button is held.
  // hitSlop widens the touch area by 8 on each side without moving the layout.
  const { color, controlHeight, controlPaddingInline, radius } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        {
          minHeight: controlHeight.md,
          paddingHorizontal: controlPaddingInline.lg,
          borderRadius: radius.full,
          backgroundColor: pressed ? color.accentSubtle : undefined,
        },
      ]}
    >
      <AppText variant="label" tone="accent">
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * Without alignSelf the button would stretch across a column parent.
 */
const styles = StyleSheet.create({
  button: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
});
