import { ApiError, failureText } from '../http/envelope';

/** Whether a write may have been carried out although it failed: only a plain refusal says that it was not. */
export const isLost = (error: unknown): error is ApiError =>
  error instanceof ApiError && (error.isRetryable || error.kind === 'server');

let tell = (_: ApiError) => {};

/** How failures are told that no screen shows. */
export function setFailureTeller(teller: (error: ApiError) => void): void {
  tell = teller;
}

const shown = new WeakSet<object>();
/** Failures of writes that are being looked for; true once the failure was to be told. */
const held = new WeakMap<object, boolean>();

/** For a failure that its screen or sheet shows, or that is being mended: no toast says it again. */
export function markShown(error: unknown): void {
  if (error instanceof ApiError) shown.add(error);
}

/** The words for a failure that a sheet or screen shows in its place; see `markShown`. */
export function shownText(error: unknown, fallback: string): string {
  markShown(error);
  return failureText(error, fallback);
}

/** So long what else fails at the same time says nothing new. */
const QUIET_MS = 1_500;
let quietUntil = 0;

/** For when the user was just told what a lack of network means for their write. */
export function quietNetwork(): void {
  quietUntil = Date.now() + QUIET_MS;
}

/** Tells a failure, unless a screen shows it or it is still to be seen whether it was one. */
export function reportFailure(error: ApiError, isOwn = false): void {
  // By then whoever asked has the failure, and shows it or has begun to search.
  setTimeout(() => {
    if (held.has(error)) held.set(error, true);
    else if (!shown.has(error) && !(error.kind === 'network' && !isOwn && Date.now() < quietUntil))
      tell(error);
  }, 0);
}

/** Keeps a failure back until it is clear what became of the write. */
export const holdFailure = (error: ApiError): void => void held.set(error, false);

/** It was a failure after all. */
export function releaseFailure(error: ApiError): void {
  const isDue = held.get(error);
  held.delete(error);
  if (isDue) reportFailure(error);
}
