import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useTheme } from '../theme';

type PillButtonProps = {
  icon: MdiName;
  label: string;
  accessibilityLabel?: string;
  /** For a button that switches something on and off: whether that is on. */
  active?: boolean;
  /** For the main action among several buttons. */
  filled?: boolean;
  disabled?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** A small action with its icon, in the head of a screen or at the foot of a card. */
export function PillButton({
  icon,
  label,
  accessibilityLabel = label,
  active,
  filled = false,
  disabled = false,
  onPress,
  style,
  testID,
}: PillButtonProps) {
  const { color, controlHeight, radius, space } = useTheme();
  const content = filled ? color.textOnAccent : color.accentDefault;
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled, selected: active }}
      disabled={disabled}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.pill,
        {
          gap: space[1],
          minHeight: controlHeight.md,
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: active === false ? color.borderDefault : color.accentDefault,
          backgroundColor: filled ? color.accentDefault : active ? color.accentSubtle : color.bgSurface,
          opacity: disabled ? 0.4 : pressed ? 0.7 : 1,
        },
        style,
      ]}
    >
      <MdiIcon name={icon} size={18} color={content} />
      <AppText variant="caption" numberOfLines={1} style={{ color: content }}>
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
});
