/*
 * Runs the whole payment screen against a fake server and checks what the user sees and which
 * requests were sent. Most tests keep the server's plan in a local variable that the answers read
 * and change, so that a later reading shows the effect of a write or of a colleague's work.
 * Recurring themes are answers that get lost after the server has stored the change, and plans
 * that differ from what the user saw. In such cases a write must neither be repeated nor go
 * through without a new question.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { finishImage, pickImage } from '@/frame/camera/attachmentPhotos';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentPlan, PaymentShare } from '../../orders/payments';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import { SalePaymentScreen } from './SalePaymentScreen';

// Neither a gallery nor a file system exists under Jest. The mocks return undefined until a test
// gives them a picture.
jest.mock('@/frame/camera/attachmentPhotos', () => ({
  pickImage: jest.fn(),
  finishImage: jest.fn(),
  removeFile: jest.fn(),
}));

const ORDER = '85a0e0f3-6c58-4bd2-9625-1debdbc3f477';
const CHEQUE = '3c9d1f74-58ab-4e0d-9f3a-6b2e41d78c05';
const HEADER = { orderState: ORDER_STATE.proforma, orderType: 2, poNo: 5201, tel: '09121234567' };
const PICTURE = { uri: 'file:///cheque.jpg', width: 400, height: 200, mimeType: 'image/jpeg' };

/**
 * The merge is shallow: a `list` in `cash` replaces the default row altogether, which is why tests
 * that add payments repeat `orderPaymentId: 'row'`. A `cash` inside the share is the cash box, not
 * the share itself.
 */
const planOf = (cash: PaymentShare, more: Partial<PaymentPlan> = {}): PaymentPlan => ({
  paymentTermId: 'now',
  cash: { amount: 900, list: [{ orderPaymentId: 'row' }], ...cash },
  ...more,
});
/**
 * Called at the end of a handler that has already changed the plan, it plays a write that the
 * server stored but whose answer never arrived.
 */
const lost = () => {
  throw new ApiError('timeout', 'دیر شد');
};

type Answers = Parameters<typeof answerRequests>[0];

/**
 * A plan given as a function is asked again at every reading, so a test can change its variable in
 * between; a plain object stays the same throughout. `answers` is spread last and so replaces
 * defaults of the same key. Sign-in and route must stand before the screen is rendered, because it
 * takes its order id from the route.
 */
async function show(plan: PaymentPlan | (() => unknown), answers: Answers = {}) {
  const sent = answerRequests({
    'GET menus': () => [],
    'POST check': () => ({ roleList: [] }),
    [`GET order/orderHeaderId/${ORDER}`]: () => HEADER,
    [`GET order/customerCreditOffset/${ORDER}`]: () => null,
    [`GET order/directInvoiceGate/${ORDER}`]: () => ({ applies: false }),
    [`GET salesCampaign/order/${ORDER}`]: () => null,
    'POST receipt/list': () => ({ list: [] }),
    'POST ownerbank/payable/list': () => [],
    'POST pos/list': () => ({ list: [{ detailId: 'terminal', detailName: 'ملت', isActive: true }] }),
    'POST cash/list': () => ({ list: [{ detailId: 'box', detailName: 'صندوق مغازه' }] }),
    'GET bank/all': () => [],
    'POST orderPayment/list': () => [
      { paymentTermId: 'now', description: 'نقد' },
      { paymentTermId: 'month', description: 'یک‌ماهه' },
    ],
    'POST orderPayment/faceToFace/createHeader': typeof plan === 'function' ? plan : () => plan,
    ...answers,
  });
  await signInBuyer();
  await standAt({ params: { id: ORDER, poNo: '5201' } });
  await showInApp(<SalePaymentScreen />);
  // Compares the url alone, not the method, and keeps the order of sending. `receipt` does not
  // match `receipt/list`, since the whole url must be equal.
  const bodiesTo = (url: string) => sent.filter((request) => request.url === url).map(({ body }) => body);
  return { sent, bodiesTo };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
/**
 * Waits for the button, because saving and reading again disable it for a while and a press in
 * that time would have no effect.
 */
const isEnabled = (testID: string) => waitFor(() => expect(screen.getByTestId(testID)).toBeEnabled());
test('registers a card payment, and reads the plan and what follows from it again', async () => {
  // Handed over as a function below, so the reading after the payment sees the plan with 0
  // remaining instead of 900.
  let plan = planOf({ remain: 900 });
  const { sent, bodiesTo } = await show(() => plan, {
    'POST posPayment': () => {
      const paid = { paymentId: 'p', paymentType: 'pos', amount: 900, trackingNumber: '12' };
      plan = planOf({ remain: 0, list: [{ orderPaymentId: 'row', paymentDetailList: [paid] }] });
    },
  });
  // No amount is typed here. Leaving the empty field is enough for the open 900 to be sent with
  // the payment.
  await fireEvent(await screen.findByTestId('input-pos-amount'), 'blur');
  // Persian digits with a dash: the request below must carry them as "12".
  await type('input-pos-tracking', '۱-۲');
  // Typed but never saved. It has to survive the new reading of the plan, which the last check of
  // this test looks at.
  await type('input-cash-amount', '55');
  await isEnabled('pos-draft-save');
  expect(screen.getByTestId('btn-payment-finalize')).toBeDisabled();
  await press('pos-draft-save');
  expect(await screen.findByText('۱ مورد · ۹۰۰ ریال')).toBeTruthy();
  expect(bodiesTo('posPayment')).toEqual([
    { orderPaymentTermId: 'row', trackingNumber: '12', amount: '900', detailId: 'terminal' },
  ]);
  expect(bodiesTo('orderPayment/faceToFace/createHeader')).toEqual([
    { orderHeaderId: ORDER, paymentTermId: null },
    // Before the payment, and after it.
    { orderHeaderId: ORDER, paymentTermId: null },
    { orderHeaderId: ORDER, paymentTermId: null },
  ]);
  await isEnabled('btn-payment-finalize');
  // The last reading of the gate must come after the payment was sent. An earlier one alone would
  // leave the verdict of the unpaid order on screen.
  const lines = linesOf(sent);
  expect(lines.lastIndexOf(`GET order/directInvoiceGate/${ORDER}`)).toBeGreaterThan(
    lines.indexOf('POST posPayment'),
  );
  // What was typed elsewhere is still there.
  expect(screen.getByTestId('input-cash-amount')).toHaveProp('value', '55');
});

test('registers a payment once, however often its answers are lost', async () => {
  let plan = planOf({ remain: 900 });
  // While this is set, the plan cannot be read either, so the screen has no way to find out
  // whether the payment arrived.
  let isOffline = false;
  const { bodiesTo } = await show(() => (isOffline ? lost() : plan), {
    'POST posPayment': () => {
      const paid = { paymentId: 'p', paymentType: 'pos', amount: 400 };
      // The server stores the 400, leaving 500 of 900, before the connection breaks. From here on
      // the payment exists although the screen has only seen an error.
      plan = planOf({ remain: 500, list: [{ orderPaymentId: 'row', paymentDetailList: [paid] }] });
      isOffline = true;
      lost();
    },
  });
  await type('input-pos-amount', '400');
  await type('input-pos-tracking', '12');
  await isEnabled('pos-draft-save');
  await press('pos-draft-save');
  await waitFor(() => expect(isOffline).toBe(true));
  await isEnabled('pos-draft-save');
  // The form keeps its input after the failure, shown in Persian digits although Latin ones were
  // typed.
  expect(screen.getByTestId('input-pos-tracking')).toHaveProp('value', '۱۲');
  isOffline = false;
  // The second press can read the plan again and finds the payment there. It must take that as its
  // own success: the row appears, the form goes away, and the count below stays at one request.
  await press('pos-draft-save');
  expect(await screen.findByTestId('pos-p')).toBeTruthy();
  await waitFor(() => expect(screen.queryByTestId('input-pos-tracking')).toBeNull());
  expect(bodiesTo('posPayment')).toHaveLength(1);
});

test('deleting a payment shows its refusal, and counts though the answer was lost', async () => {
  const paid = { paymentId: 'p', paymentType: 'pos', amount: 400 };
  const withPayment = planOf({ remain: 500, list: [{ orderPaymentId: 'row', paymentDetailList: [paid] }] });
  let plan = withPayment;
  // The first deletion is refused and changes nothing. The second one is stored and then loses its
  // answer, so the two kinds of failure are told apart in one run.
  let isRefused = true;
  const { bodiesTo } = await show(() => plan, {
    'POST posPayment/del': () => {
      if (isRefused) throw new ApiError('business', 'رسید بسته است');
      plan = planOf({ remain: 900 });
      lost();
    },
  });
  await press('pos-p-delete');
  await press('pos-p-confirm-confirm');
  expect(await screen.findByText('رسید بسته است')).toBeTruthy();
  isRefused = false;
  await isEnabled('pos-p-confirm-confirm');
  await press('pos-p-confirm-confirm');
  await waitFor(() => expect(screen.queryByTestId('pos-p')).toBeNull());
  // The sheet must close as after a success, because the plan that was read again no longer holds
  // the payment. Both requests were really sent, hence the count of two.
  await waitFor(() => expect(screen.queryByTestId('pos-p-confirm')).toBeNull());
  expect(bodiesTo('posPayment/del')).toHaveLength(2);
});

test('keeps the typed cash when a colleague has paid another sum in, and asks which it is', async () => {
  // The share is 900, so 200 in the cash box leaves 700 and 300 leaves 600.
  const cashIn = (amount: number) =>
    planOf({ remain: 900 - amount, cash: { amount, receiptCashDetailId: 'box' } });
  let plan = planOf({ remain: 900 });
  const { bodiesTo } = await show(() => plan, {
    'PUT receipt': ({ body }) => {
      plan = cashIn(Number((body as { cash: string }).cash));
    },
  });
  await type('input-cash-amount', '300');
  // A colleague's 200 reaches the server after the screen has read the plan. The first save must
  // notice it, send nothing and leave the typed 300 in place.
  plan = cashIn(200);
  await isEnabled('cash-box-save');
  await press('cash-box-save');
  // Read again by now.
  expect(await screen.findByText('۲۰۰ ریال')).toBeTruthy();
  expect(bodiesTo('receipt')).toEqual([]);
  expect(screen.getByTestId('input-cash-amount')).toHaveProp('value', '300');
  await isEnabled('cash-box-save');
  // Pressing again is the consent. The 300 replaces the 200 instead of adding to it, which the
  // remaining 600 shows; a sum of both would leave 400.
  await press('cash-box-save');
  expect(await screen.findByText('مبلغ باقی‌مانده: ۶۰۰ ریال')).toBeTruthy();
  expect(bodiesTo('receipt')).toMatchObject([{ cash: '300', receiptCashDetailId: 'box' }]);
});

test('cash that was typed while another sum was being saved is stored, though it stood there at first', async () => {
  const cashIn = (amount: string) => planOf({ cash: { amount, receiptCashDetailId: 'box' } });
  let plan = cashIn('10');
  // Filled by the PUT handler below. Until the test calls it, that request stays open and the plan
  // keeps its old amount.
  let store = () => {};
  const { bodiesTo } = await show(() => plan, {
    'PUT receipt': ({ body }) =>
      new Promise<void>((resolve) => {
        store = () => {
          plan = cashIn((body as { cash: string }).cash);
          resolve();
        };
      }),
  });
  await type('input-cash-amount', '12');
  await isEnabled('cash-box-save');
  await press('cash-box-save');
  await waitFor(() => expect(bodiesTo('receipt')).toHaveLength(1));
  // 10 is what the plan held when the screen opened, but by the time this is saved the server
  // holds 12. Comparing with the first value would see no change and drop the input.
  await type('input-cash-amount', '10');
  // Lets the 12 be stored now, after the 10 was typed. The save of the 12 must not overwrite the
  // newer input, and the next save must send it.
  store();
  await isEnabled('cash-box-save');
  await press('cash-box-save');
  await waitFor(() => expect(bodiesTo('receipt')).toMatchObject([{ cash: '12' }, { cash: '10' }]));
});

test('the deletion of the cash empties its form, and the next sum needs no question', async () => {
  // An amount of 0 gives a plan without a cash box, as after a deletion.
  const cashIn = (amount: string | 0) =>
    planOf(amount ? { cash: { amount, receiptCashDetailId: 'box' } } : {});
  let plan = cashIn('10');
  const { bodiesTo } = await show(() => plan, {
    'PUT receipt': ({ body }) => {
      plan = cashIn((body as { cash: string | 0 }).cash);
    },
  });
  await type('input-cash-amount', '12');
  // The unsaved 12 is in the field when the stored 10 is deleted. The deletion goes out as a
  // receipt with cash 0 and must clear the field as well.
  await press('cash-box-discard');
  await press('cash-box-delete-confirm');
  await waitFor(() => expect(screen.getByTestId('input-cash-amount')).toHaveProp('value', ''));
  await type('input-cash-amount', '30');
  await isEnabled('cash-box-save');
  // A single press has to be enough. The screen's own deletion is no foreign change, so the 30 is
  // sent without asking first.
  await press('cash-box-save');
  await waitFor(() => expect(bodiesTo('receipt')).toMatchObject([{ cash: 0 }, { cash: '30' }]));
});

test('whoever has agreed to a change, and closed the sheet, is asked anew about the next one', async () => {
  const paid = { paymentId: 'p', paymentType: 'pos', amount: 400 };
  const theirs = { paymentId: 'q', paymentType: 'pos', amount: 100 };
  // Any number of card payments in the one row; the deletion handler below goes back to `p` alone.
  const withPayments = (...paymentDetailList: (typeof paid)[]) =>
    planOf({ remain: 500, list: [{ orderPaymentId: 'row', paymentDetailList }] });
  let plan = withPayments(paid);
  const { sent } = await show(() => plan, {
    'POST posPayment/del': () => {
      plan = withPayments(paid);
    },
  });
  // Opens the sheet while only `p` is there, adds a colleague's `q` behind it and confirms. The
  // sheet must answer with the change to 100 Rial instead of removing anything.
  const askedOf = async () => {
    await isEnabled('btn-payment-remove-all');
    await press('btn-payment-remove-all');
    await screen.findByTestId('sheet-remove-all-payments-confirm');
    plan = withPayments(paid, theirs);
    await press('sheet-remove-all-payments-confirm');
    return screen.findByText(/«پرداخت کارتخوان» به «۱۰۰ ریال» تغییر کرده است/);
  };
  expect(await askedOf()).toBeTruthy();
  // Closing the sheet has to forget the consent given in it. Otherwise the second round, with the
  // very same change, would pass without a question.
  await press('sheet-remove-all-payments-cancel');
  await waitFor(() => expect(screen.queryByTestId('sheet-remove-all-payments')).toBeNull());
  // Removes `q` again, so that the second round starts from the same plan as the first.
  await press('pos-q-delete');
  await press('pos-q-confirm-confirm');
  await waitFor(() => expect(screen.queryByTestId('pos-q')).toBeNull());
  expect(await askedOf()).toBeTruthy();
  // Both rounds ended in a question, so no DELETE request may have been sent at all.
  expect(linesOf(sent).filter((line) => line.startsWith('DELETE'))).toEqual([]);
});

test('choosing the payment term that the sale has builds its plan anew', async () => {
  let cash = { amount: 900, remain: 900 };
  const { bodiesTo } = await show(() => planOf(cash));
  await screen.findByText('پرداخت نقدی: ۹۰۰ ریال');
  await isEnabled('select-payment-term');
  // The server would now work out 800 instead of 900. The screen can learn this only by asking for
  // the plan again.
  cash = { amount: 800, remain: 800 };
  await press('select-payment-term');
  await press('select-payment-term-picker-option-now');
  expect(await screen.findByText('پرداخت نقدی: ۸۰۰ ریال')).toBeTruthy();
  // Readings on opening send null as the term. Here the term is named although it is the current
  // one, so the choice was not skipped as unchanged.
  expect(bodiesTo('orderPayment/faceToFace/createHeader').at(-1)).toMatchObject({ paymentTermId: 'now' });
});

test('whole Rial alone are paid', async () => {
  const { bodiesTo } = await show(planOf({ remain: 900 }), { 'POST posPayment': () => null });
  await type('input-pos-tracking', '12');
  // A dot followed by a single digit is a fraction and is refused. In "12.500" below the dot
  // separates thousands, so 12500 is sent. The one recorded body shows that the refused input
  // never left the screen.
  await type('input-pos-amount', '12.5');
  await isEnabled('pos-draft-save');
  await press('pos-draft-save');
  expect(await screen.findByText('فقط عدد صحیح ریال پذیرفته می‌شود.')).toBeTruthy();
  await type('input-pos-amount', '12.500');
  await press('pos-draft-save');
  await waitFor(() => expect(bodiesTo('posPayment')).toMatchObject([{ amount: '12500' }]));
});

// The number is both the expected count of requests and the switch for what to wait for. The
// middle value serves the table alone and is not used by the test.
test.each([
  ['open', 'POST orderPayment/faceToFace/nesieh', 1],
  [CONFIRMED_RECEIPT_STATE, 'nothing', 0],
])('takes back the nesieh of a paid order, unless its receipt is confirmed: %s', async (state, _, times) => {
  // Nothing is open any more, yet a due date is still stored: the state in which the deferral has
  // to be withdrawn without the user doing anything.
  let plan = planOf({ remain: 0, dueDate: '2024-03-23' }, { payableNesieh: true });
  const { bodiesTo } = await show(() => plan, {
    'POST receipt/list': () => ({ list: [{ isSystemCreated: true, receiptState: state }] }),
    'POST orderPayment/faceToFace/nesieh': () => {
      // Without the due date the next reading gives no reason to withdraw again. Were it left in
      // place, the expected single request would not prove that the screen stops by itself.
      plan = planOf({ remain: 0 }, { payableNesieh: true });
    },
  });
  // Waits for the date field or for the lock notice, depending on the receipt, so the requests are
  // checked on a screen that has its data. For the confirmed receipt `Array(0)` makes the expected
  // list empty.
  await screen.findByTestId(times ? 'input-nesieh-date' : 'payment-receipt-lock');
  expect(bodiesTo('orderPayment/faceToFace/nesieh')).toEqual(
    Array(times).fill({ dueDate: null, dueAmount: null, orderHeaderId: ORDER, orderPaymentTermId: 'row' }),
  );
});

test('attaches the back of a cheque, and keeps the picture for another try when that fails', async () => {
  jest.mocked(pickImage).mockResolvedValue(PICTURE);
  jest.mocked(finishImage).mockResolvedValue(PICTURE);
  const uploads: unknown[] = [];
  // One picture is there already, so the upload below goes to slot 2.
  const cheque = { paymentId: CHEQUE, paymentType: 'cheque', imageNames: ['front.jpg'] };
  const credit = {
    amount: 900,
    remain: 900,
    list: [{ orderPaymentId: 'month', paymentDetailList: [cheque] }],
  };
  await show(
    { paymentTermId: 'month', credit },
    {
      'POST orderPayment/faceToFace/upload': ({ body }) => {
        uploads.push(body);
        // The first upload alone fails. Its body is recorded before the throw, so `uploads` counts
        // attempts and not successes.
        if (uploads.length === 1) throw new ApiError('network', 'قطع');
      },
    },
  );
  await press(`cheque-${CHEQUE}-attach-2`);
  await press(`cheque-${CHEQUE}-source-gallery`);
  await press(`cheque-${CHEQUE}-cropper-whole`);
  await waitFor(() => expect(uploads).toHaveLength(1));
  await isEnabled(`cheque-${CHEQUE}-cropper-whole`);
  // Pressed again without choosing a picture anew: the cropper has stayed open with it and closes
  // after the second upload succeeds.
  await press(`cheque-${CHEQUE}-cropper-whole`);
  await waitFor(() => expect(screen.queryByTestId(`cheque-${CHEQUE}-cropper`)).toBeNull());
  // Iterating the form data gives name and value pairs. Index 1 is the second attempt, which must
  // be as complete as the first; the file comes first and the fields follow in this order.
  const parts = [...(uploads[1] as Iterable<[string, unknown]>)];
  expect(parts[0]?.[0]).toBe('file');
  expect(parts.slice(1)).toEqual([
    ['orderHeaderId', ORDER],
    ['id', CHEQUE],
    ['isCreatPaymentDetail', 'false'],
    ['slot', '2'],
  ]);
});

describe('the final registration', () => {
  // Starts from a fully paid order, since the button stays disabled while something blocks the
  // registration, and leaves the sheet open for the test to go on.
  const open = async (answers: Answers) => {
    const shown = await show(planOf({ remain: 0 }), {
      'PUT order': () => null,
      'POST report': () => null,
      ...answers,
    });
    await isEnabled('btn-payment-finalize');
    await press('btn-payment-finalize');
    return shown;
  };

  test('counts as done when the order moved on and only the answer was lost', async () => {
    // The header answer reads this variable each time. After the lost answer the order is found in
    // the invoice state, which is the proof that the registration went through.
    let orderState: string = HEADER.orderState;
    const { bodiesTo } = await open({
      [`GET order/orderHeaderId/${ORDER}`]: () => ({ ...HEADER, orderState, factorDescription: 'نقد' }),
      'PUT order/orderStateChange': () => {
        orderState = ORDER_STATE.invoice;
        lost();
      },
    });
    await press('btn-finalize-vat');
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice'));
    // Nobody has changed the description.
    expect(bodiesTo('order')).toEqual([]);
    // No second attempt was made, and the invoice was still printed and sent to the customer's
    // number, as after an ordinary success.
    expect(bodiesTo('order/orderStateChange')).toHaveLength(1);
    expect(bodiesTo('report')).toEqual([
      {
        reportName: 'sal_final_invoice',
        reportParams: expect.objectContaining({
          printMode: 'printAndSms',
          mobile: HEADER.tel,
          pageSize: 'a4l',
        }),
      },
    ]);
  });

  test('asks again when a colleague has taken a card payment away and more is on credit', async () => {
    const paid = { paymentId: 'p', paymentType: 'pos', amount: 400 };
    const list = (paymentDetailList: (typeof paid)[]) => [{ orderPaymentId: 'row', paymentDetailList }];
    // 400 paid by card and 500 on credit. When the card payment disappears, the whole 900 would be
    // on credit, which the user has not agreed to.
    let plan = planOf({ remain: 500, dueDate: '2124-03-23', list: list([paid]) });
    const answers = {
      'POST orderPayment/faceToFace/createHeader': () => plan,
      'PUT order/orderStateChange': () => null,
    };
    const { bodiesTo } = await open(answers);
    plan = planOf({ remain: 900, dueDate: '2124-03-23', list: list([]) });
    await press('btn-finalize-vat');
    // Waits until the plan has been read again, because the missing state change checked below
    // would prove nothing before that.
    await waitFor(() =>
      expect(bodiesTo('orderPayment/faceToFace/createHeader').length).toBeGreaterThanOrEqual(3),
    );
    await isEnabled('btn-finalize-vat');
    expect(screen.getByTestId('finalize-problem')).toHaveTextContent(
      /«پرداخت کارتخوان» به «—» و «نسیه» به «۹۰۰ ریال/,
    );
    expect(bodiesTo('order/orderStateChange')).toEqual([]);
    // The plan is the same as in the question just shown, so this press counts as consent and the
    // registration is sent.
    await press('btn-finalize-vat');
    await waitFor(() => expect(bodiesTo('order/orderStateChange')).toHaveLength(1));
  });

  test('writes a description that was typed, stored and cleared again', async () => {
    let isRefused = true;
    // Changed by the PUT and served by the header answer, as a real server would keep it.
    let factorDescription = '';
    const { bodiesTo } = await open({
      [`GET order/orderHeaderId/${ORDER}`]: () => ({ ...HEADER, factorDescription }),
      'PUT order': ({ body }) => {
        ({ factorDescription } = body as { factorDescription: string });
      },
      'PUT order/orderStateChange': () => {
        if (isRefused) throw new ApiError('business', 'نشد');
      },
    });
    await type('input-finalize-description', 'فوری');
    await press('btn-finalize-vat');
    await isEnabled('btn-finalize-vat');
    // The description is stored although the state change after it was refused. It is written
    // first, so a failed registration can leave it behind.
    expect(factorDescription).toBe('فوری');
    isRefused = false;
    // Empty is also what the order had when the sheet opened. The comparison must be with the
    // stored text; against the first one, the clearing would look like no change and the old
    // description would stay.
    await type('input-finalize-description', '');
    await press('btn-finalize-vat');
    await waitFor(() => expect(bodiesTo('order/orderStateChange')).toHaveLength(2));
    expect(factorDescription).toBe('');
  });

  test('of an order from a warehouse prints nothing, and stays open when it is refused', async () => {
    let isRefused = true;
    const { bodiesTo } = await open({
      // An order with a warehouse offers one confirm button in place of the one with VAT, and the
      // customer here has no phone number.
      [`GET order/orderHeaderId/${ORDER}`]: () => ({ ...HEADER, warehouseId: 'w', tel: null }),
      'PUT order/orderStateChange': () => {
        if (isRefused) throw new ApiError('business', 'نشد');
      },
    });
    await type('input-finalize-description', 'تحویل فردا');
    await press('btn-finalize-confirm');
    await isEnabled('btn-finalize-confirm');
    // After a refusal the user stays on the screen and the typed description is not lost.
    expect(router.dismissTo).not.toHaveBeenCalled();
    expect(screen.getByTestId('input-finalize-description')).toHaveProp('value', 'تحویل فردا');
    isRefused = false;
    await press('btn-finalize-confirm');
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalledWith('/create-invoice'));
    // Looks for the write without counting, since the test is about its content. The empty report
    // list afterwards shows that the success printed nothing.
    expect(bodiesTo('order')).toContainEqual({ orderHeaderId: ORDER, factorDescription: 'تحویل فردا' });
    expect(bodiesTo('report')).toEqual([]);
  });
});
