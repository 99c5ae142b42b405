import { useQueryClient } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { useHasLeft } from '@/core/useHasLeft';
import { isLost, isRefusedWithReason, markShown, reportFailure } from '@/core/writes/failures';
import { whenReachable } from '@/core/writes/reachable';
import { useWrite } from '@/core/writes/useWrite';
import { type Write, WriteStopped, whenKnown } from '@/core/writes/write';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { basketKeys } from '../keys';
import { itemWrites, readLine } from './itemWrites';
import {
  ANY_CHANGE,
  changedLine,
  type LinesChange,
  refreshBaskets,
  refreshDrafts,
  removedLine,
} from './refresh';
import type { GalleryCommit } from './rules';

/** `typed` for a quantity; otherwise a deletion. */
type ItemWrite = Parameters<typeof readLine>[0] & { typed?: { qty: number } };

const itemOf = ({ partNumber, itemName }: ItemWrite) => `«${partNumber || itemName || 'این کالا'}»`;
const named = (write: ItemWrite) =>
  write.typed ? `تعداد ${toPersianDigits(write.typed.qty)} برای ${itemOf(write)}` : `حذف ${itemOf(write)}`;
const NOT_SENT = (edit: ItemWrite) => `ارتباط برقرار نبود و ${named(edit)} ثبت نشد؛ دوباره وارد کنید.`;
const NOT_KNOWN = (edit: ItemWrite) =>
  `پاسخی از سرور نرسید و هنوز معلوم نیست که ${named(edit)} ثبت شد یا نه. تا روشن شدن آن، سبد فرستاده نمی‌شود.`;
const NOT_STORED = (write: ItemWrite) =>
  `${named(write)} ثبت نشد؛ اگر هنوز همان را می‌خواهید، دوباره ${write.typed ? 'وارد کنید' : 'حذف کنید'}.`;

/** What became of failed writes of which it wasn't known at first. */
const outcomes = new WeakMap<object, Promise<string | null>>();

/** For such a write: resolves when it is known, with null where it was carried out, or with what is to be said. */
export const outcomeOf = (failure: unknown) => (failure instanceof Error ? outcomes.get(failure) : undefined);

async function findOutcome(write: ItemWrite): Promise<string | null> {
  try {
    const line = await readLine(write);
    const isDone = write.typed ? (line?.qty ?? 0) === write.typed.qty : !line;
    return isDone ? null : NOT_STORED(write);
  } catch (error) {
    markShown(error);
    if (!isLost(error)) return NOT_STORED(write);
    await whenReachable();
    return findOutcome(write);
  }
}

/** Gives what became of a failed write to the field that it was made in, or to a toast once that has been left. */
export function useOutcomeTeller() {
  const hasLeft = useHasLeft();
  return (failure: unknown, show?: (outcome: string | null) => void) =>
    void outcomeOf(failure)?.then((outcome) => {
      if (!hasLeft.current) show?.(outcome);
      else if (outcome) reportFailure(new WriteStopped(outcome));
    });
}

/** What each write has done to the lines; null when nobody could read them. */
const changes = new WeakMap<object, LinesChange | null>();

/**
 * Writes to one item of a basket after the earlier writes to it. The caller waits until the screens hold the
 * change; later writes, and sending, do not.
 */
function useWriteInTurn<Input extends ItemWrite, Result>(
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
          const known = whenKnown(error);
          const isUnsent = !known && isLost(error) && !isRefusedWithReason(error);
          changes.set(input, isUnsent ? null : ANY_CHANGE);
          // What was typed is named, as its screen may have been left by then. It stays the same failure: by it one
          // learns when it is known.
          if (known && error instanceof Error) {
            error.message = NOT_KNOWN(input);
            outcomes.set(
              error,
              known.then(() => findOutcome(input)),
            );
          } else if (input.typed && error instanceof WriteStopped) {
            error.message = `${itemOf(input)}: ${error.message}`;
          }
          if (!input.typed || !isUnsent) throw error;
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
