/** React's tree of native nodes on the phone: kept as views, laid out by Yoga. */
import Yoga, { Edge, Errata, type Node as YogaNode } from 'yoga-layout';
import { emit, send } from '../events';
import { followFront, forgetFocus } from '../input/keyboard';
import { dimensions, fitToPage, host, screen } from '../screen';
import { failFor } from '../unknown';
import { drawBox } from './boxes';
import { makeField, measureField, updateField, withPadding } from './fields';
import { layOutFrom } from './layout';
import { styleLayout } from './layoutStyle';
import { tellScroll } from './scrollers';
import { drawingOf } from './svg';
import { baselineOf, contentOf, loadFont, measureText } from './text';
import {
  directionOf,
  type Family,
  isBox,
  isDrawing,
  isField,
  isInText,
  isScroller,
  isText,
  isWindow,
  type Props,
  type ShadowNode,
  type View,
  viewOf,
} from './view';

const config = Yoga.Config.create();
config.setPointScaleFactor(screen.scale);
config.setErrata(Errata.All);

const families = new Map<number, Family>();
export const familyWith = (tag: number) => families.get(tag);

const emptyView = (family: Family, parent?: View): View => ({
  family,
  node: undefined,
  props: {},
  parent,
  children: [],
  yoga: Yoga.Node.create(config),
  layoutStyle: {},
  el: document.createElement('div'),
  typed: 0,
});

const root = emptyView({ tag: 0, name: 'Root', instance: null });
root.el.className = 'window';
host.append(root.el);
let isFrontOther = false;

// ---- React's nodes become views.

function make(node: ShadowNode, parent: View): View {
  const { family } = node;
  const view = emptyView(family, parent);
  const { el, yoga } = view;
  family.view = view;
  families.set(family.tag, family);
  el.className = 'view';
  el.dataset.tag = String(family.tag);
  if (isText(family.name)) makeText(view);
  else if (isField(family.name)) {
    makeField(view, !!node.props.multiline);
    yoga.setMeasureFunc((width, mode) => measureField(view, width, mode));
    if (node.props.autoFocus) setTimeout(() => view.field?.focus());
  } else if (isScroller(family.name))
    el.addEventListener('scroll', () => tellScroll(view), { passive: true });
  else if (isWindow(family.name)) el.classList.add('window');
  else if (!isDrawing(family.name) && !isBox(family.name)) failFor('view', family.name);
  return view;
}

function makeText(view: View): void {
  view.el.append(document.createElement('div'));
  view.leaf = view.yoga;
  if (isBesideBaseline(view.parent)) {
    view.leaf = Yoga.Node.create(config);
    view.marker = Yoga.Node.create(config);
    view.marker.setIsReferenceBaseline(true);
    view.yoga.insertChild(view.marker, 0);
    view.yoga.insertChild(view.leaf, 1);
  }
  view.leaf.setMeasureFunc((width, mode) =>
    view.text ? measureText(view.text, width, mode) : { width: 0, height: 0 },
  );
}

const isBesideBaseline = (around: View | undefined, levels = 4): boolean =>
  !!around &&
  levels > 0 &&
  (around.props.alignItems === 'baseline' || isBesideBaseline(around.parent, levels - 1));

function applyProps(view: View, node: ShadowNode): void {
  const { name, forced } = view.family;
  view.props = { ...node.props, ...forced };
  let layout: Props = view.props;
  if (isField(name)) layout = withPadding(layout);
  if (isWindow(name))
    layout = { ...layout, position: 'absolute', width: screen.width, height: screen.height };
  view.layoutStyle = styleLayout(view.yoga, layout, view.layoutStyle);
  view.yoga.setAlwaysFormsContainingBlock(!!view.props.transform?.length);
  updateField(view);
}

function update(node: ShadowNode, parent: View): View {
  const view = node.family.view ?? make(node, parent);
  view.parent = parent;
  const old = view.node;
  // The same node has the same children, all the way down.
  if (old === node) return view;
  view.node = node;
  if (old?.props !== node.props) applyProps(view, node);
  const { name } = node.family;
  if (isText(name)) updateText(view, node);
  else if (isDrawing(name)) view.el.replaceChildren(drawingOf(node));
  else if (old?.children !== node.children) placeChildren(view, node.children);
  drawBox(view);
  return view;
}

function updateText(view: View, node: ShadowNode): void {
  const text = contentOf({ ...node, props: view.props }, directionOf(view));
  if (JSON.stringify(text) === JSON.stringify(view.text)) return;
  view.text = text;
  view.leaf?.markDirty();
  if (!view.marker) return;
  const height = baselineOf(text);
  view.marker.setHeight(height);
  view.marker.setMargin(Edge.Bottom, -height);
}

function placeChildren(parent: View, nodes: ShadowNode[]): void {
  const next = nodes.filter(({ family }) => !isInText(family.name)).map((node) => update(node, parent));
  for (const child of parent.children.filter((old) => !next.includes(old))) {
    detach(parent, child);
    destroy(child);
  }
  next.forEach((child, index) => {
    if (parent.children[index] === child) return;
    if (parent.children.includes(child)) detach(parent, child);
    parent.yoga.insertChild(child.yoga, index);
    parent.children.splice(index, 0, child);
    if (isWindow(child.family.name)) openWindow(child);
    else {
      const after = parent.children.slice(index + 1).find(({ el }) => el.parentNode === parent.el);
      parent.el.insertBefore(child.el, after?.el ?? null);
    }
  });
  if (parent.family.name === 'RNSScreenStack') showTop(parent);
}

/** The phone takes covered screens out of the window. */
function showTop(stack: View): void {
  let isCovered = false;
  for (const { el, props } of stack.children.toReversed()) {
    el.inert = isCovered;
    isCovered ||= !/transparent|formSheet/i.test(props.stackPresentation ?? '');
  }
}

function openWindow(view: View): void {
  host.append(view.el);
  isFrontOther = true;
  send(view.family, 'topShow');
}

function detach(parent: View, child: View): void {
  parent.yoga.removeChild(child.yoga);
  parent.children.splice(parent.children.indexOf(child), 1);
  child.el.remove();
}

function destroy(view: View): void {
  for (const child of view.children) {
    destroy(child);
    view.yoga.removeChild(child.yoga);
  }
  if (view.field) forgetFocus(view);
  if (view.field || isWindow(view.family.name)) isFrontOther = true;
  view.el.remove();
  view.family.view = undefined;
  families.delete(view.family.tag);
  if (view.marker && view.leaf) {
    for (const node of [view.marker, view.leaf]) {
      view.yoga.removeChild(node);
      free(node);
    }
  }
  free(view.yoga);
}

function free(node: YogaNode): void {
  node.unsetMeasureFunc();
  node.free();
}

// ---- What changes the layout

export const layOut = () => layOutFrom(root);
// Typing can change how large a field is.
host.addEventListener('input', layOut);
window.addEventListener('resize', () => {
  fitToPage();
  layOut();
  emit('didUpdateDimensions', dimensions());
});

export function commit(nodes: ShadowNode[]): void {
  placeChildren(root, nodes);
  layOut();
  if (isFrontOther) setTimeout(followFront);
  isFrontOther = false;
}

/** Changes a view past React, as animations do. */
export function force(target: ShadowNode, props: Props): void {
  const { family } = target;
  family.forced = { ...family.forced, ...props };
  const view = viewOf(target);
  if (!view?.node) return;
  applyProps(view, view.node);
  if (view.text) updateText(view, view.node);
  drawBox(view);
  layOut();
}

export async function addFont(family: string, address: string): Promise<void> {
  await loadFont(family, address);
  for (const { view } of families.values())
    if (view?.text || view?.field) (view.leaf ?? view.yoga).markDirty();
  layOut();
}
