/*
 * Draws a pill-shaped button with an icon and a label, and builds from it a toggle for selecting
 * rows. Neither keeps any state: the caller owns the flag, changes it in the callback and passes
 * it back in, which changes the look. The same flag is told to screen readers as the selected
 * state.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

type HeaderButtonProps = {
  label: string;
  icon: MdiName;
  /** What it switches is on. */
  active?: boolean;
  onPress: () => void;
  testID?: string;
};

/** The action of a header or of a list's head. */
export function HeaderButton({ label, icon, active = false, onPress, testID }: HeaderButtonProps) {
  const { color, radius, space } = useTheme();
  // A press tints only the background, while `active` changes the border as well, so the two
  // remain distinguishable.
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: active }}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [
        styles.pill,
        {
          gap: space[1],
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: active ? color.accentDefault : color.borderDefault,
          backgroundColor: active || pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={icon} size={18} color={color.accentDefault} />
      <AppText variant="caption" tone="accent">
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * `onToggle` is not told the new state; the caller has to flip its own flag.
 */
type SelectionToggleProps = { isSelecting: boolean; onToggle: () => void; testID: string };

/** Begins and ends the choice of several rows. */
export const SelectionToggle = ({ isSelecting, onToggle, testID }: SelectionToggleProps) => (
  <HeaderButton
    testID={testID}
    label={isSelecting ? 'پایان انتخاب' : 'انتخاب'}
    icon={isSelecting ? 'close' : 'checkbox-multiple-marked-outline'}
    active={isSelecting}
    onPress={onToggle}
  />
);

/**
 * The pill is at least 36 high, and the hit slop of 6 on each side brings the touch area to 6 + 36
 * + 6 = 48.
 */
const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', minHeight: 36, borderWidth: 1 },
});
