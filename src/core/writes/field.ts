/**
 * A field that is stored without a button: a quantity in a list, a cell of an invoice line. The way of a value:
 *
 *     draft    is typed, and stands in the field alone
 *     wanted   was handed over by a pause in the typing, or by leaving the field: it is to be stored
 *     held     is what the service was last known to hold
 *
 * Only the last value that is wanted is written. It waits while an earlier try may still arrive, and while there is no
 * network. In the end the service holds it, or a `problem` says why it doesn't.
 */
import { failureText } from '../http/envelope';
import { nextTask } from '../nextTask';
import { createObservable, type Observable } from '../observable';
import { ofSession, sessionStore } from '../session/session';
import { toPersianDigits } from '../text/digits';
import { isLost, isRefusedWithReason, reportFailure, skipToast } from './failures';
import { lateTriesFor, type RecordName, watchLateTry } from './late';
import { afterPress } from './press';
import { whenReachable } from './reachable';
import { isAlike } from './same';
import { isGateways, isSlow, WAIT, WriteStopped } from './write';

export type FieldKind<Input, Value, Row> = {
  /** Names the field as a part of its record: `['basket', basketId, 'item', itemId, 'qty']`. */
  record: (input: Input) => RecordName;
  /**
   * For fields that change each other, as a price and its discount: the record that they share. They are written one by
   * one, in the order in which they were typed.
   */
  turn?: (input: Input) => RecordName;
  /** What messages call it where its row isn't in sight, as "تعداد «LF-12»". */
  nameOf: (input: Input) => string;
  textOf?: (value: Value) => string;
  read: (input: Input) => Promise<Row | null | undefined>;
  valueOf: (row: Row, input: Input) => Value;
  /** Whether the row holds a value. Left out, it does if `valueOf` gives the same. */
  holds?: (row: Row, value: Value, input: Input) => boolean;
  /** Gives the value that the service accepted, if it says so: it may be another than was sent. */
  send: (value: Value, input: Input, row: Row) => Promise<Value | null | undefined>;
};

/**
 * What is typed, or was chosen by the plus and minus buttons, which give no `text`. `value`: what the text means;
 * undefined while the typing is incomplete. `problem`: why it can't be stored.
 */
export type Draft<Value> = { text?: string; value?: Value; problem?: string };

/** What `wanted` holds: a value that is to be stored, and what became of its tries. */
type Wish<Value> = {
  readonly value: Value;
  /** How many tries have failed, even if they got no further than reading. */
  tries: number;
  /** Whether the last try got as far as sending: only then it may have arrived. */
  isSent: boolean;
  /** The smaller, the earlier the field was typed in. Another value of the same field takes the place over. */
  readonly place: number;
  /** Why it isn't sent again. The next reading decides: if the service holds the value after all, nothing is told. */
  refusal?: Refusal;
};

/** `isUnwatched`: the reason comes so late that the user may no longer look at the field. */
type Refusal = { text: string; isUnwatched?: boolean };

type FieldState<Value> = {
  /**
   * What is being typed. The text stays until the field is left, whatever is written meanwhile. `isHandedOver`: its
   * value is `wanted` by now. `isInterrupted`: its screen has gone before the typing was finished.
   */
  draft: (Draft<Value> & { isHandedOver: boolean; isInterrupted?: boolean }) | null;
  /** What is still to be stored. */
  wanted: Wish<Value> | null;
  /** What the service was last known to hold. */
  held: { value: Value; at: number } | null;
  /** `late`: it waits for an earlier try that may still arrive. `cut`: it waits until the service answers again. */
  stand: 'idle' | 'writing' | 'late' | 'cut';
  /**
   * Why the last value isn't stored, until the user types again or takes a step. `isNew`: the press that has brought it
   * up isn't over. `isKnown`: the user has looked at the field since.
   */
  problem: { text: string; isNew: boolean; isKnown: boolean } | null;
};

export type Editing<Value> = {
  /** What the field showed before. */
  seen: Value;
  /** After how long without typing the value is written. Left out, it is written when the field is left. */
  pause?: number;
  /** Shows the stored value on the screens. A step waits until that is done. */
  onStored?: (accepted: Value, asked: Value) => unknown;
  /** Reads again what the screens show, after a value was refused. */
  onRefused?: () => unknown;
};

export type Field<Value> = Pick<Observable<FieldState<Value>>, 'get' | 'subscribe'> & {
  readonly record: RecordName;
  change: (draft: Draft<Value>, editing: Editing<Value>) => void;
  /** The user has left the field: its value is final. */
  leave: () => void;
  /** Ends when nothing is left to store, with null; or with the reason why something isn't stored. */
  settle: () => Promise<string | null>;
  /**
   * The record is being deleted: nothing is written until `release` or `drop`. Ends when no value is being sent; a late
   * one may still arrive.
   */
  freeze: () => Promise<void>;
  /**
   * The deletion has failed: writing goes on. `mayBeGone`: it may still be carried out, and then a missing row is no
   * problem.
   */
  release: (mayBeGone: boolean) => void;
  /** The record is deleted: what waits to be written is forgotten. */
  drop: () => void;
  /** For callers that show the problem elsewhere: it no longer stands beside the field. */
  takeProblem: () => string | undefined;
  /**
   * Whether a value that the service holds comes from this field: it was typed here, or stood here when the typing
   * began.
   */
  isOwn: (value: unknown) => boolean;
};

export type KindField<Input, Value> = Omit<Field<Value>, 'change'> & {
  change: (draft: Draft<Value>, editing: Editing<Value>, input: Input) => void;
};

/** The value that is wanted, or was stored after the screen had read its data. */
export const valueSince = <Value>({ wanted, held }: FieldState<Value>, readAt: number) =>
  wanted ?? (held && held.at > readAt ? held : null);

/** What a field shows while nobody types in it. `stored`: its value as the screen read it, at `readAt`. */
export function valueSeen<Value>(state: FieldState<Value>, stored: Value, readAt: number): Value {
  const later = valueSince(state, readAt);
  return later ? later.value : stored;
}

const IDLE = { draft: null, wanted: null, held: null, stand: 'idle', problem: null } as const;
/** After how many failed tries a value is given up. */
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

/** A field as those see it that change each other with it. `due`: what is to be written into it. */
type Neighbour = Pick<Observable<FieldState<unknown>>, 'get' | 'subscribe'> & {
  due: () => Wish<unknown> | null;
};
/** By the record that they share. */
const neighbours = ofSession(() => new Map<string, Neighbour[]>());
let places = 0;

const nextChangeOf = ({ subscribe }: Pick<Observable<unknown>, 'subscribe'>) =>
  new Promise<void>((resolve) => {
    const end = subscribe(() => {
      end();
      resolve();
    });
  });

/** By record: what is being written to fields that change each other. */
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

/** Makes a field. `firstInput` names it; each change brings the latest input. */
export function createField<Input, Value, Row>(
  kind: FieldKind<Input, Value, Row>,
  firstInput: Input,
): KindField<Input, Value> {
  const record = kind.record(firstInput);
  const session = sessionStore.sessionId();
  const isOver = () => sessionStore.sessionId() !== session;
  const state = createObservable<FieldState<Value>>(IDLE);
  const set = (part: Partial<FieldState<Value>>) => state.set({ ...state.get(), ...part });
  const textOf = kind.textOf ?? ((value: Value) => toPersianDigits(String(value ?? '')));

  /** As the last change gave it. */
  let editing: Partial<Editing<Value>> & { input: Input } = { input: firstInput };
  /** What the field showed when the typing began, and what was sent since. Any other value comes from a colleague. */
  let before: Value[] = [];
  let own: Value[] = [];
  /** The deletion of its record. `unclear`: it has failed, but may have been carried out. */
  let deletion: 'none' | 'running' | 'unclear' = 'none';
  /** How many screens show the field, and how many steps wait for it. */
  let watchers = 0;
  let asking = 0;
  let timer: ReturnType<typeof setTimeout>;
  /** Ends when the screens show what became of the last value. */
  let shown: Promise<unknown> = Promise.resolve();
  /** Ends the waiting for the network. */
  let goOnWithoutNetwork = () => {};

  // How a wish ends

  /** The service holds it. */
  function markStored(wish: Wish<Value>, accepted: Value) {
    [before, own] = [[], [accepted]];
    const isLast = state.get().wanted === wish;
    set({ held: { value: accepted, at: Date.now() }, ...(isLast && { wanted: null, problem: null }) });
    shown = Promise.resolve(editing.onStored?.(accepted, wish.value)).catch(() => {});
  }

  /** Names the field in a message, as it may not be in sight. */
  function withName(text: string) {
    const name = kind.nameOf(editing.input);
    return text.includes(name) ? text : `${name}: ${text}`;
  }

  /** It isn't stored, and won't be tried again. */
  function refuse({ text, isUnwatched = false }: Refusal) {
    const problem = { text, isNew: true, isKnown: false };
    const isLookedAt = !isUnwatched && watchers > 0 && !asking;
    set({ wanted: null, problem });
    afterPress(() => {
      problem.isNew = false;
      problem.isKnown ||= isLookedAt;
    });
    // A step that waits for the field tells the problem itself.
    if (!asking) reportFailure(new WriteStopped(watchers ? text : withName(text)), true);
    shown = Promise.resolve(editing.onRefused?.()).catch(() => {});
  }

  /** Its record is deleted. */
  function drop() {
    deletion = 'none';
    set({ draft: null, wanted: null, problem: null });
  }

  // Writing

  /** What is to be written now. */
  const due = () => (deletion === 'running' || isOver() ? null : state.get().wanted);

  const shared = JSON.stringify(kind.turn?.(firstInput) ?? record);
  const around = neighbours().get(shared) ?? [];
  around.push({ ...state, due });
  neighbours().set(shared, around);

  /** Writes until nothing is due. */
  async function run() {
    if (state.get().stand !== 'idle') return;
    for (let wish = due(); wish; wish = due()) await attempt(wish);
    set({ stand: 'idle' });
  }

  /** Waits for what was typed earlier into the fields that change this one: what is typed here is meant for that. */
  async function waitForEarlier(wish: Wish<Value>) {
    const earlier = () => around.find((one) => (one.due()?.place ?? wish.place) < wish.place);
    for (let one = earlier(); one && due() === wish; one = earlier()) {
      const { stand } = one.get();
      set({ stand: stand === 'idle' ? 'writing' : stand });
      const asked = new Promise<void>((resolve) => {
        goOnWithoutNetwork = resolve;
      });
      await Promise.race([nextChangeOf(one), asked]);
    }
  }

  /** Waits for late tries and for its turn, then writes. */
  async function attempt(wish: Wish<Value>) {
    set({ stand: 'writing' });
    await waitForEarlier(wish);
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

  /** Sends a value, unless it is no longer wanted, is there already, or a colleague has changed the field. */
  async function write(wish: Wish<Value>) {
    if (due() !== wish) return;
    const { input } = editing;
    const row = await kind.read(input);
    if (due() !== wish) return;
    const name = kind.nameOf(input);
    if (!row) return deletion === 'unclear' ? drop() : refuse({ text: GONE(name) });
    const holds = (value: Value) => holdsIn(row, value, input);
    if (holds(wish.value)) return markStored(wish, wish.value);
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
    markStored(wish, accepted ?? wish.value);
  }

  const holdsIn = (row: Row, value: Value, input: Input) =>
    kind.holds ? kind.holds(row, value, input) : isAlike(kind.valueOf(row, input), value);

  /** Decides whether a wish is given up. Otherwise `run` tries it again. */
  async function handleFailure(wish: Wish<Value>, error: unknown) {
    skipToast(error);
    const { input } = editing;
    const neverStored = { text: NOT_STORED(kind.nameOf(input), textOf(wish.value)), isUnwatched: true };
    // If another value is wanted by now, nobody needs to hear of this one.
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
        watchLateTry(record, async () => {
          const row = await kind.read(input);
          return !!row && holdsIn(row, wish.value, input);
        });
      } else if (!wish.refusal && error.kind === 'unavailable') await networkReturns();
    }
  }

  /**
   * Waits until the service answers again, and gives true. A step doesn't wait for that: it ends the waiting, with
   * false.
   */
  function networkReturns(): Promise<boolean> {
    set({ stand: 'cut' });
    const asked = new Promise<boolean>((resolve) => {
      goOnWithoutNetwork = () => resolve(false);
    });
    return Promise.race([whenReachable().then(() => true), asked]);
  }

  /** Ends when nothing is being written, or the writing waits for a late try or the network. */
  async function standstill() {
    while (state.get().stand === 'writing') await nextChangeOf(state);
  }

  // Typing

  /** The typing has paused or ended: what was typed is to be stored. */
  function handOver() {
    clearTimeout(timer);
    const { draft } = state.get();
    if (!draft || draft.isHandedOver) return;
    const { text, value, problem } = draft;
    set({ draft: text === undefined ? null : { text, isHandedOver: true } });
    if (problem) refuse({ text: problem });
    else if (value !== undefined) {
      const place = state.get().wanted?.place ?? ++places;
      set({ wanted: { value, tries: 0, isSent: false, place }, problem: null });
      void run();
    }
  }

  function leave() {
    handOver();
    if (state.get().draft) set({ draft: null });
  }

  /**
   * The last screen that showed the field has gone without the field being left. A chosen value is still written after
   * its pause. A text may be half a number: it waits until the user finishes it, or leaves the screen for good.
   */
  function handleDisappearance() {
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
        if (!watchers) handleDisappearance();
      };
    },
    change(draft, next, input) {
      clearTimeout(timer);
      const { draft: earlier, wanted, problem, stand } = state.get();
      const isUnderWay = wanted || stand !== 'idle' || earlier?.isHandedOver === false;
      if (problem || !isUnderWay) {
        before = [next.seen];
        // Of what was sent earlier, only the value that the screen shows still counts as typed here.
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
      // Only a problem that stood there before the press can have been read.
      const read = state.get().problem?.isKnown ? state.get().problem : null;
      if (state.get().stand === 'cut') {
        set({ stand: 'writing' });
        goOnWithoutNetwork();
      }
      if (state.get().stand === 'late') {
        await Promise.all(lateTriesFor(record).map((late) => late.look()));
        await nextTask();
      }
      // Until nothing is being written and the screens show the last outcome: another value may be wanted meanwhile.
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
        // Whoever has read the problem and takes the step all the same has accepted it.
        set({ problem: null });
        return null;
      }
      problem.isKnown = true;
      return withName(problem.text);
    },
    async freeze() {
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
