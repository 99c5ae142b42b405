/**
 * A field that is written by itself, without a button: a quantity in a list, a cell of an invoice line. It writes the
 * value that is wanted last, waits where an earlier one may still arrive or nothing gets through, and ends either with
 * that value or with a problem in words.
 */
import { failureText } from '../http/envelope';
import { nextTask } from '../nextTask';
import { createObservable, type Observable } from '../observable';
import { sessionStore } from '../session/session';
import { toPersianDigits } from '../text/digits';
import { isLost, isRefusedWithReason, markShown, reportFailure } from './failures';
import { awaitLate, lateTriesFor, type RecordName } from './late';
import { afterPress } from './press';
import { whenReachable } from './reachable';
import { isAlike } from './same';
import { isGateways, isSlow, WAIT, WriteStopped } from './write';

export type FieldKind<Input, Value, Row> = {
  /** Names the field, as `record` of a write does: it is a part of the record that steps move on. */
  record: (input: Input) => RecordName;
  /** Fields of which one moves with another are written in turn: the record that they share. */
  turn?: (input: Input) => RecordName;
  /** What it is called where its row isn't seen, as "تعداد «LF-12»". */
  nameOf: (input: Input) => string;
  textOf?: (value: Value) => string;
  read: (input: Input) => Promise<Row | null | undefined>;
  valueOf: (row: Row, input: Input) => Value;
  /** Whether the row holds a value, where that is more than to be alike. */
  holds?: (row: Row, value: Value, input: Input) => boolean;
  /** Gives what was accepted of it, where the service tells. */
  send: (value: Value, input: Input, row: Row) => Promise<Value | null | undefined>;
};

/** What stands under the finger, or was stepped to, and what it comes to: a value, a problem, or nothing yet. */
export type Draft<Value> = { text?: string; value?: Value; problem?: string };

/** One value that is wanted, until the service holds it, another takes its place or it is given up. */
type Wish<Value> = {
  readonly value: Value;
  /** In vain. */
  tries: number;
  /** Whether the last try was sent: only then it may have arrived. */
  isSent: boolean;
  /** Why it isn't sent again. It is told unless the service holds the value all the same. */
  refusal?: Refusal;
};

/** `isLate`: it took long to say, so that its user may have gone on. */
type Refusal = { text: string; isLate?: boolean };

type FieldState<Value> = {
  /**
   * It stays as it was typed, whatever is written meanwhile, until the field is left. Once it is handed over its value is
   * the one that is wanted, and only the text stands here.
   */
  draft: (Draft<Value> & { isHandedOver: boolean; isInterrupted?: boolean }) | null;
  /** Still to be stored. */
  wanted: Wish<Value> | null;
  /** What the service was last known to hold. */
  held: { value: Value; at: number } | null;
  /** `late`: an earlier try may still arrive. `cut`: nothing gets through. */
  stand: 'still' | 'writing' | 'late' | 'cut';
  /** Why it isn't stored; here until one types again, or goes on. `isKnown`: the user has read it before the next step. */
  problem: { text: string; isKnown: boolean } | null;
};

export type Editing<Value> = {
  /** What the user saw there before. */
  seen: Value;
  /** Written after so long without a further change; otherwise when the field is left. */
  pause?: number;
  /** Brings it to the screens; a step waits for that. */
  onStored?: (accepted: Value, asked: Value) => unknown;
  /** Reads again what the screens show. */
  onRefused?: () => unknown;
};

export type Field<Value> = Pick<Observable<FieldState<Value>>, 'get' | 'subscribe'> & {
  readonly record: RecordName;
  change: (draft: Draft<Value>, editing: Editing<Value>) => void;
  /** Whoever leaves it has finished typing. */
  leave: () => void;
  /** Ends when it is stored, with null, or when it is known why it isn't. */
  settle: () => Promise<string | null>;
  /** For the deletion of its record: nothing more is written until it is let go again, or dropped. */
  hold: () => Promise<void>;
  /** `mayBeGone`: nobody knows yet whether the deletion was carried out; what waited for it goes with it then. */
  release: (mayBeGone: boolean) => void;
  drop: () => void;
  /** For whoever tells it in a place of their own: it no longer stands beside the field. */
  takeProblem: () => string | undefined;
  /** Whether a value that the service holds comes from here. */
  isOwn: (value: unknown) => boolean;
};

export type KindField<Input, Value> = Omit<Field<Value>, 'change'> & {
  change: (draft: Draft<Value>, editing: Editing<Value>, input: Input) => void;
};

/** What was handed over or stored since its screen was read. */
export const valueSince = <Value>({ wanted, held }: FieldState<Value>, readAt: number) =>
  wanted ?? (held && held.at > readAt ? held : null);

/** What a field shows that isn't being typed in: `stored` as its screen has read it, and when. */
export function valueSeen<Value>(state: FieldState<Value>, stored: Value, readAt: number): Value {
  const later = valueSince(state, readAt);
  return later ? later.value : stored;
}

const STILL = { draft: null, wanted: null, held: null, stand: 'still', problem: null } as const;
/** So often a value is sent that leaves no trace. */
const MOST_TRIES = 3;

const FAILED = 'ثبت نشد؛ دوباره تلاش کنید.';
const GONE = (name: string) => `${name} ثبت نشد: در این فاصله حذف شده است.`;
const CHANGED = (name: string, value: string) =>
  `${name} در این فاصله به «${value}» تغییر کرده است و همان ماند. اگر چیز دیگری می‌خواهید، دوباره وارد کنید.`;
const NOT_STORED = (name: string, value: string) =>
  `${name}: «${value}» ثبت نشد؛ اگر هنوز همان را می‌خواهید، دوباره وارد کنید.`;
const ON_ITS_WAY = (name: string, value: string) =>
  `${name}: «${value}» شاید هنوز در راه باشد؛ کاری انجام نشد. ${WAIT} و بعد دوباره بزنید.`;
const OUT_OF_REACH = (name: string, value: string) =>
  `ارتباط برقرار نیست و ${name}: «${value}» هنوز ثبت نشده است؛ کاری انجام نشد. با برقراری ارتباط دوباره بزنید.`;

const turns = new Map<string, Promise<unknown>>();

function inTurn<Result>(record: RecordName, task: () => Promise<Result>): Promise<Result> {
  const name = JSON.stringify(record);
  const result = (turns.get(name) ?? Promise.resolve()).then(task);
  const end = result
    .catch(() => {})
    .then(() => {
      if (turns.get(name) === end) turns.delete(name);
    });
  turns.set(name, end);
  return result;
}

/** The way of one field, from the first key press until the service holds what was typed. */
export function createField<Input, Value, Row>(
  kind: FieldKind<Input, Value, Row>,
  firstInput: Input,
): KindField<Input, Value> {
  const record = kind.record(firstInput);
  const session = sessionStore.sessionId();
  const isOver = () => sessionStore.sessionId() !== session;
  const state = createObservable<FieldState<Value>>(STILL);
  const set = (part: Partial<FieldState<Value>>) => state.set({ ...state.get(), ...part });
  const textOf = kind.textOf ?? ((value: Value) => toPersianDigits(String(value ?? '')));

  /** As its widget gave it last. */
  let editing: Partial<Editing<Value>> & { input: Input } = { input: firstInput };
  /** What stood there when the typing began, and what was written since: nobody else's value. */
  let before: Value[] = [];
  let own: Value[] = [];
  /** Of its record. `unclear`: it may have been carried out. */
  let deletion: 'none' | 'running' | 'unclear' = 'none';
  /** The screens that show it, and the steps that ask for it. */
  let watchers = 0;
  let asking = 0;
  let timer: ReturnType<typeof setTimeout>;
  /** Until the screens show what became of it. */
  let shown: Promise<unknown> = Promise.resolve();
  let goOnWithoutNetwork = () => {};

  // What becomes of a wish

  function keep(wish: Wish<Value>, accepted: Value) {
    [before, own] = [[], [accepted]];
    const isLast = state.get().wanted === wish;
    set({ held: { value: accepted, at: Date.now() }, ...(isLast && { wanted: null, problem: null }) });
    shown = Promise.resolve(editing.onStored?.(accepted, wish.value)).catch(() => {});
  }

  /** For whoever may not have the field in sight. */
  function withName(text: string) {
    const name = kind.nameOf(editing.input);
    return text.includes(name) ? text : `${name}: ${text}`;
  }

  function refuse({ text, isLate = false }: Refusal) {
    const problem = { text, isKnown: false };
    set({ wanted: null, problem });
    if (!isLate && watchers > 0 && !asking) {
      afterPress(() => {
        problem.isKnown = true;
      });
    }
    // A step tells it itself.
    if (!asking) reportFailure(new WriteStopped(watchers ? text : withName(text)), true);
    shown = Promise.resolve(editing.onRefused?.()).catch(() => {});
  }

  function drop() {
    deletion = 'none';
    set({ draft: null, wanted: null, problem: null });
  }

  // Writing

  /** What is to be written now. */
  const due = () => (deletion === 'running' || isOver() ? null : state.get().wanted);

  async function run() {
    if (state.get().stand !== 'still') return;
    for (let wish = due(); wish; wish = due()) await attempt(wish);
    set({ stand: 'still' });
  }

  async function attempt(wish: Wish<Value>) {
    set({ stand: 'writing' });
    for (let late = lateTriesFor(record); late.length; late = lateTriesFor(record)) {
      set({ stand: 'late' });
      await Promise.all(late.map(({ over }) => over));
      set({ stand: 'writing' });
    }
    wish.isSent = false;
    try {
      await inTurn(kind.turn?.(editing.input) ?? record, () => write(wish));
    } catch (error) {
      if (!isOver()) await handleFailure(wish, error);
    }
  }

  /** Sends it if it is still wanted, and nobody else has changed what stood there. */
  async function write(wish: Wish<Value>) {
    if (due() !== wish) return;
    const { input } = editing;
    const row = await kind.read(input);
    if (due() !== wish) return;
    const name = kind.nameOf(input);
    if (!row) return deletion === 'unclear' ? drop() : refuse({ text: GONE(name) });
    const holds = (value: Value) => holdsIn(row, value, input);
    if (holds(wish.value)) return keep(wish, wish.value);
    const value = kind.valueOf(row, input);
    const isOthers = ![...before, ...own].some(holds);
    const refusal = isOthers ? { text: CHANGED(name, textOf(value)) } : wish.refusal;
    if (refusal) {
      set({ held: { value, at: Date.now() } });
      return refuse(refusal);
    }
    own.push(wish.value);
    wish.isSent = true;
    const accepted = await kind.send(wish.value, input, row);
    keep(wish, accepted ?? wish.value);
  }

  const holdsIn = (row: Row, value: Value, input: Input) =>
    kind.holds ? kind.holds(row, value, input) : isAlike(kind.valueOf(row, input), value);

  async function handleFailure(wish: Wish<Value>, error: unknown) {
    markShown(error);
    const { input } = editing;
    const neverStored = { text: NOT_STORED(kind.nameOf(input), textOf(wish.value)), isLate: true };
    // What was typed since goes its own way.
    const giveUp = (refusal: Refusal) => state.get().wanted === wish && refuse(refusal);

    const isRefused = isLost(error) && error.kind === 'server' && !isGateways(error);
    if (!isLost(error) || (isRefused && !wish.isSent)) {
      giveUp({ text: failureText(error, FAILED) });
    } else if (!wish.isSent) {
      if (await networkReturns()) wish.tries += 1;
      if (wish.tries >= MOST_TRIES) giveUp(neverStored);
    } else {
      wish.tries += 1;
      if (isRefused || isRefusedWithReason(error)) wish.refusal = { text: error.message };
      else if (wish.tries >= MOST_TRIES) wish.refusal = neverStored;
      if (isSlow(error)) {
        awaitLate(record, async () => {
          const row = await kind.read(input);
          return !!row && holdsIn(row, wish.value, input);
        });
      } else if (!wish.refusal && error.kind === 'unavailable') await networkReturns();
    }
  }

  /** Waits until the service answers again. A step that wants to know at once ends that with a no. */
  function networkReturns(): Promise<boolean> {
    set({ stand: 'cut' });
    const asked = new Promise<boolean>((resolve) => {
      goOnWithoutNetwork = () => resolve(false);
    });
    return Promise.race([whenReachable().then(() => true), asked]);
  }

  /** Ends when nothing is being written, or nobody can say how long that will take. */
  async function standstill() {
    while (state.get().stand === 'writing') {
      await new Promise<void>((resolve) => {
        const end = state.subscribe(() => {
          end();
          resolve();
        });
      });
    }
  }

  // Typing

  function handOver() {
    clearTimeout(timer);
    const { draft } = state.get();
    if (!draft || draft.isHandedOver) return;
    const { text, value, problem } = draft;
    set({ draft: text === undefined ? null : { text, isHandedOver: true } });
    if (problem) refuse({ text: problem });
    else if (value !== undefined) {
      set({ wanted: { value, tries: 0, isSent: false }, problem: null });
      void run();
    }
  }

  function leave() {
    handOver();
    if (state.get().draft) set({ draft: null });
  }

  /** No finger is on a field that no screen shows, and nobody who can't go on typing has paused. */
  function takenAway() {
    const { draft } = state.get();
    if (!draft) return;
    if (draft.value === undefined && !draft.problem) set({ draft: null });
    else if (draft.text !== undefined) {
      clearTimeout(timer);
      set({ draft: { ...draft, isInterrupted: true } });
    }
  }

  return {
    record,
    get: state.get,
    subscribe(listener) {
      watchers += 1;
      const end = state.subscribe(listener);
      return () => {
        watchers -= 1;
        end();
        if (!watchers) takenAway();
      };
    },
    change(draft, next, input) {
      clearTimeout(timer);
      const { draft: earlier, wanted, problem, stand } = state.get();
      const isUnderWay = wanted || stand !== 'still' || earlier?.isHandedOver === false;
      if (problem || !isUnderWay) {
        before = [next.seen];
        own = own.filter((value) => isAlike(value, next.seen));
      }
      editing = { ...next, input };
      if (deletion === 'unclear') deletion = 'none';
      set({ draft: { ...draft, isHandedOver: false }, problem: null });
      if (next.pause !== undefined) timer = setTimeout(handOver, next.pause);
    },
    leave,
    async settle() {
      asking += 1;
      leave();
      // As it stands at the press: what appears while the step waits was not read before it.
      const read = state.get().problem?.isKnown ? state.get().problem : null;
      if (state.get().stand === 'cut') {
        set({ stand: 'writing' });
        goOnWithoutNetwork();
      }
      if (state.get().stand === 'late') {
        await Promise.all(lateTriesFor(record).map((late) => late.look()));
        await nextTask();
      }
      // The next value may set out while the screens are read.
      for (let awaited: unknown; awaited !== shown || state.get().stand === 'writing'; ) {
        await standstill();
        awaited = shown;
        await shown;
      }
      asking -= 1;

      const { stand, problem } = state.get();
      const name = kind.nameOf(editing.input);
      const open = due();
      if (open) return (stand === 'late' ? ON_ITS_WAY : OUT_OF_REACH)(name, textOf(open.value));
      if (!problem) return null;
      if (problem === read) {
        // Whoever goes on with a step has accepted it.
        set({ problem: null });
        return null;
      }
      problem.isKnown = true;
      return withName(problem.text);
    },
    async hold() {
      clearTimeout(timer);
      deletion = 'running';
      await standstill();
    },
    release(mayBeGone) {
      deletion = mayBeGone ? 'unclear' : 'none';
      handOver();
      void run();
    },
    drop,
    takeProblem() {
      const { problem } = state.get();
      if (problem) set({ problem: null });
      return problem?.text;
    },
    isOwn(value) {
      const { draft, wanted } = state.get();
      const isOpen = wanted || draft?.value !== undefined;
      return [...own, ...(isOpen ? before : [])].some((one) => isAlike(one, value));
    },
  };
}
