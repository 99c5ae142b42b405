/**
 * The kinds of write that screens are made of. Pick by what the user does:
 *
 *     step       moves a record on by a button: sends, confirms, hands over
 *     removal    deletes a record
 *     change     saves a form over a record
 *     creation   makes or adds something
 *     setting    changes what belongs to this user alone
 *
 * Each definition says how to read the record, how to see in it that the write is done, and how to send it. What
 * happens after lost answers and changes by colleagues follows from that. `defineWrite.ts` explains the words.
 */
import { defineWrite } from './defineWrite';
import {
  changesIn,
  changeText,
  type Facts,
  type InWords,
  knownFacts,
  plainText,
  type ToldFacts,
} from './facts';
import { isLost } from './failures';
import { removeWithFields, settleFields } from './fields';
import type { RecordName } from './late';
import { isAlike, isSame } from './same';
import { findLost, type Opening, type Write } from './write';
import type { WriteResult } from './writeTo';

type Naming<Input> = {
  /**
   * Names the record: `['cheque', chequeId]`. Forms over parts of it add a name of their own, as `['cheque', chequeId,
   * 'fields']`. A `creation` names the list: `['cheques']`.
   */
  record: (input: Input) => RecordName;
};

const MOVED = 'در این فاصله وضعیت آن تغییر کرده است؛ کاری انجام نشد. وضعیت تازه را ببینید.';
const DONE_BEFORE =
  'تلاش پیشین شما انجام شده است، ولی با آنچه پیش از اصلاح نوشته بودید. وضعیت تازه را ببینید.';
const GONE = 'در این فاصله حذف شده است؛ کاری انجام نشد.';
const THERE = 'همین در این فاصله ثبت شده است. اگر یکی دیگر هم می‌خواهید، دوباره بزنید.';
const MAYBE_MADE =
  'در این فاصله مورد تازه‌ای به فهرست اضافه شده است که شاید همان ثبت شما باشد. اگر نیست، دوباره بزنید.';
const MADE_BEFORE = 'تلاش پیشین شما ثبت شده است و در فهرست دیده می‌شود. اگر یکی دیگر می‌خواهید، دوباره بزنید.';
const CHANGED = (changes: string) =>
  `در این فاصله ${changes} تغییر کرده است. نوشتهٔ شما مانده است؛ اگر همان را می‌خواهید، دوباره بزنید.`;
const FACTS_CHANGED = (changes: string) =>
  `در این فاصله ${changes} تغییر کرده است؛ کاری انجام نشد. اگر با این حال ادامه می‌دهید، دوباره بزنید.`;

const nothingSaid = <Result>() => ({ data: null, hadMessage: false }) as Result;

// Steps

type Agreement<Input, Now> = {
  /**
   * The facts as the user's screen or sheet shows them: they agree to these. Only with both `seen` and `facts` is the
   * user asked about changed facts.
   */
  seen: (input: Input) => Facts;
  /**
   * The same facts as the service holds them now. Once the write is done, leave out those that it changes: otherwise
   * the user's own change looks like a colleague's.
   */
  facts: (now: Now, input: Input) => Facts;
};

/**
 * `before`: what the service held before the first lost try, if it said so. `sent`: what was sent with each of them.
 */
type LostTries<Input, Now> = { before: Now | undefined; sent: readonly Input[] };

type Step<Input, Now, Result> = Naming<Input> &
  Partial<Agreement<Input, Now>> & {
    /** Tells apart the steps of one record whose inputs differ in type. */
    kind?: string;
    /** Taking the step twice comes to the same as taking it once. */
    isIdempotent?: boolean;
    read: (input: Input) => Promise<Now>;
    /**
     * Whether the record stands where this step leads, and holds all that the step writes. `lost`, given after a lost
     * answer, helps where the record alone can't tell this user's step from a colleague's.
     */
    isDone: (now: Now, input: Input, lost: LostTries<Input, Now> | undefined) => boolean;
    /** Whether the step can still be taken from where it stands. */
    canStart: (now: Now, input: Input) => boolean;
    /**
     * Says where the record stands, if the step can't be taken from there or was taken and the `facts` have changed.
     */
    moved?: (now: Now, input: Input) => string;
    send: (input: Input, now: Now) => Promise<Result>;
    /** Sends it although the service refuses the reading: only for a step that can't overwrite what a colleague did. */
    sendUnread?: (input: Input) => Promise<Result>;
    /** The result if the step was already taken. */
    found?: (now: Now, input: Input) => Result;
  };

const noFacts = (): Facts => ({});

function judgedStep<Input, Now, Result>({
  isDone,
  canStart,
  seen = noFacts,
  facts = noFacts,
  moved = () => MOVED,
  isIdempotent = false,
  send,
  found = nothingSaid,
  ...rest
}: Step<Input, Now, Result> & { deletesParts?: boolean }): Write<Input, Result> {
  type Lost = LostTries<Input, Now> | undefined;
  const wasDone = (input: Input, lost: Lost) =>
    lost?.before !== undefined && isDone(lost.before, input, lost);
  /**
   * Whether the step was taken. While it can still be taken, only a lost try counts as proof: a record may look as if
   * the step had been taken before anybody pressed, and a first press must always send.
   */
  const isTaken = (now: Now, input: Input, lost: Lost) =>
    isDone(now, input, lost) && (!canStart(now, input) || (!!lost && !wasDone(input, lost)));
  return defineWrite<Input, Now, Result, ToldFacts>({
    kind: 'step',
    ...rest,
    isIdempotent,
    canForgetLost(now, input, lost) {
      if (isTaken(now, input, lost) || !canStart(now, input)) return false;
      // One of them was taken, and this opening already shows what it led to; or none of them could be taken from here.
      const isShown = !changesIn(facts(now, input), seen(input));
      const hasArrived = lost.sent.some((sent) => isTaken(now, sent, lost));
      return (hasArrived && isShown) || !lost.sent.some((sent) => canStart(now, sent));
    },
    judge(now, input, { told, lost }) {
      const held = facts(now, input);
      const shown = seen(input);
      const changes = changesIn(held, knownFacts(shown, told));
      if (isTaken(now, input, lost)) {
        return changes ? { refuse: moved(now, input) } : { found: found(now, input) };
      }
      if (lost?.sent.some((sent) => isTaken(now, sent, lost))) return { refuse: DONE_BEFORE };
      if (!canStart(now, input)) return { refuse: moved(now, input) };
      return changes
        ? { ask: FACTS_CHANGED(changes), told: { seen: shown, held } }
        : { send: () => send(input, now), hasTrace: false };
    },
  });
}

/**
 * Moves a record on: a change of state, a handing over, a confirmation, a sending. What is still to be stored in fields
 * of the record that save by themselves (`field.ts`) comes first. The user is asked if any of the `facts` has changed
 * since it was `seen`.
 */
export function step<Input, Now, Result = WriteResult>(
  definition: Step<Input, Now, Result>,
): Write<Input, Result> {
  const write = judgedStep(definition);
  return async (input, opening) => {
    await settleFields(definition.record(input));
    return write(input, opening);
  };
}

type Removal<Input, Row, Result> = Pick<Step<Input, Row | null | undefined, Result>, 'record' | 'found'> &
  Partial<Agreement<Input, Row>> & {
    /**
     * The record has no id of its own, and is known by its place alone: after a lost answer, a colleague's may stand
     * there.
     */
    hasNoId?: boolean;
    /** The record, while there is one. */
    read: (input: Input) => Promise<Row | null | undefined>;
    send: (input: Input, row: Row) => Promise<Result>;
  };

/**
 * Deletes a record. What was typed into fields of the record that save by themselves, and isn't stored yet, is dropped.
 */
export function removal<Input, Row, Result = WriteResult>({
  facts = noFacts,
  send,
  hasNoId = false,
  ...rest
}: Removal<Input, Row, Result>): Write<Input, Result> {
  const write = judgedStep<Input, Row | null | undefined, Result>({
    ...rest,
    kind: 'removal',
    isIdempotent: !hasNoId,
    deletesParts: true,
    isDone: (row) => !row,
    canStart: (row) => !!row,
    facts: (row, input) => (row ? facts(row, input) : {}),
    send: (input, row) => send(input, row as Row),
  });
  return (input, opening) => removeWithFields(rest.record(input), () => write(input, opening), hasNoId);
}

// Forms

/**
 * What a form over a record sends, as `useEdit` gives it. `seen`: all that the form showed when it was opened. `typed`:
 * the fields that its user has changed since, even if one of them has its first value again.
 */
export type Edit<Values> = { seen: Values; typed: Partial<Values> };

/**
 * The fields whose values differ from what was seen, as an `Edit`. Those that `touched` names count as typed in any
 * case.
 */
export function editSince<Values extends object>(
  seen: Values,
  values: Values,
  touched: Partial<Values> = {},
): Edit<Values> {
  const typed: Partial<Values> = {};
  for (const name of Object.keys(values) as (keyof Values)[]) {
    if (name in touched || !isSame(values[name], seen[name])) typed[name] = values[name];
  }
  return { seen, typed };
}

type Change<Input, Values, Row, Result> = Naming<Input> &
  InWords<Values, Row> &
  Partial<Agreement<Input, Row>> & {
    /** Of all fields: one without a label would be asked about by nothing. */
    names: Readonly<Record<keyof Values, string>>;
    read: (input: Input) => Promise<Row | null | undefined>;
    /** The record as the form shows it. */
    valuesOf: (row: Row, input: Input) => Values;
    /** `values`: what the user typed; in all other fields, what the service holds now. */
    send: (values: Values, input: Input, row: Row) => Promise<Result>;
    /** Saving the form also moves the record on: it is sent even if nothing was changed. */
    movesOn?: boolean;
    /**
     * The result if the service holds already all that was typed. `isUnchanged`: the user has changed nothing;
     * otherwise they typed what it holds.
     */
    found?: (row: Row, input: Input, isUnchanged: boolean) => Result;
  };

/**
 * Saves a form: writes the fields that its user has changed, and leaves the others as the service holds them. If a
 * colleague has changed one of the same fields, or something that the form shows besides its fields (`facts`), the user
 * is asked.
 */
export const change = <Input extends Edit<Values>, Values extends object, Row, Result = WriteResult>({
  valuesOf,
  names,
  textOf = plainText,
  seen: seenFacts = noFacts,
  facts = noFacts,
  send,
  movesOn = false,
  found = (_row, _input, isUnchanged) => ({ ...nothingSaid<WriteResult>(), isUnchanged }) as Result,
  ...rest
}: Change<Input, Values, Row, Result>): Write<Input, Result> =>
  defineWrite<Input, Row | null | undefined, Result, { values: Partial<Values>; facts: ToldFacts }>({
    kind: 'change',
    ...rest,
    judge(row, input, { lost, own, told }) {
      if (!row) return { refuse: GONE };
      const { seen, typed } = input;
      const held = valuesOf(row, input);
      // What a lost try has stored may be there with other digits or letter forms, which `isAlike` ignores.
      const isStored = lost ? isAlike : isSame;
      const touched = Object.keys(typed) as (keyof Values)[];
      const open = touched.filter((name) => !isStored(held[name], typed[name]));
      // A form that `movesOn` counts as done only after a lost try, and only if the service now holds all that the user
      // typed. Otherwise it is sent.
      if (!open.length && (!movesOn || (lost && touched.length))) {
        const isUnchanged = !lost && touched.every((name) => isSame(typed[name], seen[name]));
        return { found: found(row, input, isUnchanged) };
      }

      const sent = lost?.sent ?? [];
      /** Whether the value that the service holds comes from one of these tries. */
      const isFrom = (tries: readonly Input[], name: keyof Values) =>
        tries.some((one) => name in one.typed && isAlike(valuesOf(row, one)[name], one.typed[name]));
      const known = { ...seen, ...told?.values };
      const ours = own ? [...sent, own] : sent;
      const byOthers = open.filter((name) => !isAlike(held[name], known[name]) && !isFrom(ours, name));
      const shownFacts = seenFacts(input);
      const heldFacts = facts(row, input);
      const changes = [
        ...byOthers.map((name) => changeText(names[name], textOf(name, held, row))),
        changesIn(heldFacts, knownFacts(shownFacts, told?.facts)),
      ].filter(Boolean);
      if (changes.length) {
        const values: Partial<Values> = { ...told?.values };
        for (const name of byOthers) values[name] = held[name];
        return {
          ask: CHANGED(changes.join(' و ')),
          told: { values, facts: { seen: shownFacts, held: heldFacts } },
        };
      }
      return {
        send: () => send({ ...held, ...typed }, input, row),
        hasTrace: open.some((name) => isFrom(sent, name)),
      };
    },
  });

type Creation<Input, Row, Result> = Naming<Input> & {
  /** The list that it is added to, or the part of that list in which it will stand. */
  read: (input: Input) => Promise<readonly Row[]>;
  idOf: (row: Row) => string;
  /** Whether a row is what the input describes, by all that the row shows of it. */
  isOf: (row: Row, input: Input) => boolean;
  /**
   * What is sent, but doesn't appear in the row. If the user changes it after a lost try, the row of that try doesn't
   * count as what they want.
   */
  unlisted?: (input: Input) => unknown;
  /**
   * Whether a lost try made the row, by what is unique in it: a colleague may have changed the rest. Left out, `isOf`
   * decides.
   */
  isMadeBy?: (row: Row, sent: Input) => boolean;
  send: (input: Input) => Promise<Result>;
  found?: (row: Row, input: Input) => Result;
  /**
   * Whether the user has seen a row. If a colleague has added the very same and the user hasn't seen it, they are
   * asked.
   */
  isKnown?: (row: Row, input: Input) => boolean;
  /**
   * A lost try has made the row, and its user has typed on since: this updates the row. Left out, they are told of it.
   */
  updateRow?: (row: Row, input: Input, sent: Input, opening: Opening) => Promise<Result>;
};

/**
 * Makes or adds something. Pressing again in the same opening after a lost try makes a second one only if the user was
 * asked.
 */
export const creation = <Input, Row, Result = WriteResult<Partial<Row>>>({
  idOf,
  isOf,
  isMadeBy = isOf,
  unlisted = () => null,
  send,
  found = (row) => ({ data: row, hadMessage: false }) as Result,
  isKnown = () => true,
  updateRow,
  ...rest
}: Creation<Input, Row, Result>): Write<Input, Result> =>
  defineWrite<Input, readonly Row[], Result>({
    kind: 'creation',
    ...rest,
    sendUnread: send,
    isOncePerOpening: true,
    judge(rows, input, past) {
      const { lost } = past;
      const idsBefore = new Set(lost?.before?.map(idOf));
      const idsTold = new Set(past.told?.map(idOf));
      const isFromLost = (row: Row) => !!lost?.sent.some((sent) => isMadeBy(row, sent));
      // The rows that a lost try may have made: all new ones. If the service refused to say what was there before,
      // those that look like one.
      const added = lost
        ? rows.filter((row) => !idsBefore.has(idOf(row)) && (lost.before || isFromLost(row)))
        : [];
      const isOwnForm = !!lost?.before && lost.opening === past.opening;
      const same = added.find((row) => isOf(row, input));
      const wasSent = (row: Row) =>
        lost?.sent.some((sent) => isOf(row, sent) && isSame(unlisted(sent), unlisted(input)));
      if (same && isOwnForm && wasSent(same)) return { found: found(same, input) };

      const untold = added.filter((row) => !idsTold.has(idOf(row)));
      const made = lost?.before && untold.find(isFromLost);
      if (!made) {
        if (untold.length) return { ask: MAYBE_MADE };
        const isUnseen = (row: Row) => !isKnown(row, input) && !idsTold.has(idOf(row));
        if (rows.some((row) => isOf(row, input) && isUnseen(row))) return { ask: THERE };
        return { send: () => send(input), isAnother: !lost || added.length > 0 };
      }
      const sent = lost?.sent.find((one) => isMadeBy(made, one));
      if (isOwnForm && updateRow && sent) return { send: () => updateRow(made, input, sent, past.opening) };
      return { ask: MADE_BEFORE };
    },
  });

type Setting<Input, Result> = {
  send: (input: Input) => Promise<Result>;
  /** Whether the service holds the new value: asked only after a lost answer. */
  isHeld: (input: Input) => Promise<boolean>;
  found?: (input: Input) => Result;
};

/**
 * Changes what only this user can change, and what may be written any number of times: nothing is read before it is
 * sent.
 */
export const setting =
  <Input, Result = WriteResult>({
    send,
    isHeld,
    found = nothingSaid,
  }: Setting<Input, Result>): Write<Input, Result> =>
  async (input) => {
    try {
      return await send(input);
    } catch (error) {
      if (!isLost(error)) throw error;
      return findLost(error, async () => ((await isHeld(input)) ? { found: found(input) } : undefined));
    }
  };
