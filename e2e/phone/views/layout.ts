/** Puts the views where Yoga lays them out, and tells the app. */
import { Direction, Edge } from 'yoga-layout';
import { send } from '../events';
import { insets, screen, wholeScreen } from '../screen';
import { placeField } from './fields';
import { placeScroller } from './scrollers';
import { blockCss } from './text';
import { directionOf, isScroller, isWindow, type View } from './view';

export function layOutFrom(root: View): void {
  root.yoga.calculateLayout(screen.width, screen.height, Direction.RTL);
  for (const child of root.children) place(child);
}

const FOUR_EDGES = [Edge.Top, Edge.Right, Edge.Bottom, Edge.Left];

function place(view: View): void {
  const { yoga, el, parent, family } = view;
  // What lies in a hidden view keeps the layout that it had.
  if (!yoga.hasNewLayout() || view.props.display === 'none') return;
  yoga.markLayoutSeen();
  const { left, top, width, height } = yoga.getComputedLayout();
  // The content of a row that scrolls would begin left of it.
  const x = family.name === 'AndroidHorizontalScrollContentView' ? Math.max(0, left) : left;
  const isApart = isWindow(family.name);
  view.frame = isApart ? wholeScreen() : { x, y: top, width, height };
  const borderOf = (edge: Edge) => (isApart ? 0 : (parent?.yoga.getComputedBorder(edge) ?? 0));
  Object.assign(el.style, {
    left: `${view.frame.x - borderOf(Edge.Left)}px`,
    top: `${view.frame.y - borderOf(Edge.Top)}px`,
    width: `${width}px`,
    height: `${height}px`,
    borderWidth: FOUR_EDGES.map((edge) => `${yoga.getComputedBorder(edge)}px`).join(' '),
  });
  const padding = FOUR_EDGES.map((edge) => `${yoga.getComputedPadding(edge)}px`).join(' ');
  if (view.text) placeText(view, padding);
  if (view.field) placeField(view, padding);
  for (const child of view.children) place(child);
  if (isScroller(family.name)) placeScroller(view);
  tellLayout(view);
}

function placeText(view: View, padding: string): void {
  const { text, el } = view;
  const block = el.firstElementChild as HTMLElement;
  if (!text) return;
  const isRtl = directionOf(view) === 'rtl';
  const isOther = text.align === 'right' || text.align === 'end';
  // React Native turns left and right of a text with the layout.
  const side = isOther === isRtl ? 'left' : 'right';
  const align = text.align === 'center' || text.align === 'justify' ? text.align : side;
  el.style.padding = padding;
  block.style.cssText = `text-align:${align};${blockCss(text.lines)}`;
  if (block.dataset.html === text.html) return;
  block.dataset.html = text.html;
  block.innerHTML = text.html;
}

function tellLayout(view: View): void {
  const { family, frame, props } = view;
  const now = JSON.stringify(frame);
  if (now === view.toldFrame) return;
  view.toldFrame = now;
  if (props.onLayout) send(family, 'topLayout', { layout: frame });
  if (family.name === 'RNCSafeAreaProvider') {
    send(family, 'topInsetsChange', { insets: insets(), frame: wholeScreen() });
  }
}
