/*
 * Gives the quantity editor the field to write, the stored value and the reactions to an outcome:
 * a stored quantity is put into the cached items at once, told by a toast and followed by a fresh
 * read, while a refused one leads to the read alone.
 */
import { useQueryClient } from '@tanstack/react-query';
import { invalidate, useShopId } from '@/core/queries';
import { outcomeTold } from '@/core/writes/failures';
import { fieldOf } from '@/core/writes/fields';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { showToast } from '@/design/feedback/toast';
import type { QtyEdit } from '../../requisitions/lines/QtyEditor';
import { transferKeys } from '../keys';
import type { TransferItem } from '../records';
import { cappedNoticeOf, linesOfItem } from '../rules';
import { TRANSFER_QTY } from '../writes';

const DONE = 'تعداد انتقال ثبت شد.';

/** The quantity of an item in a draft, for its editor. */
export function useTransferQty(transferBetweenWarehouseId: string, item: TransferItem): QtyEdit {
  const client = useQueryClient();
  const shownIn = transferKeys.items(useShopId(), transferBetweenWarehouseId);
  const readAgain = () => invalidate(client, OUTDATED_BY.requisition);
  return {
    field: fieldOf(TRANSFER_QTY, { transferBetweenWarehouseId, ...item }),
    stored: item.qty,
    shownIn,
    onStored(qty, asked) {
      client.setQueryData<TransferItem[]>(shownIn, (items) => {
        // Only the first line of the item changes, matched by reference, so its other lines keep
        // their quantity. If nothing is cached, the updater returns undefined and the cache stays
        // as it is.
        const [line] = linesOfItem(items ?? [], item);
        return items?.map((one) => (one === line ? { ...one, qty } : one));
      });
      const notice = cappedNoticeOf(asked, qty);
      showToast(notice ?? DONE, notice ? 'warning' : 'success');
      outcomeTold();
      void readAgain();
    },
    onRefused: readAgain,
  };
}
