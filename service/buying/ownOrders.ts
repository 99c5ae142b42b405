/** The buyer's own orders, as requests name them. */
import { businessOf } from '../access';
import { booksOf } from '../books';
import { isDraft, type Order } from '../books/order';
import { isWarehouse } from '../books/warehouses';
import { no, refusal } from '../replies';
import type { Asked } from '../requests';

export const orderOf = (c: Asked, id: unknown) => booksOf(c).orders.findBought(id, businessOf(c));

export function checkDraft(order: Order): Order {
  if (isDraft(order)) return order;
  throw no('این سبد برای فروشنده فرستاده شده است و دیگر تغییر نمی‌کند.');
}

export function draftOf(c: Asked, id: unknown): Order {
  const order = orderOf(c, id);
  if (!order) throw refusal(404);
  return checkDraft(order);
}

/** What was sent to a seller; with some items given, only what holds one of them. */
export const requestsOf = (c: Asked, itemIds: readonly string[] = []) =>
  booksOf(c)
    .orders.ofBuyer(businessOf(c))
    .filter(
      (order) =>
        !isDraft(order) &&
        (!itemIds.length || order.lines.some(({ item }) => itemIds.includes(item.marketSourceBaseItemId))),
    );

export function setWarehouse(order: Order, warehouseId: unknown): void {
  if (!isWarehouse(warehouseId)) throw no('این انبار در فهرست انبارهای شما نیست.');
  order.warehouseId = warehouseId;
}
