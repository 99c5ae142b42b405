import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { isLost } from '@/core/writes/failures';
import { useWrite } from '@/core/writes/useWrite';
import { isUnknown, type Write } from '@/core/writes/write';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { basketKeys } from '../keys';
import { itemWrites } from './itemWrites';
import {
  ANY_CHANGE,
  changedLine,
  type LinesChange,
  refreshBaskets,
  refreshDrafts,
  removedLine,
} from './refresh';
import type { GalleryCommit } from './rules';

/** What each write has done to the lines; null when nobody could read them. */
const changes = new WeakMap<object, LinesChange | null>();

/**
 * Writes to one item of a basket after the earlier writes to it. The caller waits until the screens hold the
 * change; later writes, and sending, do not.
 */
function useWriteInTurn<Input extends { orderHeaderId: string; itemId: string }, Result>(
  write: Write<Input, Result>,
  changeOf: (input: Input, result: Result) => LinesChange,
) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite<Input, Result>(
    async (input, form) => {
      try {
        const result = await writeQueueOf(input.orderHeaderId).write(input.itemId, () => write(input, form));
        changes.set(input, changeOf(input, result));
        return result;
      } catch (error) {
        // Of what became of an unknown one the lines are read again once the service answers.
        changes.set(input, isLost(error) && !isUnknown(error) ? null : ANY_CHANGE);
        throw error;
      }
    },
    {
      async outdates(input) {
        const change = changes.get(input);
        if (change) return refreshDrafts(client, shop, change);
        // Without a connection a new reading would only fail too, and take the lines off the screen.
        return client.invalidateQueries({ queryKey: basketKeys.all(shop), refetchType: 'none' });
      },
    },
  );
}

export const useUpdateLineQty = () =>
  useWriteInTurn(itemWrites.setLineQty, ({ orderDetailId, typed }) => changedLine(orderDetailId, typed.qty));

export const useDeleteLine = () =>
  useWriteInTurn(itemWrites.removeLine, ({ orderDetailId }) => removedLine(orderDetailId));

function changeOfCommit(commit: GalleryCommit | null): LinesChange {
  if (!commit || commit.kind === 'add') return ANY_CHANGE;
  return commit.kind === 'update'
    ? changedLine(commit.orderDetailId, commit.qty)
    : removedLine(commit.orderDetailId);
}

/** Sets the quantity of an item in a basket, whether or not it holds one; a double tap adds the item once. */
export const useSetItemQty = () =>
  useWriteInTurn(itemWrites.setItemQty, (_, commit) => changeOfCommit(commit));

/** Makes a basket for the item, and gives it. */
export function useAddCatalogItem() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(itemWrites.addToNewBasket, { outdates: () => refreshBaskets(client, shop) });
}
