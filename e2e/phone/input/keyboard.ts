/**
 * Who takes what is typed, and the keyboard on the screen. Each window has a focus of its own: the field of a screen
 * keeps it while a sheet lies over it, and hears of nothing.
 */
import { emit, send } from '../events';
import { host, screen } from '../screen';
import type { View } from '../views/view';

/** Without the bar of the system, which it covers too. */
const HEIGHT = 290;
const keyboard = document.createElement('div');
keyboard.id = 'keyboard';
keyboard.hidden = true;
keyboard.textContent = 'keyboard';

const focused = new Map<Element, View>();
const windowOf = (el: Element) => el.closest('.window') as Element;
const frontWindow = () => [...host.querySelectorAll('.window')].at(-1) as Element;

function tell(event: string, height: number): void {
  const covered = height && height + screen.bottomBar;
  emit(event, {
    duration: 0,
    easing: 'keyboard',
    endCoordinates: { screenX: 0, screenY: screen.height - covered, width: screen.width, height },
  });
}

export function showKeyboard(): void {
  if (!keyboard.hidden) return;
  keyboard.style.height = `${HEIGHT + screen.bottomBar}px`;
  keyboard.hidden = false;
  host.append(keyboard);
  tell('keyboardDidShow', HEIGHT);
}

/** False when none was open. The field keeps the focus. */
export function hideKeyboard(): boolean {
  if (keyboard.hidden) return false;
  keyboard.hidden = true;
  tell('keyboardDidHide', 0);
  return true;
}

/** The field that has the focus in the window of `el`. */
export const focusedNear = (el: Element) => focused.get(windowOf(el));

/** False when the field had the focus already. */
export function takeFocus(view: View): boolean {
  const own = windowOf(view.el);
  const before = focused.get(own);
  if (before === view) return false;
  if (before) leave(before);
  focused.set(own, view);
  send(view.family, 'topFocus');
  // The scrollers around move no further than needed.
  view.el.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' });
  showKeyboard();
  return true;
}

function leave(view: View): void {
  send(view.family, 'topBlur');
  send(view.family, 'topEndEditing', { text: view.field?.value });
}

/** The page took the focus from a field. */
export function loseFocus(view: View, next: EventTarget | null): void {
  const own = windowOf(view.el);
  const isTaken = next instanceof Element && next.matches('input, textarea');
  if (focused.get(own) !== view || own !== frontWindow() || isTaken) return;
  focused.delete(own);
  leave(view);
  hideKeyboard();
}

/** A field that is taken away says nothing. */
export function forgetFocus(view: View): void {
  for (const [own, field] of focused) if (field === view) focused.delete(own);
}

/** Another window has come to the front, or a field has gone. */
export function followFront(): void {
  const field = focused.get(frontWindow())?.field;
  if (field) field.focus({ preventScroll: true });
  else {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    hideKeyboard();
  }
}
