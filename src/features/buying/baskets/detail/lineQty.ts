import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useDebouncedQty } from '@/core/writes/debouncedQty';
import { snapOrderQty } from '../../quantity/orderUnits';
import type { BasketLine } from '../records';
import { useOutcomeTeller, useUpdateLineQty } from '../useItemWrites';

export const CHANGE_FAILED = 'تغییر ثبت نشد؛ دوباره تلاش کنید.';

/** The name of a line in the queue of the basket's writes. */
export const writeKeyOf = (line: BasketLine) => line.msbiId || line.orderDetailId;

/** The quantity of a basket line as it is edited; written in whole order units when the edits pause. */
export function useLineQty(orderHeaderId: string, line: BasketLine) {
  const { mutateAsync, isError } = useUpdateLineQty();
  const [error, setError] = useState<string | null>(null);
  const tellOutcome = useOutcomeTeller();
  const { orderDetailId, partNumber, itemDesc } = line;
  const itemId = writeKeyOf(line);

  const showFailure = (failure: unknown) => {
    const text = failureText(failure, CHANGE_FAILED);
    setError(text);
    // What was typed since has taken its place.
    tellOutcome(failure, (outcome) => setError((now) => (now === text ? outcome : now)));
  };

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
        itemName: itemDesc,
        seen: { qty: seen },
        typed: { qty },
      });
      // An earlier one may have failed meanwhile.
      setError(null);
      return { written: qty };
    } catch (failure) {
      showFailure(failure);
      throw failure;
    }
  };

  const [qty, setQty, dropQty, isUnsaved] = useDebouncedQty(line.qty ?? 0, commit, {
    line: { recordId: orderHeaderId, lineId: itemId },
  });
  return { qty, setQty, dropQty, isUnsaved, error, clearError: () => setError(null), showFailure };
}
