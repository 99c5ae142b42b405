import { useEffect, useRef, useState } from 'react';
import { useHasLeft } from '../useHasLeft';
import { reportFailure } from './failures';
import { hasArrivedLate, isCut, WriteStopped, whenKnown } from './write';
import { nextTask, writeQueueOf } from './writeQueue';

const WAIT_MS = 700;
const READ_AGAIN_MS = 3_000;
/** A write that takes longer shows as one that isn't stored yet. */
const UNSAVED_MS = 1_500;
const NOT_STORED = 'آنچه وارد کرده بودید ثبت نشده است؛ دوباره وارد کنید.';

/** The place of a quantity's writes in the queue of its record. */
export type QueuedLine = { recordId: string; lineId: string };

type Edit<Value> = {
  value: Value;
  /** What stood there when the user began to change it. */
  seen: Value;
  /** Set once the edit was written: the stored value that it was to replace. */
  replaced?: Value;
};

type Waiting<Value> = {
  edit: Edit<Value>;
  timer: ReturnType<typeof setTimeout> | undefined;
  withdraw: (() => void) | undefined;
};

const writtenIn = <Value>(result: unknown) => (result as { written?: Value } | null | undefined)?.written;

/**
 * Shows a value as it is edited. The last edit is written by `commitWaiting`, after the delay that it was given, or
 * when the holder leaves the screen. It gives way to the stored value when `commit` fails or gives "unchanged", and
 * when the stored value changes after the write; a `commit` that gives `{ written }` has written that in its place.
 * `commit` learns besides what the user saw when they began: by now the stored value may be somebody else's.
 * With `line` the basket's `flush()` writes a waiting edit at once.
 * `drop` forgets what was not written yet. `isUnsaved`: a write takes long, or waits for an earlier one.
 */
export function useWaitingEdit<Value extends string | number>(
  stored: Value,
  commit: (value: Value, seen: Value) => unknown,
  line?: QueuedLine,
) {
  const [edit, setEdit] = useState<Edit<Value> | null>(null);
  const [isUnsaved, setUnsaved] = useState(false);
  const underway = useRef(0);
  const hasLeft = useHasLeft();
  /** How often it was edited. */
  const changes = useRef(0);
  const waiting = useRef<Waiting<Value> | null>(null);
  const latest = useRef({ commit, stored, edit });

  useEffect(() => {
    latest.current = { commit, stored, edit };
  });

  const isOutdated = edit?.replaced !== undefined && edit.replaced !== stored;
  if (isOutdated) setEdit(null);

  const takeWaiting = () => {
    const due = waiting.current;
    waiting.current = null;
    clearTimeout(due?.timer);
    due?.withdraw?.();
    return due;
  };

  const [commitWaiting] = useState(() => async () => {
    const due = takeWaiting();
    if (!due) return;
    const { commit: write, stored: replaced } = latest.current;
    let next: Edit<Value> | null = null;
    underway.current += 1;
    const slow = setTimeout(() => setUnsaved(true), UNSAVED_MS);
    try {
      const result = await write(due.edit.value, due.edit.seen);
      if (result !== 'unchanged')
        next = { ...due.edit, value: writtenIn(result) ?? due.edit.value, replaced };
    } catch (error) {
      // Whoever writes reports the failure. Without a connection the field shows what was typed, until it is read again;
      // otherwise what the service holds.
      const kept = isCut(error) ? { ...due.edit, replaced } : null;
      const typed = changes.current;
      next = kept;
      void whenKnown(error)?.then(() =>
        setTimeout(() => {
          // What was typed since goes its own way.
          if (changes.current !== typed) return;
          setEdit(null);
          // Off the screen nobody tells it what is stored by now.
          if (!hasLeft.current && !hasArrivedLate(error) && latest.current.stored === replaced)
            reportFailure(new WriteStopped(NOT_STORED));
        }, READ_AGAIN_MS),
      );
    }
    clearTimeout(slow);
    underway.current -= 1;
    if (!underway.current) setUnsaved(false);
    await nextTask();
    setEdit((current) => (current === due.edit ? next : current));
  });

  useEffect(() => () => void commitWaiting(), [commitWaiting]);

  const shown = edit && !isOutdated ? edit.value : stored;

  const drop = () => {
    takeWaiting();
    setEdit(null);
  };

  const change = (value: Value, delay?: number) => {
    const next = { value, seen: takeWaiting()?.edit.seen ?? shown };
    setEdit(next);
    changes.current += 1;
    waiting.current = {
      edit: next,
      timer: delay === undefined ? undefined : setTimeout(commitWaiting, delay),
      // What was typed is finished, however the screen is left; only steps are dropped with it.
      withdraw:
        line &&
        writeQueueOf(line.recordId).hold(line.lineId, commitWaiting, delay === undefined ? undefined : drop),
    };
  };

  return { value: shown, isUnsaved, change, commitWaiting, drop };
}

/** A quantity that is written when the edits pause. */
export function useDebouncedQty(
  stored: number,
  commit: (qty: number, seen: number) => unknown,
  { line, delay = WAIT_MS }: { line?: QueuedLine; delay?: number } = {},
): [qty: number, change: (qty: number) => void, drop: () => void, isUnsaved: boolean] {
  const { value, isUnsaved, change, drop } = useWaitingEdit(stored, commit, line);
  return [value, (qty) => change(qty, delay), drop, isUnsaved];
}
