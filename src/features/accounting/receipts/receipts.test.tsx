/*
 * Tests the receipt rules directly and the two screens through a faked server. The show helper
 * sets up replies, route and user, renders a screen and returns the requests sent, so the tests
 * can check what was asked as well as what is seen. Several of them check that a request was not
 * sent before its part of the screen was opened.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ReceiptDetailScreen } from './ReceiptDetailScreen';
import { ReceiptFullScreen } from './ReceiptFullScreen';
import type { AccountingReceipt, OrderPaymentHistory } from './records';
import {
  cashRows,
  hasAnyPayment,
  INCOMING_INSTRUMENTS,
  instrumentPicturesOf,
  isConfirmedReceipt,
  picturesByInstrument,
  splitVoucherBanks,
  voucherAccountLabel,
} from './rules';

const FULL_VIEW = 'AccountingIncomingReceiptEdit';
/**
 * The zeros matter: regNumber 0 must still allow the document button, and cash 0 must still be
 * shown as an amount. There is no receiptId, so the full view has to take its id from the route.
 */
const RECEIPT: AccountingReceipt = {
  receiptNoStr: 'R-1',
  orderHeaderId: 'o',
  ownerGradeId: 'grade',
  regNumber: 0,
  documentId: 'd',
  cash: 0,
  hasPos: true,
  receiptAccountId: '7',
};
const META = [
  { field: 'hasPos', headerName: 'کارتخوان' },
  { field: 'poNoStr', headerName: 'سفارش' },
  { field: 'receiptAmountStr', headerName: 'مبلغ رسید' },
];

/**
 * Passing null for the row stands for a receipt that isn't found; leaving it out gives RECEIPT.
 */
async function show(
  element: React.ReactElement,
  roleList: string[],
  row: AccountingReceipt | null = RECEIPT,
  answers: Parameters<typeof answerRequests>[0] = {},
) {
  // The answers of a test are spread last and so replace the defaults. Those defaults mix null
  // bodies with empty lists, and both must come out as no rows.
  const sent = answerRequests({
    'POST check': () => ({ roleList }),
    'GET menus': () => [],
    'POST receipt/list': () => ({ list: row && [row], meta: META }),
    'POST account/list': () => ({ list: [{ accountId: 7, fullAccountName: 'مشتریان' }, { accountId: 8 }] }),
    'POST cash/list': () => null,
    'POST chequeByReceipt/list': () => null,
    'POST voucherByReceipt/list': () => ({ list: [] }),
    'POST posPayment/list': () => ({
      list: [{ posPaymentId: 'p', amount: 5 }],
      meta: [{ field: 'amount', headerName: 'مبلغ' }, { field: 'actions' }],
    }),
    'POST receiptAttachment/list': () => [{ instrumentId: 'p', imageNames: ['slip.jpg'] }],
    ...answers,
  });
  // The route and the user must be in place before rendering, since the screen reads the id and
  // the rights from its first render on.
  await standAt({ params: { id: 'r' } });
  await signInBuyer();
  await showInApp(element);
  // The same array keeps growing after this returns, so tests can look at requests that later
  // presses cause.
  return sent;
}
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('texts of a receipt', () => {
  // Both the Persian and the Latin comma separate. The text splits into four pieces; the last is
  // empty and the third repeats the first, so two names remain.
  expect(splitVoucherBanks(' ملت، صادرات , ملت،')).toEqual(['ملت', 'صادرات']);
  expect(splitVoucherBanks(5)).toEqual([]);
  // A blank bank name counts as missing and leaves no separator behind.
  expect(voucherAccountLabel({ bankName: ' ', sheba: '12', cardNo: '34' })).toBe('12 | 34');
  expect(isConfirmedReceipt({ receiptState: '955BAE8F-2935-4E22-A0B6-4FEE40E9F5F1' })).toBe(false);
});

test('an instrument has its own pictures, and those of the receipt', () => {
  // Two attachments name the same instrument, and the later one replaces the earlier: old.jpg is
  // absent from the result below.
  const pictures = picturesByInstrument([
    { instrumentId: 'c', imageNames: ['old.jpg'] },
    { instrumentId: 'c', imageNames: ['a b.jpg'] },
  ]);
  const [cheque] = INCOMING_INSTRUMENTS;
  const of = (row: object) => instrumentPicturesOf({ ...row }, cheque, 'r', pictures);
  // The names in the row's list are empty or null, so the single imageName is used. The receipt's
  // picture follows, with its path built from receipt and instrument and the space encoded as %20.
  expect(of({ chequeId: 'c', imageNames: ['', null], imageName: 'own.jpg' })).toEqual([
    'own.jpg',
    'receipt/r/c/a%20b.jpg',
  ]);
  expect(of({ imageNames: [null] })).toEqual([]);
});

test('of what is due at once only what was paid counts; periods show all they hold', () => {
  const [deferred, box, other] = [{ amountPrice: 1 }, { amountPrice: 2 }, { amountPrice: 3 }];
  // The result has a fixed order of nesieh, cash and then the list, whatever the order of the
  // input, and the entry with amount 0 is gone.
  expect(cashRows({ list: [other, { amountPrice: 0 }], cash: box, nesieh: deferred })).toEqual([
    deferred,
    box,
    other,
  ]);
  // A cash amount of 0 and a credit period without entries both count as nothing.
  const empty: OrderPaymentHistory = { cash: { cash: { amountPrice: 0 } }, credit: { list: [{ list: [] }] } };
  expect(hasAnyPayment(empty)).toBe(false);
  // The same 0 inside a credit period does count, because there the presence of an entry is
  // enough.
  expect(hasAnyPayment({ credit: { list: [{ list: [{ amountPrice: 0 }] }] } })).toBe(true);
});

test('the way on depends on the order and on the rights', async () => {
  await show(<ReceiptDetailScreen />, ['SellerOrderList', FULL_VIEW]);
  await press('btn-receipt-items');
  expect(router.push).toHaveBeenLastCalledWith({
    pathname: '/orders/[id]',
    params: { id: 'o', kind: 'sale' },
  });
  await press('btn-receipt-document');
  expect(router.push).toHaveBeenLastCalledWith({ pathname: '/documents/[id]', params: { id: 'd' } });
  // The row doesn't name the receipt, the address does.
  await press('btn-receipt-full');
  expect(router.push).toHaveBeenLastCalledWith({ pathname: '/receipts/[id]/full', params: { id: 'r' } });
  // The right to see order items replaces the payment button with the one for items.
  expect(screen.queryByTestId('btn-receipt-payment')).toBeNull();
});

test('instruments are read with their tab; a failure is told there, with a retry', async () => {
  // Only the cheque request fails, yet the whole tab must show the failure, because the lists are
  // joined. Flipping this flag lets the retry succeed.
  let isDown = true;
  const sent = await show(<ReceiptDetailScreen />, [], RECEIPT, {
    'POST chequeByReceipt/list': () => {
      if (isDown) throw new ApiError('server', 'خطا');
      return null;
    },
  });
  await screen.findByTestId('receipt-summary');
  // The summary is on screen by now, so the absence of this request shows that the instruments
  // wait for their tab.
  expect(linesOf(sent)).not.toContain('POST posPayment/list');
  await press('receipt-tabs-instruments');
  expect(await screen.findByText(/ابزارهای پرداخت این رسید خوانده نشد/)).toBeTruthy();
  isDown = false;
  await press('btn-retry');
  expect(await screen.findByLabelText('مبلغ، ۵')).toBeTruthy();
  // The cheque reply is now null, which becomes an empty list, and a list without rows gets no
  // section.
  expect(screen.queryByTestId('receipt-instrument-cheque')).toBeNull();
});

test('how the order was paid is asked when the sheet opens', async () => {
  const sent = await show(<ReceiptDetailScreen />, [], RECEIPT, {
    'POST orderPayment/v1/list': () => ({
      cash: { list: [{ title: 'حواله', amount: '5', amountPrice: 5, paymentDate: 'x' }] },
    }),
  });
  await press('btn-receipt-payment');
  // The spoken label keeps the amount as the server wrote it, in Latin digits; only the visible
  // text is converted. The missing description appears as a dash.
  expect(await screen.findByLabelText('حواله، 5')).toHaveTextContent(/شرح: —/);
  // The item has a paymentDate but no showDate, so the date stays hidden.
  expect(screen.queryByText(/تاریخ: x/)).toBeNull();
  // The last request is the one the sheet made, with the receipt's ownerGradeId sent as
  // shopGradeId.
  expect(sent.at(-1)?.body).toEqual({ orderHeaderId: 'o', shopGradeId: 'grade' });
});

test('the full view is for accountants', async () => {
  const sent = await show(<ReceiptFullScreen />, ['SellerOrderList']);
  expect(await screen.findByText('این بخش فقط برای حسابداران است')).toBeTruthy();
  // The names are read inside the header card, which is never mounted for this user.
  expect(linesOf(sent)).not.toContain('POST account/list');
});

test('the full view names the accounts, and leaves out what it does not know', async () => {
  await show(<ReceiptFullScreen />, [FULL_VIEW]);
  // The reply has the number 7 and the receipt the text '7', so the lookup has to match across the
  // two types.
  expect(await screen.findByLabelText('حساب معین، مشتریان')).toBeTruthy();
  expect(screen.getByLabelText('مبلغ نقد، ۰')).toBeTruthy();
  // The receipt carries no cash box and the cash list is null, so the pair has no value and its
  // label is dropped too.
  expect(screen.queryByText('صندوق')).toBeNull();
});

test('a receipt that does not exist', async () => {
  // A null row makes the server's list null as well. That is a successful reply without a receipt,
  // so the screen says not found instead of failed.
  await show(<ReceiptDetailScreen />, [], null);
  expect(await screen.findByText('رسید پیدا نشد')).toBeTruthy();
});
