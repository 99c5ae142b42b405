import { useEffect, useRef, useState } from 'react';
import { lineWritesOf } from './lineWrites';

const WAIT_MS = 700;

/** The basket and the item (`marketSourceBaseItemId`) that a quantity belongs to. */
export type LineOfBasket = { orderHeaderId: string; itemId: string };

type Edit = {
  qty: number;
  /** Set once the edit was written: the stored quantity that it was to replace. */
  replaced?: number;
};

type Waiting = { edit: Edit; timer: ReturnType<typeof setTimeout>; withdraw: (() => void) | undefined };

/** Lets the caches of the server's state reach the screen first. */
export const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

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
  const latest = useRef({ commit, stored });

  useEffect(() => {
    latest.current = { commit, stored };
  });

  const isOutdated = edit?.replaced !== undefined && edit.replaced !== stored;
  if (isOutdated) setEdit(null);

  const [commitWaiting] = useState(() => async () => {
    const due = waiting.current;
    if (!due) return;
    waiting.current = null;
    clearTimeout(due.timer);
    due.withdraw?.();
    const { commit: write, stored: replaced } = latest.current;
    let stands = true;
    try {
      stands = (await write(due.edit.qty)) !== 'unchanged';
    } catch {
      // Whoever writes reports the failure.
      stands = false;
    }
    await nextTask();
    setEdit((current) => {
      if (current !== due.edit) return current;
      return stands ? { ...current, replaced } : null;
    });
  });

  useEffect(() => () => void commitWaiting(), [commitWaiting]);

  const change = (qty: number) => {
    const next = { qty };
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
