import { useRef } from 'react';
import { ApiError, failureText } from './envelope';

/** Whether a write may have arrived although it failed. */
export const isLost = (error: unknown) => error instanceof ApiError && error.isRetryable;

/** Failures whose writes are being looked for, or were found; each with its report once that is due. */
const searched = new WeakMap<object, { report?: () => void }>();
const shown = new WeakSet<object>();

/** For a failure that its screen or sheet shows, or that is being mended: no toast says it again. */
export function markShown(error: unknown): void {
  if (error instanceof ApiError) shown.add(error);
}

/** The words for a failure that a sheet or screen shows in its place; see `markShown`. */
export function shownText(error: unknown, fallback: string): string {
  markShown(error);
  return failureText(error, fallback);
}

/**
 * Reports the failure of a request, unless the screen shows it. That of a write whose answer was lost waits until the
 * write was looked for: one that has arrived is no failure.
 */
export function reportFailure(error: ApiError, report: () => void): void {
  const reportUnlessShown = () => {
    if (!shown.has(error)) report();
  };
  // By then whoever wrote has the failure, and shows it or has begun to search.
  setTimeout(() => {
    const search = searched.get(error);
    if (search) search.report = reportUnlessShown;
    else reportUnlessShown();
  }, 0);
}

async function lookFor<Found>(error: object, find: () => Promise<Found | undefined>) {
  const search: { report?: () => void } = {};
  searched.set(error, search);
  const found = await find().catch((failure) => {
    // That nobody can tell is no news beside the failure itself.
    markShown(failure);
    return undefined;
  });
  if (found === undefined) {
    searched.delete(error);
    if (search.report) setTimeout(search.report, 0);
  }
  return found;
}

/**
 * Where only the answer to a write was lost, a second try would write twice: `isDone` looks for what the first one
 * left behind.
 */
export async function writeOnce(write: Promise<unknown>, isDone: () => Promise<boolean>): Promise<void> {
  try {
    await write;
  } catch (error) {
    if (!isLost(error)) throw error;
    const found = await lookFor(error as ApiError, async () => (await isDone()) || undefined);
    if (!found) throw error;
  }
}

export type SafeRetry<Input, Result, Before> = {
  write: (input: Input) => Promise<Result>;
  /** What is there before the write. */
  before: (input: Input) => Before;
  /** What the write has left behind; undefined when it never arrived. */
  find: (input: Input, before: Before) => Promise<Result | undefined>;
  /** What makes two writes the same one; otherwise all that they send. */
  identityOf?: (input: Input) => string;
};

/**
 * For writes that the server would take any number of times. One whose answer was lost is looked for at once, and
 * again before the same write is tried anew.
 */
export function useSafeRetry<Input, Result, Before>({
  write,
  before,
  find,
  identityOf = (input) => JSON.stringify(input),
}: SafeRetry<Input, Result, Before>) {
  const lost = useRef<{ input: string; before: Before } | null>(null);

  return async (input: Input): Promise<Result> => {
    const attempt = { input: identityOf(input), before: before(input) };
    if (lost.current && lost.current.input === attempt.input) {
      // Fails when nobody can tell.
      const found = await find(input, lost.current.before);
      lost.current = null;
      if (found !== undefined) return found;
    }
    try {
      return await write(input);
    } catch (error) {
      if (!isLost(error)) throw error;
      lost.current = attempt;
      const found = await lookFor(error as ApiError, () => find(input, attempt.before));
      if (found === undefined) throw error;
      lost.current = null;
      return found;
    }
  };
}
