/** What a write is to whoever presses, and how it ends where it wasn't carried out, or nobody knows yet. */
import { ApiError, type ApiErrorKind, FALLBACK_MESSAGES } from '../http/envelope';
import { sessionStore } from '../session/session';
import { toPersianDigits } from '../text/digits';
import { holdFailure, markShown, quietNetwork, releaseFailure, reportFailure } from './failures';
import { LATE_MS, type LateTry } from './late';
import { whenReachable } from './reachable';

/** One opening of a sheet or screen. What it was told counts as known when it is pressed again. */
export type Form = {
  readonly openedAt?: number;
  /** When the user last saw the records that it adds to, before it was opened. */
  readonly sawAt?: number;
};

/** Resolves only when the service holds what was asked for. */
export type Write<Input, Result = unknown> = (input: Input, form?: Form) => Promise<Result>;

/** A write that was not carried out, or of which that isn't known; the message says so to the user. */
export class WriteStopped extends ApiError {
  constructor(message: string, kind: 'business' | 'network' | 'timeout' = 'business') {
    super(kind, message);
  }
}

const NOT_FOR_THIS_SESSION: ReadonlySet<ApiErrorKind> = new Set(['canceled', 'unauthorized', 'onboarding']);

/** Whether the service refuses to tell something, however often it is asked. It may take a write all the same. */
export const isUntold = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  !(
    error instanceof WriteStopped ||
    error.isRetryable ||
    isGateways(error) ||
    NOT_FOR_THIS_SESSION.has(error.kind)
  );

/** For a reading that a write can do without: undefined where the service refuses to tell it. */
export async function ifTold<Result>(reading: Promise<Result>): Promise<Result | undefined> {
  try {
    return await reading;
  } catch (error) {
    if (!isUntold(error)) throw error;
    markShown(error);
    return undefined;
  }
}

/** Whether nobody can say yet what became of the write: the service was out of reach, or slow. */
export const isUnknown = (error: unknown): boolean =>
  error instanceof WriteStopped && error.kind !== 'business';

/** The service was out of reach when it was asked what became of the write. */
export const isCut = (error: unknown): boolean => error instanceof WriteStopped && error.kind === 'network';

/** Failures of writes that may still be carried out. */
const lateOf = new WeakMap<object, LateTry>();

/** Says of a failure that the write may still be carried out. */
export function mayArrive<Failure extends ApiError>(failure: Failure, late: LateTry): Failure {
  lateOf.set(failure, late);
  return failure;
}

/**
 * For a write whose fate isn't known: resolves when it can be, and the record is to be read again. Never once its session
 * is over.
 */
export function whenKnown(error: unknown): Promise<void> | undefined {
  if (!(error instanceof ApiError)) return undefined;
  const reachable = () => (isCut(error) ? whenReachable() : undefined);
  const late = lateOf.get(error);
  const known = late ? late.over.then(reachable) : reachable();
  const session = sessionStore.sessionId();
  const never = new Promise<void>(() => {});
  return known?.then(() => (sessionStore.sessionId() === session ? undefined : never));
}

/** The failure of a write that was stopped, told unless its screen shows it. */
export function stopped(...why: ConstructorParameters<typeof WriteStopped>): WriteStopped {
  const error = new WriteStopped(...why);
  if (error.kind === 'network') quietNetwork();
  reportFailure(error, true);
  return error;
}

/** For a write that waits for more than its own requests: gives a check that throws once its session has ended. */
export function sessionGuard(): () => void {
  const session = sessionStore.sessionId();
  return () => {
    if (sessionStore.sessionId() !== session) throw new ApiError('canceled', FALLBACK_MESSAGES.canceled);
  };
}

/** Nobody is there any more for whom it was done. */
export const isCanceled = (error: unknown): boolean => error instanceof ApiError && error.kind === 'canceled';

export const UNKNOWN =
  'پاسخی از سرور نرسید و هنوز معلوم نیست که ثبت شد یا نه. با برقراری ارتباط دوباره بزنید؛ چیزی دو بار ثبت نمی‌شود.';
export const WAIT = `${toPersianDigits(Math.ceil(LATE_MS / 60_000))} دقیقه صبر کنید`;

/** What became of a write whose answer was lost. Throws the failure again when it never arrived. */
export async function findLost<Result>(
  error: ApiError,
  look: () => Promise<{ found: Result } | undefined>,
): Promise<Result> {
  holdFailure(error);
  let outcome: { found: Result } | undefined;
  try {
    outcome = await look();
  } catch (failure) {
    markShown(error);
    if (failure instanceof WriteStopped || isCanceled(failure)) throw failure;
    markShown(failure);
    throw stopped(UNKNOWN, 'network');
  }
  if (!outcome) {
    releaseFailure(error);
    throw error;
  }
  markShown(error);
  return outcome.found;
}

const BAD_GATEWAY = 502;
const GATEWAY_TIMEOUT = 504;

/** Whether a gateway speaks for itself: the service has refused nothing. */
export const isGateways = ({ status }: ApiError): boolean =>
  status === BAD_GATEWAY || status === GATEWAY_TIMEOUT;

/** A gateway that has waited in vain knows no more than a phone that has. */
export const isSlow = (error: ApiError): boolean =>
  error.kind === 'timeout' || error.status === GATEWAY_TIMEOUT;
