import { useMutation } from '@tanstack/react-query';
import { useLayoutEffect, useRef, useState } from 'react';
import { lineWritesOf } from '@/core/lineWrites';
import { writeOnce } from '@/core/lostAnswers';
import { updateItemQty } from './api';
import type { RequisitionDetail } from './records';

/** Writes the quantity of a requisition's line. One whose answer was lost is looked for among the lines. */
export async function writeItemQty(
  lineId: string,
  qty: number,
  fetchLines: () => Promise<readonly RequisitionDetail[]>,
): Promise<number> {
  let accepted = qty;
  const write = updateItemQty(lineId, qty).then((stored) => {
    accepted = stored;
  });
  await writeOnce(write, async () =>
    (await fetchLines()).some((line) => line.requisitionDetailId === lineId && line.qty === qty),
  );
  return accepted;
}

type LineQuantities = {
  /** Names the queue of the screen's writes: a requisition or a group of them. */
  queue: string;
  /** Writes a quantity and gives what the server has accepted of it. */
  write: (lineId: string, qty: number) => Promise<number>;
  /** Shows the accepted quantity. */
  onAccepted: (lineId: string, qty: number) => void;
  /** Less was accepted than asked. */
  onCapped?: (accepted: number, asked: number) => void;
};

/**
 * The quantities of the lines of one screen. Those of one line are written one after another; `flush` writes what is
 * typed or waits, and fails when one of these writes did: nothing may be accepted before.
 */
export function useLineQuantities({ queue, write, onAccepted, onCapped }: LineQuantities) {
  const writes = lineWritesOf(queue);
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
    commit: (lineId: string, qty: number): Promise<number> => {
      setBusyIds((ids) => [...ids, lineId]);
      return writes
        .write(lineId, () => write(lineId, qty))
        .then((accepted) => {
          onAccepted(lineId, accepted);
          if (accepted < qty) onCapped?.(accepted, qty);
          return accepted;
        })
        .catch((error) => {
          failures.current += 1;
          throw error;
        })
        .finally(() => setBusyIds((ids) => ids.filter((_, index) => index !== ids.indexOf(lineId))));
    },
  };
}

/** Nothing happens to a document before all that was counted is stored. */
export function useOnceWritten({ flush }: { flush: () => Promise<void> }) {
  const { isPending, mutate } = useMutation({
    mutationFn: async (next: () => unknown) => {
      await flush();
      next();
    },
  });
  return { isWaiting: isPending, onceWritten: (next: () => unknown) => mutate(next) };
}
