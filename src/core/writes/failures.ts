import { ApiError, failureText } from '../http/envelope';
import { sessionStore } from '../session/session';

/** Whether a write may have been carried out although it failed: only a plain refusal says that it was not. */
export const isLost = (error: unknown): error is ApiError =>
  error instanceof ApiError && (error.isRetryable || error.kind === 'server');

/** A refusal that the service gives a reason for, whatever its status says. */
export const isRefusedWithReason = (error: unknown): error is ApiError =>
  error instanceof ApiError && (error.status ?? 0) >= 500 && !!error.serverMessage?.description;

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

/** So long a toast can be read. */
export const READABLE_MS = 3_500;
const outcomes = new WeakSet<object>();
let outcomeUntil = 0;

/**
 * The user reads now what became of their write, from `failure` where it failed. What else fails meanwhile, as the
 * readings that follow, is told after it.
 */
export function outcomeTold(failure?: unknown): void {
  if (failure instanceof ApiError) outcomes.add(failure);
  outcomeUntil = Date.now() + READABLE_MS;
}

/** Tells a failure, unless a screen shows it, its session has ended, or it is still to be seen whether it was one. */
export function reportFailure(error: ApiError, isOwn = false): void {
  const session = sessionStore.sessionId();
  const report = () => {
    if (sessionStore.sessionId() !== session) return;
    if (held.has(error)) held.set(error, true);
    else if (!shown.has(error) && !(error.kind === 'network' && !isOwn && Date.now() < quietUntil)) {
      const wait = isOwn || outcomes.has(error) ? 0 : outcomeUntil - Date.now();
      if (wait > 0) setTimeout(report, wait);
      else tell(error);
    }
  };
  // By then whoever asked has the failure, and shows it or has begun to search.
  setTimeout(report, 0);
}

/** Keeps a failure back until it is clear what became of the write. */
export const holdFailure = (error: ApiError): void => void held.set(error, false);

/** It was a failure after all. */
export function releaseFailure(error: ApiError): void {
  const isDue = held.get(error);
  held.delete(error);
  if (isDue) reportFailure(error);
}
