/*
 * Draws a plus button, a number input and a minus button for one quantity. It keeps no state:
 * `value` and `text` come from the parent, and each press or keystroke goes back as a number
 * already held between 0 and `max`. The parent must feed the result back in for the display to
 * change.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { readTypedPieces } from '@/design/format/money';
import { TypingInput } from '@/design/inputs/TypingInput';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';

type AllocationStepperProps = {
  /**
   * The number the buttons count from, and the fallback when typed text cannot be read.
   */
  value: number;
  /** The text as it is being typed. */
  text: string | undefined;
  /**
   * Upper bound for presses and typing alike. A `value` already above it is still shown as it is.
   */
  max: number;
  onStep: (value: number) => void;
  onType: (value: number) => void;
  /** The number field is left. */
  onLeave: () => void;
  label: string;
  testID: string;
};

/** A quantity from 0 to what a warehouse can give. */
export function AllocationStepper({
  value,
  text,
  max,
  onStep,
  onType,
  onLeave,
  label,
  testID,
}: AllocationStepperProps) {
  const { color, component, fontSize } = useTheme();
  // The lower bound is applied last, so a negative `max` still gives 0. With `max` 5, 7 becomes 5
  // and -1 becomes 0; a value of 8 goes down to 5 on the first minus press, because 7 is clamped
  // too.
  const within = (next: number) => Math.max(0, Math.min(max, next));
  // `text` wins over `value` unless it is undefined, so an empty text stays empty. `??` also
  // matters when reading: a typed 0 is kept, and just an unreadable entry falls back to the
  // current value.
  return (
    <View
      testID={testID}
      style={[
        styles.frame,
        {
          borderRadius: component.fieldRadius,
          borderColor: component.fieldBorder,
          backgroundColor: component.fieldBg,
        },
      ]}
    >
      <StepButton
        testID={`${testID}-plus`}
        icon="plus"
        label={`${label}: افزایش`}
        disabled={value >= max}
        onPress={() => onStep(within(value + 1))}
      />
      <TypingInput
        testID={`${testID}-input`}
        accessibilityLabel={label}
        value={toPersianDigits(text ?? value)}
        onChangeText={(typed) => onType(within(readTypedPieces(typed) ?? value))}
        onLeave={onLeave}
        keyboardType="number-pad"
        selectTextOnFocus
        {...DIRECTION.ltr}
        style={[styles.field, { color: color.textPrimary, fontSize: fontSize.md }]}
      />
      <StepButton
        testID={`${testID}-minus`}
        icon="minus"
        label={`${label}: کاهش`}
        disabled={value <= 0}
        onPress={() => onStep(within(value - 1))}
      />
    </View>
  );
}

type StepButtonProps = {
  icon: MdiName;
  label: string;
  disabled: boolean;
  onPress: () => void;
  testID: string;
};

/**
 * `disabled` is given twice: once to block the press, once to tell screen readers. It also comes
 * first in the opacity, so a disabled button stays at 0.4.
 */
function StepButton({ icon, label, disabled, onPress, testID }: StepButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.button, { opacity: disabled ? 0.4 : pressed ? 0.7 : 1 }]}
    >
      <MdiIcon name={icon} size={20} color={color.accentDefault} />
    </Pressable>
  );
}

/**
 * Buttons and field share a height of 44 to fill the frame evenly; the frame draws the border, so
 * the input's own outline is set to nothing.
 */
const styles = StyleSheet.create({
  frame: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  field: {
    width: 64,
    height: 44,
    padding: 0,
    fontFamily: fonts.medium,
    textAlign: 'center',
    textAlignVertical: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
