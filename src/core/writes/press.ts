/**
 * Pressing a button also leaves the field that is typed in. A reason that appears beside the field at that moment can't
 * have been read before the press. So it doesn't count as read until the press is over.
 */

/** How long a press takes, with all that it sets off. */
export const ONE_PRESS_MS = 300;

/** The second press of a double tap comes within this time, and about so far from the first. */
const DOUBLE_TAP_MS = 500;
const DOUBLE_TAP_REACH = 48;

type Place = { pageX: number; pageY: number };
let latest: (Place & { at: number }) | undefined;

/**
 * For what has just come up or moved under the finger. Gives a function that tells whether a touch there is the second
 * one of a double tap: that was meant for what lay there before.
 */
export function secondPress(): (touch: Place) => boolean {
  const first = latest;
  return ({ pageX, pageY }) =>
    !!first &&
    Date.now() - first.at < DOUBLE_TAP_MS &&
    Math.hypot(pageX - first.pageX, pageY - first.pageY) < DOUBLE_TAP_REACH;
}

/** What waits for the finger to be lifted; undefined while none is down. */
let waiting: (() => void)[] | undefined;

export function afterPress(task: () => void): void {
  if (waiting) waiting.push(task);
  else setTimeout(task, ONE_PRESS_MS);
}

export function pressEnds(): void {
  const tasks = waiting ?? [];
  waiting = undefined;
  for (const task of tasks) afterPress(task);
}

export function pressBegins(place?: Place): void {
  latest = place && { pageX: place.pageX, pageY: place.pageY, at: Date.now() };
  // The phone reports no end for a press on something that has disappeared meanwhile.
  pressEnds();
  waiting = [];
}
