/**
 * Every write of business data goes through here, and no other way. The service takes the same request any number of
 * times, answers get lost, and others work on the same records. So each write reads what the service holds before it
 * sends anything, and again when its answer was lost; what it then does is decided by what is there, never by a cache.
 *
 * `kinds.ts` has the kinds of write that screens are made of.
 */
import { ApiError } from '../http/envelope';
import { sessionStore } from '../session/session';
import { toPersianDigits } from '../text/digits';
import { holdFailure, isLost, markShown, quietNetwork, releaseFailure, reportFailure } from './failures';
import { awaitLate, isOpen, LATE_MS, type LateTry, lateTriesFor, type RecordName } from './late';
import { whenReachable } from './reachable';

/** One opening of a sheet or screen. What it was told counts as known when it is pressed again. */
export type Form = {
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

/** Whether nobody can say yet what became of the write: the service was out of reach, or slow. */
export const isUnknown = (error: unknown): boolean =>
  error instanceof WriteStopped && error.kind !== 'business';

/** The service was out of reach when it was asked what became of the write. */
export const isCut = (error: unknown): boolean => error instanceof WriteStopped && error.kind === 'network';

/** Failures of writes that may still be carried out. */
const lateOf = new WeakMap<object, LateTry>();

/** For a write whose fate isn't known: resolves when it can be, and the record is to be read again. */
export function whenKnown(error: unknown): Promise<void> | undefined {
  if (!(error instanceof ApiError)) return undefined;
  const reachable = () => (isCut(error) ? whenReachable() : undefined);
  const late = lateOf.get(error);
  return late ? late.over.then(reachable) : reachable();
}

/** Whether a write that was given up was seen to have arrived since. */
export const hasArrivedLate = (error: unknown): boolean =>
  error instanceof ApiError && !!lateOf.get(error)?.hasArrived;

const UNKNOWN =
  'پاسخی از سرور نرسید و هنوز معلوم نیست که ثبت شد یا نه. با برقراری ارتباط دوباره بزنید؛ چیزی دو بار ثبت نمی‌شود.';
const WAIT = `${toPersianDigits(Math.ceil(LATE_MS / 60_000))} دقیقه صبر کنید`;
const LATE = `پاسخ سرور طول کشید و شاید ثبت هنوز در راه باشد. ${WAIT} و بعد دوباره بزنید؛ پیش از آن چیزی فرستاده نمی‌شود، مبادا دو بار ثبت شود.`;
const LATE_AGAIN =
  'پاسخ سرور طول کشید و هنوز معلوم نیست که انجام شد یا نه. اگر لازم بود دوباره بزنید؛ چیزی دو بار انجام نمی‌شود.';
const LATE_FIELD =
  'پاسخ سرور طول کشید و هنوز معلوم نیست که ثبت شد یا نه. آنچه تا روشن شدن آن وارد کنید، پس از آن ثبت می‌شود.';
const SESSION_OVER = 'آنچه وارد کرده بودید تا پایان نشست ثبت نشد؛ دوباره وارد کنید.';
const LATE_PART = `پاسخ یکی از تغییرهای پیشین هنوز نرسیده است و شاید در راه باشد؛ کاری انجام نشد. ${WAIT} و بعد دوباره بزنید.`;
const NOT_SEEN =
  'از تلاش پیشین شما اثری نیست: یا نرسیده است یا کسی آن را برگردانده است. اگر هنوز همان را می‌خواهید، دوباره بزنید.';

/** Tries whose answers were lost, any of which may have arrived. */
type Lost<Input, Now> = {
  /** What the service held before the first of them. */
  before: Now;
  sent: readonly Input[];
  at: number;
  form: Form;
  /** The service was slow rather than out of reach. */
  late: LateTry | undefined;
  /** Nobody could look for it at once: what is there may have been changed by others meanwhile. */
  isCut: boolean;
};

type Past<Input, Now> = {
  lost: Lost<Input, Now> | undefined;
  /** What this form was told that the service holds: pressing again agrees to it. */
  told: Now | undefined;
  /** What was written here just now: screens may still show what stood there before. */
  own: Input | undefined;
  /** What stood there when a try of one's own was refused just now: whoever typed on meanwhile has not seen that. */
  kept: Now | undefined;
  form: Form;
};

type Judgement<Result> =
  /**
   * Still to be written. `isAnother`: beside the one of an earlier try, which the user knows of. `isSafeTwice`: it comes to
   * the same however often it is done, and whatever is done in between. `showsLost`: what is there comes from an earlier try of one's own;
   * unless it is said, any difference from what was there before it does. `showsLast`: nothing of the last try is on its
   * way any more; unless it is said, that is so once the service holds all of it.
   */
  | {
      send: () => Promise<Result>;
      isAnother?: boolean;
      isSafeTwice?: boolean;
      showsLost?: boolean;
      showsLast?: boolean;
    }
  /** The service holds it already. */
  | { found: Result }
  /** Not without the user, who reads why; the same form may then go on. */
  | { ask: string }
  /** Not any more; the user reads why. */
  | { refuse: string };

type Definition<Input, Now, Result> = {
  /** Writes of another kind have other inputs, though they may name the same record. */
  kind?: string;
  /**
   * Names what is written, so that what became of an earlier try is found out by the next, whoever makes it. From the
   * whole to the part: a write to the whole waits for a late one to a part of it, and the other way round.
   */
  record: (input: Input) => RecordName;
  /** The smallest reading that shows it. */
  read: (input: Input) => Promise<Now>;
  judge: (now: Now, input: Input, past: Past<Input, Now>) => Judgement<Result>;
  /** Where an earlier try has left no trace, it is simply made again: a field that shows what is there, a page to open. */
  asksAfterCut?: boolean;
  /** A field that is written by itself: what is typed while an earlier try may still arrive is written after it. */
  waitsForLate?: boolean;
};

type Recent<Value> = { value: Value; at: number };
type Memory<Input = unknown, Now = unknown> = {
  lost?: Lost<Input, Now>;
  own?: Recent<Input>;
  kept?: Recent<Now>;
};
/** By then every screen has read it again. */
const OWN_MS = 10_000;
const recent = <Value>(one: Recent<Value> | undefined) =>
  one && Date.now() - one.at < OWN_MS ? one.value : undefined;

const memories = new Map<string, Memory>();
const toldTo = new WeakMap<Form, Map<string, unknown>>();
let session = -1;

/** In memory alone, and gone with the session: so it belongs to one user in one business. */
function memoryOf(record: string): Memory {
  if (session !== sessionStore.sessionId()) memories.clear();
  session = sessionStore.sessionId();
  const memory = memories.get(record) ?? {};
  memories.set(record, memory);
  return memory;
}

function stopped(...why: ConstructorParameters<typeof WriteStopped>): WriteStopped {
  const error = new WriteStopped(...why);
  if (error.kind === 'network') quietNetwork();
  reportFailure(error, true);
  return error;
}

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
    if (failure instanceof WriteStopped) throw failure;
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

/** A gateway that has waited in vain knows no more than a phone that has. */
const GATEWAY_TIMEOUT = 504;
const isSlow = (error: ApiError) => error.kind === 'timeout' || error.status === GATEWAY_TIMEOUT;

export function defineWrite<Input, Now, Result>({
  kind,
  record,
  read,
  judge,
  asksAfterCut = true,
  waitsForLate = false,
}: Definition<Input, Now, Result>): Write<Input, Result> {
  return async (input, form = {}) => {
    const recordName = record(input);
    const name = JSON.stringify([kind, recordName]);
    if (waitsForLate) {
      const session = sessionStore.sessionId();
      for (let late = lateTriesFor(recordName); late.length; late = lateTriesFor(recordName)) {
        await Promise.all(late.map(({ over }) => over));
      }
      if (sessionStore.sessionId() !== session) throw stopped(SESSION_OVER);
    }
    const memory = memoryOf(name) as Memory<Input, Now>;
    const told = toldTo.get(form) ?? new Map<string, unknown>();
    toldTo.set(form, told);

    const judgeNow = (now: Now, one: Input, itsForm: Form, lost = memory.lost) =>
      judge(now, one, {
        lost,
        own: recent(memory.own),
        kept: recent(memory.kept),
        told: told.get(name) as Now | undefined,
        form: itsForm,
      });
    /** Whether the last try, whose answer was lost, is seen in what the service holds. */
    const hasArrived = (now: Now, lost: Lost<Input, Now>) =>
      'found' in judgeNow(now, lost.sent.at(-1) as Input, lost.form, lost);
    const lateFailure = (late: LateTry, text = waitsForLate ? LATE_FIELD : LATE) => {
      const error = stopped(text, 'timeout');
      lateOf.set(error, late);
      return error;
    };

    /** Gives what is still to be done, or what is there; stops where neither is right. */
    async function look() {
      const now = await read(input);
      // A form that was opened after the list was read again: whoever fills it in knows what is there.
      const { form: itsForm, at = 0, late } = memory.lost ?? {};
      if (itsForm !== form && (form.sawAt ?? 0) > at + (late ? LATE_MS : 0)) memory.lost = undefined;
      const judgement = judgeNow(now, input, form);
      if ('ask' in judgement) {
        told.set(name, now);
        throw stopped(judgement.ask);
      }
      if ('refuse' in judgement) throw stopped(judgement.refuse);
      return { now, judgement };
    }

    const done = (result: Result) => {
      memory.lost = undefined;
      memory.own = { value: input, at: Date.now() };
      told.delete(name);
      return result;
    };

    const { now, judgement } = await look().catch((error) => {
      if (!memory.lost || !isLost(error)) throw error;
      markShown(error);
      throw stopped(UNKNOWN, 'network');
    });
    const { lost: last } = memory;
    const { isSafeTwice, showsLast, showsLost } = 'send' in judgement ? judgement : {};

    // What is there may come from an earlier try or a colleague, and the last one still be on its way.
    const own = last?.late;
    if (last && isOpen(own) && (showsLast ?? hasArrived(now, last))) own.end(true);
    if (isOpen(own) && !isSafeTwice) throw lateFailure(own);
    if ('found' in judgement) return done(judgement.found);
    if (!isSafeTwice) {
      await Promise.all(lateTriesFor(recordName).map((late) => late.look()));
      const [other] = lateTriesFor(recordName);
      if (other) throw lateFailure(other, LATE_PART);
    }
    if (last?.isCut && asksAfterCut && !(showsLost ?? JSON.stringify(now) !== JSON.stringify(last.before))) {
      last.isCut = false;
      throw stopped(NOT_SEEN);
    }

    const earlier = judgement.isAnother ? undefined : memory.lost;
    try {
      return done(await judgement.send());
    } catch (error) {
      if (!isLost(error)) memory.kept = { value: now, at: Date.now() };
      if (!isLost(error) || error instanceof WriteStopped) throw error;
      const { before, sent } = earlier ?? { before: now, sent: [] };
      const lost: Lost<Input, Now> = {
        before,
        sent: [...sent, input],
        at: Date.now(),
        form,
        late: undefined,
        isCut: true,
      };
      memory.lost = lost;
      if (isSlow(error)) {
        lost.late = awaitLate(recordName, async () => {
          const after = await read(input).catch((failure) => {
            markShown(failure);
            throw failure;
          });
          return hasArrived(after, lost);
        });
      }
      const { late } = lost;
      const found = await findLost(error, async () => {
        const after = await look();
        if (memory.lost) memory.lost.isCut = false;
        if ('found' in after.judgement) return after.judgement;
        // What the service was too busy for won't arrive later either.
        if (error.kind === 'unavailable') memory.lost = earlier;
        if (late) throw lateFailure(late, after.judgement.isSafeTwice ? LATE_AGAIN : undefined);
        return undefined;
      }).catch((failure) => {
        if (late && failure instanceof ApiError) lateOf.set(failure, late);
        throw failure;
      });
      late?.end(true);
      return done(found);
    }
  };
}
