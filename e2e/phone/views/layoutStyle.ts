/** Hands the layout style of React Native's props to Yoga. */
import {
  Align,
  BoxSizing,
  Direction,
  Display,
  Edge,
  FlexDirection,
  Gutter,
  Justify,
  Overflow,
  PositionType,
  Wrap,
  type Node as YogaNode,
} from 'yoga-layout';
import type { Props } from './view';

const WORDS: Record<string, [setter: string, values: object, otherwise: string]> = {
  flexDirection: ['setFlexDirection', FlexDirection, 'column'],
  justifyContent: ['setJustifyContent', Justify, 'flex-start'],
  alignContent: ['setAlignContent', Align, 'flex-start'],
  alignItems: ['setAlignItems', Align, 'stretch'],
  alignSelf: ['setAlignSelf', Align, 'auto'],
  position: ['setPositionType', PositionType, 'relative'],
  flexWrap: ['setFlexWrap', { ...Wrap, Nowrap: Wrap.NoWrap }, 'nowrap'],
  overflow: ['setOverflow', Overflow, 'visible'],
  display: ['setDisplay', Display, 'flex'],
  boxSizing: ['setBoxSizing', BoxSizing, 'border-box'],
  direction: ['setDirection', { ...Direction, Ltr: Direction.LTR, Rtl: Direction.RTL }, 'inherit'],
};
const SIZES = ['width', 'height', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight'];
const NUMBERS = ['flex', 'flexGrow', 'flexShrink', 'flexBasis', 'aspectRatio', ...SIZES];
const AUTO = new Set(['width', 'height', 'flexBasis']);
/** Endings of `margin`, `padding` and `border`. Of two for the same edge, the later one counts. */
const EDGES: [ending: string, edge: keyof typeof Edge][] = [
  ['', 'All'],
  ['Vertical', 'Vertical'],
  ['Block', 'Vertical'],
  ['Horizontal', 'Horizontal'],
  ['Inline', 'Horizontal'],
  ['BlockStart', 'Top'],
  ['Top', 'Top'],
  ['BlockEnd', 'Bottom'],
  ['Bottom', 'Bottom'],
  ['Start', 'Start'],
  ['InlineStart', 'Start'],
  ['End', 'End'],
  ['InlineEnd', 'End'],
  // In a layout from right to left, React Native takes left for the start.
  ['Left', 'Start'],
  ['Right', 'End'],
];
const INSETS: [name: string, edge: keyof typeof Edge][] = [
  ['inset', 'All'],
  ['insetBlock', 'Vertical'],
  ['insetInline', 'Horizontal'],
  ['insetBlockStart', 'Top'],
  ['top', 'Top'],
  ['insetBlockEnd', 'Bottom'],
  ['bottom', 'Bottom'],
  ['start', 'Start'],
  ['insetInlineStart', 'Start'],
  ['end', 'End'],
  ['insetInlineEnd', 'End'],
  ['left', 'Start'],
  ['right', 'End'],
];
const GAPS = { gap: 'All', rowGap: 'Row', columnGap: 'Column' } as const;

/** A length as Yoga takes it; texts that are no length don't count. */
function lengthOf(value: unknown) {
  if (typeof value !== 'string' || value === 'auto' || value.endsWith('%')) return value ?? undefined;
  const number = Number(value);
  return value === '' || Number.isNaN(number) ? undefined : number;
}

/** All layout values of the props, each by its setter and, after a colon, its edge. */
function valuesOf(props: Props): Record<string, unknown> {
  const all: Record<string, unknown> = {};
  const set = (key: string, value: unknown) => {
    const length = lengthOf(value);
    if (length !== undefined) all[key] = length;
  };
  for (const name in WORDS) if (props[name] != null) all[name] = props[name];
  for (const name of NUMBERS) set(name, props[name]);
  for (const [ending, edge] of EDGES) {
    set(`Margin:${edge}`, props[`margin${ending}`]);
    set(`Padding:${edge}`, props[`padding${ending}`]);
    set(`Border:${edge}`, props[`border${ending}Width`]);
  }
  for (const [name, edge] of INSETS) set(`Position:${edge}`, props[name]);
  for (const [name, gutter] of Object.entries(GAPS)) set(`Gap:${gutter}`, props[name]);
  return all;
}

const capitalized = (word: string) =>
  word.replace(/(^|-)([a-z])/g, (_all, _dash, letter) => letter.toUpperCase());

function set(node: YogaNode, key: string, value: unknown): void {
  const setters = node as unknown as Record<string, (...args: unknown[]) => void>;
  const word = WORDS[key];
  const [name = '', edge] = key.split(':');
  if (word) {
    const [setter, values, otherwise] = word;
    const known = values as Record<string, number>;
    setters[setter]?.(known[capitalized(String(value ?? otherwise))] ?? known[capitalized(otherwise)]);
  } else if (edge) {
    const edges: Record<string, unknown> = name === 'Gap' ? Gutter : Edge;
    setters[`set${name}`]?.(edges[edge], value);
  } else if (name === 'aspectRatio') {
    const [across = 0, down = 1] = String(value).split('/').map(Number);
    node.setAspectRatio(value === undefined || value === 'auto' ? undefined : across / down);
  } else {
    const other = AUTO.has(name) ? 'auto' : undefined;
    setters[`set${capitalized(name)}`]?.(value === 'auto' ? other : (value ?? other));
  }
}

/** Sets what differs from `old`, which it returned for the same node before. */
export function styleLayout(node: YogaNode, props: Props, old: Record<string, unknown>) {
  const now = valuesOf(props);
  for (const key of new Set([...Object.keys(old), ...Object.keys(now)])) {
    if (now[key] !== old[key]) set(node, key, now[key]);
  }
  return now;
}
