/**
 * Pressing a button also leaves the field that is typed in. A reason that appears beside the field at that moment can't
 * have been read before the press. So it doesn't count as read until the press is over.
 */

/** How long a press takes, with all that it sets off. */
export const ONE_PRESS_MS = 300;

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

export function pressBegins(): void {
  // The phone reports no end for a press on something that has disappeared meanwhile.
  pressEnds();
  waiting = [];
}
