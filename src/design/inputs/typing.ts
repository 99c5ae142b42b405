/**
 * Tells a field when its user has finished typing (`onLeave`). In the browser a blur says so. On Android a tap on a
 * button, a sheet that opens and the back key all leave the focus in the field. So the typing also ends with a touch
 * outside the field, or when the keyboard closes. Nothing here takes the focus away: the keyboard would close, and the
 * screen would move under the finger.
 */
import { AppState, Keyboard, Platform } from 'react-native';
import { screenCover } from '@/core/session/screenCover';
import { afterPress, pressBegins, pressEnds } from '@/core/writes/press';

/**
 * The typing ends if the keyboard stays closed this long. Leaving the app closes the keyboard too, but doesn't end the
 * typing, and the event for that may come later than the one for the keyboard.
 */
export const KEYBOARD_GONE_MS = 400;

type Typing = { input: unknown; onLeave: () => void };

let typing: Typing | undefined;
/** True from when the app is left until the typing goes on: meanwhile it isn't the user who closes the keyboard. */
let wasAway = false;
let keyboardGone: ReturnType<typeof setTimeout> | undefined;

export const isTypingIn = (input: unknown): boolean => !!typing && typing.input === input;

export function beginTyping(next: Typing): void {
  if (!isTypingIn(next.input)) finish();
  clearTimeout(keyboardGone);
  typing = next;
  wasAway = false;
}

/** Doesn't call `onLeave`: for a field that does so itself on blur, or is unmounted while the user types. */
export function forgetTyping(input: unknown): void {
  if (isTypingIn(input)) typing = undefined;
}

function finish() {
  // Touches on the app lock don't end the typing: the user doesn't see the field there.
  if (screenCover.get()) return;
  const ended = typing;
  typing = undefined;
  ended?.onLeave();
}

function touch({ target, nativeEvent }: { target: unknown; nativeEvent: { pageX: number; pageY: number } }) {
  pressBegins(nativeEvent);
  if (!isTypingIn(target)) finish();
}

/**
 * Event handlers by which a touch outside the typed field ends the typing. They are for the root view: all touches
 * bubble up to it, whichever view handles them, those in sheets too.
 */
export const ROOT_TOUCH_HANDLERS =
  Platform.OS === 'web'
    ? { onPointerDown: touch, onPointerUp: pressEnds, onPointerCancel: pressEnds, onWheel: finish }
    : { onTouchStart: touch, onTouchEnd: pressEnds, onTouchCancel: pressEnds };

/**
 * For a press that brings up something which the keyboard would hide. The keyboard closes only once a double tap is
 * over, whose second press would otherwise hit what the keyboard uncovers. It stays open if somebody types again
 * before that.
 */
export function closeKeyboard(): void {
  if (!Keyboard.isVisible()) return;
  const before = typing;
  afterPress(() => {
    if (!typing || typing === before) Keyboard.dismiss();
  });
}

/** Ends the typing when the user closes the keyboard. Returns a function that stops the watching. */
export function watchKeyboard(): () => void {
  const typingGoesOn = (isAway: boolean) => {
    clearTimeout(keyboardGone);
    wasAway = isAway;
  };
  const subscriptions = [
    Keyboard.addListener('keyboardDidHide', () => {
      clearTimeout(keyboardGone);
      if (!wasAway) keyboardGone = setTimeout(finish, KEYBOARD_GONE_MS);
    }),
    Keyboard.addListener('keyboardDidShow', () => typingGoesOn(false)),
    AppState.addEventListener('change', () => typingGoesOn(true)),
  ];
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
