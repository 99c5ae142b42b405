/**
 * Whoever turns to something else has finished typing. The browser says so with a blur. Android doesn't: a tap on a button,
 * a sheet that opens and the back key all leave the focus where it is. Nothing here takes it either, or the keyboard would
 * go and move the screen under the finger.
 */
import { AppState, Keyboard, Platform } from 'react-native';
import { screenCover } from '@/core/session/screenCover';
import { afterPress, pressBegins, pressEnds } from '@/core/writes/press';

/** The keyboard also goes when the app does, which may be told only afterwards. */
export const KEYBOARD_GONE_MS = 400;

type Typing = { input: unknown; onLeave: () => void };

let typing: Typing | undefined;
/** The app was left since the last key: what its keyboard does is none of the user's doing. */
let wasAway = false;
let keyboardGone: ReturnType<typeof setTimeout> | undefined;

export const isTypingIn = (input: unknown): boolean => !!typing && typing.input === input;

export function beginTyping(next: Typing): void {
  if (!isTypingIn(next.input)) finish();
  clearTimeout(keyboardGone);
  typing = next;
  wasAway = false;
}

/** Without finishing it: for a field that has lost the focus, or is taken away in the middle of a number. */
export function forgetTyping(input: unknown): void {
  if (isTypingIn(input)) typing = undefined;
}

function finish() {
  // Whoever unlocks the app hasn't seen the field again.
  if (screenCover.get()) return;
  const ended = typing;
  typing = undefined;
  ended?.onLeave();
}

function touch({ target }: { target: unknown }) {
  pressBegins();
  if (!isTypingIn(target)) finish();
}

/** For the root view: all touches rise to it, those in sheets too, whoever takes them. */
export const FINISHES_TYPING =
  Platform.OS === 'web'
    ? { onPointerDown: touch, onPointerUp: pressEnds, onPointerCancel: pressEnds, onWheel: finish }
    : { onTouchStart: touch, onTouchEnd: pressEnds, onTouchCancel: pressEnds };

/**
 * For what a press brings up, which the keyboard would hide. What it uncovers isn't meant by the second press of a double
 * tap, and it stays for whoever types on.
 */
export function closeKeyboard(): void {
  if (!Keyboard.isVisible()) return;
  const before = typing;
  afterPress(() => {
    if (!typing || typing === before) Keyboard.dismiss();
  });
}

/** Lets the keyboard finish the typing when it is sent away. Gives what ends that. */
export function watchKeyboard(): () => void {
  const stay = (isAway: boolean) => {
    clearTimeout(keyboardGone);
    wasAway = isAway;
  };
  const subscriptions = [
    Keyboard.addListener('keyboardDidHide', () => {
      clearTimeout(keyboardGone);
      if (!wasAway) keyboardGone = setTimeout(finish, KEYBOARD_GONE_MS);
    }),
    Keyboard.addListener('keyboardDidShow', () => stay(false)),
    AppState.addEventListener('change', () => stay(true)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
