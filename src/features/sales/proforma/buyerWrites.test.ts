import { AxiosError, AxiosHeaders } from 'axios';
import type { ServiceArea } from '@/core/config';
import { type DevFixture, devFixtureOf, registerDevFixture } from '@/core/http/devFixtures';
import { api } from '@/core/http/services';
import { basketFixtures } from '@/fixtures/buying';
import { registerBuyerProformaDevFixtures } from '@/fixtures/proforma';
import { registerFixtures } from '@/fixtures/register';
import { saleFixtures } from '@/fixtures/salePayment';
import { demoId } from '@/fixtures/values';
import { noticeLinesOf } from '../../buying/tracking/actions';
import { fetchBuyerTracking } from '../../buying/tracking/api';
import { trackingWrites } from '../../buying/tracking/writes';
import { fetchPaymentPlan } from '../../orders/api';
import { createPaymentHeader, fetchBuyerProformaOrder } from '../payment/api';
import { fetchLegacyPayments } from './api';
import { proformaWrites } from './writes';

jest.mock('@/core/http/devFixtures', () => {
  const actual = jest.requireActual('@/core/http/devFixtures');
  const registry = actual.createDevFixtureRegistry(true);
  return { ...actual, registerDevFixture: registry.register, devFixtureOf: registry.matching };
});

const HEADER = 'order/orderHeaderId/*';

/** The sample replies of the service. */
function begin() {
  registerFixtures(basketFixtures());
  registerBuyerProformaDevFixtures();
  registerFixtures(saleFixtures());
  const line = {
    /** The answer of the next request with this line is lost. */
    loses: '',
    /** The status with which the header of an order is refused. */
    refusesHeader: 0,
    sent: [] as string[],
    ask: (service: string, method: string, path: string, body?: unknown) =>
      devFixtureOf(service, method, path)?.(body, path),
  };
  for (const area of Object.keys(api) as ServiceArea[]) {
    api[area].defaults.adapter = async (config) => {
      const path = config.url ?? '';
      const request = `${config.method?.toUpperCase()} ${area}/${path}`;
      const fixture = devFixtureOf(area, config.method ?? '', path);
      if (!fixture) throw new Error(`No answer for ${request}`);
      line.sent.push(request);
      const reply = (status: number, body: unknown) => {
        return { status, data: JSON.stringify(body), statusText: '', headers: new AxiosHeaders(), config };
      };
      if (line.refusesHeader && path.startsWith('order/orderHeaderId/')) {
        const refusal = reply(line.refusesHeader, {});
        throw new AxiosError('Refused', AxiosError.ERR_BAD_REQUEST, config, null, refusal);
      }
      const body = typeof config.data === 'string' ? JSON.parse(config.data) : config.params;
      const data = fixture(body, path) ?? null;
      if (line.loses === request) {
        line.loses = '';
        throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
      }
      return reply(200, { success: true, data });
    };
  }
  return line;
}
type Line = ReturnType<typeof begin>;
const answer = (path: string, reply: DevFixture) => registerDevFixture('sal', 'GET', path, reply);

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
          ask('root', 'DELETE', 'orderPayment/delete/withDetails/o');
          await createPaymentHeader(id, demoId(1002), null, 'buyer');
          ask('fin', 'POST', 'voucher', { amount: '18000000', voucherDesc: '7' });
          ask('root', 'POST', 'orderPayment/upload');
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
      const seen = await fetchLegacyPayments('proforma-dev-2');
      const imageName = String(ask('root', 'POST', 'orderPayment/upload'));
      const typed = { [seen[0]?.orderPaymentId ?? '']: { imageName } };
      return (form) => proformaWrites.correct({ orderHeaderId: 'proforma-dev-2', seen, typed }, form);
    },
  ],
};

describe.each(Object.entries(WRITES))('%s', (_, [request, open]) => {
  const count = ({ sent }: Line) => sent.filter((one) => one === request).length;

  test.each([
    ['as it is', {}],
    ['without a header for the buyer', { refusesHeader: 403 }],
    ['with a header that fails', { refusesHeader: 500 }],
  ])('a first press sends it: the service %s', async (_case, change) => {
    const line = begin();
    const press = await open(line);
    Object.assign(line, change);
    await press();
    expect(count(line)).toBe(1);
  });
});

test('a notice whose answer was lost is confirmed once, though the request stays where it stands', async () => {
  const [request, open] = WRITES['confirm a payment notice']!;
  const line = begin();
  const press = await open(line);
  line.loses = request;
  await press();
  expect(line.sent.filter((one) => one === request)).toHaveLength(1);
});

test('a picture that stood there before says nothing of a correction whose answer was lost', async () => {
  const [request, open] = WRITES['correct payments by a picture alone']!;
  const line = begin();
  const press = await open(line);
  const form = {};
  line.loses = request;
  await expect(press(form)).rejects.toThrow();
  await press(form);
  expect(line.sent.filter((one) => one === request)).toHaveLength(2);
});

test('the receiving warehouse is judged by what opened its sheet', async () => {
  const line = begin();
  let header: object = { needsMirrorWarehouse: true, warehouseId: 'dev-wh-1' };
  answer(HEADER, () => header);
  const choices = [{ value: 'dev-wh-1', label: 'انبار مرکزی' }];
  const typed = { warehouseId: 'dev-wh-1' };
  registerDevFixture('sal', 'PUT', 'order/mirror/warehouse', () => null);
  const form = {};
  const press = () =>
    trackingWrites.setWarehouse(
      { orderHeaderId: 'dev-po-1', choices, seen: { warehouseId: null }, typed },
      form,
    );
  const count = () => line.sent.filter((one) => one === 'PUT sal/order/mirror/warehouse').length;
  await press();
  expect(count()).toBe(1);
  // Somebody has chosen one, and the service doesn't say which.
  header = { needsMirrorWarehouse: false };
  await expect(press()).rejects.toThrow('«انبار دریافت» به «انبار دیگری»');
  await press();
  expect(count()).toBe(2);
});
