/** How orders are paid: the seller's payment of a sale and the buyer's of a proforma work on the same plan. */
import { randomInt, randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { html } from 'hono/html';
import { formatJalaliDateTime, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { formatRial } from '../../src/design/format/money';
import type { OwnerBankAccount } from '../../src/features/accounting/banks/records';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentDetail } from '../../src/features/orders/payments';
import { CONFIRMED_RECEIPT_STATE } from '../../src/features/orders/payments';
import type {
  CustomerCreditOffset,
  DirectInvoiceGate,
  RemainCredit,
} from '../../src/features/sales/payment/records';
import { amountText } from '../../src/fixtures/values';
import { businessOf } from '../access';
import { createBanks } from '../accounting/banks';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { type Order, sellerStateOf } from '../books/order';
import {
  detailsOf,
  dueRowsOf,
  hasPayments,
  NESIEH_MAX_DAYS,
  newPayments,
  onlyOnline,
  openReasonOf,
  PAYMENT_TERMS,
  type PaidDetail,
  planOf,
  standingOf,
} from '../books/payments';
import type { Area } from '../context';
import { no, ok, refusal } from '../replies';
import { readBody, type ServiceEnv, textOf } from '../requests';
import { gradeOf } from './rows';

/**
 * Reported as the state of a receipt that is not confirmed.
 */
const OPEN_RECEIPT = '0b7c1d52-5a0e-4d0c-9d1e-3f6a2b8c4e10';
/**
 * Used both by payableOrderOf and by unconfirmed, so a locked order gives the same message on
 * either path.
 */
const LOCKED = 'رسید این سفارش تایید شده است؛ پرداخت‌های آن تغییر نمی‌کند.';

/**
 * Passes on only the fields listed here. The detailId goes out as ownerBankDetailId, the name
 * under which the voucher route reads it back.
 */
const payableRowOf = ({ detailId, sheba, ...account }: OwnerBankAccount) => ({
  ownerBankDetailId: detailId,
  bankName: account.bankName,
  branchName: account.branchName,
  branchNo: account.branchNo,
  bankAccountOwnerName: account.bankAccountOwnerName,
  sheba: `IR${sheba}`,
  cardNo: account.cardNo,
  accountNo: account.accountNo,
});

/**
 * Accepts numbers and numeric text alike: "2500" gives 2500, while 0, -5, 10.5 and text without a
 * number throw.
 */
function paidAmount(value: unknown): number {
  const amount = Number(value);
  if (!Number.isSafeInteger(amount) || amount <= 0) throw no('مبلغ پرداخت درست نیست.');
  return amount;
}

/**
 * Takes the books and banks once, when the routes are built, and the handlers share them through
 * closures. The helpers come first: payableOrderOf checks access and state, rowOf and detailOf
 * build on it, and add books what the pay routes accept.
 */
export const paymentRoutes: Area = ({ area, use, app }) => {
  const { goods, orders, credits } = use(createBooks);
  const banks = use(createBanks);
  const root = area('root');
  const fin = area('fin');
  const sal = area('sal');
  const buz = area('buz');

  // A purchase is preferred to a sale. The result may be missing, so routes that only read check
  // it themselves and answer 404.
  const orderOf = (by: Business, id: unknown) => orders.findBought(id, by) ?? orders.findSold(id, by);
  /** The order, when whoever asks may change its payments now. */
  const payableOrderOf = (by: Business, id: unknown): Order => {
    const order = orderOf(by, id);
    if (!order) throw refusal(404);
    // Which state counts depends on who asks: a buyer needs the proforma received, and anyone else
    // is judged by the seller's state.
    const isOpen = orders.isBuyers(order, by)
      ? order.state === ORDER_STATE.proformaReceived
      : sellerStateOf(order) === ORDER_STATE.proforma;
    // isNoticeConfirmed only picks the message here; the order is refused because of its state.
    if (!isOpen) throw no(order.isNoticeConfirmed ? LOCKED : 'این سفارش در مرحلهٔ پرداخت نیست.');
    return order;
  };
  // Kept apart from payableOrderOf because add does not call it: an order that is payable with a
  // confirmed receipt can still take a payment, but its plan and booked payments stay fixed.
  const unconfirmed = (order: Order): Order => {
    if (order.isNoticeConfirmed) throw no(LOCKED);
    return order;
  };
  /** A row of a plan, with what may still be paid on it. */
  const rowOf = (by: Business, id: unknown) => {
    // Rows are found by id across all orders. The owner is checked in the next step, so the order
    // found must not be used before payableOrderOf accepts it.
    const found = orders.findWhere(
      ({ payments }) => !!payments?.rows.some((one) => one.orderPaymentId === id),
    );
    const order = payableOrderOf(by, found?.orderHeaderId);
    const row = order.payments?.rows.find((one) => one.orderPaymentId === id);
    // A row that dueRowsOf does not list counts as having nothing remaining.
    const remain = dueRowsOf(order).find((one) => one.orderPaymentId === id)?.remain ?? 0;
    if (!row) throw refusal(404);
    // The customer's credit lowers what is open on rows without a period. With 500 remaining and a
    // credit of 120, 380 is open; on a row with a period it stays 500.
    return { order, row, open: remain - (row.period ? 0 : standingOf(order).credit) };
  };
  // Every payment except cash in the box is booked here, so the limit of the open amount holds for
  // card, transfer, cheque and gateway alike.
  const add = (by: Business, rowId: unknown, value: unknown, detail: Partial<Omit<PaidDetail, 'amount'>>) => {
    // The row is looked up before the amount is read, so an unknown or closed row is refused
    // first, whatever the amount.
    const { row, open } = rowOf(by, rowId);
    const amount = paidAmount(value);
    if (amount > open)
      throw no(`مبلغ از ماندهٔ پرداخت (${formatRial(open, { mode: 'full' }).text}) بیشتر است.`);
    // Later fields win: detail may replace the empty imageName, but the checked amount comes after
    // it and stays.
    row.details.push({ paymentId: randomUUID(), imageName: null, ...detail, amount });
    return ok();
  };
  // Returns the row together with the payment, because removal needs the list that holds it.
  const detailOf = (by: Business, id: unknown) => {
    const found = orders.findWhere((order) => detailsOf(order).some((one) => one.paymentId === id));
    const order = payableOrderOf(by, found?.orderHeaderId);
    const row = order.payments?.rows.find(({ details }) => details.some((one) => one.paymentId === id));
    const detail = row?.details.find((one) => one.paymentId === id);
    if (!row || !detail) throw refusal(404);
    return { order, row, detail };
  };

  // The plan
  root.post('orderPayment/list', async (c) => {
    // Listing the terms needs only an order that the business bought or sold; its state is not
    // checked.
    const { orderHeaderId, isFaceToFace } = await readBody(c);
    const order = orderOf(businessOf(c), orderHeaderId);
    if (!order) throw refusal(404);
    return ok(
      PAYMENT_TERMS.map(({ paymentTermId, description }) => ({
        paymentTermId,
        description,
        shopGradeName: isFaceToFace && order.customer ? gradeOf(order.customer).name : null,
      })),
    );
  });
  // Reads and changes the plan in one handler: the order is returned with its plan whether or not
  // a new term was chosen.
  const createHeader = async (c: Context<ServiceEnv>) => {
    const { orderHeaderId, paymentTermId } = await readBody(c);
    const order = orderOf(businessOf(c), orderHeaderId);
    if (!order) throw refusal(404);
    if (paymentTermId && paymentTermId !== order.payments?.term.paymentTermId) {
      // The term must be one of PAYMENT_TERMS. An unknown id is refused before the order's state
      // is checked.
      const chosen = PAYMENT_TERMS.find((one) => one.paymentTermId === paymentTermId);
      if (!chosen) throw no('این روش پرداخت پیدا نشد.');
      // Checked from the inside out: the order is payable, its receipt is unconfirmed, and no
      // payments are booked. The new plan would otherwise drop them with the old one.
      if (hasPayments(unconfirmed(payableOrderOf(businessOf(c), orderHeaderId)))) {
        throw no('برای تغییر روش پرداخت، ابتدا پرداخت‌های ثبت‌شده را حذف کنید.');
      }
      order.payments = newPayments(chosen);
    }
    return ok(planOf(order));
  };
  const removeAll = (c: Context<ServiceEnv>) => {
    // The id comes from the path here, not from the body as in the other handlers of the plan.
    const order = unconfirmed(payableOrderOf(businessOf(c), c.req.param('id')));
    order.payments = onlyOnline(order.payments);
    return ok();
  };
  const defer = async (c: Context<ServiceEnv>) => {
    const { orderPaymentTermId, dueDate, dueAmount } = await readBody(c);
    // rowOf has already refused an order that can't be paid; unconfirmed adds the rule for a
    // confirmed receipt.
    const { order, row, open } = rowOf(businessOf(c), orderPaymentTermId);
    unconfirmed(order);
    // Without a day the row falls due at once, and neither amount nor credit is checked, since
    // nothing is put off.
    if (!dueDate) {
      row.dueDate = null;
      return ok();
    }
    // Putting off needs a customer, and is refused when order.pull is set.
    if (!order.customer || order.pull) throw no('برای این مشتری نسیه مجاز نیست.');
    // No part of a row can be put off: with 380 open, a request for 200 is refused.
    if (paidAmount(dueAmount) !== open) throw no('مبلغ نسیه با ماندهٔ پرداخت برابر نیست.');
    // Only the first ten characters are compared, so a time after the date does not matter. Both
    // ends count: today and the last allowed day pass.
    const day = String(dueDate).slice(0, 10);
    const today = new Date();
    const isInTime = day >= toServerDate(today) && day <= toServerDate(addDays(today, NESIEH_MAX_DAYS));
    // The limit on days is for rows without a period.
    if (!row.period && !isInTime) throw no(`مهلت نسیه حداکثر ${NESIEH_MAX_DAYS} روز است.`);
    // Kept so that a refusal can restore it. The row has to carry the new day while reasonAgainst
    // looks at the order, and may have had another day before.
    const before = row.dueDate;
    row.dueDate = String(dueDate);
    const reason = credits.reasonAgainst(order);
    if (reason) {
      row.dueDate = before;
      throw no(reason);
    }
    return ok();
  };
  const upload = async (c: Context<ServiceEnv>) => {
    const { file, orderHeaderId, id, slot } = await readBody(c);
    if (typeof file !== 'string') throw no('تصویری فرستاده نشد.');
    // Older payments are not in the current plan, so detailOf would not find them there; they are
    // answered before it is called.
    const older = orderOf(businessOf(c), orderHeaderId)?.olderPayments ?? [];
    if (older.some(({ orderPaymentId }) => orderPaymentId === id)) return ok(file);
    const { order, detail } = detailOf(businessOf(c), id);
    // While openReasonOf still names a reason, a picture is accepted even after the receipt is
    // confirmed; once there is none, the confirmed receipt locks it.
    if (openReasonOf(order) === null) unconfirmed(order);
    if (slot) {
      // The copy keeps the side that was sent earlier. With ["a", null] and slot 2, the names
      // become ["a", file].
      const names = [...(detail.imageNames ?? [null, null])];
      names[Number(slot) - 1] = file;
      detail.imageNames = names;
    }
    // The first filled side wins, so adding the second side of a cheque leaves the main picture as
    // it is.
    detail.imageName = detail.imageNames?.find(Boolean) ?? file;
    return ok(file);
  };
  // Registers the same three handlers under both channels.
  for (const channel of ['orderPayment', 'orderPayment/faceToFace']) {
    root.post(`${channel}/createHeader`, createHeader);
    root.post(`${channel}/nesieh`, defer);
    root.post(`${channel}/upload`, upload);
  }
  root.delete('orderPayment/delete/withDetails/:id', removeAll);
  root.delete('orderPayment/delete/faceToFace/withDetails/:id', removeAll);

  // What is paid
  fin.post('posPayment', async (c) => {
    const { orderPaymentTermId, amount, trackingNumber, detailId } = await readBody(c);
    // Refused before the row is looked at, so a missing tracking number is the first thing
    // reported.
    if (!textOf(trackingNumber)) throw no('شماره پیگیری الزامی است.');
    return add(businessOf(c), orderPaymentTermId, amount, {
      paymentType: 'pos',
      trackingNumber: textOf(trackingNumber),
      posPaymentDetailId: textOf(detailId) || null,
    });
  });
  fin.post('ownerbank/payable/list', async (c) => {
    const { ownerNetworkId } = await readBody(c);
    // A named seller is looked up by its store. If that leads to no shop, the answer is an empty
    // list and not a refusal.
    const payee = ownerNetworkId ? goods.storeById(ownerNetworkId)?.sellerShopId : businessOf(c).shopId;
    return ok(payee ? banks.payableOf(payee, !!ownerNetworkId).map(payableRowOf) : []);
  });
  fin.post('voucher', async (c) => {
    const body = await readBody(c);
    const { shopId } = businessOf(c);
    // The row leads to the order and so to the shop that is to be paid; add looks the row up again
    // when it books.
    const { order } = rowOf(businessOf(c), body.orderPaymentTermId);
    const payeeShop = order.store.sellerShopId ?? '';
    // An id counts only among the payable accounts of the given shop, so an account of some other
    // shop is not found.
    const accountOf = (shop: string, id: unknown) =>
      banks.payableOf(shop, shop !== shopId).find(({ detailId }) => detailId === id);
    const payer = accountOf(shopId, body.ownerBankDetailId);
    // A seller who pays on its own sale gives one account, which then stands for both sides.
    const payee = shopId === payeeShop ? payer : accountOf(payeeShop, body.payeeOwnerBankDetailId);
    if (!textOf(body.voucherDesc)) throw no('شماره پیگیری الزامی است.');
    if (!payer || !payee) throw no('حساب بانکی این حواله پیدا نشد.');
    return add(businessOf(c), body.orderPaymentTermId, body.amount, {
      paymentType: 'voucher',
      voucherDesc: textOf(body.voucherDesc),
      sheba: `IR${payer.sheba}`,
      cardNo: payer.cardNo,
      accountNo: payer.accountNo,
      accountId: payee.detailId,
    });
  });
  fin.post('cheque', async (c) => {
    const { orderPaymentTermId, amount, chequeDateTime, ...cheque } = await readBody(c);
    // Read ahead of add because the rule about the date depends on the row's period.
    const { row } = rowOf(businessOf(c), orderPaymentTermId);
    // The whole text must be sixteen digits, so a shorter or longer number is refused.
    if (!/^\d{16}$/.test(textOf(cheque.chequeSayadi))) throw no('شماره صیادی باید ۱۶ رقم باشد.');
    if (!row.period && !chequeDateTime) throw no('تاریخ سررسید الزامی است.');
    // The named fields come after the spread and override whatever the request sent under the same
    // names. The empty imageNames has no sides until upload fills them.
    return add(businessOf(c), orderPaymentTermId, amount, {
      ...(cheque as Omit<Partial<PaymentDetail>, 'amount'>),
      paymentType: 'cheque',
      chequeDateTime: textOf(chequeDateTime) || null,
      imageNames: [],
    });
  });
  // One removal per way to pay; only the path and the field with the payment's id differ.
  for (const [path, field] of [
    ['posPayment/del', 'posPaymentId'],
    ['voucher/del', 'voucherId'],
    ['cheque/del', 'chequeId'],
  ] as const) {
    // Each pass of the loop has its own field, so every handler keeps the name it was registered
    // with.
    fin.post(path, async (c) => {
      const { order, row, detail } = detailOf(businessOf(c), (await readBody(c))[field]);
      // A payable order is not enough here: once the receipt is confirmed, its payments can't be
      // removed.
      unconfirmed(order);
      row.details = row.details.filter((other) => other !== detail);
      return ok();
    });
  }
  fin.put('receipt', async (c, next) => {
    const { orderHeaderId, cash, receiptCashDetailId } = await readBody(c);
    // A receipt without an order is not handled here and goes to the next handler.
    if (!orderHeaderId) return next();
    const { payments } = unconfirmed(payableOrderOf(businessOf(c), orderHeaderId));
    const row = payments?.rows.find(({ period }) => !period);
    if (!payments || !row) throw no('این روش پرداخت سهم نقدی ندارد.');
    // A request without an amount empties the box. It comes before paidAmount, which would refuse
    // zero.
    if (!Number(cash)) {
      payments.cashBox = null;
      return ok();
    }
    const amount = paidAmount(cash);
    if (!receiptCashDetailId) throw no('صندوق را انتخاب کنید.');
    // The cash already in the box is about to be replaced, so it counts as free again: with 100
    // open and 250 in the box, 350 is the most.
    if (amount > rowOf(businessOf(c), row.orderPaymentId).open + (payments.cashBox?.amount ?? 0)) {
      throw no('مبلغ از ماندهٔ پرداخت بیشتر است.');
    }
    payments.cashBox = { amount, receiptCashDetailId: String(receiptCashDetailId) };
    return ok();
  });

  // The gateway: a page of its own, which the buyer leaves paid or not.
  type Start = { by: Business; orderPaymentId: string; amount: number; isPaid: boolean };
  // Lives in memory for as long as these routes do; the three gateway routes below share it.
  const starts = new Map<string, Start>();
  root.post('gateway', async (c) => {
    const { orderPaymentId, amount } = await readBody(c);
    // Opening a page is refused when the row can't be paid, but it sets nothing aside, so several
    // pages may be open for one row.
    const { open } = rowOf(businessOf(c), orderPaymentId);
    if (paidAmount(amount) > open) throw no('مبلغ از ماندهٔ پرداخت بیشتر است.');
    const id = randomUUID();
    // The amount is fixed now, and the page later pays this value whatever its request contains.
    starts.set(id, {
      by: businessOf(c),
      orderPaymentId: String(orderPaymentId),
      amount: paidAmount(amount),
      isPaid: false,
    });
    // An absolute address made from the request's own, since the page opens outside the call that
    // asked for it.
    return ok(new URL(`/erp/gateway/${id}`, c.req.url).href);
  });
  // A paid start shows no form, so the page itself offers no second payment.
  const gatewayPage = ({ amount, isPaid }: Start) => html`<!doctype html>
    <html lang="fa" dir="rtl">
      <meta charset="utf-8" />
      <title>درگاه آزمایشی</title>
      <h1>${formatRial(amount, { mode: 'full' }).text}</h1>
      ${isPaid ? html`<p>پرداخت شد.</p>` : html`<form method="post"><button>پرداخت</button></form>`}
    </html>`;
  app.get('/erp/gateway/:id', (c) => {
    const start = starts.get(c.req.param('id'));
    return start ? c.html(gatewayPage(start)) : c.notFound();
  });
  app.post('/erp/gateway/:id', (c) => {
    const start = starts.get(c.req.param('id'));
    if (!start) return c.notFound();
    // Guards against a repeated post: the second one skips the booking and shows the paid page.
    if (!start.isPaid) {
      const { date, time } = formatJalaliDateTime(new Date());
      // Books in the name of the business that started the payment. The amount is checked against
      // what is open now, so a row paid in the meantime makes this throw.
      add(start.by, start.orderPaymentId, start.amount, {
        paymentType: 'online',
        refId: String(randomInt(100_000, 1_000_000)),
        paymentDate: `${date} ${time}`,
      });
      // Must follow add: marked earlier, a refused payment would show as paid.
      start.isPaid = true;
    }
    return c.html(gatewayPage(start));
  });

  // What allows the registration
  fin.post('receipt/list', async (c, next) => {
    const { orderHeaderId } = await readBody(c);
    // Only the receipts of an order are listed here; without one the next handler answers.
    if (!orderHeaderId) return next();
    const order = orderOf(businessOf(c), orderHeaderId);
    if (!order) throw refusal(404);
    const receipt = (receiptDesc: string, isConfirmed: boolean) => ({
      receiptId: order.noticeReceiptId,
      isSystemCreated: true,
      receiptDesc: `${receiptDesc} ${order.number}`,
      receiptState: isConfirmed ? CONFIRMED_RECEIPT_STATE : OPEN_RECEIPT,
    });
    // An order without a plan has no first receipt. Both entries carry the same receiptId and
    // differ in description and state.
    const list = order.payments ? [receipt('رسید پیش فاکتور', order.isNoticeConfirmed)] : [];
    // The order has grown since its receipt was confirmed.
    if (order.isNoticeConfirmed && standingOf(order).open > 0) list.push(receipt('مابه‌التفاوت', false));
    return ok({ list });
  });
  sal.get('order/directInvoiceGate/:id', (c) => {
    // Looks among the sales only, so a buyer gets 404 here.
    const order = orders.findSold(c.req.param('id'), businessOf(c));
    if (!order) throw refusal(404);
    const { payable, paid, credit, deferred, open } = standingOf(order);
    // Null or empty text means that nothing stands against the invoice: the same value gives both
    // allowed and message.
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
  });

  // Who pays
  sal.get('order/customerCreditOffset/:id', (c) => {
    const order = orderOf(businessOf(c), c.req.param('id'));
    if (!order) throw refusal(404);
    const { credit, cashRemain } = standingOf(order);
    // Without credit the answer carries no figures. With a credit of 200 and 900 remaining in
    // cash, 700 is left to pay.
    if (credit <= 0) return ok();
    return ok({ appliedCredit: credit, netPayable: cashRemain - credit } satisfies CustomerCreditOffset);
  });
  // Answers the same for every caller; the days are the limit that defer enforces.
  buz.get('ownerNetwork/maxCreditDays', () =>
    ok({ maxCreditDays: NESIEH_MAX_DAYS, source: 'SaleGroup', sourceTitle: 'گروه فروش', maxDueDate: null }),
  );
  fin.post('credit/remain/params', async (c, next) => {
    const { ownerNetworkId } = await readBody(c);
    // Here the one asking is the buyer: its customer records with the sellers are searched for the
    // store that was named.
    const customer = orders
      .asCustomer(businessOf(c))
      .find(({ store }) => store.ownerNetworkId === ownerNetworkId);
    if (!customer) return next();
    // remCreditStr carries the used credit, and remCreditAmount with its text carries what
    // remains, so the two must not be swapped.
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
  });
};
