import { type ReactNode, useRef, useState } from 'react';
import { Platform, type TextStyle } from 'react-native';
import { DIRECTION } from '@/platform/direction';
import { textSide } from '@/platform/textSide';
import { AppText } from '../AppText';
import { isNumberText } from '../format/money';
import { FieldArea } from '../layout/typedField';
import { useTheme } from '../theme';
import { FieldError } from './FieldError';
import { FieldFrame, fieldTextStyle } from './FieldFrame';
import { TypingInput, type TypingInputProps } from './TypingInput';

const SUGGESTION_HINT = 'برای درج مقدار پیشنهادی دو بار ضربه بزنید';
const DOUBLE_PRESS_MS = 400;
const NUMBER_KEYBOARDS: readonly unknown[] = ['number-pad', 'numeric', 'decimal-pad'];

/** As the phone does by itself; the browser would keep the height and scroll. */
const GROWS_WITH_TEXT = { fieldSizing: 'content' } as TextStyle;
const LINE = 1.5;

export type TextFieldProps = Omit<TypingInputProps, 'style'> & {
  label?: string;
  /** Marks the label: the form isn't taken without a text. */
  required?: boolean;
  error?: string;
  /** Keeps the error border and leaves the text to the owner. */
  hideErrorText?: boolean;
  /** The text runs left to right: numbers, codes, passwords. */
  ltr?: boolean;
  ltrPlaceholder?: boolean;
  leading?: ReactNode;
  trailing?: ReactNode;
};

export function TextField({
  label,
  required = false,
  error,
  hideErrorText = false,
  ltr = false,
  ltrPlaceholder = false,
  leading,
  trailing,
  onFocus,
  onBlur,
  onPressIn,
  onKeyPress,
  ...input
}: TextFieldProps) {
  const theme = useTheme();
  const [focused, setFocused] = useState(false);
  const lastPress = useRef(0);

  const { placeholder, value, onChangeText } = input;
  /** The number in the placeholder of an empty number field: a double press or the Tab key fills it in. */
  const suggestion =
    input.editable !== false &&
    !value &&
    NUMBER_KEYBOARDS.includes(input.keyboardType) &&
    placeholder &&
    isNumberText(placeholder)
      ? placeholder
      : undefined;
  const alignLeft = ltr && (Boolean(value) || ltrPlaceholder);

  const notePress = () => {
    const now = Date.now();
    if (suggestion !== undefined && now - lastPress.current <= DOUBLE_PRESS_MS) onChangeText?.(suggestion);
    lastPress.current = now;
  };

  return (
    <FieldArea style={{ gap: theme.space[1] }}>
      {label ? <AppText variant="label">{required ? `${label} *` : label}</AppText> : null}
      <FieldFrame focused={focused} invalid={Boolean(error)}>
        {leading}
        <TypingInput
          accessibilityLabel={label}
          accessibilityHint={suggestion === undefined ? undefined : SUGGESTION_HINT}
          placeholderTextColor={theme.color.textDisabled}
          {...input}
          {...DIRECTION[ltr ? 'ltr' : 'rtl']}
          style={[
            fieldTextStyle(theme),
            textSide(alignLeft ? 'end' : 'start', ltr),
            ltr && { direction: 'ltr' },
            input.multiline && {
              textAlignVertical: 'top',
              paddingVertical: theme.space[2],
              minHeight: Math.max(
                theme.controlHeight.lg - 2,
                2 * theme.space[2] + (input.numberOfLines ?? 1) * LINE * theme.fontSize.md,
              ),
            },
            input.multiline && Platform.OS === 'web' && GROWS_WITH_TEXT,
          ]}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          onPressIn={(event) => {
            notePress();
            onPressIn?.(event);
          }}
          onKeyPress={(event) => {
            if (suggestion !== undefined && event.nativeEvent.key === 'Tab') onChangeText?.(suggestion);
            onKeyPress?.(event);
          }}
        />
        {trailing}
      </FieldFrame>
      {!hideErrorText && <FieldError text={error} />}
    </FieldArea>
  );
}
