import { useRef } from 'react';
import { ApiError } from './envelope';

/** Whether a write may have arrived although it failed. */
export const isLost = (error: unknown) => error instanceof ApiError && error.isRetryable;

/**
 * Where only the answer to a write was lost, a second try would write twice: `isDone` looks for what the first one
 * left behind.
 */
export async function writeOnce(write: Promise<unknown>, isDone: () => Promise<boolean>): Promise<void> {
  try {
    await write;
  } catch (error) {
    if (!(isLost(error) && (await isDone().catch(() => false)))) throw error;
  }
}

type SafeRetry<Input, Result, Before> = {
  write: (input: Input) => Promise<Result>;
  /** What is there before the write. */
  before: () => Before;
  /** What the write has left behind; undefined when it never arrived. */
  find: (input: Input, before: Before) => Promise<Result | undefined>;
};

/**
 * For writes that the server would take any number of times. One whose answer was lost is looked for at once, and
 * again before the same write is tried anew.
 */
export function useSafeRetry<Input, Result, Before>({
  write,
  before,
  find,
}: SafeRetry<Input, Result, Before>) {
  const lost = useRef<{ input: string; before: Before } | null>(null);

  return async (input: Input): Promise<Result> => {
    const attempt = { input: JSON.stringify(input), before: before() };
    if (lost.current?.input === attempt.input) {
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
      const found = await find(input, attempt.before).catch(() => undefined);
      if (found === undefined) throw error;
      lost.current = null;
      return found;
    }
  };
}
