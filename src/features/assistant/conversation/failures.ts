/** The message that a failure carries, even an empty one; the fallback for whatever carries none. */
export function messageOfFailure(failure: unknown, fallback: string): string {
  const message = (failure as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' ? message : fallback;
}
