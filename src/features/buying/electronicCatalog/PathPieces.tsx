/*
 * Draws the two small pressable pieces of the catalog's path area: a crumb for a place on the way
 * and a bordered chip for an action. Both take their colors and spacing from the theme and leave
 * the press to the caller. They share one label style, so a long name is cut to one line instead
 * of widening the piece.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

type CrumbProps = {
  label: string;
  icon?: MdiName;
  /** The place that the screen shows. */
  isCurrent?: boolean;
  onPress: () => void;
  testID: string;
};

/** A step of the way into the catalog. */
export function Crumb({ label, icon, isCurrent = false, onPress, testID }: CrumbProps) {
  const { color, radius, space } = useTheme();
  // The current place can't be pressed, as it leads to where the buyer already is, and its accent
  // background wins over the pressed one. The touch area is 40 high: 32 plus a slop of 4 above and
  // below.
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityState={{ selected: isCurrent, disabled: isCurrent }}
      disabled={isCurrent}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.crumb,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          borderRadius: radius.md,
          backgroundColor: isCurrent ? color.accentSubtle : pressed ? color.bgSurfaceSunken : 'transparent',
        },
      ]}
    >
      {icon && <MdiIcon name={icon} size={16} color={color.textMuted} />}
      <AppText
        variant="label"
        tone={isCurrent ? 'accent' : 'secondary'}
        numberOfLines={1}
        style={styles.label}
      >
        {label}
      </AppText>
    </Pressable>
  );
}

type ActionChipProps = { label: string; icon: MdiName; onPress: () => void; testID: string };

export function ActionChip({ label, icon, onPress, testID }: ActionChipProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        {
          gap: space[1],
          paddingHorizontal: space[2],
          borderRadius: radius.full,
          borderColor: color.borderDefault,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={icon} size={18} color={color.accentDefault} />
      <AppText variant="label" numberOfLines={1} style={styles.label}>
        {label}
      </AppText>
    </Pressable>
  );
}

/**
 * `maxWidth` stops a piece at the width of its parent, and `flexShrink` makes the label give way
 * then, so the icon keeps its size.
 */
const styles = StyleSheet.create({
  crumb: { maxWidth: '100%', minHeight: 32, flexDirection: 'row', alignItems: 'center' },
  chip: { maxWidth: '100%', minHeight: 36, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  label: { flexShrink: 1 },
});
