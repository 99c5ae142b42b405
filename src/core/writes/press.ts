/** The press that ends the typing may be the one of a step: until it is over, nobody has read why a value isn't stored. */
export const ONE_PRESS_MS = 300;

/** While a finger is down: what waits for it to be lifted. */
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
  // The end of a press on something that is gone by then is never told.
  pressEnds();
  waiting = [];
}
