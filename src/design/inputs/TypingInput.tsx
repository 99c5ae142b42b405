import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import {
  type GestureResponderEvent,
  Platform,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
} from 'react-native';
import { useLatest } from '@/core/useLatest';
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
  useEffect(() => {
    const mine = input.current;
    return () => forgetTyping(mine);
  }, []);

  const begin = () => beginTyping({ input: input.current, onLeave: () => leave.current?.() });

  function press(event: GestureResponderEvent) {
    props.onPress?.(event);
    if (props.editable === false || isTypingIn(input.current)) return;
    // It may have kept the focus, and isn't given it anew.
    begin();
    if (props.selectTextOnFocus && input.current) selectAll(input.current, props.value);
  }
  function click(event: GestureResponderEvent) {
    props.onPressIn?.(event);
    press(event);
  }

  return (
    <TextInput
      {...props}
      // The browser's text input reports no presses, only clicks.
      {...(Platform.OS === 'web' ? { onClick: click } : { onPress: press })}
      ref={input}
      onFocus={(event) => {
        begin();
        props.onFocus?.(event);
      }}
      onChangeText={(text) => {
        begin();
        props.onChangeText?.(text);
      }}
      onBlur={(event) => {
        forgetTyping(input.current);
        props.onBlur?.(event);
        onLeave?.();
      }}
    />
  );
}

function selectAll(input: TextInputInstance, text = '') {
  if (Platform.OS === 'web') (input as unknown as HTMLInputElement).select();
  else input.setSelection(0, text.length);
}
