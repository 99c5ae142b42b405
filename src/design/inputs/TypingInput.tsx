import { type Ref, use, useEffect, useEffectEvent, useId, useImperativeHandle, useRef } from 'react';
import {
  type GestureResponderEvent,
  Keyboard,
  Platform,
  StyleSheet,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
  View,
} from 'react-native';
import { useLatest } from '@/core/useLatest';
import { afterPress } from '@/core/writes/press';
import { digitsOnly } from '../format/money';
import { PlaceContext, typedField } from '../layout/typedField';
import { beginTyping, forgetTyping, isTypingIn } from './typing';

export type TypingInputProps = Omit<TextInputProps, 'ref'> & {
  ref?: Ref<TextInputInstance>;
  /** Its user has finished typing, also where it keeps the focus; see `typing.ts`. */
  onLeave?: () => void;
};

/** A text input that is left, and returned to, on the phone as in the browser. */
export function TypingInput({ ref, onLeave, ...props }: TypingInputProps) {
  const input = useRef<TextInputInstance>(null);
  const leave = useLatest(onLeave);
  useImperativeHandle(ref, () => input.current as TextInputInstance, []);
  const place = use(PlaceContext);
  const isMine = () => typedField.get()?.input === input;
  useEffect(() => {
    const mine = input.current;
    return () => {
      forgetTyping(mine);
      if (typedField.get()?.input === input) typedField.set(null);
    };
  }, []);

  // Another number that takes the place of what was typed isn't typed on: the next key replaces it.
  const { value = '' } = props;
  const digits = onLeave && digitsOnly(value);
  const replaced = useEffectEvent(() => {
    if (input.current?.isFocused() && !isTypingIn(input.current)) select(input.current, value.length);
  });
  useEffect(() => {
    if (digits) replaced();
  }, [digits]);

  /** Whoever taps sees what moves only once a double tap is over, or its second press would hit something else. */
  function begin(isKey = false) {
    beginTyping({ input: input.current, onLeave: () => leave.current?.() });
    const isOpen = isKey || Keyboard.isVisible();
    if (isOpen && isMine() && typedField.get()?.staysInView) return;
    const field = { ...place, input, isSearch: props.role === 'searchbox', staysInView: true };
    if (isKey) return typedField.set(field);
    if (!isOpen) typedField.set(null);
    afterPress(() => isTypingIn(input.current) && typedField.set(field));
  }

  function press(event: GestureResponderEvent) {
    props.onPress?.(event);
    if (props.editable === false || isTypingIn(input.current)) return;
    // It may have kept the focus, and isn't given it anew.
    begin();
    if (props.selectTextOnFocus && input.current) select(input.current, value.length);
  }
  function click(event: GestureResponderEvent) {
    props.onPressIn?.(event);
    press(event);
  }
  /** After a click into selected text the browser would put its caret there. */
  function unselect() {
    const { current } = input;
    if (props.selectTextOnFocus && current?.isFocused() && !isTypingIn(current)) select(current, 0);
  }

  const labelId = useId();
  const label = Platform.OS === 'web' ? undefined : props.accessibilityLabel;
  const field = (
    <TextInput
      {...props}
      accessibilityLabelledBy={label && labelId}
      // The browser's text input reports no presses, only clicks.
      {...(Platform.OS === 'web' ? { onClick: click, onPointerDown: unselect } : { onPress: press })}
      ref={input}
      onFocus={(event) => {
        begin();
        props.onFocus?.(event);
      }}
      onChangeText={(text) => {
        begin(true);
        props.onChangeText?.(text);
      }}
      onBlur={(event) => {
        forgetTyping(input.current);
        // With the keyboard open another field takes over, once the tap on it is over.
        if (isMine() && !Keyboard.isVisible()) typedField.set(null);
        props.onBlur?.(event);
        onLeave?.();
      }}
    />
  );
  if (!label) return field;
  return (
    <>
      {/* Android reads out what the field holds in place of its own label, but names it by that of another view. */}
      <View
        nativeID={labelId}
        accessibilityLabel={label}
        importantForAccessibility="no-hide-descendants"
        pointerEvents="none"
        style={styles.label}
      />
      {field}
    </>
  );
}

const styles = StyleSheet.create({ label: { position: 'absolute', width: 1, height: 1 } });

/** From the beginning of its text. */
function select(input: TextInputInstance, length: number) {
  if (Platform.OS === 'web') (input as unknown as HTMLInputElement).setSelectionRange(0, length);
  else input.setSelection(0, length);
}
