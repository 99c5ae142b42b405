/** Text fields: the page's own, as Android's behave. */
import { MeasureMode } from 'yoga-layout';
import { send } from '../events';
import { loseFocus, showKeyboard, takeFocus } from '../input/keyboard';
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
    if (!takeFocus(view) || !view.props.selectTextOnFocus) return;
    field.select();
    // The page would put the caret where the finger is lifted.
    field.addEventListener('mouseup', () => setTimeout(() => field.select()), { once: true });
  });
  field.addEventListener('blur', (event) => loseFocus(view, (event as FocusEvent).relatedTarget));
  // The keyboard may have gone while the field kept the focus.
  field.addEventListener('click', () => field === document.activeElement && showKeyboard());
  field.addEventListener('keydown', (event) => {
    const { key } = event as KeyboardEvent;
    tell('topKeyPress', { key });
    if (key !== 'Enter' || isMultiline) return;
    tell('topSubmitEditing');
    if (view.props.submitBehavior === 'blurAndSubmit') field.blur();
  });
}

export function updateField(view: View): void {
  const { field, props: p } = view;
  if (!field) return;
  // What was typed since the app last heard of it stays.
  if (p.text != null && field.value !== p.text && (p.mostRecentEventCount ?? 0) >= view.typed) {
    field.value = p.text;
  }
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
  if (text !== null) view.field.value = text;
  if (start >= 0) view.field.setSelectionRange(start, end);
  view.yoga.markDirty();
}

export function measureField({ field, props }: View, width: number, mode: MeasureMode) {
  const text = field?.value || props.placeholder || ' ';
  const wording = { family: { tag: 0, name: 'RCTRawText', instance: null }, props: { text }, children: [] };
  const content = contentOf(
    { family: wording.family, props: { ...props, numberOfLines: 0 }, children: [wording] },
    'rtl',
  );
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
