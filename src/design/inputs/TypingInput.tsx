import { type Ref, use, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Keyboard,
  Platform,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
} from 'react-native';
import { toLatinDigits } from '@/core/text/digits';
import { useLatest } from '@/core/useLatest';
import { afterPress } from '@/core/writes/press';
import { digitsOnly } from '../format/money';
import { SurroundingsContext, typedField } from '../layout/typedField';
import { beginTyping, forgetTyping, isTypingIn } from './typing';

export type TypingInputProps = Omit<TextInputProps, 'ref'> & {
  ref?: Ref<TextInputInstance>;
  /** Called when the user has finished typing, even if the field keeps the focus: see `typing.ts`. */
  onLeave?: () => void;
};

/**
 * A text input that notices, on the phone as in the browser, when its user begins and finishes typing. It sets
 * `typedField`, by which it is kept above the keyboard.
 */
export function TypingInput({ ref, onLeave, ...props }: TypingInputProps) {
  const input = useRef<TextInputInstance>(null);
  const leave = useLatest(onLeave);
  useImperativeHandle(ref, () => input.current as TextInputInstance, []);
  const surroundings = use(SurroundingsContext);
  const isMine = () => typedField.get()?.input === input;
  useEffect(() => {
    const mine = input.current;
    return () => {
      forgetTyping(mine);
      if (typedField.get()?.input === input) typedField.set(null);
    };
  }, []);

  // The app may change the number once the user has finished typing (`onLeave`). If the field still has the focus, the
  // new number is selected, so that the next key replaces it.
  const { value = '' } = props;
  const digits = onLeave && digitsOnly(value);
  const selectNewNumber = useEffectEvent(() => {
    if (input.current?.isFocused() && !isTypingIn(input.current)) select(input.current, value.length);
  });
  useEffect(() => {
    if (digits) selectNewNumber();
  }, [digits]);

  // A keyboard for letters keeps the word that is being typed, and writes it once more after the app has changed it
  // ("AB1AB12"). So its digits stay as they were typed until the field is left.
  const [typed, setTyped] = useState('');
  const hasLetters = !/pad|numeric/.test(props.keyboardType ?? '');
  const isAsTyped = hasLetters && !!typed && toLatinDigits(typed) === toLatinDigits(value);

  /**
   * Setting `typedField` moves the screen. A key sets it at once, a tap only `afterPress`: the second press of a double
   * tap would otherwise hit something else.
   */
  function begin(isKey = false) {
    beginTyping({ input: input.current, onLeave: () => leave.current?.() });
    const isKeyboardOpen = isKey || Keyboard.isVisible();
    if (isKeyboardOpen && isMine() && typedField.get()?.staysInView) return;
    const field = { ...surroundings, input, isSearch: props.role === 'searchbox', staysInView: true };
    if (isKey) return typedField.set(field);
    // Otherwise the screen would move as soon as the keyboard opens, for the field that was typed in last.
    if (!isKeyboardOpen) typedField.set(null);
    afterPress(() => isTypingIn(input.current) && typedField.set(field));
  }

  function press(event: GestureResponderEvent) {
    props.onPress?.(event);
    if (props.editable === false || isTypingIn(input.current)) return;
    // A field that has kept the focus gets no `onFocus` when it is tapped again.
    begin();
    if (props.selectTextOnFocus && input.current) select(input.current, value.length);
  }
  function click(event: GestureResponderEvent) {
    props.onPressIn?.(event);
    press(event);
  }
  /** The browser puts the caret into selected text that is clicked, which would undo the selection made by `press`. */
  function unselect() {
    const { current } = input;
    if (props.selectTextOnFocus && current?.isFocused() && !isTypingIn(current)) select(current, 0);
  }

  const { accessibilityLabel, accessibilityHint } = props;
  // Android reads out a field's text in place of its label; a hint is read out in any case, unless the label says it.
  const spoken = Platform.OS !== 'web' && {
    accessibilityLabel: undefined,
    accessibilityHint: [accessibilityLabel, accessibilityHint].filter(Boolean).join('، ') || undefined,
  };
  return (
    <TextInput
      {...props}
      value={isAsTyped ? typed : props.value}
      {...spoken}
      // The browser's text input reports no presses, only clicks.
      {...(Platform.OS === 'web' ? { onClick: click, onPointerDown: unselect } : { onPress: press })}
      ref={input}
      onFocus={(event) => {
        begin();
        props.onFocus?.(event);
      }}
      onChangeText={(text) => {
        begin(true);
        setTyped(text);
        props.onChangeText?.(text);
      }}
      onBlur={(event) => {
        forgetTyping(input.current);
        setTyped('');
        // With the keyboard open, the field that gets the focus replaces this one once the tap on it is over.
        if (isMine() && !Keyboard.isVisible()) typedField.set(null);
        props.onBlur?.(event);
        onLeave?.();
      }}
    />
  );
}

function select(input: TextInputInstance, length: number) {
  if (Platform.OS === 'web') (input as unknown as HTMLInputElement).setSelectionRange(0, length);
  else input.setSelection(0, length);
}
