/**
 * The type of a write, and the failures that say whether it may still be carried out. `defineWrite.ts` explains the
 * words.
 */
import { ApiError, type ApiErrorKind, FALLBACK_MESSAGES } from '../http/envelope';
import { sessionStore } from '../session/session';
import { toPersianDigits } from '../text/digits';
import { holdFailure, quietNetwork, releaseFailure, reportFailure, skipToast } from './failures';
import { LATE_MS, type LateTry } from './late';
import { whenReachable } from './reachable';

/**
 * One opening of a sheet or screen, not the values in it. A write knows by the object itself whether it is pressed again
 * in the same one.
 */
export type Opening = {
  readonly openedAt?: number;
  /** For a form that adds something: when the list that it adds to was last read before the user opened the form. */
  readonly sawAt?: number;
};

/** Resolves only when the service holds what was asked for. */
export type Write<Input, Result = unknown> = (input: Input, opening?: Opening) => Promise<Result>;

/** The failure of a write that has stopped. Its message tells the user why, and what to do. */
export class WriteStopped extends ApiError {
  constructor(message: string, kind: 'business' | 'network' | 'timeout' = 'business') {
    super(kind, message);
  }
}

const NOT_FOR_THIS_SESSION: ReadonlySet<ApiErrorKind> = new Set(['canceled', 'unauthorized', 'onboarding']);

/**
 * Whether the service itself answered a reading with a refusal or an error, rather than being out of reach or busy. It
 * may still accept a write to the same record.
 */
export const isReadingRefused = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  !(
    error instanceof WriteStopped ||
    error.isRetryable ||
    isGateways(error) ||
    NOT_FOR_THIS_SESSION.has(error.kind)
  );

/** For a reading that a write can do without: undefined if the service refuses it. */
export async function unlessRefused<Result>(reading: Promise<Result>): Promise<Result | undefined> {
  try {
    return await reading;
  } catch (error) {
    if (!isReadingRefused(error)) throw error;
    skipToast(error);
    return undefined;
  }
}

/**
 * Whether a write has stopped because nobody can say yet what became of a try: its own, or another to the same record.
 */
export const isUnknown = (error: unknown): boolean =>
  error instanceof WriteStopped && error.kind !== 'business';

/** Whether a write has stopped because the phone could not read what had become of it. */
export const isCut = (error: unknown): boolean => error instanceof WriteStopped && error.kind === 'network';

/** The late try behind a failure. */
const lateOf = new WeakMap<object, LateTry>();

/** Notes with a failure the late try that is behind it: `whenKnown` waits for that one. */
export function withLateTry<Failure extends ApiError>(failure: Failure, late: LateTry): Failure {
  lateOf.set(failure, late);
  return failure;
}

/**
 * For the failure of a write that stopped over an unclear try, its own or another: resolves as soon as reading the
 * record again tells what became of it. Undefined for other failures. Once the session has ended it never resolves.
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

/** Makes the failure of a write that stopped, and tells it by a toast, unless the screen shows it in its place. */
export function stopped(...why: ConstructorParameters<typeof WriteStopped>): WriteStopped {
  const error = new WriteStopped(...why);
  if (error.kind === 'network') quietNetwork();
  reportFailure(error, true);
  return error;
}

/** For a write that has to wait before it sends: gives a check that throws if the session has ended meanwhile. */
export function sessionGuard(): () => void {
  const session = sessionStore.sessionId();
  return () => {
    if (sessionStore.sessionId() !== session) throw new ApiError('canceled', FALLBACK_MESSAGES.canceled);
  };
}

/** Whether a write was dropped because its session had ended, or its screen had no more use for it. */
export const isCanceled = (error: unknown): boolean => error instanceof ApiError && error.kind === 'canceled';

export const UNKNOWN =
  'پاسخی از سرور نرسید و هنوز معلوم نیست که ثبت شد یا نه. با برقراری ارتباط دوباره بزنید؛ چیزی دو بار ثبت نمی‌شود.';
export const WAIT = `${toPersianDigits(Math.ceil(LATE_MS / 60_000))} دقیقه صبر کنید`;

/**
 * Finds out by `look` what became of a lost try, and tells no failure before that. Throws `error` again if the try
 * never arrived, and `UNKNOWN` if that can't be said.
 */
export async function findLost<Result>(
  error: ApiError,
  look: () => Promise<{ found: Result } | undefined>,
): Promise<Result> {
  holdFailure(error);
  let outcome: { found: Result } | undefined;
  try {
    outcome = await look();
  } catch (failure) {
    skipToast(error);
    if (failure instanceof WriteStopped || isCanceled(failure)) throw failure;
    skipToast(failure);
    throw stopped(UNKNOWN, 'network');
  }
  if (!outcome) {
    releaseFailure(error);
    throw error;
  }
  skipToast(error);
  return outcome.found;
}

const BAD_GATEWAY = 502;
const GATEWAY_TIMEOUT = 504;

/** Whether the answer comes from a gateway in front of the service: then the service itself has refused nothing. */
export const isGateways = ({ status }: ApiError): boolean =>
  status === BAD_GATEWAY || status === GATEWAY_TIMEOUT;

/** Whether the phone, or a gateway in front of the service, gave up waiting: the request may still be carried out. */
export const isSlow = (error: ApiError): boolean =>
  error.kind === 'timeout' || error.status === GATEWAY_TIMEOUT;
