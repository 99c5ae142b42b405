/*
 * Draws a search box with a magnifier, a spinner while `busy` is set, and a button that clears the
 * text. The owner holds the text and runs the search; this component passes changes on and keeps
 * only the focus, which the frame and the tap handling both use.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable } from 'react-native';
import { DIRECTION } from '@/platform/direction';
import { textSide } from '@/platform/textSide';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { FieldFrame, fieldTextStyle } from './FieldFrame';
import { TypingInput } from './TypingInput';

/**
 * The button shows only an icon, so this is the name a screen reader has for it.
 */
const CLEAR_LABEL = 'پاک کردن جستجو';

type SearchFieldProps = {
  value: string;
  /**
   * Also called with '' by the clear button, so emptying needs no handler of its own.
   */
  onChangeText: (text: string) => void;
  placeholder?: string;
  accessibilityLabel?: string;
  /** A search is running. */
  busy?: boolean;
  /** Called when the field gets the focus, and when it is tapped while it has the focus. */
  onFocus?: () => void;
  testID?: string;
};

export function SearchField({
  value,
  onChangeText,
  placeholder,
  accessibilityLabel,
  busy = false,
  onFocus,
  testID,
}: SearchFieldProps) {
  const theme = useTheme();
  const [focused, setFocused] = useState(false);
  // The clear button depends on the text alone: spaces are enough to show it, and it can stand
  // beside the spinner. Its `hitSlop` widens the 18-point icon to a target of 34.
  return (
    <FieldFrame focused={focused}>
      <MdiIcon name="magnify" size={20} color={theme.color.textMuted} />
      <TypingInput
        role="searchbox"
        accessibilityLabel={accessibilityLabel}
        testID={testID}
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        placeholderTextColor={theme.color.textDisabled}
        returnKeyType="search"
        autoCorrect={false}
        {...DIRECTION.rtl}
        style={[fieldTextStyle(theme), textSide('start')]}
        onFocus={() => {
          // Gaining the focus is reported from here. `onPress` reports only when the field already
          // has it, so an owner that closed something in the meantime still hears of the next tap.
          setFocused(true);
          onFocus?.();
        }}
        onPress={() => focused && onFocus?.()}
        onBlur={() => setFocused(false)}
      />
      {busy && <ActivityIndicator size="small" color={theme.color.accentDefault} />}
      {value !== '' && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={CLEAR_LABEL}
          testID={testID && `${testID}-clear`}
          hitSlop={8}
          onPress={() => onChangeText('')}
        >
          <MdiIcon name="close-circle" size={18} color={theme.color.textMuted} />
        </Pressable>
      )}
    </FieldFrame>
  );
}
