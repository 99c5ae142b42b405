/** The proformas that a buyer has received. */
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { LegacyPaymentRow } from '../../src/features/sales/proforma/records';
import { legacyPaymentError } from '../../src/features/sales/proforma/rules';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { businessOf } from '../access';
import { createBooks } from '../books';
import type { Order } from '../books/order';
import { paymentsFrom } from '../books/payments';
import { totalsOf } from '../buying/rows';
import type { Area } from '../context';
import { no, ok } from '../replies';
import { bodyOf } from '../requests';

/** One sum stands for all discounts here. */
function proformaOf(order: Order) {
  // totalDiscount and leakage are read as zero when null or undefined, so 5 and 3 give 8, and 5
  // with no leakage gives 5. The spread still carries leakage itself, so a reader of the row must
  // not add it a second time.
  const totals = totalsOf(order);
  return { ...totals, totalDiscount: (totals.totalDiscount ?? 0) + (totals.leakage ?? 0) };
}

export const proformaRoutes: Area = ({ area, use }) => {
  const { orders } = use(createBooks);
  const root = area('root');

  area('sal').get('order/orderConfirmdList/:state', (c, next) => {
    const { isRejected, ...page } = c.req.query();
    // The seller's list is served under this same path, so anything but the proforma state with a
    // non-empty isRejected is passed on to the next handler.
    if (c.req.param('state') !== ORDER_STATE.proforma || !isRejected) return next();
    const found = orders
      .ofBuyer(businessOf(c))
      .filter(
        (order) => order.state === ORDER_STATE.proformaReceived && String(order.isRejected) === isRejected,
      );
    return ok(listPageOf(found.map(proformaOf), page));
  });

  // Payments in the older form, which a returned proforma may have
  root.get('orderPayment/:id', (c, next) => {
    const order = orders.findBought(c.req.param('id'), businessOf(c));
    return order ? ok(order.olderPayments) : next();
  });
  root.put('orderPayment/:id', async (c, next) => {
    const order = orders.findBought(c.req.param('id'), businessOf(c));
    const body = await bodyOf(c);
    if (!order || !Array.isArray(body)) return next();
    // Once the newer payments are set further down, this check also refuses a second correction of
    // the same order.
    if (!order.isRejected || order.payments) throw no('پرداخت‌های این پیش‌فاکتور اصلاح نمی‌شود.');
    const edited = new Map((body as LegacyPaymentRow[]).map((row) => [row.orderPaymentId, row]));
    // The stored rows are the base and only these two fields are taken from the body. Ids that the
    // order lacks and changed amounts have no effect, and a field left out or null keeps its
    // stored value.
    const rows = order.olderPayments.map((row) => ({
      ...row,
      trackingNumber: edited.get(row.orderPaymentId)?.trackingNumber ?? row.trackingNumber,
      imageName: edited.get(row.orderPaymentId)?.imageName ?? row.imageName,
    }));
    // All rows are checked before the order is touched, so a refusal leaves it as it was.
    const error = rows.map(legacyPaymentError).find(Boolean);
    if (error) throw no(error);
    order.olderPayments = rows;
    // They make up the whole amount, so the seller has only to look at them again.
    order.payments = paymentsFrom(rows);
    orders.play(order, ORDER_STATE.financialReview, businessOf(c));
    return ok();
  });
};
