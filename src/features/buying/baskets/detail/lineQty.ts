import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useDebouncedQty } from '@/core/writes/debouncedQty';
import { isLost, markShown } from '@/core/writes/failures';
import { whenReachable } from '@/core/writes/reachable';
import { whenKnown } from '@/core/writes/write';
import { snapOrderQty } from '../../quantity/orderUnits';
import { readLine } from '../itemWrites';
import type { BasketLine } from '../records';
import { NOT_STORED, useUpdateLineQty } from '../useItemWrites';

export const CHANGE_FAILED = 'تغییر ثبت نشد؛ دوباره تلاش کنید.';

/** The name of a line in the queue of the basket's writes. */
export const writeKeyOf = (line: BasketLine) => line.msbiId || line.orderDetailId;

/** The quantity of a basket line as it is edited; written in whole order units when the edits pause. */
export function useLineQty(orderHeaderId: string, line: BasketLine) {
  const { mutateAsync, isError } = useUpdateLineQty();
  const [error, setError] = useState<string | null>(null);
  const { orderDetailId, partNumber, itemDesc } = line;
  const itemId = writeKeyOf(line);

  const commit = async (typed: number, seen: number) => {
    const qty = snapOrderQty(typed, line);
    // After a failure the line may hold what was sent, whatever it shows.
    if (qty === seen && !isError) return 'unchanged';
    setError(null);
    const edit = { orderHeaderId, itemId, orderDetailId, partNumber, itemName: itemDesc };
    const change = { ...edit, seen: { qty: seen }, typed: { qty } };
    try {
      await mutateAsync(change);
      return { written: qty };
    } catch (failure) {
      const text = failureText(failure, CHANGE_FAILED);
      setError(text);
      void whenKnown(failure)?.then(async () => {
        const isStored = await holds(edit, qty);
        // What was typed since has taken its place.
        setError((now) => (now !== text ? now : isStored ? null : NOT_STORED(change)));
      });
      throw failure;
    }
  };

  const [qty, setQty, dropQty, isUnsaved] = useDebouncedQty(line.qty ?? 0, commit, {
    line: { recordId: orderHeaderId, lineId: itemId },
  });
  return { qty, setQty, dropQty, isUnsaved, error, setError };
}

/** Whether the service holds that quantity; waits until it tells. */
async function holds(edit: Parameters<typeof readLine>[0], qty: number): Promise<boolean> {
  try {
    return (await readLine(edit))?.qty === qty;
  } catch (error) {
    markShown(error);
    if (!isLost(error)) return false;
    await whenReachable();
    return holds(edit, qty);
  }
}
