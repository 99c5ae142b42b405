/** What customers have paid, as the books of the seller show it: a receipt for each order, and those without one. */
import { formatJalaliDate } from '../../src/design/format/dates';
import type {
  AccountingReceipt,
  OrderPaymentHistory,
  PaymentHistoryItem,
} from '../../src/features/accounting/receipts/records';
import { DOCUMENTS_MENU_PATH } from '../../src/features/accounting/review/levels';
import { CONFIRMED_RECEIPT_STATE, type OrderPayment } from '../../src/features/orders/payments';
import { BANKS } from '../../src/fixtures/bankDefinitions';
import { amountText } from '../../src/fixtures/values';
import { businessOf, requireMenu } from '../access';
import { booksOf } from '../books';
import { isSold } from '../books/accounts';
import type { Customer } from '../books/customers';
import type { Order } from '../books/order';
import { detailsOf, type PaidDetail, payableOf, planOf, standingOf } from '../books/payments';
import type { Area } from '../context';
import { momentOf, requestNoOf } from '../orders/rows';
import { ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { GRADE } from '../sales/rows';
import { createBanks } from './banks';
import { receiptDocumentIdOf } from './ledger';

/** The account of the customers. */
const CUSTOMERS = 'm2';

const column = (field: string, headerName: string) => ({ field, headerName });
const RECEIPT_COLUMNS = [
  column('rowNumber', 'ردیف'),
  column('receiptNoStr', 'شماره رسید'),
  column('receiptDate', 'تاریخ رسید'),
  column('receiptDetailDesc', 'طرف مقابل'),
  column('receiptKindDesc', 'نوع رسید'),
  column('poNoStr', 'شماره سفارش'),
  column('cash', 'مبلغ نقد'),
  column('voucherBanks', 'حساب‌های مقصد حواله'),
  column('receiptDesc', 'شرح'),
  column('hasCash', 'نقد'),
  column('hasCheque', 'چک'),
  column('hasVoucher', 'حواله'),
  column('hasPos', 'کارتخوان'),
  column('receiptAmountStr', 'مبلغ رسید'),
  column('payableAmountStr', 'مبلغ قابل پرداخت'),
  column('receiptStateDesc', 'وضعیت'),
  column('action', ''),
];
/**
 * The keys also define Kind, so an instrument added here is accepted by ofKind and instrumentOf.
 */
const INSTRUMENT_COLUMNS = {
  cheque: [
    column('chequeSerial', 'شماره چک'),
    column('chequeSeries', 'سری'),
    column('chequeSayadi', 'شناسه صیادی'),
    column('chequeDate', 'تاریخ سررسید'),
    column('bankName', 'بانک'),
    column('branchName', 'شعبه'),
    column('amount', 'مبلغ چک'),
  ],
  voucher: [column('trackingNumber', 'شماره پیگیری'), column('amount', 'مبلغ حواله')],
  pos: [column('trackingNumber', 'شماره پیگیری'), column('amount', 'مبلغ کارتخوان')],
} as const;
/**
 * Online payment is missing on purpose of this type: ofKind counts it as a voucher.
 */
type Kind = keyof typeof INSTRUMENT_COLUMNS;

/** What came over the gateway has reached an account like a transfer. */
const ofKind = (details: readonly PaidDetail[], kind: Kind): PaidDetail[] =>
  details.filter(({ paymentType }) => (paymentType === 'online' ? 'voucher' : paymentType) === kind);

/** The pictures that belong to the receipt. A cheque carries its own. */
const attachmentOf = ({ paymentType, imageName }: PaidDetail) =>
  paymentType === 'cheque' ? undefined : imageName?.split('/').at(-1);

/**
 * The name of the id field depends on the kind: chequeId, voucherId or posPaymentId. The tracking
 * number falls back to the description of the voucher and then to the reference. Pictures are
 * added for cheques alone; for other kinds the spread of false adds nothing.
 */
const instrumentOf = (detail: PaidDetail, kind: Kind) => ({
  [`${kind === 'pos' ? 'posPayment' : kind}Id`]: detail.paymentId,
  amount: detail.amount,
  trackingNumber: detail.trackingNumber ?? detail.voucherDesc ?? detail.refId,
  chequeSerial: detail.chequeSerial,
  chequeSeries: detail.chequeSeries,
  chequeSayadi: detail.chequeSayadi,
  chequeDate: detail.chequeDateTime,
  bankName: BANKS.find(({ bankNameId }) => bankNameId === detail.bankNameId)?.bankName,
  branchName: detail.branchName,
  ...(kind === 'cheque' && { imageNames: detail.imageNames, imageName: detail.imageName }),
});

/**
 * Here an online payment keeps a name of its own, although the lists of instruments show it among
 * the vouchers.
 */
const WAYS = { pos: 'کارتخوان', voucher: 'حواله', cheque: 'چک', online: 'پرداخت اینترنتی' } as const;

/**
 * Gives the amount twice, as text to show and as a number. Fields in more are spread last and
 * would replace those before them.
 */
const historyItem = (title: string, amount: number, more: PaymentHistoryItem = {}) => ({
  title,
  amount: `${amountText(amount)} ریال`,
  amountPrice: amount,
  ...more,
});

/**
 * Builds the history in two parts, following the plan of the order: what was to be paid at once,
 * and the credit with its periods. Each payment detail becomes one item through itemOf.
 */
function historyOf(order: Order): OrderPaymentHistory {
  const itemOf = (detail: PaidDetail) =>
    historyItem(WAYS[detail.paymentType as keyof typeof WAYS] ?? 'پرداخت', detail.amount, {
      paymentId: detail.paymentId,
      showDate: !!detail.chequeDateTime,
      paymentDate: detail.chequeDateTime && formatJalaliDate(detail.chequeDateTime),
      description: String(detail.trackingNumber ?? detail.voucherDesc ?? detail.chequeSerial ?? ''),
      imageNames: detail.imageNames?.filter((name) => name !== null),
      imageName: detail.imageName,
    });
  const { cash, credit } = planOf(order);
  const cashBox = order.payments?.cashBox;
  // Needs both an amount and a due date. A remainder of 0 gives null, so a settled part shows no
  // deferred item.
  const deferred = (amount: number | null | undefined, dueDate: string | null | undefined) =>
    dueDate && amount
      ? historyItem('نسیه', amount, { showDate: true, paymentDate: formatJalaliDate(dueDate) })
      : null;
  // One payment can have several details, and they are flattened into a single list. Missing
  // payments give an empty list.
  const itemsOf = (payments: OrderPayment[] | null | undefined) =>
    payments?.flatMap(({ paymentDetailList }) => (paymentDetailList as PaidDetail[]).map(itemOf)) ?? [];
  // An order without a cash part passes that absence on, while credit is always an object, if need
  // be with an empty list.
  return {
    cash: cash && {
      nesieh: deferred(cash.remain, cash.dueDate),
      cash: cashBox && historyItem('صندوق', cashBox.amount),
      list: itemsOf(cash.list),
    },
    credit: {
      list: (credit?.list ?? []).map((period) => {
        // What is still open in a period goes before what was paid in it, and is left out when
        // nothing remains.
        const rest = deferred(period.remain, period.dueDate);
        return {
          title: `دورهٔ ${period.period} - سررسید ${period.paymentDate}`,
          list: [...(rest ? [rest] : []), ...itemsOf([period])],
        };
      }),
    },
  };
}

/**
 * The number is appended as it is: 27 becomes RC-140527. Receipts of orders and those without an
 * order are numbered through the same function.
 */
export const receiptNoOf = ({ number }: { number: number }) => `RC-1405${number}`;
const paidOf = (order: Order) => standingOf(order).paid;

/**
 * The row and the details it was made from stay together, so that the list, the instruments and
 * the attachments all rest on one lookup.
 */
type Found = { row: AccountingReceipt; details: PaidDetail[] };
type Banks = ReturnType<typeof createBanks>;

/** The accounts of the seller that transfers went to. */
const accountsOf = (banks: Banks, shopId: string | null, details: readonly PaidDetail[]) =>
  banks
    .of({ shopId: shopId ?? '' })
    .accounts.filter(({ detailId }) => details.some(({ accountId }) => accountId === detailId));

/** What was paid for no particular order. */
function receivedFrom(
  banks: Banks,
  { shopName, store }: Customer,
  receipt: Customer['receipts'][number],
): Found {
  // Such a receipt has one detail at most. Without it there are no bank accounts, and hasVoucher
  // and hasPos are false.
  const details = receipt.detail ? [receipt.detail] : [];
  const accounts = accountsOf(banks, store.sellerShopId, details);
  // There is no order behind this row, so it carries no order number, payable amount or document
  // id.
  return {
    details,
    row: {
      rowNumber: 1,
      receiptId: receipt.receiptId,
      receiptNoStr: receiptNoOf(receipt),
      receiptDate: momentOf(receipt.day),
      receiptState: CONFIRMED_RECEIPT_STATE,
      receiptStateDesc: 'تایید شده',
      receiptKindDesc: 'دریافت از مشتری',
      receiptDetailDesc: shopName,
      receiptAccountId: CUSTOMERS,
      voucherBanks: accounts.map(({ bankName }) => bankName).join('، '),
      voucherBankAccounts: accounts,
      hasVoucher: ofKind(details, 'voucher').length > 0,
      hasPos: ofKind(details, 'pos').length > 0,
      receiptAmountStr: amountText(receipt.amount),
    },
  };
}

function rowOf(banks: Banks, order: Order): AccountingReceipt {
  const { number, contact, payments, store, isNoticeConfirmed } = order;
  const details = detailsOf(order);
  // Only accounts of the seller that a detail refers to are listed; a cheque or payment without a
  // matching account adds none.
  const accounts = accountsOf(banks, store.sellerShopId, details);
  // Nothing is written of a receipt of nothing.
  const isWritten = isSold(order) && paidOf(order) > 0;
  // regNumber and documentId are filled or null together. The id comes from the function that the
  // ledger uses for the same receipt, so both must keep using it. A confirmed notice decides the
  // state alone, apart from whether a document is written.
  return {
    rowNumber: 1,
    receiptId: order.noticeReceiptId,
    receiptNoStr: receiptNoOf(order),
    receiptDate: momentOf(order.sentDate ?? order.insertDate),
    receiptState: isNoticeConfirmed ? CONFIRMED_RECEIPT_STATE : null,
    receiptStateDesc: isNoticeConfirmed ? 'تایید شده' : 'در انتظار تایید',
    creationTypeDesc: 'سیستمی',
    receiptKindDesc: 'دریافت از مشتری',
    receiptDetailDesc: contact.fullName,
    insertUserName: order.history.at(-1)?.changeUserName,
    cash: payments?.cashBox?.amount ?? null,
    receiptAccountId: CUSTOMERS,
    receiptCashDetailId: payments?.cashBox?.receiptCashDetailId ?? null,
    receiptDesc: `رسید پیش فاکتور ${number}`,
    orderHeaderId: order.orderHeaderId,
    ownerGradeId: GRADE.shopGradeId,
    poNoStr: requestNoOf(order, 'sale'),
    regNumber: isWritten ? number : null,
    documentId: isWritten ? receiptDocumentIdOf(order) : null,
    voucherBanks: accounts.map(({ bankName }) => bankName).join('، '),
    voucherBankAccounts: accounts,
    hasCash: !!payments?.cashBox,
    hasCheque: ofKind(details, 'cheque').length > 0,
    hasVoucher: ofKind(details, 'voucher').length > 0,
    hasPos: ofKind(details, 'pos').length > 0,
    receiptAmountStr: amountText(paidOf(order)),
    payableAmountStr: amountText(payableOf(order)),
  };
}

/**
 * The lookup shared by the routes below that ask for one receipt. It searches the orders first and
 * then the receipts that customers have without an order.
 */
async function receiptOf(c: Asked): Promise<Found | undefined> {
  const { receiptId } = await readBody(c);
  // The result is not used, so a refusal has to arrive as an exception. Standing here, the check
  // covers each route that calls this function.
  requireMenu(c, DOCUMENTS_MENU_PATH);
  const { orders } = booksOf(c);
  const banks = c.get('service').use(createBanks);
  const business = businessOf(c);
  // Searches the orders of the asking business alone; the receipt of another seller is not found.
  const order = orders.ofSeller(business).find(({ noticeReceiptId }) => noticeReceiptId === receiptId);
  // The test of receiptId matters: without it, a request that names no receipt would match an
  // order that has no receipt id.
  if (receiptId && order) return { row: rowOf(banks, order), details: detailsOf(order) };
  // Stops at the first customer who has this receipt, whose name and shop then go into the row.
  for (const customer of orders.customersOf(business)) {
    const receipt = customer.receipts.find((one) => one.receiptId === receiptId);
    if (receipt) return receivedFrom(banks, customer, receipt);
  }
  return undefined;
}

export const receiptsArea: Area = ({ area, app }) => {
  const fin = area('fin');
  const root = area('root');

  fin.post('receipt/list', async (c, next) => {
    // A request without a receipt id is left to the next handler of this path. The body is read
    // here and again in receiptOf, so readBody has to work twice on one request.
    if (!(await readBody(c)).receiptId) return next();
    const receipt = await receiptOf(c);
    // An unknown receipt is no error: the reply has an empty list, still with its columns.
    return ok({ list: receipt ? [receipt.row] : [], meta: RECEIPT_COLUMNS });
  });
  // The three lists differ only in path and kind. Both the rows and the columns of the reply
  // follow from the kind.
  for (const [path, kind] of [
    ['chequeByReceipt/list', 'cheque'],
    ['voucherByReceipt/list', 'voucher'],
    ['posPayment/list', 'pos'],
  ] as const) {
    fin.post(path, async (c) => {
      // An unknown receipt gives an empty list here too.
      const details = ofKind((await receiptOf(c))?.details ?? [], kind);
      return ok({
        list: details.map((detail) => instrumentOf(detail, kind)),
        meta: INSTRUMENT_COLUMNS[kind],
      });
    });
  }
  root.post('receiptAttachment/list', async (c) => {
    const receipt = await receiptOf(c);
    return ok(
      (receipt?.details ?? []).flatMap((detail) => {
        // The name is the last part of the stored path, so 'uploads/a.jpg' becomes 'a.jpg'.
        // Details without a picture, and cheques, are skipped.
        const name = attachmentOf(detail);
        return name ? [{ instrumentId: detail.paymentId, imageNames: [name] }] : [];
      }),
    );
  });
  // The pictures lie where they were uploaded to.
  app.get('/erp/image/receipt/:receiptId/:instrumentId/:name', (c, next) => {
    // The attachment list gave out the bare name, so the folder is put in front again to find the
    // upload.
    const file = c.get('uploads').find(`uploads/${c.req.param('name')}`);
    return file ? c.body(file.bytes, 200, { 'content-type': file.type }) : next();
  });
  root.post('orderPayment/v1/list', async (c, next) => {
    const { orderHeaderId, shopGradeId } = await readBody(c);
    const order = booksOf(c).orders.findSold(orderHeaderId, businessOf(c));
    // An order that is not found among those sold here, or another grade, is left to the next
    // handler.
    return order && shopGradeId === GRADE.shopGradeId ? ok(historyOf(order)) : next();
  });
};
