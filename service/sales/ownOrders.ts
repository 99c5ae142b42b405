/** The seller's own orders, and what requests give them, as they are named there. */

import { ORDER_STATE } from '../../src/features/orders/orderState';
import { businessOf } from '../access';
import { booksOf } from '../books';
import type { Customer } from '../books/customers';
import { type Order, sellerStateOf } from '../books/order';
import { isWarehouse } from '../books/warehouses';
import { no, refusal } from '../replies';
import type { Asked } from '../requests';

/**
 * Bound to the business that makes the request; callers handle the case of no store.
 */
export const storeOf = (c: Asked) => booksOf(c).goods.storeOf(businessOf(c));
/**
 * Finds sales only and gives a falsy result when there is none, which lets a handler pass the
 * request on. knownOrderOf throws instead.
 */
export const orderOf = (c: Asked, id: unknown) => booksOf(c).orders.findSold(id, businessOf(c));

export function knownOrderOf(c: Asked, id: unknown): Order {
  const order = orderOf(c, id);
  if (!order) throw refusal(404);
  return order;
}

/**
 * Returns the order it was given so that calls can be nested. The seller's state decides, not
 * order.state.
 */
export function checkDraft(order: Order): Order {
  if (sellerStateOf(order) === ORDER_STATE.draft) return order;
  throw no('اقلام این سفارش قفل است؛ ابتدا آن را با «اصلاح» به پیش‌نویس برگردانید.');
}

/**
 * An unknown order is refused with 404 before its state is looked at.
 */
export const draftOf = (c: Asked, id: unknown) => checkDraft(knownOrderOf(c, id));

/**
 * Searches the orders by line id first and checks the seller afterwards. A line of another
 * seller's order gives undefined, just like an id that no line has.
 */
export function lineOf(c: Asked, id: unknown) {
  const { orders } = booksOf(c);
  const order = orders.findWhere(({ lines }) => lines.some((line) => line.orderDetailId === id));
  const line = order?.lines.find(({ orderDetailId }) => orderDetailId === id);
  return order && line && orders.isSellers(order, businessOf(c)) ? { order, line } : undefined;
}

export function customerOf(c: Asked, id: unknown): Customer {
  const own = booksOf(c).orders.customersOf(businessOf(c));
  const customer = own.find(({ shopNetworkId }) => shopNetworkId === id);
  if (!customer) throw no('این مشتری پیدا نشد.');
  if (!customer.isActive) throw no('این مشتری غیرفعال است.');
  return customer;
}

/**
 * Nothing given is null, which the caller must handle; an id that names no warehouse throws.
 */
export function warehouseFrom(id: unknown) {
  if (!id) return null;
  if (!isWarehouse(id)) throw no('این انبار پیدا نشد.');
  return id;
}

/** A price or a discount as it was typed, in whole Rial. */
export function amountFrom(value: unknown, most = Number.POSITIVE_INFINITY): number {
  // Written as a negated comparison so that NaN is refused as well.
  if (typeof value !== 'number' || !(value >= 0)) throw no('مبلغ درست نیست.');
  // Compared before rounding: 10.4 against a limit of 10 is refused, though it would round to 10.
  if (value > most) throw no('تخفیف از مبلغ بیشتر است.');
  return Math.round(value);
}
