/** The ways to pay: by card, transfer, cheque and into the cash box, each with its picture. */
import type { Next } from 'hono';
import type { OwnerBankAccount } from '../../../src/features/accounting/banks/records';
import type { PaymentDetail } from '../../../src/features/orders/payments';
import { businessOf } from '../../access';
import { createBanks } from '../../accounting/banks';
import { booksOf } from '../../books';
import { openReasonOf } from '../../books/payments';
import { no, ok } from '../../replies';
import { type Asked, readBody, textOf } from '../../requests';
import { detailOf, orderOf, paidAmount, pay, payableOrderOf, rowOf, unconfirmed } from './acceptance';

/**
 * Reaches the banks through the service with the factory that accounting exports, not with one
 * made here.
 */
const banksOf = (c: Asked) => c.get('service').use(createBanks);

/**
 * Renames detailId to the field that payByTransfer expects back, and puts IR before the sheba,
 * which the account holds without it.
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

/** The accounts of a seller, or one's own. */
export async function listAccounts(c: Asked) {
  const { ownerNetworkId } = await readBody(c);
  // With a seller named, the accounts are those of the store's shop. A store that is not found, or
  // has no shop, leads to an empty list.
  const payee = ownerNetworkId
    ? booksOf(c).goods.storeById(ownerNetworkId)?.sellerShopId
    : businessOf(c).shopId;
  // The second argument is true when a seller was named, and false for one's own accounts.
  return ok(payee ? banksOf(c).payableOf(payee, !!ownerNetworkId).map(payableRowOf) : []);
}

export async function payByCard(c: Asked) {
  const { orderPaymentTermId, amount, trackingNumber, detailId } = await readBody(c);
  // The tracking number is checked before the row is looked up, so its message comes first.
  if (!textOf(trackingNumber)) throw no('شماره پیگیری الزامی است.');
  return pay(c, orderPaymentTermId, amount, {
    paymentType: 'pos',
    trackingNumber: textOf(trackingNumber),
    posPaymentDetailId: textOf(detailId) || null,
  });
}

export async function payByTransfer(c: Asked) {
  const body = await readBody(c);
  const { shopId } = businessOf(c);
  // Needed for the order's store, and it refuses a row that can't be paid before any account is
  // looked up.
  const { order } = rowOf(c, body.orderPaymentTermId);
  const payeeShop = order.store.sellerShopId ?? '';
  // Finds an account only among those payable for that shop; the flag is true when the shop is not
  // the one asking.
  const accountOf = (shop: string, id: unknown) =>
    banksOf(c)
      .payableOf(shop, shop !== shopId)
      .find(({ detailId }) => detailId === id);
  const payer = accountOf(shopId, body.ownerBankDetailId);
  // When a seller pays on its own sale, payer and payee are one account and payeeOwnerBankDetailId
  // is not read.
  const payee = shopId === payeeShop ? payer : accountOf(payeeShop, body.payeeOwnerBankDetailId);
  if (!textOf(body.voucherDesc)) throw no('شماره پیگیری الزامی است.');
  if (!payer || !payee) throw no('حساب بانکی این حواله پیدا نشد.');
  // The numbers kept are those of the payer's account; of the payee only the id is kept.
  return pay(c, body.orderPaymentTermId, body.amount, {
    paymentType: 'voucher',
    voucherDesc: textOf(body.voucherDesc),
    sheba: `IR${payer.sheba}`,
    cardNo: payer.cardNo,
    accountNo: payer.accountNo,
    accountId: payee.detailId,
  });
}

export async function payByCheque(c: Asked) {
  // What is left after the three named fields becomes the cheque's own details.
  const { orderPaymentTermId, amount, chequeDateTime, ...cheque } = await readBody(c);
  const { row } = rowOf(c, orderPaymentTermId);
  // Exactly sixteen digits: 15 or 17 are refused, and so is a number with spaces or dashes between
  // the digits.
  if (!/^\d{16}$/.test(textOf(cheque.chequeSayadi))) throw no('شماره صیادی باید ۱۶ رقم باشد.');
  // Only a row with a period may take a cheque without a date; it is then stored as null.
  if (!row.period && !chequeDateTime) throw no('تاریخ سررسید الزامی است.');
  // The fixed fields follow the spread, so the request can't change the type or bring its own
  // pictures.
  return pay(c, orderPaymentTermId, amount, {
    ...(cheque as Omit<Partial<PaymentDetail>, 'amount'>),
    paymentType: 'cheque',
    chequeDateTime: textOf(chequeDateTime) || null,
    imageNames: [],
  });
}

/** Each way names the payment by a field of its own. */
export const removePayment = (idField: string) => async (c: Asked) => {
  // idField is chosen when the routes are built; the payment's id is read from that field on each
  // request.
  const { order, row, detail } = detailOf(c, (await readBody(c))[idField]);
  unconfirmed(order);
  // detail is the object found in this row, so comparing by identity removes just that payment.
  row.details = row.details.filter((other) => other !== detail);
  return ok();
};

/** What lies in the cash box for an order; other receipts have none. */
export async function payInCash(c: Asked, next: Next) {
  const { orderHeaderId, cash, receiptCashDetailId } = await readBody(c);
  if (!orderHeaderId) return next();
  const { payments } = unconfirmed(payableOrderOf(c, orderHeaderId));
  // Cash belongs to the first row without a period; a plan that has none takes no cash.
  const row = payments?.rows.find(({ period }) => !period);
  if (!payments || !row) throw no('این روش پرداخت سهم نقدی ندارد.');
  // Zero, a missing value or text that is no number empties the box, and no receiptCashDetailId is
  // needed for that.
  if (!Number(cash)) {
    payments.cashBox = null;
    return ok();
  }
  const amount = paidAmount(cash);
  if (!receiptCashDetailId) throw no('صندوق را انتخاب کنید.');
  // The new amount replaces the old one, so what the box holds is added back. With 300 open and
  // 200 in the box, up to 500 is accepted.
  if (amount > rowOf(c, row.orderPaymentId).open + (payments.cashBox?.amount ?? 0)) {
    throw no('مبلغ از ماندهٔ پرداخت بیشتر است.');
  }
  payments.cashBox = { amount, receiptCashDetailId: String(receiptCashDetailId) };
  return ok();
}

/** The picture of a payment; a cheque has one of each side. */
export async function attachPicture(c: Asked) {
  // Stores the text of file on the payment and sends the same text back.
  const { file, orderHeaderId, id, slot } = await readBody(c);
  if (typeof file !== 'string') throw no('تصویری فرستاده نشد.');
  const older = orderOf(c, orderHeaderId)?.olderPayments ?? [];
  // For an older payment the file is only returned and nothing is stored, so the checks in
  // detailOf are not applied.
  if (older.some(({ orderPaymentId }) => orderPaymentId === id)) return ok(file);
  const { order, detail } = detailOf(c, id);
  // The confirmed receipt blocks a picture only when openReasonOf has nothing against the order;
  // while it gives a reason, pictures may still be added.
  if (openReasonOf(order) === null) unconfirmed(order);
  if (slot) {
    // Works on a copy, starting from two empty sides when there are no names yet.
    const names = [...(detail.imageNames ?? [null, null])];
    // Slots count from 1, so slot 2 fills index 1.
    names[Number(slot) - 1] = file;
    detail.imageNames = names;
  }
  // The main picture is the first side that is filled: with only slot 2 sent, it is that one.
  // Without any named side it is the file itself.
  detail.imageName = detail.imageNames?.find(Boolean) ?? file;
  return ok(file);
}
