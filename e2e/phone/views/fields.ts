/** Text fields: the page's own, as Android's behave. */
import { MeasureMode } from 'yoga-layout';
import { send } from '../events';
import { focusedNear, loseFocus, showKeyboard, takeFocus } from '../input/keyboard';
import { colorOf, contentOf, cssOf, fontCss, measureText, writingOf } from './text';
import { directionOf, type Props, type View } from './view';

/** What Android keeps free around the text when the app says nothing. */
const PADDING = [
  ['paddingStart', 4, ['paddingLeft', 'paddingHorizontal']],
  ['paddingEnd', 4, ['paddingRight', 'paddingHorizontal']],
  ['paddingTop', 10, ['paddingVertical']],
  ['paddingBottom', 11, ['paddingVertical']],
] as const;
const INPUT_MODES: Record<string, string> = {
  numeric: 'numeric',
  'number-pad': 'numeric',
  'phone-pad': 'tel',
};

export function withPadding(props: Props): Props {
  const padded = { ...props };
  for (const [name, length, others] of PADDING) {
    if (['padding', name, ...others].every((other) => props[other] == null)) padded[name] = length;
  }
  return padded;
}

type Field = HTMLInputElement | HTMLTextAreaElement;

export function makeField(view: View, isMultiline: boolean): void {
  const field = document.createElement(isMultiline ? 'textarea' : 'input');
  view.field = field;
  field.autocomplete = 'off';
  field.spellcheck = false;
  field.tabIndex = -1;
  view.el.append(field);
  const tell = (type: string, payload: object = {}) =>
    send(view.family, type, { text: field.value, eventCount: view.typed, ...payload });

  field.addEventListener('input', () => {
    view.typed += 1;
    view.yoga.markDirty();
    tell('topChange');
  });
  field.addEventListener('focus', () => {
    if (takeFocus(view) && view.props.selectTextOnFocus) field.select();
  });
  field.addEventListener('blur', (event) => loseFocus(view, (event as FocusEvent).relatedTarget));
  for (const type of ['pointerup', 'click'] as const) {
    field.addEventListener(type, (event) => liftFinger(view, event as MouseEvent));
  }
  field.addEventListener('keydown', (event) => {
    const { key } = event as KeyboardEvent;
    // The keyboard of a phone has no such key.
    if (key === 'Tab') return event.preventDefault();
    tell('topKeyPress', { key });
    const { submitBehavior } = view.props;
    if (key !== 'Enter' || submitBehavior === 'newline') return;
    event.preventDefault();
    tell('topSubmitEditing');
    if (submitBehavior === 'blurAndSubmit') field.blur();
  });
}

const caretUnder = (field: Field, { clientX, clientY }: MouseEvent) =>
  document.caretPositionFromPoint(clientX, clientY)?.offset ?? field.value.length;

/**
 * The lifted finger puts the caret under it before the app hears of it: what the app selects then stays so. A field takes
 * the focus only now.
 */
function liftFinger(view: View, event: MouseEvent): void {
  const { field, props, el } = view;
  if (!field || field.readOnly) return;
  const hadFocus = focusedNear(el) === view;
  if (event.type === 'pointerup') {
    const caret = caretUnder(field, event);
    if (hadFocus) field.setSelectionRange(caret, caret);
    return;
  }
  // The keyboard that the focus opens may cover the field.
  const caret = caretUnder(field, event);
  field.focus();
  if (!hadFocus && !props.selectTextOnFocus) field.setSelectionRange(caret, caret);
  // It may have gone while the field kept the focus.
  showKeyboard();
}

/** The caret keeps its distance from the end; a text that is selected stays so. */
function putText(field: Field, text: string): void {
  const { value, selectionStart, selectionEnd } = field;
  if (value === text) return;
  const end = Math.max(0, text.length - value.length + (selectionEnd ?? value.length));
  field.value = text;
  field.setSelectionRange(selectionStart === selectionEnd ? end : 0, end);
}

export function updateField(view: View): void {
  const { field, props: p } = view;
  if (!field) return;
  // What was typed since the app last heard of it stays.
  if (p.text != null && (p.mostRecentEventCount ?? 0) >= view.typed) putText(field, p.text);
  field.placeholder = p.placeholder ?? '';
  field.inputMode = INPUT_MODES[p.keyboardType] ?? 'text';
  if (field instanceof HTMLInputElement) field.type = p.secureTextEntry ? 'password' : 'text';
  if (p.maxLength != null) field.maxLength = p.maxLength;
  field.readOnly = p.editable === false;
  if (field.readOnly && field === document.activeElement) field.blur();
  view.yoga.markDirty();
}

export function setText(view: View, text: string | null, start: number, end: number): void {
  if (!view.field) return;
  if (text !== null) putText(view.field, text);
  if (start >= 0) view.field.setSelectionRange(start, end);
  view.yoga.markDirty();
}

export function measureField({ field, props }: View, width: number, mode: MeasureMode) {
  const text = field?.value || props.placeholder || ' ';
  const wording = { family: { tag: 0, name: 'RCTRawText', instance: null }, props: { text }, children: [] };
  const content = contentOf({ family: wording.family, props, children: [wording] }, 'rtl');
  const size = measureText(content, width, props.multiline ? mode : MeasureMode.Undefined);
  return { ...size, width: mode === MeasureMode.Undefined ? size.width : Math.min(size.width, width) };
}

export function placeField(view: View, padding: string): void {
  const { field, props: p } = view;
  if (!field) return;
  const layout = directionOf(view);
  const start = layout === 'rtl' ? 'right' : 'left';
  // Unlike a text, a field takes left and right as they are.
  const sides: Record<string, string> = { left: 'left', right: 'right', center: 'center' };
  sides.end = start === 'right' ? 'left' : 'right';
  field.style.cssText = `${fontCss({ ...p, backgroundColor: undefined })};${cssOf({
    padding,
    'text-align': sides[p.textAlign] ?? start,
    '--placeholder': colorOf(p.placeholderTextColor),
  })}`;
  const isSecret = p.secureTextEntry && field.value;
  field.dir = isSecret ? 'ltr' : writingOf(field.value || p.placeholder || '', layout);
}
