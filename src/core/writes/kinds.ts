import { defineWrite } from './defineWrite';
import { changesIn, changeText, type Facts, type InWords, knownFacts, plainText, type Told } from './facts';
import { isLost } from './failures';
import { replacingFields, settleFields } from './fields';
import type { RecordName } from './late';
import { isAlike, isSame } from './same';
import { type Form, findLost, type Write } from './write';
import type { WriteResult } from './writeTo';

type Naming<Input> = {
  /** Names the record, or the list that something is added to, as no other write does: `['cheque', chequeId]`. */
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
const OTHERWISE = (changes: string) =>
  `در این فاصله ${changes} تغییر کرده است؛ کاری انجام نشد. اگر با این حال ادامه می‌دهید، دوباره بزنید.`;

const nothingSaid = <Result>() => ({ data: null, hadMessage: false }) as Result;

// Steps

type Agreement<Input, Now> = {
  /** What the user was shown when they were asked, as it stood when the sheet was opened. */
  seen: (input: Input) => Facts;
  /** The same as it stands now. */
  facts: (now: Now, input: Input) => Facts;
};

/** What the service held before them, if it told, and what each of them said. */
type LostTries<Input, Now> = { before: Now | undefined; sent: readonly Input[] };

type Step<Input, Now, Result> = Naming<Input> &
  Partial<Agreement<Input, Now>> & {
    /** For one that takes other inputs than the other steps of its record. */
    kind?: string;
    /** A step that leads nowhere by itself, as opening a page: it is taken as often as it is asked for. */
    isHarmless?: boolean;
    read: (input: Input) => Promise<Now>;
    /**
     * Whether the record stands where this very step leads, with all that the step writes. `lost`: earlier tries of it
     * whose answers were lost, for what can't be seen in the record or somebody else may have done otherwise.
     */
    isDone: (now: Now, input: Input, lost: LostTries<Input, Now> | undefined) => boolean;
    /** Whether the step can still be taken from where it stands. */
    isSeen: (now: Now, input: Input) => boolean;
    /** Where it stands instead, in words. */
    moved?: (now: Now, input: Input) => string;
    send: (input: Input, now: Now) => Promise<Result>;
    /** For one that overrules nobody: how it is sent where the service refuses to tell what it holds. */
    sendUnread?: (input: Input) => Promise<Result>;
    /** What the write gives when it was done before. */
    found?: (now: Now, input: Input) => Result;
  };

const noFacts = (): Facts => ({});

function judgedStep<Input, Now, Result>({
  isDone,
  isSeen,
  seen = noFacts,
  facts = noFacts,
  moved = () => MOVED,
  isHarmless = false,
  send,
  found = nothingSaid,
  ...naming
}: Step<Input, Now, Result> & { takesParts?: boolean }): Write<Input, Result> {
  type Lost = LostTries<Input, Now> | undefined;
  const wasDone = (input: Input, lost: Lost) =>
    lost?.before !== undefined && isDone(lost.before, input, lost);
  /** A first press sends: where the step can still be taken, only a lost try can have led to what is there. */
  const isTaken = (now: Now, input: Input, lost: Lost) =>
    isDone(now, input, lost) && (!isSeen(now, input) || (!!lost && !wasDone(input, lost)));
  return defineWrite<Input, Now, Result, Told>({
    kind: 'step',
    ...naming,
    isHarmless,
    isBeyond(now, input, lost) {
      if (isTaken(now, input, lost) || !isSeen(now, input)) return false;
      // Steps that can be taken from anywhere tell by their facts where they start.
      const isShown = !changesIn(facts(now, input), seen(input));
      const hasArrived = lost.sent.some((sent) => isTaken(now, sent, lost));
      return (hasArrived && isShown) || !lost.sent.some((sent) => isSeen(now, sent));
    },
    judge(now, input, { told, lost }) {
      const held = facts(now, input);
      const shown = seen(input);
      const changes = changesIn(held, knownFacts(shown, told));
      if (isTaken(now, input, lost)) {
        return changes ? { refuse: moved(now, input) } : { found: found(now, input) };
      }
      if (lost?.sent.some((sent) => isTaken(now, sent, lost))) return { refuse: DONE_BEFORE };
      if (!isSeen(now, input)) return { refuse: moved(now, input) };
      return changes
        ? { ask: OTHERWISE(changes), told: { seen: shown, held } }
        : { send: () => send(input, now), showsLost: false };
    },
  });
}

/**
 * Moves a record on: a change of state, a handing over, a confirmation, a sending. Whoever presses agrees to what the
 * screen shows: what was typed is stored first, and where something else has changed they are asked.
 */
export function step<Input, Now, Result = WriteResult>(
  definition: Step<Input, Now, Result>,
): Write<Input, Result> {
  const write = judgedStep(definition);
  return async (input, form) => {
    await settleFields(definition.record(input));
    return write(input, form);
  };
}

type Removal<Input, Row, Result> = Pick<Step<Input, Row | null | undefined, Result>, 'record' | 'found'> &
  Partial<Agreement<Input, Row>> & {
    /** It has no id of its own: what stands there after a cut may be somebody else's. */
    isPlace?: boolean;
    /** The record, while there is one. */
    read: (input: Input) => Promise<Row | null | undefined>;
    send: (input: Input, row: Row) => Promise<Result>;
  };

/** What still waits to be written to the record goes with it. */
export function removal<Input, Row, Result = WriteResult>({
  facts = noFacts,
  send,
  isPlace = false,
  ...rest
}: Removal<Input, Row, Result>): Write<Input, Result> {
  const write = judgedStep<Input, Row | null | undefined, Result>({
    ...rest,
    kind: 'removal',
    isHarmless: !isPlace,
    takesParts: true,
    isDone: (row) => !row,
    isSeen: (row) => !!row,
    facts: (row, input) => (row ? facts(row, input) : {}),
    send: (input, row) => send(input, row as Row),
  });
  return (input, form) => replacingFields(rest.record(input), () => write(input, form), isPlace);
}

// Forms

/**
 * What a form over a record sends. `seen`: all that it showed when it was opened. `typed`: the fields that its user has
 * changed since, one whose first value was typed back among them; `useEdit` keeps them.
 */
export type Edit<Values> = { seen: Values; typed: Partial<Values> };

/**
 * For a form that is sent as a whole and has made its record before: what was typed since. `touched`: what counts as typed
 * though it is the same.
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
    read: (input: Input) => Promise<Row | null | undefined>;
    /** The record as the form shows it. */
    valuesOf: (row: Row, input: Input) => Values;
    /** `values`: what the user changed, and of all else what the service holds now. */
    send: (values: Values, input: Input, row: Row) => Promise<Result>;
    /** Saving moves the record on besides: it is sent with nothing changed too. */
    movesOn?: boolean;
    /** `isUnchanged`: what was typed has been taken back again. */
    found?: (row: Row, input: Input, isUnchanged: boolean) => Result;
  };

/**
 * Changes what the user has changed, and nothing else. Where somebody else has given the same field another value, or
 * changed what the form shows besides its fields (`facts`), the user is told it and decides.
 */
export const change = <Input extends Edit<Values>, Values extends object, Row, Result = WriteResult>({
  valuesOf,
  names,
  textOf = plainText,
  seen: shown = noFacts,
  facts = noFacts,
  send,
  movesOn = false,
  found = (_row, _input, isUnchanged) => ({ ...nothingSaid<WriteResult>(), isUnchanged }) as Result,
  ...naming
}: Change<Input, Values, Row, Result>): Write<Input, Result> =>
  defineWrite<Input, Row | null | undefined, Result, { values: Partial<Values>; facts: Told }>({
    kind: 'change',
    ...naming,
    judge(row, input, { lost, own, told }) {
      if (!row) return { refuse: GONE };
      const { seen, typed } = input;
      const held = valuesOf(row, input);
      // After a lost answer: the service may have stored it in other letter forms.
      const isStored = lost ? isAlike : isSame;
      const touched = Object.keys(typed) as (keyof Values)[];
      const open = touched.filter((name) => !isStored(held[name], typed[name]));
      // With nothing typed, what is there doesn't tell whether a lost try has arrived.
      if (!open.length && (!movesOn || (lost && touched.length))) {
        const isUnchanged = !lost && touched.every((name) => isSame(typed[name], seen[name]));
        return { found: found(row, input, isUnchanged) };
      }

      const sent = lost?.sent ?? [];
      /** Whether what is held was typed here. It may be stored in another form. */
      const isFrom = (tries: readonly Input[], name: keyof Values) =>
        tries.some((one) => name in one.typed && isAlike(valuesOf(row, one)[name], one.typed[name]));
      const known = { ...seen, ...told?.values };
      const ours = own ? [...sent, own] : sent;
      const byOthers = open.filter((name) => !isAlike(held[name], known[name]) && !isFrom(ours, name));
      const shownFacts = shown(input);
      const heldFacts = facts(row, input);
      const changes = [
        ...byOthers.map((name) => changeText(names[name] ?? '', textOf(name, held, row))),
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
        showsLost: open.some((name) => isFrom(sent, name)),
      };
    },
  });

type Creation<Input, Row, Result> = Naming<Input> & {
  /** The list that it is added to, or the part of it in which it will stand. */
  read: (input: Input) => Promise<readonly Row[]>;
  idOf: (row: Row) => string;
  /** Whether a row is what was sent: all that the service keeps of it, and whose it is where the row tells. */
  isOf: (row: Row, input: Input) => boolean;
  /** What the service keeps of it without showing it in the row: the user is told that a correction of it came too late. */
  unlisted?: (input: Input) => unknown;
  /** Whether a row was made by that try, though others may have changed it since: by what is unique in it. */
  isMadeBy?: (row: Row, sent: Input) => boolean;
  send: (input: Input) => Promise<Result>;
  found?: (row: Row, input: Input) => Result;
  /** Whether the user has seen a row. Where somebody else has added the very same unseen, they are asked first. */
  isKnown?: (row: Row, input: Input) => boolean;
  /**
   * Gives the row of an earlier try what was typed since it was `sent`; others may have changed the rest. Without it the
   * user is told of that row.
   */
  correct?: (row: Row, input: Input, sent: Input, form: Form) => Promise<Result>;
};

/** Makes or adds something, and only once. */
export const creation = <Input, Row, Result = WriteResult<Partial<Row>>>({
  idOf,
  isOf,
  isMadeBy = isOf,
  unlisted = () => null,
  send,
  found = (row) => ({ data: row, hadMessage: false }) as Result,
  isKnown = () => true,
  correct,
  ...naming
}: Creation<Input, Row, Result>): Write<Input, Result> =>
  defineWrite<Input, readonly Row[], Result>({
    kind: 'creation',
    ...naming,
    sendUnread: send,
    judge(rows, input, past) {
      const { lost } = past;
      const known = new Set(lost?.before?.map(idOf));
      const told = new Set(past.told?.map(idOf));
      const isSent = (row: Row) => !!lost?.sent.some((sent) => isMadeBy(row, sent));
      // Where nobody told what was there before, it may be one of those that look like it.
      const added = lost ? rows.filter((row) => !known.has(idOf(row)) && (lost.before || isSent(row))) : [];
      const isOwnForm = !!lost?.before && lost.form === past.form;
      const same = added.find((row) => isOf(row, input));
      const wasSent = (row: Row) =>
        lost?.sent.some((sent) => isOf(row, sent) && isSame(unlisted(sent), unlisted(input)));
      if (same && isOwnForm && wasSent(same)) return { found: found(same, input) };
      const unread = added.filter((row) => !told.has(idOf(row)));
      const earlier = lost?.before && unread.find(isSent);
      if (!earlier && unread.length) return { ask: MAYBE_MADE };
      const isThere = rows.some((row) => isOf(row, input) && !isKnown(row, input) && !told.has(idOf(row)));
      if (!earlier && isThere) return { ask: THERE };
      if (!earlier) return { send: () => send(input), isAnother: !lost || added.length > 0 };
      const sent = lost?.sent.find((one) => isMadeBy(earlier, one));
      if (isOwnForm && correct && sent) return { send: () => correct(earlier, input, sent, past.form) };
      return { ask: MADE_BEFORE };
    },
  });

type Setting<Input, Result> = {
  send: (input: Input) => Promise<Result>;
  /** Whether the service holds what was asked for. */
  isHeld: (input: Input) => Promise<boolean>;
  found?: (input: Input) => Result;
};

/**
 * For what only this user changes, and what may be written any number of times: nothing is read unless an answer was
 * lost.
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
