import { useMutation } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import type { PaymentDetail, PaymentPlan } from '../../orders/payments';
import { noticeLinesOf } from './actions';
import { useBuyerActionCountState, useRequestRevision } from './queries';
import { trackingWrites } from './writes';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

const client = createTestClient();
afterEach(() => client.clear());

const show = <Result,>(hook: () => Result) => renderHook(hook, { wrapper: queryFrame(client) });

const fail = () => {
  throw new Error('lost');
};

test('a revision stands even when the drafts cannot be read afterwards', async () => {
  const row = { orderHeaderId: 'o', orderState: ORDER_STATE.purchaseRequest };
  answerRequests({
    'POST order/orderStateList': () => [row],
    'PUT order/orderStateChange': () => null,
    'GET order/orderHeaderSummery': fail,
  });
  const { result } = await show(useRequestRevision);
  await act(async () => {
    expect(await result.current.mutateAsync({ row, reason: 'قیمت' })).toEqual({
      hadMessage: false,
      basket: null,
    });
  });
});

test('a revision goes ahead where the list names the state as the seller does', async () => {
  const row = { orderHeaderId: 'o', orderState: ORDER_STATE.proformaReceived };
  const sent = answerRequests({
    'POST order/orderStateList': () => [{ ...row, orderState: ORDER_STATE.proforma.toUpperCase() }],
    'PUT order/orderStateChange': () => null,
  });
  await trackingWrites.revise({ row, reason: 'قیمت' });
  expect(linesOf(sent)).toContain('PUT order/orderStateChange');
});

test('an offer that the buyer has not seen is given up only when asked again', async () => {
  const row = { orderHeaderId: 'o', orderState: ORDER_STATE.proformaReceived, netAmount: 500 };
  const sent = answerRequests({
    'POST order/orderStateList': () => [{ ...row, netAmount: 400 }],
    'PUT order/orderStateChange': () => null,
  });
  const form = {};
  const revise = () => trackingWrites.revise({ row, reason: 'گران است' }, form);
  await expect(revise()).rejects.toThrow('۴۰۰ ریال');
  expect(linesOf(sent)).not.toContain('PUT order/orderStateChange');
  await revise();
  expect(linesOf(sent)).toContain('PUT order/orderStateChange');
});

test('a payment that the sheet has not shown is confirmed only when asked again', async () => {
  const row = { orderHeaderId: 'o', orderState: ORDER_STATE.financialReview, needsBuyerAction: true };
  const paymentOf = (paymentId: string, amount: number) => ({ paymentId, paymentType: 'pos', amount });
  const planOf = (...paymentDetailList: PaymentDetail[]): PaymentPlan => ({
    cash: { list: [{ orderPaymentId: 'p', paymentDetailList }] },
  });
  let plan = planOf(paymentOf('b', 7), paymentOf('a', 5));
  const sent = answerRequests({
    'POST order/orderStateList': () => [row],
    'POST orderPayment/v1/list': () => plan,
    'PUT receipt/stateChange': () => null,
  });
  const seen = noticeLinesOf(planOf(paymentOf('a', 5), paymentOf('b', 7)));
  const confirm = (form = {}) => trackingWrites.confirmNotice({ row, receiptId: 'r', seen }, form);
  const count = () => linesOf(sent).filter((line) => line === 'PUT receipt/stateChange').length;
  await confirm();
  expect(count()).toBe(1);

  plan = planOf(paymentOf('a', 5), paymentOf('b', 9));
  const form = {};
  await expect(confirm(form)).rejects.toThrow('«پرداخت کارتخوان · نقدی» به «۹ ریال»');
  expect(count()).toBe(1);
  await confirm(form);
  expect(count()).toBe(2);
});

test('counts the requests that wait for the buyer again after every write', async () => {
  let count = 1;
  const sent = answerRequests({ 'GET order/buyerActionCount': () => count });
  const { result } = await show(() => ({
    state: useBuyerActionCountState(),
    write: useMutation({ mutationFn: async () => null }),
  }));
  await waitFor(() => expect(result.current.state).toEqual({ count: 1, loaded: true }));
  count = 0;
  await act(async () => void (await result.current.write.mutateAsync()));
  await waitFor(() => expect(result.current.state.count).toBe(0));
  expect(linesOf(sent)).toEqual(['GET order/buyerActionCount', 'GET order/buyerActionCount']);
});
