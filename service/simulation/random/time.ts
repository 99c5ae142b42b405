/** Minutes pass in no time: the clock goes on whenever nothing is left to happen at once. */
const realTask = setImmediate;
let busy = 0;

/** Keeps the clock back until it is done. */
export async function atOnce<Result>(task: () => Result | Promise<Result>): Promise<Result> {
  busy += 1;
  try {
    return await task();
  } finally {
    busy -= 1;
  }
}

async function untilQuiet() {
  do await new Promise((resolve) => realTask(resolve));
  while (busy);
}

export async function pass(time: number) {
  let isOver = false;
  setTimeout(() => {
    isOver = true;
  }, time);
  await untilQuiet();
  while (!isOver) {
    jest.advanceTimersToNextTimer();
    await untilQuiet();
  }
}

export const inTime = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

export const startOwnClock = () =>
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
