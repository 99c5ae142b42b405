/** What scrolls, as Android does it. */
import { send } from '../events';
import { focusedNear } from '../input/keyboard';
import { directionOf, isRowScroller, type View } from './view';

/** How far a row has been moved from its beginning, which is its right end. */
const movedFrom = new WeakMap<View, number>();
const heights = new WeakMap<View, number>();
const hiddenWidthOf = ({ frame, children }: View) =>
  Math.max(0, (children[0]?.frame?.width ?? 0) - (frame?.width ?? 0));

export function tellScroll(view: View, event = 'topScroll'): void {
  const { family, el, frame, children } = view;
  const { width = 0, height = 0 } = children[0]?.frame ?? {};
  movedFrom.set(view, hiddenWidthOf(view) - el.scrollLeft);
  send(family, event, {
    contentOffset: { x: el.scrollLeft, y: el.scrollTop },
    contentInset: { top: 0, left: 0, bottom: 0, right: 0 },
    contentSize: { width, height },
    layoutMeasurement: { width: frame?.width, height: frame?.height },
    zoomScale: 1,
    responderIgnoreScroll: true,
  });
}

export function placeScroller(view: View): void {
  const { el, family, frame } = view;
  const height = frame?.height ?? 0;
  const before = heights.get(view) ?? 0;
  heights.set(view, height);
  if (height < before) keepFieldInView(el, before);
  if (isRowScroller(family.name) && directionOf(view) === 'rtl') {
    el.scrollLeft = hiddenWidthOf(view) - (movedFrom.get(view) ?? 0);
  }
}

/** A field that was in view stays so when the scroller becomes lower, as above a keyboard. */
function keepFieldInView(el: HTMLElement, heightBefore: number): void {
  const field = focusedNear(el)?.el;
  if (!field || !el.contains(field)) return;
  const { top, bottom } = el.getBoundingClientRect();
  const box = field.getBoundingClientRect();
  const wasSeen = box.bottom > top && box.top < top + heightBefore;
  if (wasSeen && box.bottom > bottom) el.scrollTop += box.bottom - bottom;
}
