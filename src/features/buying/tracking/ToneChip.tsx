/*
 * Draws a small pressable pill whose colours tell whether it is active. Colour and accessibility
 * state are separate: selected sets both by default, active the colour alone.
 */
import { Pressable, StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { toneColors, useTheme } from '@/design/theme';

type ToneChipProps = {
  label: string;
  /** Chosen chips stand out from the others. */
  active?: boolean;
  /** For a chip that is switched on and off; others only act. */
  selected?: boolean;
  accessibilityLabel?: string;
  onPress: () => void;
  testID?: string;
};

/**
 * Defaults are evaluated from left to right, so selected must stay ahead of active, which reads
 * it. With selected true and no active, the chip gets the info tone.
 */
export function ToneChip({
  label,
  selected,
  active = selected ?? false,
  accessibilityLabel = label,
  onPress,
  testID,
}: ToneChipProps) {
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, active ? 'info' : 'neutral');
  // An undefined selected leaves the state out, so a screen reader doesn't call a plain action
  // chip "not selected".
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={selected === undefined ? undefined : { selected }}
      hitSlop={4}
      onPress={onPress}
      style={[
        styles.chip,
        {
          paddingHorizontal: theme.space[3],
          paddingVertical: theme.space[1],
          borderRadius: theme.radius.full,
          borderColor: border,
          backgroundColor: bg,
        },
      ]}
    >
      <AppText variant="caption" style={{ color: fg }}>
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({ chip: { maxWidth: '100%', borderWidth: 1 } });
