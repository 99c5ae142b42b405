/**
 * Every write of business data goes through here, and no other way. The service takes the same request any number of
 * times, answers get lost, and others work on the same records. So each write reads what the service holds before it
 * sends anything, and again when its answer was lost; what it then does is decided by what is there, never by a cache.
 *
 * `kinds.ts` has the kinds of write that screens are made of.
 */
import { ApiError } from '../http/envelope';
import { ofSession } from '../session/session';
import { isLost, markShown } from './failures';
import { awaitLate, isOpen, LATE_MS, type LateTry, lateTriesFor, type RecordName } from './late';
import {
  type Form,
  findLost,
  isSlow,
  isUntold,
  mayArrive,
  sessionGuard,
  stopped,
  UNKNOWN,
  WAIT,
  type Write,
  WriteStopped,
} from './write';

const LATE = `پاسخ سرور طول کشید و شاید ثبت هنوز در راه باشد. ${WAIT} و بعد دوباره بزنید؛ پیش از آن چیزی فرستاده نمی‌شود، مبادا دو بار ثبت شود.`;
const LATE_AGAIN =
  'پاسخ سرور طول کشید و هنوز معلوم نیست که انجام شد یا نه. اگر لازم بود دوباره بزنید؛ چیزی دو بار انجام نمی‌شود.';
const LATE_PART = `پاسخ یکی از تغییرهای پیشین هنوز نرسیده است و شاید در راه باشد؛ کاری انجام نشد. ${WAIT} و بعد دوباره بزنید.`;
const STILL_LATE = 'تلاش پیشین شما هم شاید هنوز در راه باشد و انجام شود.';
const NOT_SEEN =
  'از تلاش پیشین شما اثری نیست: یا نرسیده است یا کسی آن را برگردانده است. اگر هنوز همان را می‌خواهید، دوباره بزنید.';

/** Tries whose answers were lost, any of which may have arrived. */
type Lost<Input, Now> = {
  /** What the service held before the first of them; undefined where it didn't tell. */
  before: Now | undefined;
  sent: readonly Input[];
  at: number;
  form: Form;
  /** The service was slow rather than out of reach. */
  late: LateTry | undefined;
  /** It wasn't clear at once what became of the last: it may have arrived since, and been undone by others. */
  isDoubtful: boolean;
};

type Past<Input, Now, Told> = {
  lost: Lost<Input, Now> | undefined;
  /** What the form was last told when it was asked: pressing again agrees to it. */
  told: Told | undefined;
  /** What was last written here, as far as the form may still show what stood there before. */
  own: Input | undefined;
  form: Form;
};

type Judgement<Result, Told> =
  /**
   * Still to be written. `isAnother`: beside the one of an earlier try, which the user knows of. `showsLost`: what is
   * there comes from an earlier try of one's own; unless it is said, any difference from what was there before it does.
   * `showsLast`: nothing of the last try is on its way any more; unless it is said, that is so once the service holds all
   * of it.
   */
  | { send: () => Promise<Result>; isAnother?: boolean; showsLost?: boolean; showsLast?: boolean }
  /** The service holds it already. */
  | { found: Result }
  /** Not without the user, who reads why; the same form may then go on. `told`: what it has read; all, unless it is said. */
  | { ask: string; told?: Told }
  /** Not any more; the user reads why. */
  | { refuse: string };

type Definition<Input, Now, Result, Told> = {
  /** Writes of another kind have other inputs, though they may name the same record. */
  kind?: string;
  /**
   * Names what is written, so that what became of an earlier try is found out by the next, whoever makes it. From the
   * whole to the part: a write to the whole waits for a late one to a part of it, and the other way round.
   */
  record: (input: Input) => RecordName;
  /** The smallest reading that shows it. */
  read: (input: Input) => Promise<Now>;
  judge: (now: Now, input: Input, past: Past<Input, Now, Told>) => Judgement<Result, Told>;
  /** How it is sent where the service refuses to tell what it holds. Only after a lost try must that be known. */
  sendUnread?: (input: Input) => Promise<Result>;
  /** Whether the user starts from what lost tries have led to, or from something later: they are over then. */
  isBeyond?: (now: Now, input: Input, lost: Lost<Input, Now>) => boolean;
  /** It comes to the same however often it is done: no earlier try of it keeps it waiting. */
  isHarmless?: boolean;
  /** What is on its way to a part of it goes with it, and keeps nothing waiting. */
  takesParts?: boolean;
};

type Memory<Input = unknown, Now = unknown> = {
  lost?: Lost<Input, Now>;
  own?: { input: Input; at: number };
  /** What is being written. */
  press?: { said: string; form: Form; result: Promise<unknown> };
};
/** By then every screen has read it again. */
const OWN_MS = 10_000;

/** In memory alone, and gone with the session: so it belongs to one user in one business. */
const memories = ofSession(() => new Map<string, Memory>());
const toldTo = new WeakMap<Form, Map<string, unknown>>();

function memoryOf(record: string): Memory {
  const memory = memories().get(record) ?? {};
  memories().set(record, memory);
  return memory;
}

function toldIn(form: Form): Map<string, unknown> {
  const told = toldTo.get(form) ?? new Map<string, unknown>();
  toldTo.set(form, told);
  return told;
}

/** Whoever opened a form after the last try was over, and the screens were read again, knows what became of it. */
function isSeenIn({ openedAt = 0, sawAt }: Form, { at, late }: Lost<unknown, unknown>): boolean {
  const isArrivalSeen = !!late?.arrivedAt && (sawAt ?? openedAt) > late.arrivedAt;
  return isArrivalSeen || (sawAt ?? 0) > at + (late ? LATE_MS : 0);
}

/** Stops where a write to a record, or a part of it, may still arrive: it would change what comes next. */
export async function stopForLate(record: RecordName, holdsUp = (_: LateTry) => true): Promise<void> {
  const onTheirWay = () => lateTriesFor(record).filter(holdsUp);
  await Promise.all(onTheirWay().map((late) => late.look()));
  const [late] = onTheirWay();
  if (late) throw mayArrive(stopped(LATE_PART, 'timeout'), late);
}

export function defineWrite<Input, Now, Result, Told = Now>({
  kind,
  record,
  read,
  judge,
  sendUnread,
  isBeyond,
  isHarmless = false,
  takesParts = false,
}: Definition<Input, Now, Result, Told>): Write<Input, Result> {
  const ownTries = new WeakSet<LateTry>();
  const nameOf = (input: Input) => JSON.stringify([kind, record(input)]);

  async function write(input: Input, form: Form): Promise<Result> {
    const recordName = record(input);
    const name = nameOf(input);
    const goOn = sessionGuard();
    const memory = memoryOf(name) as Memory<Input, Now>;
    const told = toldIn(form);

    const judgeNow = (now: Now, one: Input, itsForm: Form, lost = memory.lost) => {
      const { own } = memory;
      return judge(now, one, {
        lost,
        own: own && own.at + OWN_MS > (itsForm.openedAt ?? 0) ? own.input : undefined,
        told: toldIn(itsForm).get(name) as Told | undefined,
        form: itsForm,
      });
    };
    /** Whether the last try, whose answer was lost, is seen in what the service holds. */
    const hasArrived = (now: Now, lost: Lost<Input, Now>) =>
      'found' in judgeNow(now, lost.sent.at(-1) as Input, lost.form, lost);

    const isOver = (now: Now, lost: Lost<Input, Now>) =>
      (lost.form !== form && isSeenIn(form, lost)) || isBeyond?.(now, input, lost);

    /** Gives what is still to be done, or what is there; stops where neither is right. */
    async function look() {
      const now = await read(input);
      if (memory.lost && isOver(now, memory.lost)) memory.lost = undefined;
      const judgement = judgeNow(now, input, form);
      const { lost } = memory;
      const also = lost && isOpen(lost.late) && !hasArrived(now, lost) ? ` ${STILL_LATE}` : '';
      if ('ask' in judgement) {
        told.set(name, judgement.told ?? now);
        throw stopped(judgement.ask + also);
      }
      if ('refuse' in judgement) throw stopped(judgement.refuse + also);
      return { now, judgement };
    }

    const isTaken = (late: LateTry) => takesParts && late.record.length > recordName.length;
    const holdsUp = (late: LateTry) => !isTaken(late) && !(isHarmless && ownTries.has(late));

    /** After an answer was lost: gives what has arrived, and fails where nothing has, or may still. */
    async function search(error: ApiError, now: Now | undefined, earlier: Lost<Input, Now> | undefined) {
      const { before, sent } = earlier ?? { before: now, sent: [] };
      const lost: Lost<Input, Now> = {
        before,
        sent: [...sent, input],
        at: Date.now(),
        form,
        late: undefined,
        isDoubtful: true,
      };
      memory.lost = lost;
      if (isSlow(error)) {
        lost.late = awaitLate(recordName, async () => hasArrived(await read(input), lost));
        ownTries.add(lost.late);
      }
      const { late } = lost;
      try {
        const found = await findLost(error, async () => {
          const { judgement } = await look();
          if ('found' in judgement) return judgement;
          // What the service was too busy for won't arrive later either.
          if (error.kind === 'unavailable') memory.lost = earlier;
          if (late) throw stopped(isHarmless ? LATE_AGAIN : LATE, 'timeout');
          lost.isDoubtful = false;
          return undefined;
        });
        late?.end(true);
        return found;
      } catch (failure) {
        throw late && failure instanceof ApiError ? mayArrive(failure, late) : failure;
      }
    }

    function done(result: Result) {
      memory.lost = undefined;
      memory.own = { input, at: Date.now() };
      told.delete(name);
      for (const late of lateTriesFor(recordName).filter(isTaken)) late.end();
      return result;
    }

    /** `now`: what the service held before, if it told. */
    async function carryOut(send: () => Promise<Result>, now?: Now, earlier?: Lost<Input, Now>) {
      goOn();
      try {
        return done(await send());
      } catch (error) {
        if (!isLost(error) || error instanceof WriteStopped) throw error;
        return done(await search(error, now, earlier));
      }
    }

    let looked: Awaited<ReturnType<typeof look>>;
    try {
      looked = await look();
    } catch (error) {
      if (memory.lost) {
        if (!isLost(error)) throw error;
        markShown(error);
        throw stopped(UNKNOWN, 'network');
      }
      if (!sendUnread || !isUntold(error)) throw error;
      markShown(error);
      await stopForLate(recordName, holdsUp);
      return carryOut(() => sendUnread(input));
    }
    const { now, judgement } = looked;
    const { lost } = memory;
    const { showsLast, showsLost } = 'send' in judgement ? judgement : {};

    // What is there may come from an earlier try or a colleague, and the last one still be on its way.
    if (lost && isOpen(lost.late)) {
      if (showsLast ?? hasArrived(now, lost)) lost.late.end(true);
      else if (!isHarmless) throw mayArrive(stopped(LATE, 'timeout'), lost.late);
    }
    if ('found' in judgement) return done(judgement.found);
    await stopForLate(recordName, holdsUp);
    const isTraced = showsLost ?? JSON.stringify(now) !== JSON.stringify(lost?.before);
    if (lost?.isDoubtful && !isHarmless && !isTraced && !hasArrived(now, lost)) {
      lost.isDoubtful = false;
      throw stopped(NOT_SEEN);
    }

    return carryOut(judgement.send, now, judgement.isAnother ? undefined : memory.lost);
  }

  return (input, form = {}) => {
    const memory = memoryOf(nameOf(input));
    const said = JSON.stringify(input);
    const last = memory.press;
    // Two taps are one press, also where the second comes before its button shows that it is busy.
    if (last?.form === form && last.said === said) return last.result as Promise<Result>;
    const result = write(input, form);
    memory.press = { said, form, result };
    const end = () => {
      if (memory.press?.result === result) memory.press = undefined;
    };
    result.then(end, end);
    return result;
  };
}
