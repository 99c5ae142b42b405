/*
 * Shows a code as a row of boxes, while one see-through text input on top of them takes all the
 * typing. Text from that input goes through `digitsUpTo` to `onChange`, and the boxes draw
 * whatever `value` the owner passes back. The owner must therefore store each code, or the boxes
 * stay as they were. The only state kept here is the focus, which picks the box to highlight.
 */
import { useState } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { DIRECTION } from '@/platform/direction';
import { AppText } from '../AppText';
import { digitsUpTo } from '../format/money';
import { FieldArea } from '../layout/typedField';
import { useTheme } from '../theme';
import { FieldError } from './FieldError';
import { TypingInput } from './TypingInput';

/**
 * Browsers know the HTML token, while `sms-otp` is a React Native name for the same kind of code.
 */
const SMS_AUTOFILL = Platform.OS === 'web' ? 'one-time-code' : 'sms-otp';

type OtpInputProps = {
  /**
   * Sets both the number of boxes and the length at which a code is complete.
   */
  length: number;
  value: string;
  onChange: (code: string) => void;
  /** Called when a change makes the code complete, not when it leaves a complete code as it was. */
  onComplete?: (code: string) => void;
  /**
   * Also the spoken name of the input, unless `accessibilityLabel` is given.
   */
  label?: string;
  accessibilityLabel?: string;
  /**
   * Colours the border of every box, not just the active one, and appears as text below them. An
   * empty string counts as no error.
   */
  error?: string;
  autoFocus?: boolean;
  smsAutofill?: boolean;
  testID?: string;
};

export function OtpInput({
  length,
  value,
  onChange,
  onComplete,
  label,
  accessibilityLabel = label,
  error,
  autoFocus = false,
  smsAutofill = true,
  testID,
}: OtpInputProps) {
  const { color, component, controlHeight, space } = useTheme();
  const [focused, setFocused] = useState(false);
  // The box that the next digit will fill. With a length of 5, '12' gives index 2; a full code
  // would give 5, so it is held at 4, the last box. Without focus, -1 matches no box.
  const activeBox = focused ? Math.min(value.length, length - 1) : -1;

  // The boxes take no touches and are hidden from screen readers, so the input alone is tapped and
  // read out. Positions beyond the end of `value` give an empty text.
  return (
    <FieldArea style={{ gap: space[1] }}>
      {label ? <AppText variant="label">{label}</AppText> : null}
      <View {...DIRECTION.ltr} style={styles.line}>
        <View style={[styles.boxes, { gap: space[2] }]} pointerEvents="none" aria-hidden>
          {Array.from({ length }, (_, index) => (
            <View
              key={index}
              testID={testID && `${testID}-box-${index}`}
              style={[
                styles.box,
                {
                  width: controlHeight.lg,
                  height: controlHeight.lg,
                  borderRadius: component.fieldRadius,
                  backgroundColor: component.fieldBg,
                  borderWidth: index === activeBox ? 2 : 1,
                  borderColor: error
                    ? component.fieldErrorBorder
                    : index === activeBox
                      ? color.accentDefault
                      : component.fieldBorder,
                },
              ]}
            >
              <AppText variant="heading4">{toPersianDigits(value.charAt(index))}</AppText>
            </View>
          ))}
        </View>
        {/* No `maxLength`: it would cut a pasted "12-34" before its separator is taken out. */}
        <TypingInput
          {...DIRECTION.ltr}
          accessibilityLabel={accessibilityLabel}
          testID={testID}
          value={value}
          keyboardType="number-pad"
          autoFocus={autoFocus}
          autoComplete={smsAutofill ? SMS_AUTOFILL : 'off'}
          caretHidden
          selectionColor="transparent"
          underlineColorAndroid="transparent"
          style={styles.input}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          onChangeText={(text) => {
            const code = digitsUpTo(length, text);
            onChange(code);
            // `value` is still the one from this render, even after `onChange`, so the comparison
            // is with the code before the change. `onChange` comes first so that the owner has
            // been told the code by the time `onComplete` runs.
            if (code.length === length && code !== value) onComplete?.(code);
          }}
        />
      </View>
      <FieldError text={error} />
    </FieldArea>
  );
}

/**
 * The input fills the whole line, so a tap on any box focuses it. Its caret is hidden as well, and
 * the thicker border of the active box shows the position instead.
 */
const styles = StyleSheet.create({
  line: { direction: 'ltr', alignItems: 'center' },
  boxes: { flexDirection: 'row', justifyContent: 'center' },
  box: { alignItems: 'center', justifyContent: 'center' },
  // See-through by its colours: at an opacity of 0 the phone offers neither autofill nor a spoken name.
  input: {
    ...StyleSheet.absoluteFill,
    padding: 0,
    color: 'transparent',
    backgroundColor: 'transparent',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
