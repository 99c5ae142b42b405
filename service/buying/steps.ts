/** What the buyer does with an order: sends it, takes it back, accepts the proforma and confirms its payment. */
import type { Next } from 'hono';
import {
  NOTICE_FINALIZE_ROLE,
  REVISION_PAYMENT_LOCK_REASON,
  REVISION_REASON_MAX,
} from '../../src/features/buying/tracking/actions';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderStateChangeBody } from '../../src/features/orders/orderStateChange';
import { businessOf } from '../access';
import { type Business, rolesOf } from '../accounts';
import { type Books, booksOf } from '../books';
import { isDraft, type Order } from '../books/order';
import { hasPayments, missingPictureOf, openReasonOf } from '../books/payments';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import { orderOf, requestsOf, setWarehouse } from './ownOrders';

/**
 * Lines without a quantity are dropped for good on sending: quantities of 3, 0 and 2 leave two
 * lines. The order is changed only after both checks have passed, so a refused basket keeps all
 * its lines. Only goods need a warehouse.
 */
export function sendBasket({ orders }: Books, order: Order, buyer: Business): void {
  const lines = order.lines.filter(({ qty }) => qty > 0);
  if (!lines.length) throw no('سبد خالی است؛ تعداد حداقل یک کالا را مشخص کنید.');
  if (order.kind === 'goods' && !order.warehouseId) throw no('انتخاب انبار الزامی است.');
  order.lines = lines;
  orders.enterState(order, ORDER_STATE.purchaseRequest, buyer);
}

/**
 * Takes a sent order back to a draft. A payment notice or a payment locks it, and this is checked
 * first, so the buyer learns of the lock before being asked for a reason. A reason of exactly
 * REVISION_REASON_MAX characters is still accepted.
 */
function revise({ orders }: Books, order: Order, buyer: Business, reason: string): void {
  if (order.noticeReceiptId || hasPayments(order)) throw no(REVISION_PAYMENT_LOCK_REASON);
  if (isDraft(order)) throw no('این درخواست دیگر اصلاح نمی‌شود.');
  if (!reason || reason.length > REVISION_REASON_MAX) throw no('دلیل اصلاح را وارد کنید.');
  orders.enterState(order, ORDER_STATE.draft, buyer, reason);
}

function acceptProforma({ orders, credits }: Books, order: Order, buyer: Business): void {
  // The checks run in turn and stop at the first that has an objection, so the buyer is told one
  // reason at a time. The state changes only if none has any.
  const reason = openReasonOf(order) ?? missingPictureOf(order) ?? credits.reasonAgainst(order);
  if (reason) throw no(reason);
  orders.enterState(order, ORDER_STATE.financialReview, buyer);
}

export async function changeState(c: Asked, next: Next) {
  const body = await readBody<OrderStateChangeBody>(c);
  const order = orderOf(c, body.orderHeaderId);
  // A cancellation is not handled here, even for an order of the buyer, and goes on to the next
  // route.
  if (!order || body.doCancel) return next();
  // The screen may send the state that it last saw. If the order has moved on since, the step is
  // refused, because it would otherwise act on a state the buyer has not seen. Without
  // currentState this check is skipped.
  if (body.currentState && body.currentState !== order.state) {
    throw no('وضعیت این درخواست تغییر کرده است؛ فهرست را تازه کنید.');
  }
  const [books, buyer] = [booksOf(c), businessOf(c)];
  // The body only says forward or back; which step forward is meant follows from the state. A
  // draft is sent, a received proforma is accepted, and in other states the order is not the
  // buyer's to move.
  if (!body.stateForward) revise(books, order, buyer, textOf(body.editStateBackDesc));
  else if (isDraft(order)) sendBasket(books, order, buyer);
  else if (order.state === ORDER_STATE.proformaReceived) acceptProforma(books, order, buyer);
  else throw no('این درخواست در انتظار شما نیست.');
  return ok();
}

/** Where the goods of an order are to go that was opened without a warehouse. */
export async function chooseWarehouse(c: Asked, next: Next) {
  const { orderHeaderId, warehouseId } = await readBody(c);
  const order = orderOf(c, orderHeaderId);
  if (!order) return next();
  setWarehouse(order, warehouseId);
  return ok();
}

export async function confirmPaymentNotice(c: Asked, next: Next) {
  const { receiptId, stateForward } = await readBody(c);
  // The first test matters when the request has no receiptId: undefined would equal the missing
  // notice of some other order, and that one would be confirmed.
  const order = requestsOf(c).find(({ noticeReceiptId }) => noticeReceiptId && noticeReceiptId === receiptId);
  if (!order || !stateForward) return next();
  // The role is checked only after the notice is found among the buyer's own requests, so a
  // receipt that belongs elsewhere is passed on and not refused with 403.
  if (!rolesOf(businessOf(c)).includes(NOTICE_FINALIZE_ROLE)) {
    throw refusal(403, 'دسترسی تایید اعلامیه پرداخت را ندارید.');
  }
  if (order.isNoticeConfirmed) throw no('این اعلامیه پیش از این تایید شده است.');
  booksOf(c).orders.enterState(order, ORDER_STATE.awaitingSellerFinancialApproval, businessOf(c));
  return ok();
}
