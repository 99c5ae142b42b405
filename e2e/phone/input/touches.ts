/** Turns the pointer of the page into the touches that the phone tells React about. */
import { send } from '../events';
import { host } from '../screen';
import { tellScroll } from '../views/scrollers';
import { familyWith } from '../views/tree';
import { type Family, isScroller } from '../views/view';

let touched: Family | undefined;

function familyAt(target: EventTarget | null): Family | undefined {
  const el = target instanceof Element ? target.closest<HTMLElement>('[data-tag]') : null;
  return el ? familyWith(Number(el.dataset.tag)) : undefined;
}

function tell(type: string, { clientX, clientY, timeStamp }: MouseEvent): void {
  if (!touched) return;
  const box = touched.view?.el.getBoundingClientRect();
  const touch = {
    pageX: clientX,
    pageY: clientY,
    locationX: clientX - (box?.x ?? 0),
    locationY: clientY - (box?.y ?? 0),
    identifier: 0,
    target: touched.tag,
    timestamp: timeStamp,
  };
  const isDown = type === 'topTouchStart' || type === 'topTouchMove';
  const touches = isDown ? [touch] : [];
  send(touched, type, { ...touch, touches, targetTouches: touches, changedTouches: [touch] });
}

export function followTouches(): void {
  host.addEventListener('pointerdown', (event) => {
    touched = familyAt(event.target);
    tell('topTouchStart', event);
  });
  host.addEventListener('pointermove', (event) => tell('topTouchMove', event));
  for (const [type, name] of [
    ['pointerup', 'topTouchEnd'],
    ['pointercancel', 'topTouchCancel'],
  ] as const) {
    window.addEventListener(type, (event) => {
      tell(name, event);
      touched = undefined;
    });
  }
  // A turned wheel is a finger that moves a list: what lies below it is touched first, then the list takes the touch.
  host.addEventListener(
    'wheel',
    (event) => {
      touched = familyAt(event.target);
      tell('topTouchStart', event);
      tell('topTouchCancel', event);
      let moved = touched?.view;
      while (moved && !isScroller(moved.family.name)) moved = moved.parent;
      if (moved) tellScroll(moved, 'topScrollBeginDrag');
      touched = undefined;
    },
    { passive: true },
  );
  // The page would move the focus. Here only fields take it, when the finger is lifted.
  host.addEventListener('mousedown', (event) => event.preventDefault());
}
