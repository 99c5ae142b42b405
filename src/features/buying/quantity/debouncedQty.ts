import { useEffect, useRef, useState } from 'react';
import { lineWritesOf } from './lineWrites';

const WAIT_MS = 700;

/** The basket and the item (`marketSourceBaseItemId`) that a quantity belongs to. */
export type LineOfBasket = { orderHeaderId: string; itemId: string };

type Edit = {
  qty: number;
  /** The stored quantity that was seen when the edit was made. */
  from: number;
  /** Still to be written, or on its way. */
  isOpen: boolean;
};

type Waiting = { edit: Edit; timer: ReturnType<typeof setTimeout>; withdraw: (() => void) | undefined };

/** Lets the caches of the server's state reach the screen first. */
const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

/**
 * Shows a quantity as it is edited and writes the last value when the edits pause, or when the holder leaves the
 * screen. The edited quantity gives way to the stored one when `commit` fails or gives "unchanged", and when the
 * stored quantity changes after the write. With `line` the basket's `flush()` writes a waiting edit at once.
 */
export function useDebouncedQty(
  stored: number,
  commit: (qty: number) => unknown,
  { line, delay = WAIT_MS }: { line?: LineOfBasket; delay?: number } = {},
): [qty: number, change: (qty: number) => void] {
  const [edit, setEdit] = useState<Edit | null>(null);
  const waiting = useRef<Waiting | null>(null);
  const latestCommit = useRef(commit);

  useEffect(() => {
    latestCommit.current = commit;
  });

  const isOutdated = edit !== null && !edit.isOpen && edit.from !== stored;
  if (isOutdated) setEdit(null);

  const [commitWaiting] = useState(() => async () => {
    const due = waiting.current;
    if (!due) return;
    waiting.current = null;
    clearTimeout(due.timer);
    due.withdraw?.();
    let stands = true;
    try {
      stands = (await latestCommit.current(due.edit.qty)) !== 'unchanged';
    } catch {
      // Whoever writes reports the failure.
      stands = false;
    }
    await nextTask();
    setEdit((current) => {
      if (current !== due.edit) return current;
      return stands ? { ...current, isOpen: false } : null;
    });
  });

  useEffect(() => () => void commitWaiting(), [commitWaiting]);

  const change = (qty: number) => {
    const next = { qty, from: stored, isOpen: true };
    setEdit(next);
    const before = waiting.current;
    if (before) clearTimeout(before.timer);
    before?.withdraw?.();
    waiting.current = {
      edit: next,
      timer: setTimeout(commitWaiting, delay),
      withdraw: line && lineWritesOf(line.orderHeaderId).hold(line.itemId, commitWaiting),
    };
  };

  return [edit && !isOutdated ? edit.qty : stored, change];
}
