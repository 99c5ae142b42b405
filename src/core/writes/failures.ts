/**
 * Which failures a toast tells, and when. A failure is told once: where a screen shows it, no toast does; where a write
 * is still being looked for, the toast waits until it is clear that it failed.
 */
import { ApiError, failureText } from '../http/envelope';
import { sessionStore } from '../session/session';

/** Whether a failed write may have been carried out all the same. Only a plain refusal says that it was not. */
export const isLost = (error: unknown): error is ApiError =>
  error instanceof ApiError && (error.isRetryable || error.kind === 'server');

/**
 * Whether a server error carries a reason for the user. The service has then refused the request, though by a status
 * that counts as lost.
 */
export const isRefusedWithReason = (error: unknown): error is ApiError =>
  error instanceof ApiError && (error.status ?? 0) >= 500 && !!error.serverMessage?.description;

let tell = (_: ApiError) => {};

/** Sets what tells the failures that no screen shows. */
export function setFailureTeller(teller: (error: ApiError) => void): void {
  tell = teller;
}

/** Failures that need no toast. */
const silenced = new WeakSet<object>();
/** Failures that wait until it is clear what became of their write; true once one was reported meanwhile. */
const heldBack = new WeakMap<object, boolean>();

/** For a failure that needs no toast: a screen or another message tells it, or the app makes it good by itself. */
export function skipToast(error: unknown): void {
  if (error instanceof ApiError) silenced.add(error);
}

/** The text of a failure for the sheet or screen that shows it, instead of a toast. */
export function shownText(error: unknown, fallback: string): string {
  skipToast(error);
  return failureText(error, fallback);
}

/** How long after a message about the network no second one is shown. */
const QUIET_MS = 1_500;
let quietUntil = 0;

/**
 * The user was just told what the lack of a network means for their write: the readings that fail with it say nothing
 * new.
 */
export function quietNetwork(): void {
  quietUntil = Date.now() + QUIET_MS;
}

/** How long a toast stays. */
export const READABLE_MS = 3_500;
/** Failures that tell the outcome of a write. */
const outcomes = new WeakSet<object>();
let outcomeUntil = 0;

/**
 * The user reads at this moment what became of their write. `failure`: the error that tells it, if it failed. Other
 * failures, such as those of the readings that follow, are told after that.
 */
export function outcomeTold(failure?: unknown): void {
  if (failure instanceof ApiError) outcomes.add(failure);
  outcomeUntil = Date.now() + READABLE_MS;
}

/**
 * Tells a failure by a toast, unless a screen shows it, its session has ended, or it is held back. `isOwn`: the message
 * was made by a write for its user; it is told at once.
 */
export function reportFailure(error: ApiError, isOwn = false): void {
  const session = sessionStore.sessionId();
  const report = () => {
    if (sessionStore.sessionId() !== session) return;
    if (heldBack.has(error)) heldBack.set(error, true);
    else if (!silenced.has(error) && !(error.kind === 'network' && !isOwn && Date.now() < quietUntil)) {
      const wait = isOwn || outcomes.has(error) ? 0 : outcomeUntil - Date.now();
      if (wait > 0) setTimeout(report, wait);
      else tell(error);
    }
  };
  // Whoever asked gets the failure first, and can show it or hold it back.
  setTimeout(report, 0);
}

/** Keeps a failure back until it is clear what became of the write. */
export const holdFailure = (error: ApiError): void => void heldBack.set(error, false);

/** The write did fail: its failure is told now, if it was reported meanwhile. */
export function releaseFailure(error: ApiError): void {
  const isDue = heldBack.get(error);
  heldBack.delete(error);
  if (isDue) reportFailure(error);
}
