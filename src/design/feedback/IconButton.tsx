/*
 * Draws a round button that shows only an icon, coloured by its state: muted when disabled,
 * red-toned for danger, accent otherwise.
 */
import { Pressable, StyleSheet } from 'react-native';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useTheme } from '../theme';

type IconButtonProps = {
  icon: MdiName;
  /**
   * Never drawn; it is the name a screen reader speaks, and the icon alone would give none.
   */
  label: string;
  onPress: () => void;
  disabled?: boolean;
  /** For an action that removes something. */
  danger?: boolean;
  testID?: string;
};

/**
 * Disabled wins over `danger`, so a blocked removal does not keep its warning colour.
 */
export function IconButton({
  icon,
  label,
  onPress,
  disabled = false,
  danger = false,
  testID,
}: IconButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.circle,
        {
          opacity: disabled ? 0.4 : 1,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon
        name={icon}
        size={20}
        color={disabled ? color.textMuted : danger ? color.statusDangerText : color.accentDefault}
      />
    </Pressable>
  );
}

/**
 * The radius is half of the 40 side, which makes the circle. With a `hitSlop` of 4 on each side,
 * the touch area is 48.
 */
const styles = StyleSheet.create({
  circle: {
    width: 40,
    height: 40,
    borderWidth: 1,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
