/** Where the payment of an order stands: its receipts, what allows its invoice, and what the customer has left. */
import type { Next } from 'hono';
import { CONFIRMED_RECEIPT_STATE } from '../../../src/features/orders/payments';
import type {
  CustomerCreditOffset,
  DirectInvoiceGate,
  RemainCredit,
} from '../../../src/features/sales/payment/records';
import { amountText } from '../../../src/fixtures/values';
import { businessOf } from '../../access';
import { booksOf } from '../../books';
import { openReasonOf, standingOf } from '../../books/payments';
import { ok } from '../../replies';
import { type Asked, readBody } from '../../requests';
import { knownOrderOf as ownSaleOf } from '../ownOrders';
import { knownOrderOf } from './acceptance';

const OPEN_RECEIPT = '0b7c1d52-5a0e-4d0c-9d1e-3f6a2b8c4e10';

/** The receipts of an order; those of no order are listed elsewhere. */
export async function listReceipts(c: Asked, next: Next) {
  const { orderHeaderId } = await readBody(c);
  if (!orderHeaderId) return next();
  const order = knownOrderOf(c, orderHeaderId);
  const receipt = (receiptDesc: string, isConfirmed: boolean) => ({
    receiptId: order.noticeReceiptId,
    isSystemCreated: true,
    receiptDesc: `${receiptDesc} ${order.number}`,
    receiptState: isConfirmed ? CONFIRMED_RECEIPT_STATE : OPEN_RECEIPT,
  });
  const list = order.payments ? [receipt('رسید پیش فاکتور', order.isNoticeConfirmed)] : [];
  // The order has grown since its receipt was confirmed.
  if (order.isNoticeConfirmed && standingOf(order).open > 0) list.push(receipt('مابه‌التفاوت', false));
  return ok({ list });
}

export function showInvoiceGate(c: Asked) {
  const order = ownSaleOf(c, c.req.param('id'));
  const { payable, paid, credit, deferred, open } = standingOf(order);
  const message = openReasonOf(order);
  return ok({
    applies: order.isFaceToFace && !!order.payments,
    allowed: !message,
    invoiceAmount: payable,
    paid: paid + credit,
    nesiyeh: deferred,
    remain: open,
    message,
  } satisfies DirectInvoiceGate);
}

/** What the seller owes the customer is taken off. */
export function showCreditOffset(c: Asked) {
  const { credit, cashRemain } = standingOf(knownOrderOf(c, c.req.param('id')));
  if (credit <= 0) return ok();
  return ok({ appliedCredit: credit, netPayable: cashRemain - credit } satisfies CustomerCreditOffset);
}

/** What the buyer may still buy on credit from a seller. */
export async function showRemainingCredit(c: Asked, next: Next) {
  const { ownerNetworkId } = await readBody(c);
  const { orders, credits } = booksOf(c);
  const customer = orders
    .asCustomer(businessOf(c))
    .find(({ store }) => store.ownerNetworkId === ownerNetworkId);
  if (!customer) return next();
  const { active, used, reserved, remaining, balance } = credits.standingOf(customer);
  return ok({
    creditAmountStr: amountText(active),
    remCreditStr: amountText(used),
    blockedAmountStr: amountText(reserved),
    remCreditAmount: remaining,
    remCreditAmountStr: amountText(remaining),
    remDebitStr: amountText(balance),
    overdueReceivableAmount: 0,
    overdueReceivableAmountStr: '0',
  } satisfies RemainCredit);
}
