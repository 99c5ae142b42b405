import { useRef } from 'react';
import type { ApiError } from './envelope';
import { holdFailure, isLost, markShown, releaseFailure } from './writes/failures';

async function lookFor<Found>(error: ApiError, find: () => Promise<Found | undefined>) {
  holdFailure(error);
  const found = await find().catch((failure) => {
    // That nobody can tell is no news beside the failure itself.
    markShown(failure);
    return undefined;
  });
  if (found === undefined) releaseFailure(error);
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
