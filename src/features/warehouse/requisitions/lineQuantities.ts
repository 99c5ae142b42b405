import { useLayoutEffect, useRef, useState } from 'react';
import { useWrite } from '@/core/writes/useWrite';
import { isCut, whenKnown } from '@/core/writes/write';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { showToast } from '@/design/feedback/toast';

/** The press that ends the typing may ask for what comes next: by then the refusal must not be over. */
const ONE_PRESS_MS = 300;
const NOT_WHOLE = 'تعداد باید عدد صحیح باشد؛ چیزی ثبت نشد.';

type LineQuantities = {
  /** Names the queue of the screen's writes: a requisition or a group of them. */
  queue: string;
  /** Writes a quantity over the one that the user saw, and gives what the server has accepted of it. */
  write: (lineId: string, qty: number, seen: number) => Promise<number>;
  /** Shows the accepted quantity. */
  onAccepted: (lineId: string, qty: number) => void;
  /** Less was accepted than asked. */
  onCapped?: (accepted: number, asked: number) => void;
  /** After a failure, and once it can be known what became of a write: unless whoever writes does it. */
  readAgain?: () => unknown;
};

/**
 * The quantities of the lines of one screen. Those of one line are written one after another; `flush` writes what is
 * typed or waits, and fails when one of these writes did: nothing may be accepted before.
 */
export function useLineQuantities({ queue, write, onAccepted, onCapped, readAgain }: LineQuantities) {
  const writes = writeQueueOf(queue);
  const [busyIds, setBusyIds] = useState<readonly string[]>([]);
  const failures = useRef(0);

  // Whoever leaves the screen drops the step that still waits. Layout effects end before the editors do.
  useLayoutEffect(() => () => writes.drop(), [writes]);

  return {
    isBusy: (lineId: string) => busyIds.includes(lineId),
    isWriting: busyIds.length > 0,
    async flush() {
      const earlier = failures.current;
      try {
        await writes.flush();
      } catch (error) {
        // One that failed before was told then, and its editor has shown the stored quantity since.
        if (failures.current > earlier) throw error;
      }
    },
    commit: (lineId: string, qty: number, seen: number): Promise<number> => {
      setBusyIds((ids) => [...ids, lineId]);
      return writes
        .write(lineId, async () => {
          if (Number.isSafeInteger(qty)) return write(lineId, qty, seen);
          await new Promise((resolve) => setTimeout(resolve, ONE_PRESS_MS));
          showToast(NOT_WHOLE, 'warning');
          throw new Error(NOT_WHOLE);
        })
        .then((accepted) => {
          onAccepted(lineId, accepted);
          if (accepted < qty) onCapped?.(accepted, qty);
          return accepted;
        })
        .catch((error) => {
          failures.current += 1;
          void whenKnown(error)?.then(readAgain);
          if (!isCut(error)) readAgain?.();
          throw error;
        })
        .finally(() => setBusyIds((ids) => ids.filter((_, index) => index !== ids.indexOf(lineId))));
    },
  };
}

/** Nothing happens to a document before all that was counted is stored. */
export function useOnceWritten({ flush }: { flush: () => Promise<void> }) {
  const { isPending, mutate } = useWrite(
    async (next: () => unknown) => {
      await flush();
      next();
    },
    { outdates: [] },
  );
  return { isWaiting: isPending, onceWritten: (next: () => unknown) => mutate(next) };
}
