/*
 * Drives the buyer's proforma screen through its sheets as a user would, against canned server
 * answers, and checks both what is shown and what is sent. A count badge is rendered beside the
 * screen, so the tests can see whether the two share a request and are refreshed together. show()
 * sets up the answers, signs in and renders, in that order, then hands back the log of requests
 * that the assertions read.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { CountBadge } from '@/design/layout/CountBadge';
import { finishImage, pickImage } from '@/frame/camera/attachmentPhotos';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import type { ConfirmedOrderRow } from '../records';
import { BuyerProformaScreen } from './BuyerProformaScreen';
import { ProformaCount } from './ProformaCount';
import { BUYER_PROFORMA_STATE_ID, IMAGE_REQUIRED } from './rules';

jest.mock('@/frame/camera/attachmentPhotos', () => ({
  pickImage: jest.fn(),
  finishImage: jest.fn(),
  removeFile: jest.fn(),
}));

const PROFORMA: ConfirmedOrderRow = {
  orderHeaderId: 'o',
  poNo: 5201,
  sellerBusinessName: 'یدک‌سرا',
  ownerNetworkId: 'seller',
  itemCount: 3,
  totalNetAssignmentPayableAmt: 49_500_000,
};
/**
 * Keeps the id of PROFORMA, so the card's testID is proforma-o on both tabs; the tab decides which
 * of the two rows is on screen.
 */
const RETURNED = { ...PROFORMA, editStateBackDesc: 'شماره را درست کنید' };
/**
 * The first payment is complete. The second lacks a number and an image, has its amount in Persian
 * digits and no title, and carries a field the form does not know, which has to survive the
 * correction.
 */
const PAYMENTS = [
  { orderPaymentId: 'a', title: 'نقدی', amount: '29,700,000', trackingNumber: '1', imageName: 'a.jpg' },
  { orderPaymentId: 'b', amount: '۱۹٬۸۰۰٬۰۰۰', trackingNumber: '', imageName: null, other: 7 },
];

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const isGone = (testID: string) => waitFor(() => expect(screen.queryByTestId(testID)).toBeNull());

async function show(
  answers: Parameters<typeof answerRequests>[0] = {},
  returned: ConfirmedOrderRow = RETURNED,
) {
  const sent = answerRequests({
    [`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`]: ({ url }) => ({
      list: url.endsWith('isRejected=true') ? [returned] : [PROFORMA],
    }),
    ...answers,
  });
  await signInBuyer();
  await showInApp(
    <>
      <BuyerProformaScreen />
      <ProformaCount>{(count) => <CountBadge testID="badge" count={count} />}</ProformaCount>
    </>,
  );
  return sent;
}

test('shows what a proforma holds, and leads to its payment', async () => {
  const sent = await show({
    'GET order/orderConfirmdListDetail/o': () => ({
      meta: [
        { field: 'partNumber', headerName: 'کد' },
        { headerName: 'تعداد', children: [{ field: 'sumAssignment', headerName: 'تایید شده' }] },
        { field: 'rowNumber', headerName: 'ردیف' },
      ],
      list: [
        { orderDetailId: '1', partNumber: '40215', rowNumber: 1, sumAssignment: 12, orderQty: 12 },
        { orderDetailId: '2', partNumber: '51107', rowNumber: 2, sumAssignment: 2, orderQty: 5 },
      ],
    }),
  });
  expect(await screen.findByTestId('badge', { includeHiddenElements: true })).toBeTruthy();
  // One request serves both the list and the badge. This has to be checked before the items tab is
  // opened, because the path orderConfirmdListDetail contains the same text and would count as a
  // second line.
  expect(linesOf(sent).filter((line) => line.includes('orderConfirmdList'))).toHaveLength(1);
  await fireEvent.press(screen.getByLabelText('پیش فاکتور ۵۲۰۱ از یدک‌سرا'));
  expect(await screen.findByText('خالص قابل پرداخت')).toBeTruthy();
  await press('proforma-summary-tab-items');
  // Of the two items, 12 of 12 is confirmed in full and 2 of 5 in part, so the partial count is 1.
  expect(await screen.findByText('بخشی از مقدار درخواستی تایید شد: ۱')).toBeTruthy();
  expect(screen.getByLabelText('۱۲ — کل مقدار درخواستی تایید شد')).toBeTruthy();
  expect(screen.queryByText('ردیف')).toBeNull();
  // Persian digits typed here match the Latin 51107 and drop 40215, while the total stays at two
  // because it counts the rows before the search.
  await fireEvent.changeText(screen.getByTestId('proforma-items-search'), '۵۱۱');
  expect(screen.queryByText('۴۰۲۱۵')).toBeNull();
  expect(screen.getByText('۲ قلم')).toBeTruthy();
  await press('btn-proforma-payment');
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/buyer-proforma-payment/[id]',
    params: expect.objectContaining({ id: 'o', poNo: '5201', ownerNetworkId: 'seller', shopGradeId: '' }),
  });
  await isGone('sheet-proforma-summary');
});

// Each case gives the answer to the plan request and whether the older payments are offered. A
// failed plan request counts as no plan, so the buyer can still reach them.
test.each([
  ['has a payment plan', () => ({ cash: { amount: 1 } }), false],
  ['has none', () => ({ cash: null, credit: null }), true],
  [
    'cannot be read',
    () => {
      throw new ApiError('server', 'خراب');
    },
    true,
  ],
])('offers the older payments unless the order has a plan: one that %s', async (_, tree, isOffered) => {
  const sent = await show(
    { 'POST orderPayment/v1/list': tree, 'GET orderPayment/o': () => [] },
    { ...RETURNED, ownerGradeId: 'grade' },
  );
  await press('proforma-tabs-rejected');
  await press('proforma-o');
  expect(await screen.findAllByText('توضیح فروشنده: شماره را درست کنید')).not.toHaveLength(0);
  await waitFor(() => expect(linesOf(sent).includes('GET orderPayment/o')).toBe(isOffered));
  await waitFor(() => expect(screen.queryByTestId('proforma-edit-payments') !== null).toBe(isOffered));
});

test.each(['comes', 'is lost'])(
  'corrects the payments of a returned proforma, and the answer %s',
  async (answer) => {
    let stored: unknown[] = PAYMENTS;
    // Takes the resolver of the upload, which keeps the request open until the test lets it end.
    let finishUpload = (_name: string) => {};
    const sent = await show({
      'GET orderPayment/o': () => stored,
      'GET order/orderHeaderId/o': () => ({ orderState: ORDER_STATE.proformaReceived }),
      'POST orderPayment/upload': () =>
        new Promise<string>((resolve) => {
          finishUpload = resolve;
        }),
      'PUT orderPayment/o': ({ body }) => {
        // The correction is stored before the timeout is thrown: the server did the work and just
        // its answer is lost. The sheet has to close in this case too.
        stored = [PAYMENTS[0], ...(body as unknown[])];
        if (answer === 'is lost') throw new ApiError('timeout', 'دیر شد');
        return null;
      },
    });
    const picture = { uri: 'content:a', width: 9, height: 9, mimeType: 'image/jpeg', autoSend: true };
    jest.mocked(pickImage).mockResolvedValue(picture);
    jest.mocked(finishImage).mockResolvedValue(picture);

    await press('proforma-tabs-rejected');
    await press('proforma-o');
    await press('btn-proforma-edit-payments');
    expect(await screen.findByText('۲۹٬۷۰۰٬۰۰۰ ریال')).toBeTruthy();
    expect(screen.getByText('۱۹٬۸۰۰٬۰۰۰ ریال')).toBeTruthy();
    await press('btn-edit-payments-confirm');
    expect(screen.getByText('شماره مستندات پرداخت الزامی است.')).toBeTruthy();
    // The number is complained about first; once it is filled, the same row's message turns to the
    // missing image without a second confirm.
    await fireEvent.changeText(screen.getByTestId('input-edit-payment-tracking-1'), '۷۷');
    expect(screen.getByText(IMAGE_REQUIRED)).toBeTruthy();

    await press('btn-edit-payment-image-1');
    await press('btn-edit-payment-image-1-source-camera');
    await waitFor(() => expect(linesOf(sent)).toContain('POST orderPayment/upload'));
    expect(screen.getByTestId('btn-edit-payments-confirm')).toBeDisabled();
    finishUpload('b.jpg');
    await waitFor(() => expect(screen.getByTestId('btn-edit-payments-confirm')).toBeEnabled());

    // The index of the first request after confirming; the slice below starts one later and so
    // skips it.
    const readBefore = sent.length;
    await press('btn-edit-payments-confirm');
    await isGone('sheet-proforma-edit-payments');
    // Just the changed payment is sent, whole, with its unknown field and its amount as they came.
    expect(sent.find(({ method }) => method === 'PUT')?.body).toEqual([
      { ...PAYMENTS[1], trackingNumber: '۷۷', imageName: 'b.jpg' },
    ]);
    // Both tabs, of which the one under review is the badge's too.
    expect(sent.slice(readBefore + 1).map(({ url }) => url.split('?')[1])).toEqual(
      expect.arrayContaining(['isRejected=true', 'isRejected=false']),
    );
  },
);
