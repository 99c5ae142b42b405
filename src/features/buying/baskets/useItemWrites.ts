import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { type ShopId, useShopId } from '@/core/queries';
import { skipToast } from '@/core/writes/failures';
import { valueSeen } from '@/core/writes/field';
import { fieldOf, writeField } from '@/core/writes/fields';
import { useField } from '@/core/writes/useField';
import { lastReading, useWrite } from '@/core/writes/useWrite';
import { stopped } from '@/core/writes/write';
import { readTypedPieces } from '@/design/format/money';
import { basketKeys } from '../keys';
import { type ItemPack, snapOrderQty } from '../quantity/orderUnits';
import type { QtyInput } from '../quantity/qtyInput';
import { basketQty, type ItemInBasket, itemWrites } from './itemWrites';
import type { BasketLinesPage } from './records';
import { ANY_CHANGE, changedLine, refreshBaskets, refreshDrafts, removedLine } from './refresh';
import { linesByItem } from './rules';

/** Part of a burst of taps or key presses, until it pauses for so long. */
const PAUSE_MS = 700;

/** What a stored quantity has done to the lines; for an item of the gallery by what its basket held before. */
function changeOf(client: QueryClient, shop: ShopId, item: ItemInBasket, qty: number) {
  if (item.orderDetailId) return changedLine(item.orderDetailId, qty);
  const basket = client.getQueryData<BasketLinesPage>(basketKeys.allLines(shop, item.orderHeaderId));
  const id = item.furtherLineId ?? linesByItem(basket?.lines).get(item.itemId)?.orderDetailId;
  if (!id) return ANY_CHANGE;
  return qty > 0 || item.keepZero ? changedLine(id, qty) : removedLine(id);
}

const shownOn = (client: QueryClient, shop: ShopId, item: ItemInBasket) => ({
  onStored: (qty: number) => refreshDrafts(client, shop, changeOf(client, shop, item, qty)),
  onRefused: () => refreshDrafts(client, shop),
});

const readingOf = (shop: ShopId, { orderHeaderId, orderDetailId }: ItemInBasket) =>
  orderDetailId
    ? [...basketKeys.all(shop), 'lines', orderHeaderId]
    : basketKeys.allLines(shop, orderHeaderId);

/**
 * The quantity of an item in a basket as it is edited; written in whole order units when the edits pause. `onEdit` is told
 * of each.
 */
export function useBasketQty(item: ItemInBasket, stored: number, pack: ItemPack, onEdit?: () => unknown) {
  const client = useQueryClient();
  const shop = useShopId();
  const { value, text, isUnsaved, problem, type, step, leave } = useField({
    field: fieldOf(basketQty, item),
    stored,
    shownIn: readingOf(shop, item),
    ...shownOn(client, shop, item),
  });
  return {
    qty: text ? (readTypedPieces(text) ?? value) : value,
    text,
    isUnsaved,
    problem,
    type(typed, qty) {
      onEdit?.();
      type(typed, qty === null ? {} : { value: snapOrderQty(qty, pack) }, PAUSE_MS);
    },
    step(qty) {
      onEdit?.();
      step(qty, PAUSE_MS);
    },
    leave,
  } satisfies QtyInput & { problem: string | null };
}

const GOES_ON = 'هنوز پاسخی از سرور نرسیده است. تعداد تازه خودبه‌خود ثبت می‌شود و لازم نیست دوباره بزنید.';

/** For a button: ends when the basket holds that many of the item, or fails with the word that it still will. */
export function useWriteBasketQty() {
  const client = useQueryClient();
  const shop = useShopId();
  return async (item: ItemInBasket, stored: number, qty: number) => {
    const field = fieldOf(basketQty, item);
    const seen = valueSeen(field.get(), stored, lastReading(client, readingOf(shop, item)));
    try {
      await writeField(field, qty, { seen, ...shownOn(client, shop, item) });
    } catch (error) {
      if (!field.get().wanted) throw error;
      skipToast(error);
      throw stopped(GOES_ON);
    }
  };
}

export function useDeleteLine() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(itemWrites.removeLine, {
    outdates: ({ orderDetailId }) => refreshDrafts(client, shop, removedLine(orderDetailId)),
  });
}

/** Makes a basket for the item, and gives it. */
export function useAddCatalogItem() {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite(itemWrites.addToNewBasket, { outdates: () => refreshBaskets(client, shop) });
}
