/**
 * What all writes of business data by a button have in common. The service carries out a repeated request once more,
 * answers get lost, and others work on the same records. So each write reads what the service holds before it sends
 * anything, and again when its answer was lost. What the service holds decides what is done next, never a cache.
 *
 * `kinds.ts` has the kinds of write that screens are made of: begin there. `useWrite.ts` brings a write to its screen.
 * Fields that are stored without a button have a way of their own, `field.ts`.
 *
 * The words of this folder:
 *
 *     try      one sending of a write
 *     lost     a try that the service may or may not have carried out: no answer came, or the answer of a broken server
 *     late     a lost try that timed out: it may still be carried out, for as long as `LATE_MS`
 *     opening  one opening of a sheet or screen, for one `useWrite`
 *     seen     what the screen or sheet has shown of the record
 *     facts    what a screen shows of a record, each by its label; whoever presses a button agrees to them
 *     told     what the last question to the user was about; pressing again in the same opening agrees to it
 *     own      what this user wrote last, which their screens may not show yet
 */
import { ApiError } from '../http/envelope';
import { ofSession } from '../session/session';
import { isLost, skipToast } from './failures';
import { isOpen, LATE_MS, type LateTry, lateTriesFor, type RecordName, watchLateTry } from './late';
import {
  findLost,
  isReadingRefused,
  isSlow,
  type Opening,
  sessionGuard,
  stopped,
  UNKNOWN,
  WAIT,
  type Write,
  WriteStopped,
  withLateTry,
} from './write';

const LATE = `پاسخ سرور طول کشید و شاید ثبت هنوز در راه باشد. ${WAIT} و بعد دوباره بزنید؛ پیش از آن چیزی فرستاده نمی‌شود، مبادا دو بار ثبت شود.`;
const LATE_AGAIN =
  'پاسخ سرور طول کشید و هنوز معلوم نیست که انجام شد یا نه. اگر لازم بود دوباره بزنید؛ چیزی دو بار انجام نمی‌شود.';
const LATE_PART = `پاسخ یکی از تغییرهای پیشین هنوز نرسیده است و شاید در راه باشد؛ کاری انجام نشد. ${WAIT} و بعد دوباره بزنید.`;
const STILL_LATE = 'تلاش پیشین شما هم شاید هنوز در راه باشد و انجام شود.';
const NOT_SEEN =
  'از تلاش پیشین شما اثری نیست: یا نرسیده است یا کسی آن را برگردانده است. اگر هنوز همان را می‌خواهید، دوباره بزنید.';
const NOT_TOLD = 'سرور نمی‌گوید که تلاش پیشین شما انجام شد یا نه. اگر انجام نشده است، دوباره بزنید.';

/** The lost tries of one write that still matter. Any of them may have arrived. */
type Lost<Input, Now> = {
  /** What the service held before the first of them; undefined where it refused to say. */
  before: Now | undefined;
  /** What was sent with each, the last at the end. */
  sent: readonly Input[];
  /** When the last of them failed. */
  at: number;
  /** In which the last of them was pressed. */
  opening: Opening;
  /** The last of them, if it timed out. */
  late: LateTry | undefined;
  /**
   * Nobody has been able to say yet whether the last of them has arrived. When it can be said, a colleague may already
   * have undone it; or the service never says it. Then the user decides whether it is sent again.
   */
  isDoubtful: boolean;
};

/** What happened before this press, as far as it matters to what is done now. */
type Past<Input, Now, Told> = {
  lost: Lost<Input, Now> | undefined;
  /** What the user was told last in this opening. */
  told: Told | undefined;
  /** What this user wrote last, for an opening that may still show the values from before it; else undefined. */
  own: Input | undefined;
  opening: Opening;
};

type Judgement<Result, Told> =
  /** It is still to be written. */
  | {
      send: () => Promise<Result>;
      /** It makes one more, besides what the lost tries have made: if it gets lost too, only this try is remembered. */
      isAnother?: boolean;
      /**
       * Whether the last lost try has arrived: while it is late and hasn't, nothing is sent. Left out, it has if
       * `judge` calls its input `found`.
       */
      hasLastArrived?: boolean;
      /**
       * Whether the record shows any effect of the lost tries. If it doesn't, and it was unclear right after the last
       * one whether it had arrived, the press stops once, and the next one sends. Left out, it does if it differs from
       * what it was before them.
       */
      hasTrace?: boolean;
    }
  /** The service holds it already. */
  | { found: Result }
  /**
   * The user reads this question. Pressing again in the same opening agrees to what they were `told`; left out, to all
   * that was read.
   */
  | { ask: string; told?: Told }
  /** It can't be done any more. The user reads why. */
  | { refuse: string };

type Definition<Input, Now, Result, Told> = {
  /**
   * Tells apart the writes of one record whose inputs differ in type. Without it they share one memory, and `judge`
   * gets the inputs of the other as lost tries.
   */
  kind?: string;
  /**
   * Names what is written, from the whole to the part. The next write of this name finds out what became of a lost try.
   * While a late try to a part may still arrive, a write to the whole stops with a message, and the other way round.
   */
  record: (input: Input) => RecordName;
  /** The smallest reading that shows whether it is done. */
  read: (input: Input) => Promise<Now>;
  /** Decides by what the service holds now. */
  judge: (now: Now, input: Input, past: Past<Input, Now, Told>) => Judgement<Result, Told>;
  /**
   * Sends it although the service refuses the reading; after a lost try, the user is asked first. Left out, such a
   * refusal stops the write.
   */
  sendUnread?: (input: Input) => Promise<Result>;
  /** Whether the lost tries can be forgotten, as this opening starts from what has become of them. */
  canForgetLost?: (now: Now, input: Input, lost: Lost<Input, Now>) => boolean;
  /** Doing it twice comes to the same as doing it once: a late try of its own doesn't stop it. */
  isIdempotent?: boolean;
  /** The parts of the record go with it, as when it is deleted: a late try to one of them doesn't stop it. */
  deletesParts?: boolean;
  /** One opening makes one thing: pressing again while the first press is running is that press, whatever the input. */
  isOncePerOpening?: boolean;
};

/** What is remembered of the writes of one name. */
type Memory<Input = unknown, Now = unknown> = {
  lost?: Lost<Input, Now>;
  own?: { input: Input; at: number };
  /** The press whose write is still running. */
  press?: { said: string; opening: Opening; result: Promise<unknown> };
};
/** How long a screen may take to read again what was written. */
const OWN_MS = 10_000;

/** They end with the session, so that they belong to one user in one business. */
const memories = ofSession(() => new Map<string, Memory>());
/** What the user was told in each opening, by the name of the write. */
const toldTo = new WeakMap<Opening, Map<string, unknown>>();

function memoryOf(name: string): Memory {
  const memory = memories().get(name) ?? {};
  memories().set(name, memory);
  return memory;
}

function toldIn(opening: Opening): Map<string, unknown> {
  const told = toldTo.get(opening) ?? new Map<string, unknown>();
  toldTo.set(opening, told);
  return told;
}

/**
 * Whether the user had seen what became of the lost tries before this opening: the phone had found the last one by
 * then, or the user's list was read when it could no longer arrive.
 */
function knowsOutcome({ openedAt = 0, sawAt }: Opening, { at, late }: Lost<unknown, unknown>): boolean {
  const hasSeenArrival = !!late?.arrivedAt && (sawAt ?? openedAt) > late.arrivedAt;
  return hasSeenArrival || (sawAt ?? 0) > at + (late ? LATE_MS : 0);
}

/**
 * Throws while a late try to the record, a part of it, or the whole that it is a part of may still arrive: it would
 * overwrite what is sent now.
 */
export async function stopForLate(record: RecordName, isObstacle = (_: LateTry) => true): Promise<void> {
  const onTheirWay = () => lateTriesFor(record).filter(isObstacle);
  await Promise.all(onTheirWay().map((late) => late.look()));
  const [late] = onTheirWay();
  if (late) throw withLateTry(stopped(LATE_PART, 'timeout'), late);
}

export function defineWrite<Input, Now, Result, Told = Now>({
  kind,
  record,
  read,
  judge,
  sendUnread,
  canForgetLost,
  isIdempotent = false,
  deletesParts = false,
  isOncePerOpening = false,
}: Definition<Input, Now, Result, Told>): Write<Input, Result> {
  /** The late tries of this very write, rather than of another to the same record. */
  const ownTries = new WeakSet<LateTry>();
  const nameOf = (input: Input) => JSON.stringify([kind, record(input)]);

  /**
   * One press: looks at what the service holds, stops if a late try is in the way, sends, and searches if it is lost.
   */
  async function write(input: Input, opening: Opening): Promise<Result> {
    const recordName = record(input);
    const name = nameOf(input);
    const checkSession = sessionGuard();
    const memory = memoryOf(name) as Memory<Input, Now>;
    const told = toldIn(opening);

    const judgeFor = (now: Now, one: Input, itsOpening: Opening, lost = memory.lost) => {
      const { own } = memory;
      return judge(now, one, {
        lost,
        own: own && own.at + OWN_MS > (itsOpening.openedAt ?? 0) ? own.input : undefined,
        told: toldIn(itsOpening).get(name) as Told | undefined,
        opening: itsOpening,
      });
    };
    /** Whether the service holds what the last lost try has sent. */
    const hasArrived = (now: Now, lost: Lost<Input, Now>) =>
      'found' in judgeFor(now, lost.sent.at(-1) as Input, lost.opening, lost);

    /** Whether the lost tries can be forgotten: this opening starts from what has become of them. */
    const isOver = (now: Now, lost: Lost<Input, Now>) =>
      (lost.opening !== opening && knowsOutcome(opening, lost)) || canForgetLost?.(now, input, lost);

    /** Reads and judges. Gives what is to be sent or was found; throws what the user has to read first. */
    async function look() {
      const now = await read(input);
      if (memory.lost && isOver(now, memory.lost)) memory.lost = undefined;
      const judgement = judgeFor(now, input, opening);
      const { lost } = memory;
      const also = lost && isOpen(lost.late) && !hasArrived(now, lost) ? ` ${STILL_LATE}` : '';
      if ('ask' in judgement) {
        told.set(name, judgement.told ?? now);
        throw stopped(judgement.ask + also);
      }
      if ('refuse' in judgement) throw stopped(judgement.refuse + also);
      return { now, judgement };
    }

    const isRemovedToo = (late: LateTry) => deletesParts && late.record.length > recordName.length;
    /** Whether a late try stops this write. */
    const isObstacle = (late: LateTry) => !isRemovedToo(late) && !(isIdempotent && ownTries.has(late));

    /** After a lost answer: gives what has arrived. Throws if nothing has, or if that can't be said yet. */
    async function search(error: ApiError, now: Now | undefined, earlier: Lost<Input, Now> | undefined) {
      const { before, sent } = earlier ?? { before: now, sent: [] };
      const lost: Lost<Input, Now> = {
        before,
        sent: [...sent, input],
        at: Date.now(),
        opening,
        late: undefined,
        isDoubtful: true,
      };
      memory.lost = lost;
      if (isSlow(error)) {
        lost.late = watchLateTry(recordName, async () => hasArrived(await read(input), lost));
        ownTries.add(lost.late);
      }
      const { late } = lost;
      try {
        const found = await findLost(error, async () => {
          const { judgement } = await look();
          if ('found' in judgement) return judgement;
          // A service that was too busy has dropped the request: this was no lost try.
          if (error.kind === 'unavailable') memory.lost = earlier;
          if (late) throw stopped(isIdempotent ? LATE_AGAIN : LATE, 'timeout');
          lost.isDoubtful = false;
          return undefined;
        });
        late?.end(true);
        return found;
      } catch (failure) {
        throw late && failure instanceof ApiError ? withLateTry(failure, late) : failure;
      }
    }

    function done(result: Result) {
      memory.lost = undefined;
      memory.own = { input, at: Date.now() };
      told.delete(name);
      for (const late of lateTriesFor(recordName).filter(isRemovedToo)) late.end();
      return result;
    }

    /** `now`: what the service holds before it; undefined where it refuses to say. */
    async function carryOut(send: () => Promise<Result>, now?: Now, earlier?: Lost<Input, Now>) {
      checkSession();
      try {
        return done(await send());
      } catch (error) {
        if (!isLost(error) || error instanceof WriteStopped) throw error;
        return done(await search(error, now, earlier));
      }
    }

    // The press begins here.
    let looked: Awaited<ReturnType<typeof look>>;
    try {
      looked = await look();
    } catch (error) {
      const { lost } = memory;
      if (!sendUnread || !isReadingRefused(error)) {
        // If the reading failed after a lost try, nobody knows what to send. A question to the user is thrown on.
        if (!lost || !isLost(error)) throw error;
        skipToast(error);
        throw stopped(UNKNOWN, 'network');
      }
      skipToast(error);
      if (isOpen(lost?.late) && !isIdempotent) throw withLateTry(stopped(LATE, 'timeout'), lost.late);
      await stopForLate(recordName, isObstacle);
      if (lost?.isDoubtful && !isIdempotent) {
        lost.isDoubtful = false;
        throw stopped(NOT_TOLD);
      }
      return carryOut(() => sendUnread(input), undefined, lost);
    }
    const { now, judgement } = looked;
    const { lost } = memory;
    const { hasLastArrived, hasTrace } = 'send' in judgement ? judgement : {};

    // Even if the service holds what is wanted, that may come from an earlier try or a colleague. The last try may then
    // still arrive, and change it again.
    if (lost && isOpen(lost.late)) {
      if (hasLastArrived ?? hasArrived(now, lost)) lost.late.end(true);
      else if (!isIdempotent) throw withLateTry(stopped(LATE, 'timeout'), lost.late);
    }
    if ('found' in judgement) return done(judgement.found);
    await stopForLate(recordName, isObstacle);
    // Without a trace of the last try, it never arrived or a colleague has undone it: the user decides.
    const isTraced = hasTrace ?? JSON.stringify(now) !== JSON.stringify(lost?.before);
    if (lost?.isDoubtful && !isIdempotent && !isTraced && !hasArrived(now, lost)) {
      lost.isDoubtful = false;
      throw stopped(NOT_SEEN);
    }

    return carryOut(judgement.send, now, judgement.isAnother ? undefined : memory.lost);
  }

  return (input, opening = {}) => {
    const memory = memoryOf(nameOf(input));
    const said = isOncePerOpening ? '' : JSON.stringify(input);
    const last = memory.press;
    // A second tap may come before the button shows that it is busy: both are one press.
    if (last?.opening === opening && last.said === said) return last.result as Promise<Result>;
    const result = write(input, opening);
    memory.press = { said, opening, result };
    const end = () => {
      if (memory.press?.result === result) memory.press = undefined;
    };
    result.then(end, end);
    return result;
  };
}
