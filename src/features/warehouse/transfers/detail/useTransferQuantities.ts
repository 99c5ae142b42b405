/*
 * Connects `useLineQuantities` to the items of one draft: a quantity is checked, sent, and once
 * accepted put into the cached list under the same shop and id.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { showToast } from '@/design/feedback/toast';
import { useLineQuantities } from '../../requisitions/lineQuantities';
import { transferKeys } from '../keys';
import { useUpdateTransferItem } from '../queries';
import type { TransferItem } from '../records';
import { cappedNoticeOf, lineKeyOf, validateTransferQty } from '../rules';

const DONE = 'تعداد انتقال ثبت شد.';

/** Writes the quantities of a draft's items. A line is named by `lineKeyOf`. */
export function useTransferQuantities(id: string) {
  const client = useQueryClient();
  const shop = useShopId();
  const queryKey = transferKeys.items(shop, id);
  const { mutateAsync: update } = useUpdateTransferItem();

  return useLineQuantities({
    queue: id,
    write(lineKey, qty, seen) {
      const problem = validateTransferQty(qty);
      // Throwing here keeps an invalid quantity from being sent, and makes the write count as
      // failed for the caller.
      if (problem) {
        showToast(problem, 'warning');
        throw new Error(problem);
      }
      return update({
        transferBetweenWarehouseId: id,
        lineKey,
        seen: { qty: seen },
        typed: { qty },
      });
    },
    // Changes the cached items whose key matches and leaves the others as the same objects. With
    // no list cached, undefined is returned and nothing is stored.
    onAccepted(lineKey, qty) {
      client.setQueryData<TransferItem[]>(queryKey, (stored) =>
        stored?.map((item) => (lineKeyOf(item) === lineKey ? { ...item, qty } : item)),
      );
      showToast(DONE);
    },
    // Mind the order: the callback gets accepted before asked, while `cappedNoticeOf` takes asked
    // first.
    onCapped: (accepted, asked) => showToast(cappedNoticeOf(asked, accepted) ?? DONE, 'warning'),
  });
}
