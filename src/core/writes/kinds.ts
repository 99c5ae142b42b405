import { toPersianDigits } from '../text/digits';
import { isLost } from './failures';
import { isAlike, isSame } from './same';
import { defineWrite, type Form, findLost, type Write } from './write';
import type { WriteResult } from './writeTo';

type Naming<Input> = {
  /** Names the record, or the list that something is added to, as no other write does: `['cheque', chequeId]`. */
  record: (input: Input) => readonly unknown[];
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

const CHANGED_FIELD = (changes: string) =>
  `در این فاصله ${changes} تغییر کرده است و همان ماند. اگر چیز دیگری می‌خواهید، دوباره وارد کنید.`;

const nothingSaid = <Result>() => ({ data: null, hadMessage: false }) as Result;

type Step<Input, Now, Result> = Naming<Input> & {
  /** A step that leads nowhere by itself, as opening a page: it is taken as often as it is asked for. */
  isHarmless?: boolean;
  read: (input: Input) => Promise<Now>;
  /**
   * Whether the record stands where this very step leads, with all that the step writes. `agreed`: what the user was
   * told since the sheet was opened, and has agreed to by pressing again.
   */
  isDone: (now: Now, input: Input, agreed: Now | undefined) => boolean;
  /** Whether it still stands where the user saw it when they were asked. */
  isSeen: (now: Now, input: Input) => boolean;
  /** What is different from what the user was shown and agrees to, in words: they are asked again. */
  differs?: (now: Now, input: Input) => string | null | undefined | false;
  /** Where it stands instead, in words. */
  moved?: (now: Now, input: Input) => string;
  send: (input: Input, now: Now) => Promise<Result>;
  /** What the write gives when it was done before. */
  found?: (now: Now, input: Input) => Result;
};

/** Moves a record on: a change of state, a handing over, a confirmation, a sending, a deletion. */
export const step = <Input, Now, Result = WriteResult>({
  isDone,
  isSeen,
  differs,
  moved = () => MOVED,
  isHarmless = false,
  send,
  found = nothingSaid,
  ...naming
}: Step<Input, Now, Result>): Write<Input, Result> =>
  defineWrite<Input, Now, Result>({
    kind: 'step',
    ...naming,
    asksAfterCut: !isHarmless,
    judge(now, input, { told, lost }) {
      if (isDone(now, input, told)) return { found: found(now, input) };
      if (lost?.sent.some((sent) => isDone(now, sent, told))) return { refuse: DONE_BEFORE };
      if (!isSeen(now, input)) return { refuse: moved(now, input) };
      const difference = differs?.(now, input);
      if (difference && !isSame(told, now)) return { ask: difference };
      return { send: () => send(input, now), isSafeTwice: isHarmless, showsLost: false };
    },
  });

type Removal<Input, Row, Result> = Pick<Step<Input, Row | null | undefined, Result>, 'record' | 'found'> & {
  /** It has no id of its own: what stands there after a cut may be somebody else's. */
  isPlace?: boolean;
  /** The record, while there is one. */
  read: (input: Input) => Promise<Row | null | undefined>;
  /** What is different from what the user saw, as for a step. */
  differs?: (row: Row, input: Input) => string | null | undefined | false;
  send: (input: Input, row: Row) => Promise<Result>;
};

export const removal = <Input, Row, Result = WriteResult>({
  differs,
  send,
  isPlace = false,
  ...rest
}: Removal<Input, Row, Result>): Write<Input, Result> =>
  step<Input, Row | null | undefined, Result>({
    ...rest,
    isHarmless: !isPlace,
    isDone: (row) => !row,
    isSeen: () => true,
    differs: (row, input) => row && differs?.(row, input),
    send: (input, row) => send(input, row as Row),
  });

/** A form over a record: what it showed when it was opened, and what it shows now. */
export type Edit<Values> = { seen: Values; typed: Values };

type Change<Input, Values, Row, Result> = Naming<Input> & {
  read: (input: Input) => Promise<Row | null | undefined>;
  /** The record as the form shows it. */
  valuesOf: (row: Row, input: Input) => Values;
  /** What the fields are called on the screen. */
  names: Partial<Record<keyof Values, string>>;
  /** A value in words, where it isn't one by itself. */
  textOf?: (name: keyof Values, values: Values, row: Row) => string | null | undefined;
  /** For a field that is written by itself as it is left: it goes back to what the service holds. */
  isOneField?: boolean;
  /** `values`: what the user changed, and of all else what the service holds now. */
  send: (values: Values, input: Input, row: Row) => Promise<Result>;
  found?: (row: Row, input: Input) => Result;
};

/**
 * Changes what the user has changed, and nothing else. Where somebody else has given the same field another value, the
 * user is told it and decides.
 */
export const change = <Input extends Edit<Values>, Values extends object, Row, Result = WriteResult>({
  read,
  record,
  valuesOf,
  names,
  textOf = (name, values) => toPersianDigits(String(values[name] ?? '')),
  isOneField = false,
  send,
  found = nothingSaid,
}: Change<Input, Values, Row, Result>): Write<Input, Result> =>
  defineWrite<Input, Row | null | undefined, Result>({
    kind: 'change',
    record,
    read,
    asksAfterCut: !isOneField,
    waitsForLate: isOneField,
    judge(row, input, { lost, own, kept, told, form }) {
      if (!row) return { refuse: GONE };
      const { seen, typed } = input;
      const held = valuesOf(row, input);
      // Back to its first value after a try that may have arrived, a field has been changed too.
      const before = [seen, ...(lost?.form === form ? lost.sent.map((sent) => sent.typed) : [])];
      const touched = (Object.keys(typed) as (keyof Values)[]).filter((name) =>
        before.some((values) => !isSame(typed[name], values[name])),
      );
      // The service may have stored it in other letter forms.
      const isStored = lost ? isAlike : isSame;
      const open = touched.filter((name) => !isStored(held[name], typed[name]));
      if (!open.length) return { found: found(row, input) };

      const known = [
        seen,
        told && valuesOf(told, input),
        kept && valuesOf(kept, input),
        // A try that never arrived has left what was there before.
        lost?.before && valuesOf(lost.before, input),
      ];
      /** Whether it holds what was sent then. A value may be typed in one form and stored in another. */
      const holds = (name: keyof Values, sent: Input) => isAlike(valuesOf(row, sent)[name], sent.typed[name]);
      /** A screen may still show what stood there before the last write of its own, or what was typed since. */
      const isOwn = (name: keyof Values) => !!own && holds(name, own);
      const byOthers = open.filter(
        (name) =>
          !isOwn(name) &&
          !lost?.sent.some((sent) => holds(name, sent)) &&
          !known.some((values) => values && isAlike(held[name], values[name])),
      );
      if (byOthers.length) {
        const changes = byOthers.map(
          (name) => `«${names[name] ?? ''}» به «${textOf(name, held, row) || '—'}»`,
        );
        return { ask: (isOneField ? CHANGED_FIELD : CHANGED)(changes.join(' و ')) };
      }
      const values = { ...held };
      for (const name of touched) values[name] = typed[name];
      const isShown = (sent: Input) =>
        touched.some((name) => !isSame(sent.typed[name], sent.seen[name]) && holds(name, sent));
      return {
        send: () => send(values, input, row),
        showsLost: !!lost?.sent.some(isShown),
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
    judge(rows, input, past) {
      const { lost } = past;
      const known = new Set(lost?.before.map(idOf));
      const added = lost ? rows.filter((row) => !known.has(idOf(row))) : [];
      const isOwnForm = lost?.form === past.form;
      const same = added.find((row) => isOf(row, input));
      const wasSent = lost?.sent.some((sent) => isSame(unlisted(sent), unlisted(input)));
      if (same && isOwnForm && wasSent) return { found: found(same, input) };
      const earlier = same ?? added.find((row) => lost?.sent.some((sent) => isMadeBy(row, sent)));
      if (!earlier && added.length && !past.told) return { ask: MAYBE_MADE };
      const isThere = rows.some((row) => isOf(row, input) && !isKnown(row, input));
      if (!earlier && isThere && !past.told) return { ask: THERE };
      if (!earlier) return { send: () => send(input), isAnother: !lost || !!past.told };
      const sent = lost?.sent.find((one) => isMadeBy(earlier, one));
      if (isOwnForm && correct && sent) return { send: () => correct(earlier, input, sent, past.form) };
      return past.told ? { send: () => send(input), isAnother: true } : { ask: MADE_BEFORE };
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
