import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { isLost, isRefusedWithReason, markShown, reportFailure } from '@/core/writes/failures';
import { useWrite } from '@/core/writes/useWrite';
import { isUnknown, type Write, WriteStopped } from '@/core/writes/write';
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

/** `typed` for a quantity. */
type ItemWrite = { partNumber?: string | null; itemName?: string | null; typed?: { qty: number } };

const named = ({ partNumber, itemName, typed }: ItemWrite) =>
  `تعداد ${toPersianDigits(typed?.qty ?? 0)} برای «${partNumber || itemName || 'این کالا'}»`;
const NOT_SENT = (edit: ItemWrite) => `ارتباط برقرار نبود و ${named(edit)} ثبت نشد؛ دوباره وارد کنید.`;
const NOT_KNOWN = (edit: ItemWrite) =>
  `پاسخی از سرور نرسید و هنوز معلوم نیست که ${named(edit)} ثبت شد یا نه. تا روشن شدن آن، سبد فرستاده نمی‌شود.`;
export const NOT_STORED = (edit: ItemWrite) =>
  `${named(edit)} ثبت نشد؛ اگر هنوز همان را می‌خواهید، دوباره وارد کنید.`;

/** What each write has done to the lines; null when nobody could read them. */
const changes = new WeakMap<object, LinesChange | null>();

/**
 * Writes to one item of a basket after the earlier writes to it. The caller waits until the screens hold the
 * change; later writes, and sending, do not.
 */
function useWriteInTurn<Input extends ItemWrite & { orderHeaderId: string; itemId: string }, Result>(
  write: Write<Input, Result>,
  changeOf: (input: Input, result: Result) => LinesChange,
) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite<Input, Result>(
    async (input, form) => {
      const writeOrSay = async () => {
        try {
          return await write(input, form);
        } catch (error) {
          // Of what became of an unknown one the lines are read again once the service answers.
          const isOpen = isUnknown(error);
          const isUnsent = !isOpen && isLost(error) && !isRefusedWithReason(error);
          changes.set(input, isUnsent ? null : ANY_CHANGE);
          if (!input.typed) throw error;
          // What was typed is named, as its screen may have been left by then. It stays the same failure: by it one
          // learns when it is known.
          if (isOpen && error instanceof Error) error.message = NOT_KNOWN(input);
          if (!isUnsent) throw error;
          markShown(error);
          const unsent = new WriteStopped(NOT_SENT(input));
          reportFailure(unsent);
          throw unsent;
        }
      };
      const result = await writeQueueOf(input.orderHeaderId).write(input.itemId, writeOrSay);
      changes.set(input, changeOf(input, result));
      return result;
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
