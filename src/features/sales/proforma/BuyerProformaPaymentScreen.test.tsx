/*
 * Runs the buyer's payment screen against faked server answers and checks what it shows, which
 * requests it sends and where it navigates. `show` sets default answers, signs a buyer in, places
 * them on the route and renders the screen; a test passes in just the answers that it needs to
 * differ. Several tests change a local variable such as `plan` or `list` between presses, so the
 * next read of the same endpoint finds the server in another state. What was written, or held
 * back, is then judged by the requests collected in `sent`.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { setApiHandlers } from '@/core/http/services';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentPlan } from '../../orders/payments';
import { MISSING_IMAGE_MESSAGE } from '../payment/rules';
import type { ConfirmedOrderRow } from '../records';
import { BuyerProformaPaymentScreen } from './BuyerProformaPaymentScreen';
import { BUYER_PROFORMA_STATE_ID } from './rules';

// An empty module takes the place of the image tools, so their real code isn't loaded here.
jest.mock('@/platform/imageTools', () => ({}));

/**
 * Has no `ownerGradeId`; a test that needs the seller's grade spreads this row and adds one.
 */
const ROW: ConfirmedOrderRow = {
  orderHeaderId: 'o',
  orderStateId: ORDER_STATE.proformaReceived,
  ownerNetworkId: 'seller',
  sellerBusinessName: 'یدک‌سرا',
};
const TERMS = [
  { paymentTermId: 'cash', description: 'نقد' },
  { paymentTermId: 'month', description: 'یک‌ماهه' },
];
/**
 * Allows only `month`, the second of `TERMS`: a screen that simply took the first term of the list
 * would end up at `cash` and fail the test.
 */
const CAMPAIGN = {
  salesCampaignId: 'c',
  campaignTitle: 'پاییزه',
  campaignAllowedPaymentTerms: [{ ownerPaymentTermId: 'month' }],
};

/**
 * One voucher of 100 covers the whole cash share, so nothing remains open. With `null` the same
 * payment lacks its picture, which is enough to block the confirmation.
 */
const paidPlan = (imageName: string | null): PaymentPlan => ({
  paymentTermId: 'cash',
  cash: {
    amount: 100,
    remain: 0,
    list: [
      {
        orderPaymentId: 'row',
        paymentDetailList: [{ paymentId: 'v', paymentType: 'voucher', amount: 100, imageName }],
      },
    ],
  },
});

/**
 * Under a term, 100 is open and nothing is paid. Without one the plan has no shares at all.
 */
const planOf = (paymentTermId: unknown): PaymentPlan => ({
  paymentTermId: paymentTermId as string | null,
  ...(paymentTermId ? { cash: { amount: 100, remain: 100, list: [{ orderPaymentId: 'row' }] } } : {}),
});

/** Keeps the term that a plan was last built under. */
function planServer() {
  // A `null` term in the request only reads, so it must not wipe what was chosen: asking with
  // null, `cash`, null answers with no term, `cash`, `cash`.
  let term: unknown = null;
  return ({ body }: { body: unknown }) => {
    term = (body as { paymentTermId: unknown }).paymentTermId ?? term;
    return planOf(term);
  };
}

/**
 * The test's own answers are spread last, so a key given there replaces the default of the same
 * name.
 */
async function show(answers: Parameters<typeof answerRequests>[0] = {}) {
  const sent = answerRequests({
    'GET menus': () => [],
    'POST check': () => ({ roleList: [] }),
    [`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`]: () => ({ list: [ROW] }),
    'GET order/orderHeaderId/o': () => ({ orderState: ORDER_STATE.proformaReceived }),
    'GET order/customerCreditOffset/o': () => null,
    'GET salesCampaign/buyer/order/o': () => null,
    'GET salesCampaign/buyer/mine': () => [],
    'POST credit/remain/params': () => null,
    'POST receipt/list': () => ({ list: [] }),
    'POST ownerbank/payable/list': () => [],
    'POST orderPayment/list': () => TERMS,
    'POST orderPayment/createHeader': planServer(),
    ...answers,
  });
  await signInBuyer();
  await standAt({ params: { id: 'o', poNo: '5201' } });
  await showInApp(<BuyerProformaPaymentScreen />);
  // Filters anew on each call, so requests sent after `show` has returned are counted too.
  const plansAsked = () =>
    sent.filter(({ url }) => url === 'orderPayment/createHeader').map(({ body }) => body);
  return { sent, plansAsked };
}

const termIs = (label: string) =>
  waitFor(() =>
    expect(screen.getByTestId('select-buyer-payment-term')).toHaveProp(
      'accessibilityLabel',
      `روش پرداخت: ${label}`,
    ),
  );
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test("starts with the campaign's term, and reads the plan again once the seller's grade is known", async () => {
  const { plansAsked } = await show({
    [`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`]: () => ({
      list: [{ ...ROW, ownerGradeId: 'g' }],
    }),
    'GET salesCampaign/buyer/order/o': () => CAMPAIGN,
  });
  await termIs('طرح: پاییزه · یک‌ماهه');
  expect(screen.getByText('پرداخت پیش فاکتور ۵۲۰۱')).toBeTruthy();
  // Searches all plan requests, since the one that chooses the campaign's term may come after it.
  // The null term marks a plain read.
  await waitFor(() =>
    expect(plansAsked()).toContainEqual({ orderHeaderId: 'o', paymentTermId: null, shopGradeId: 'g' }),
  );
});

test("leaves the buyer's own choice when the campaign comes late", async () => {
  // Does nothing until the campaign is requested; then the promise puts its own `resolve` here,
  // and the test decides when the answer arrives.
  let tellCampaign = (_campaign: unknown) => {};
  const { plansAsked } = await show({
    'GET salesCampaign/buyer/order/o': () =>
      new Promise((resolve) => {
        tellCampaign = resolve;
      }),
  });
  await waitFor(() => expect(screen.getByTestId('select-buyer-payment-term')).toBeEnabled());
  await press('select-buyer-payment-term');
  await fireEvent.press(await screen.findByText('نقد'));
  await termIs('نقد');
  // Only now can the opening reads finish, after the buyer has already chosen `cash`.
  await act(async () => tellCampaign(CAMPAIGN));
  expect(await screen.findByTestId('buyer-payment-campaign')).toBeTruthy();
  // A preselection by the campaign would have added a later request with `month`.
  expect(plansAsked().at(-1)).toEqual({ orderHeaderId: 'o', paymentTermId: 'cash' });
});

test('confirms only the payments that the buyer has seen, each with its picture', async () => {
  let plan = paidPlan('v.jpg');
  const { sent } = await show({
    'POST orderPayment/createHeader': () => plan,
    'PUT order/orderStateChange': () => null,
  });
  const button = () => screen.getByTestId('btn-buyer-payment-confirm');
  await waitFor(() => expect(button()).toBeEnabled());
  // The server now tells 250 while the screen still shows 100, so the press confirms a plan that
  // the buyer hasn't seen. It must stop with a warning and show the new amount.
  plan = { ...plan, cash: { ...plan.cash, amount: 250 } };
  await press('btn-buyer-payment-confirm');
  expect(await screen.findByTestId('buyer-payment-changed')).toBeTruthy();
  expect(screen.getByText('پرداخت نقدی: ۲۵۰ ریال')).toBeTruthy();

  // Back to 100, but without the picture: the second press has to fail on what the server holds
  // now, not on what the screen shows.
  plan = paidPlan(null);
  const onRequestError = jest.fn();
  setApiHandlers({ onRequestError });
  await press('btn-buyer-payment-confirm');
  await waitFor(() =>
    expect(onRequestError.mock.lastCall?.[0]).toMatchObject({ message: MISSING_IMAGE_MESSAGE }),
  );
  // The plan is read again after the failure, and its missing picture then blocks the button
  // itself.
  await waitFor(() => expect(button()).toBeDisabled());
  expect(linesOf(sent)).not.toContain('PUT order/orderStateChange');
});

test('says of a proforma that its seller has taken back where it went', async () => {
  let list = [ROW];
  const { sent } = await show({
    [`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`]: () => ({ list }),
    'POST orderPayment/createHeader': () => paidPlan('v.jpg'),
    'GET order/orderHeaderId/o': () => {
      throw new ApiError('notFound', 'پیدا نشد');
    },
    'GET order/orderHeaderSummery': () => [],
    'POST order/orderStateList': () => [],
  });
  await waitFor(() => expect(screen.getByTestId('btn-buyer-payment-confirm')).toBeEnabled());
  // Between the first reading and the press only this list changes; the plan stays payable
  // throughout.
  list = [];
  await press('btn-buyer-payment-confirm');
  expect(await screen.findByText(/وضعیت این پیش فاکتور تغییر/)).toBeTruthy();
  expect(linesOf(sent)).not.toContain('PUT order/orderStateChange');
});

test('a confirmation counts even if its answer is lost', async () => {
  let isPaid = false;
  const { sent } = await show({
    [`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`]: () => ({
      list: isPaid ? [] : [{ ...ROW, ownerGradeId: 'g' }],
    }),
    'GET order/orderHeaderId/o': () => ({
      orderState: isPaid ? ORDER_STATE.financialReview : ORDER_STATE.proformaReceived,
    }),
    'POST orderPayment/createHeader': () => paidPlan('v.jpg'),
    'PUT order/orderStateChange': () => {
      // Set before the error is thrown: the server has done the write and only its answer is
      // missing.
      isPaid = true;
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  const button = () => screen.getByTestId('btn-buyer-payment-confirm');
  await waitFor(() => expect(button()).toBeEnabled());
  await press('btn-buyer-payment-confirm');
  await waitFor(() =>
    expect(router.replace).toHaveBeenCalledWith({ pathname: '/basket', params: { tab: 'tracking' } }),
  );
  expect(sent.find(({ method }) => method === 'PUT')?.body).toEqual({
    orderHeaderId: 'o',
    stateForward: true,
    currentState: ORDER_STATE.proformaReceived,
  });
  // The order has left the proformas, and nothing starts over.
  const linesAfter = () => linesOf(sent).slice(linesOf(sent).indexOf('PUT order/orderStateChange'));
  // Waiting for this read first gives the next check its meaning, as the emptied list has been
  // asked for by then.
  await waitFor(() =>
    expect(linesAfter()).toContain(`GET order/orderConfirmdList/${BUYER_PROFORMA_STATE_ID}`),
  );
  // If the row vanished with the list, its grade would go too, and the changed grade would load
  // the terms once more.
  expect(linesAfter()).not.toContain('POST orderPayment/list');
  expect(screen.getByText('فروشنده: یدک‌سرا')).toBeTruthy();
  // A successful confirmation keeps the button disabled, though the plan itself would still allow
  // it.
  expect(button()).toBeDisabled();
});

test('stays where the buyer has gone when the confirmation answers late', async () => {
  let answer = (_reply: unknown) => {};
  const { sent } = await show({
    'POST orderPayment/createHeader': () => paidPlan('v.jpg'),
    'PUT order/orderStateChange': () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  });
  await waitFor(() => expect(screen.getByTestId('btn-buyer-payment-confirm')).toBeEnabled());
  await press('btn-buyer-payment-confirm');
  await waitFor(() => expect(linesOf(sent)).toContain('PUT order/orderStateChange'));
  // The buyer moves to another screen while the confirmation is still unanswered.
  await standAt({ params: { id: 'o', poNo: '5201' }, isFocused: false });
  await act(async () => answer(null));
  await waitFor(() => expect(currentToast()?.text).toBe('پرداخت پیش فاکتور ثبت شد.'));
  // The toast tells of the success anywhere, but navigating now would pull the buyer away from
  // where they are.
  expect(router.replace).not.toHaveBeenCalled();
});

// The second case has no payment to delete, yet its term can still be removed, so the button must
// be enabled there too.
test.each([
  ['all payments', paidPlan('v.jpg')],
  ['a term under which nothing is paid', planOf('cash')],
])('removes %s and reads what is left', async (_, seen) => {
  let plan = seen;
  const { sent } = await show({
    'POST orderPayment/createHeader': () => plan,
    'DELETE orderPayment/delete/withDetails/o': () => {
      plan = planOf(null);
    },
  });
  await waitFor(() => expect(screen.getByTestId('btn-buyer-payment-remove-all')).toBeEnabled());
  await press('btn-buyer-payment-remove-all');
  await press('sheet-buyer-remove-all-payments-confirm');
  await termIs('انتخاب روش پرداخت');
  expect(
    await screen.findByText('روش پرداخت را انتخاب کنید تا سهم‌های نقدی و اعتباری ساخته شوند.'),
  ).toBeTruthy();
  // The last request has to be a read, as the screen must show the server's plan after the
  // deletion.
  expect(linesOf(sent).at(-1)).not.toContain('DELETE');
  expect(screen.getByTestId('btn-buyer-payment-remove-all')).toBeDisabled();
});
