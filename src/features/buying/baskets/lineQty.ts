import { type InfiniteData, type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { failureText } from '@/core/envelope';
import { basketKeys, type ShopId } from '../keys';
import { useDebouncedQty } from '../quantity/debouncedQty';
import { lineWritesOf } from '../quantity/lineWrites';
import { snapOrderQty } from '../quantity/orderUnits';
import { useShopId, useUpdateLineQty } from '../queries';
import type { BasketLine, BasketLinesPage } from '../records';

export const CHANGE_FAILED = 'تغییر ثبت نشد؛ دوباره تلاش کنید.';

/** The name of a line in the queue of the basket's writes. */
export const writeKeyOf = (line: BasketLine) => line.msbiId || line.orderDetailId;

/** The quantity as it was last read; undefined when a later write has made that doubtful. */
function storedQtyOf(client: QueryClient, shop: ShopId, orderHeaderId: string, orderDetailId: string) {
  const queryKey = [...basketKeys.all(shop), 'lines', orderHeaderId];
  for (const { state } of client.getQueryCache().findAll({ queryKey })) {
    if (state.isInvalidated) continue;
    const pages = (state.data as InfiniteData<BasketLinesPage> | undefined)?.pages ?? [];
    for (const { lines } of pages) {
      const line = lines.find((candidate) => candidate.orderDetailId === orderDetailId);
      if (line) return line.qty ?? 0;
    }
  }
  return undefined;
}

/** The quantity of a basket line as it is edited; written in whole order units when the edits pause. */
export function useLineQty(orderHeaderId: string, line: BasketLine) {
  const client = useQueryClient();
  const shop = useShopId();
  const { mutateAsync } = useUpdateLineQty();
  const [error, setError] = useState<string | null>(null);
  const { orderDetailId } = line;
  const itemId = writeKeyOf(line);

  const commit = (typed: number) => {
    const qty = snapOrderQty(typed, line);
    return lineWritesOf(orderHeaderId).write(itemId, async () => {
      // Asked only now: an earlier write of this line may just have changed it.
      if (qty === storedQtyOf(client, shop, orderHeaderId, orderDetailId)) return;
      setError(null);
      try {
        await mutateAsync({ orderDetailId, qty });
      } catch (failure) {
        setError(failureText(failure, CHANGE_FAILED));
        throw failure;
      }
    });
  };

  const [qty, setQty] = useDebouncedQty(line.qty ?? 0, commit, { line: { orderHeaderId, itemId } });
  return { qty, setQty, error, setError };
}
