/*
 * Draws a square icon button whose colours and opacity come from one of a few named looks. The
 * looks hold names of theme colours, which are resolved at render, so the button follows the
 * theme.
 */
import { Pressable, StyleSheet } from 'react-native';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

/**
 * `as const` keeps the names as literals, so they can index the theme's colours. `faded` changes
 * only the appearance; the button still takes presses.
 */
const LOOKS = {
  plain: { bg: 'bgSurfaceSunken', icon: 'textPrimary', opacity: 1 },
  accent: { bg: 'accentSubtle', icon: 'accentDefault', opacity: 1 },
  danger: { bg: 'statusDangerBg', icon: 'statusDangerText', opacity: 1 },
  faded: { bg: 'bgSurfaceSunken', icon: 'textSecondary', opacity: 0.5 },
} as const;

type SquareButtonProps = {
  icon: MdiName;
  /**
   * The button shows no text, so this is all a screen reader has to tell.
   */
  label: string;
  look?: keyof typeof LOOKS;
  onPress: () => void;
  testID: string;
};

/** The small buttons on the cards of an invoice. */
export function SquareButton({ icon, label, look = 'plain', onPress, testID }: SquareButtonProps) {
  const { color, radius } = useTheme();
  // Pressing dims in proportion to the look: a plain button goes from 1 to 0.7, a faded one from
  // 0.5 to 0.35.
  const { bg, icon: iconColor, opacity } = LOOKS[look];
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.square,
        { borderRadius: radius.md, backgroundColor: color[bg], opacity: pressed ? opacity * 0.7 : opacity },
      ]}
    >
      <MdiIcon name={icon} size={20} color={color[iconColor]} />
    </Pressable>
  );
}

/**
 * With a `hitSlop` of 4 on each side, 36 gives a touch area of 44.
 */
const styles = StyleSheet.create({
  square: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
});
