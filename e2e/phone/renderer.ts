/** What React draws with: it makes and measures native nodes here, and commands single views. */
import { eventPriorities } from './events';
import { showKeyboard } from './input/keyboard';
import { failFor } from './unknown';
import { setText } from './views/fields';
import { commit, familyWith, force, layOut } from './views/tree';
import { type Family, type Props, type ShadowNode, type View, viewOf } from './views/view';

const nodeOf = (family: Family, props: Props, children: ShadowNode[]): ShadowNode => ({
  family,
  props,
  children,
});
/** React takes a property away by setting it to null. */
function changed(old: Props, change: Props | null): Props {
  const all = Object.entries({ ...old, ...change });
  return Object.fromEntries(all.filter(([, value]) => value !== null && value !== undefined));
}

function changedNode({ family, props }: ShadowNode, change: Props, children: ShadowNode[]): ShadowNode {
  // React's newer value goes before the one that an animation has set.
  for (const name in change) delete family.forced?.[name];
  return nodeOf(family, changed(props, change), children);
}

// ---- Places

/** Where a view lies in the one around it, and on the screen. */
function boxOf(target: ShadowNode) {
  const view = viewOf(target);
  if (!view?.frame || !view.el.checkVisibility()) return null;
  const { x: pageX, y: pageY } = view.el.getBoundingClientRect();
  return { ...view.frame, pageX, pageY };
}

/** Where a view was laid out in one of those around it: neither scrolling nor transforms count. */
function frameWithin(target: ShadowNode, around: ShadowNode) {
  const view = viewOf(target);
  const end = viewOf(around);
  if (!view?.frame || !end) return null;
  let [x, y] = [0, 0];
  for (let at: View | undefined = view; at !== end; at = at.parent) {
    if (!at?.frame || at.props.display === 'none') return null;
    x += at.frame.x;
    y += at.frame.y;
  }
  return { ...view.frame, x, y };
}

type Answer = (...numbers: number[]) => void;
const measures = {
  measure(node: ShadowNode, answer: Answer) {
    const box = boxOf(node);
    if (box) answer(box.x, box.y, box.width, box.height, box.pageX, box.pageY);
    else answer(0, 0, 0, 0, 0, 0);
  },
  measureInWindow: (node: ShadowNode, answer: Answer) => answer(...rectangleOf(node)),
  measureLayout(node: ShadowNode, around: ShadowNode, fail: () => void, answer: Answer) {
    const frame = frameWithin(node, around);
    if (frame) answer(frame.x, frame.y, frame.width, frame.height);
    else fail();
  },
  getBoundingClientRect: rectangleOf,
  setNativeProps: force,
  compareDocumentPosition: () => 0,
};
function rectangleOf(node: ShadowNode): [number, number, number, number] {
  const box = boxOf(node);
  return box ? [box.pageX, box.pageY, box.width, box.height] : [0, 0, 0, 0];
}

// ---- Commands

type Command = (view: View, ...args: never[]) => void;
const COMMANDS: Record<string, Command> = {
  focus({ field }) {
    field?.focus();
    showKeyboard();
  },
  blur: ({ field }) => field?.blur(),
  setTextAndSelection(view, count: number, text: string | null, start: number, end: number) {
    if (count < view.typed) return;
    setText(view, text, start, end);
    layOut();
  },
  scrollTo: ({ el }, left: number, top: number) => el.scrollTo({ left, top, behavior: 'instant' }),
  scrollToEnd: ({ el }) => el.scrollTo({ top: el.scrollHeight, behavior: 'instant' }),
};

function command(target: ShadowNode, name: string, args: never[]): void {
  const view = viewOf(target);
  const run = COMMANDS[name];
  if (!run) failFor('command', name);
  else if (view) run(view, ...args);
}

// ----

/** What React Native answers DOM calls on a ref with, such as `ref.getBoundingClientRect()`. */
export const dom = {
  ...measures,
  getParentNode: (node: ShadowNode) => viewOf(node)?.parent?.family.instance ?? null,
  isConnected: (node: ShadowNode) => !!viewOf(node),
  linkRootNode: () => null,
};

export const renderer = {
  ...eventPriorities,
  ...measures,
  createNode: (tag: number, name: string, _root: number, props: Props, instance: unknown) =>
    nodeOf({ tag, name, instance }, changed(props, null), []),
  cloneNode: ({ family, props, children }: ShadowNode) => nodeOf(family, props, children),
  cloneNodeWithNewChildren: ({ family, props }: ShadowNode, children: ShadowNode[] = []) =>
    nodeOf(family, props, children),
  cloneNodeWithNewProps: (node: ShadowNode, change: Props) => changedNode(node, change, node.children),
  cloneNodeWithNewChildrenAndProps: (node: ShadowNode, change: Props) => changedNode(node, change, []),
  appendChild(parent: ShadowNode, child: ShadowNode) {
    parent.children.push(child);
    return parent;
  },
  createChildSet: (): ShadowNode[] => [],
  appendChildToSet: (set: ShadowNode[], child: ShadowNode) => void set.push(child),
  completeRoot: (_root: number, set: ShadowNode[]) => commit(set),
  dispatchCommand: command,
  findShadowNodeByTag_DEPRECATED: (tag: number) => familyWith(tag)?.view?.node,
  configureNextLayoutAnimation: (_animation: unknown, done?: () => void) => done?.(),
  setIsJSResponder() {},
  sendAccessibilityEvent() {},
};
