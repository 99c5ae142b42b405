import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useDebouncedQty } from '@/core/writes/debouncedQty';
import { whenReachable } from '@/core/writes/reachable';
import { isUnknown } from '@/core/writes/write';
import { snapOrderQty } from '../../quantity/orderUnits';
import type { BasketLine } from '../records';
import { useUpdateLineQty } from '../useItemWrites';

export const CHANGE_FAILED = 'تغییر ثبت نشد؛ دوباره تلاش کنید.';

/** The name of a line in the queue of the basket's writes. */
export const writeKeyOf = (line: BasketLine) => line.msbiId || line.orderDetailId;

/** The quantity of a basket line as it is edited; written in whole order units when the edits pause. */
export function useLineQty(orderHeaderId: string, line: BasketLine) {
  const { mutateAsync, isError } = useUpdateLineQty();
  const [error, setError] = useState<string | null>(null);
  const { orderDetailId, partNumber } = line;
  const itemId = writeKeyOf(line);

  const commit = async (typed: number, seen: number) => {
    const qty = snapOrderQty(typed, line);
    // After a failure the line may hold what was sent, whatever it shows.
    if (qty === seen && !isError) return 'unchanged';
    setError(null);
    try {
      await mutateAsync({
        orderHeaderId,
        itemId,
        orderDetailId,
        partNumber,
        seen: { qty: seen },
        typed: { qty },
      });
      return { written: qty };
    } catch (failure) {
      const text = failureText(failure, CHANGE_FAILED);
      setError(text);
      // Then the line is read again, and it is known.
      if (isUnknown(failure)) void whenReachable().then(() => setError((now) => (now === text ? null : now)));
      throw failure;
    }
  };

  const [qty, setQty, dropQty] = useDebouncedQty(line.qty ?? 0, commit, {
    line: { recordId: orderHeaderId, lineId: itemId },
  });
  return { qty, setQty, dropQty, error, setError };
}
