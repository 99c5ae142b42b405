/** What stands at the head of an invoice: its customer, description and discount, and how its goods were bought. */
import { randomUUID } from 'node:crypto';
import type { Next } from 'hono';
import { toServerDate } from '../../src/design/format/dates';
import type { BuyerChange, PurchaseInvoice } from '../../src/features/sales/invoice/records';
import { personNameOf } from '../accounts';
import { booksOf } from '../books';
import { type Customer, SUPPLIERS } from '../books/customers';
import type { Order } from '../books/order';
import { momentOf } from '../orders/rows';
import { no, ok } from '../replies';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import {
  amountFrom,
  checkDraft,
  customerOf,
  draftOf,
  knownOrderOf,
  orderOf,
  warehouseFrom,
} from './ownOrders';
import { sellerTotalsOf } from './rows';

const DESCRIPTION_MAX = 250;

export async function describe(c: Asked, next: Next) {
  const { orderHeaderId, factorDescription } = await readBody(c);
  const order = orderOf(c, orderHeaderId);
  // An order that isn't found here is left to the next route. A blank description is stored as
  // null.
  if (!order) return next();
  order.description = textOf(factorDescription) || null;
  return ok();
}

/** A discount on the whole invoice, as an amount or up to 100 percent; without one it is only told the totals. */
export async function setDiscount(c: Asked) {
  const { orderHeaderId, leakage } = await readBody(c);
  const order = knownOrderOf(c, orderHeaderId);
  // Without a value nothing is changed, so the draft check is skipped and the totals can be read
  // in any state of the order.
  if (leakage !== null && leakage !== undefined) {
    checkDraft(order);
    // A discount of 0 passes even with a campaign, so it can still be cleared.
    if (order.kind === 'goods' && order.campaign && leakage) throw no('سفارش طرح‌دار تخفیف کلی نمی‌گیرد.');
    const { headerDiscountBase } = sellerTotalsOf(order);
    // A number above 0 and up to 100 is stored as a percentage: 15 means 15 percent. Anything
    // else, such as 5000 or the text "15", goes through amountFrom together with the discount
    // base.
    order.leakage =
      typeof leakage === 'number' && leakage > 0 && leakage <= 100
        ? leakage
        : amountFrom(leakage, headerDiscountBase ?? 0);
  }
  return ok(sellerTotalsOf(order));
}

/**
 * The log entry reads the old customer from the order, so it must be made before the assignments
 * below. New entries go to the front, which keeps the latest change first. An order without a
 * customer shows its contact name as the old value.
 */
export function setCustomer(c: Asked, order: Order, customer: Customer): void {
  order.customerChanges.unshift({
    changeLogId: randomUUID(),
    oldValue: order.customer?.shopNetworkId ?? null,
    oldValueDisplay: order.customer?.shopName ?? (order.contact.fullName || null),
    newValueDisplay: customer.shopName,
    insertDate: momentOf(new Date()),
    insertUserName: personNameOf(requireSession(c).account),
    reason: null,
  });
  // Customer, buyer and contact name belong together and have to change together.
  order.customer = customer;
  order.buyer = customer.business;
  order.contact.fullName = customer.shopName;
}

export async function changeCustomer(c: Asked) {
  const body = await readBody<BuyerChange>(c);
  const order = draftOf(c, body.orderHeaderId);
  if (!order.isFaceToFace) throw no('مشتری سفارشی که خریدار فرستاده است تغییر نمی‌کند.');
  // The customer and the warehouse are both resolved before the order is written to, so a refusal
  // in either leaves it as it was.
  const customer = customerOf(c, body.ownerNetworkId);
  order.warehouseId = warehouseFrom(body.warehouseId);
  setCustomer(c, order, customer);
  // Replaces both contact fields; one missing from the body is emptied, not kept.
  Object.assign(order.contact, { tel: textOf(body.tel), address: textOf(body.address) });
  return ok();
}

export async function listCustomerChanges(c: Asked, next: Next) {
  const order = orderOf(c, (await readBody(c)).referenceId);
  return order ? ok({ list: order.customerChanges }) : next();
}

/** Goods that were bought for this order are given to it at once. */
export async function registerPurchase(c: Asked) {
  const body = await readBody<PurchaseInvoice>(c);
  const order = knownOrderOf(c, body.orderHeaderId);
  const source = SUPPLIERS.find(({ ownerSourceId }) => ownerSourceId === body.ownerSourceId);
  const warehouseId = warehouseFrom(body.warehouseId);
  // The purchase number doubles as the mark that a purchase is registered, so a second attempt
  // stops here. All checks come before it is set, so that a refused request can be sent again.
  if (order.purchaseNo) throw no('خرید این سفارش پیش از این ثبت شده است.');
  if (!source || !textOf(body.refNo)) throw no('منبع و شماره فاکتور خرید الزامی است.');
  if (order.kind === 'goods' && !warehouseId) throw no('نام انبار الزامی است.');
  // Compares the supplier objects themselves, so the pull order's source has to be the very entry
  // from SUPPLIERS.
  if (order.pull && order.pull.source !== source) throw no('منبع سفارش کششی تغییر نمی‌کند.');
  // Compares the day only, as text; an invoice issued today is accepted.
  if ((body.issueDate ?? '').slice(0, 10) > toServerDate(new Date())) {
    throw no('تاریخ صدور نمی‌تواند بعد از امروز باشد.');
  }
  if ((body.factorDescription ?? '').length > DESCRIPTION_MAX) throw no('توضیحات فاکتور بلند است.');
  // Derived from the order's own number: order 1024 gets PU-1024.
  order.purchaseNo = `PU-${order.number}`;
  // Only a pull order has its goods allocated here, each line in its full quantity from the given
  // warehouse. Other orders just record the purchase.
  if (order.pull && warehouseId) {
    order.pull.isProcured = true;
    for (const line of order.lines) booksOf(c).orders.allocate(line, warehouseId, line.qty);
  }
  return ok();
}
