/*
 * Presses the buyer's buttons against a preview server made of fixtures and counts the requests
 * that go out. `begin` starts the server and returns switches that lose an answer, refuse an
 * order's header or replace it. Each entry of `WRITES` first loads what its screen would have
 * seen, then gives the press. The order matters: the server starts first, the screen is opened
 * next, and the switches are set just before the press.
 */
import { ApiError, errorFromResponse } from '@/core/http/envelope';
import { basketFixtures } from '@/fixtures/buying';
import { proformaFixtures } from '@/fixtures/proforma';
import { saleFixtures } from '@/fixtures/salePayment';
import { demoId } from '@/fixtures/values';
import { servePreview } from '@/testing/preview';
import type { SentRequest } from '@/testing/server';
import { noticeLinesOf } from '../../buying/tracking/actions';
import { fetchBuyerTracking } from '../../buying/tracking/api';
import { trackingWrites } from '../../buying/tracking/writes';
import { fetchPaymentPlan } from '../../orders/api';
import { createPaymentHeader, fetchBuyerProformaOrder } from '../payment/api';
import { fetchLegacyPayments } from './api';
import { proformaWrites } from './writes';

function begin() {
  const line = {
    /** The answer of the next request with this line is lost. */
    loses: '',
    /** The status with which the header of an order is refused, and what it tells otherwise. */
    refusesHeader: 0,
    header: undefined as object | undefined,
  };
  const fixtures = [...basketFixtures(), ...proformaFixtures(), ...saleFixtures()];
  const { ask, sent } = servePreview(fixtures, (reply, request) => {
    const isHeader = request.url.startsWith('order/orderHeaderId/');
    if (isHeader && line.refusesHeader) throw errorFromResponse(line.refusesHeader, {});
    // For anything but a replaced header, `reply()` runs before the loss below. The request has
    // then been carried out and only its answer is missing.
    const said = (isHeader && line.header) || reply();
    if (line.loses !== lineOf(request)) return said;
    // Cleared before throwing, so one request is lost and a repeat of it gets its answer.
    line.loses = '';
    throw new ApiError('network', 'قطع');
  });
  // Adds to `line` itself and returns that same object. A copy would leave the handler above
  // reading the old switches, and setting them in a test would do nothing.
  return Object.assign(line, {
    ask,
    countOf: (request: string) => sent.filter((one) => lineOf(one) === request).length,
  });
}
/**
 * Gives lines such as 'PUT root/orderPayment/proforma-dev-2', which must match in full to be
 * counted or lost.
 */
const lineOf = ({ area, method, url }: SentRequest) => `${method} ${area}/${url}`;
type Line = ReturnType<typeof begin>;

async function requestOf(id: string) {
  const row = (await fetchBuyerTracking()).find(({ orderHeaderId }) => orderHeaderId === id);
  if (!row) throw new Error(`${id} is gone.`);
  return row;
}

/** Each as its screen opens it; gives what its button does. */
const WRITES: Record<string, [request: string, open: (line: Line) => Promise<(form?: object) => unknown>]> = {
  'confirm a payment notice': [
    'PUT fin/receipt/stateChange',
    async () => {
      const row = await requestOf('dev-po-3');
      const seen = noticeLinesOf(await fetchPaymentPlan(row.orderHeaderId, row.ownerGradeId));
      return (form) =>
        trackingWrites.confirmNotice({ row, receiptId: row.noticeReceiptId ?? '', seen }, form);
    },
  ],
  'take a request back': [
    'PUT sal/order/orderStateChange',
    async () => {
      const row = await requestOf('dev-po-1');
      return (form) => trackingWrites.revise({ row, reason: 'قیمت' }, form);
    },
  ],
  ...Object.fromEntries(
    ['proforma-dev-1', 'dev-po-1'].map((id) => [
      `pay ${id}`,
      [
        'PUT sal/order/orderStateChange',
        async ({ ask }: Line) => {
          ask('DELETE orderPayment/delete/withDetails/o');
          await createPaymentHeader(id, demoId(1002), null, 'buyer');
          ask('POST voucher', { amount: '18000000', voucherDesc: '7' });
          ask('POST orderPayment/upload');
          // Read after the voucher and the upload, so that `seen` has them in it; the confirmation
          // compares it with what is stored by then.
          const seen = await createPaymentHeader(id, null, null, 'buyer');
          const state = (await fetchBuyerProformaOrder(id))?.orderStateId ?? null;
          return (form?: object) =>
            proformaWrites.confirm({ orderHeaderId: id, shopGradeId: null, state, seen }, form);
        },
      ],
    ]),
  ),
  'correct payments by a picture alone': [
    'PUT root/orderPayment/proforma-dev-2',
    async ({ ask }) => {
      // Read before the upload, since a picture may be stored as soon as it is uploaded.
      const seen = await fetchLegacyPayments('proforma-dev-2');
      const imageName = String(ask('POST orderPayment/upload'));
      const typed = { [seen[0]?.orderPaymentId ?? '']: { imageName } };
      return (form) => proformaWrites.correct({ orderHeaderId: 'proforma-dev-2', seen, typed }, form);
    },
  ],
};

describe.each(Object.entries(WRITES))('%s', (_, [request, open]) => {
  // Neither a refused header nor a failing one may keep the first press from being sent.
  test.each([
    ['as it is', {}],
    ['without a header for the buyer', { refusesHeader: 403 }],
    ['with a header that fails', { refusesHeader: 500 }],
  ])('a first press sends it: the service %s', async (_case, change) => {
    const line = begin();
    const press = await open(line);
    // Set only now, so that the press meets the change and the requests that opened the screen
    // don't.
    Object.assign(line, change);
    await press();
    expect(line.countOf(request)).toBe(1);
  });
});

test('a notice whose answer was lost is confirmed once, though the request stays where it stands', async () => {
  const [request, open] = WRITES['confirm a payment notice']!;
  const line = begin();
  const press = await open(line);
  line.loses = request;
  // Resolves although the answer was lost: the write finds its work done and doesn't send it
  // again.
  await press();
  expect(line.countOf(request)).toBe(1);
});

test('a picture that stood there before says nothing of a correction whose answer was lost', async () => {
  const [request, open] = WRITES['correct payments by a picture alone']!;
  const line = begin();
  const press = await open(line);
  // Shared by both presses, which makes the second a new try of the same form.
  const form = {};
  line.loses = request;
  // The stored payments held the picture before this press and the order hasn't moved on, so
  // nothing proves that the correction arrived. The press fails, and the next one sends it again,
  // which makes 2.
  await expect(press(form)).rejects.toThrow();
  await press(form);
  expect(line.countOf(request)).toBe(2);
});

test('the receiving warehouse is judged by what opened its sheet', async () => {
  const line = begin();
  line.header = { needsMirrorWarehouse: true, warehouseId: 'dev-wh-1' };
  const choices = [{ value: 'dev-wh-1', label: 'انبار مرکزی' }];
  const typed = { warehouseId: 'dev-wh-1' };
  const form = {};
  const press = () =>
    trackingWrites.setWarehouse(
      { orderHeaderId: 'dev-po-1', choices, seen: { warehouseId: null }, typed },
      form,
    );
  const count = () => line.countOf('PUT sal/order/mirror/warehouse');
  // The header already names the warehouse that was typed, yet the request goes out, because the
  // header still says that one is needed.
  await press();
  expect(count()).toBe(1);
  // Somebody has chosen one, and the service doesn't say which.
  line.header = { needsMirrorWarehouse: false };
  // The sheet was opened with no warehouse, so the change is told first. Pressing again with the
  // same `form` goes through and brings the count to 2.
  await expect(press()).rejects.toThrow('«انبار دریافت» به «انبار دیگری»');
  await press();
  expect(count()).toBe(2);
});
