/** The steps of a sale: the proforma, the invoice, and the way back. */
import type { Next } from 'hono';
import { campaignBlockReason } from '../../src/features/orders/campaigns/rules';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderStateChangeBody } from '../../src/features/orders/orderStateChange';
import { businessOf, requireRole } from '../access';
import { booksOf } from '../books';
import { givenQtyOf, type Order, sellerStateOf } from '../books/order';
import { hasPayments, openReasonOf } from '../books/payments';
import { no, ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { orderOf } from './ownOrders';
import { saleCampaignOf } from './rows';

/** Where the seller's step leads, by the state that the seller is shown. */
const STEPS: Readonly<Record<'forward' | 'back', Readonly<Record<string, string>>>> = {
  forward: {
    [ORDER_STATE.draft]: ORDER_STATE.proformaReceived,
    [ORDER_STATE.proforma]: ORDER_STATE.invoice,
  },
  back: { [ORDER_STATE.proforma]: ORDER_STATE.purchaseRequest },
};

/** Why the seller cannot issue the proforma yet. */
function issueReasonOf(
  order: Order,
  { IsPreOrder, validTime }: Partial<OrderStateChangeBody>,
): string | null {
  // The checks run from the general to the particular and the first that fails gives the message;
  // null means that the proforma may go out.
  if (!order.lines.length) return 'سفارش هیچ قلمی ندارد.';
  // A service order needs nothing beyond a line: validity, supply, stock and campaign are checked
  // for goods alone.
  if (order.kind === 'service') return null;
  if (!IsPreOrder || !validTime || validTime < 1) return 'مدت اعتبار پیش‌فاکتور را وارد کنید.';
  if (order.pull && !order.pull.isProcured) return 'تأمین کششی این درخواست هنوز قطعی نشده است.';
  // One line with a given quantity is enough; the others may still have none.
  if (!order.lines.some(givenQtyOf)) return 'هنوز هیچ کالایی از انبار تخصیص داده نشده است.';
  return campaignBlockReason(saleCampaignOf(order).progress);
}

/**
 * Moves an order one step along STEPS, or cancels it. The checks throw before enterState is
 * called, so a refused request leaves the order's state as it was.
 */
export async function changeState(c: Asked, next: Next) {
  const body = await readBody<OrderStateChangeBody>(c);
  const order = orderOf(c, body.orderHeaderId);
  if (!order) return next();
  const { orders, credits } = booksOf(c);
  const shown = sellerStateOf(order);
  // The client sends the state that its page shows; if the order has moved on since, the step is
  // refused rather than applied to another state. A body without currentState skips this check.
  if (body.currentState && body.currentState !== shown) {
    throw no('وضعیت این سفارش تغییر کرده است؛ صفحه را تازه کنید.');
  }
  // Cancelling is settled before STEPS is consulted, so it also works from states that have no
  // step, as long as no payment is recorded.
  if (body.doCancel) {
    if (hasPayments(order)) throw no('برای این سفارش پرداخت ثبت شده است؛ ابتدا پرداخت‌ها را حذف کنید.');
    orders.enterState(order, ORDER_STATE.canceled, businessOf(c));
    return ok();
  }
  // A missing stateForward counts as back. From proforma, forward gives invoice and back gives
  // purchaseRequest; back from draft has no entry and is refused below.
  const step = STEPS[body.stateForward ? 'forward' : 'back'][shown];
  if (!step) throw no('این سفارش از این وضعیت جابه‌جا نمی‌شود.');
  if (step === ORDER_STATE.proformaReceived) {
    requireRole(c, 'ProductServiceProformaIssue');
    const reason = issueReasonOf(order, body);
    if (reason) throw no(reason);
  }
  if (step === ORDER_STATE.invoice) {
    // The credit check is asked for a reason only when openReasonOf gives none, so the seller sees
    // one reason at a time.
    const reason = openReasonOf(order) ?? credits.reasonAgainst(order);
    if (reason) throw no(reason);
  }
  orders.enterState(order, step, businessOf(c));
  return ok();
}
