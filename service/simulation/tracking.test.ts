import { fetchBasketHeader, fetchBaskets } from '@/features/buying/baskets/api';
import { buyWithCampaign, campaignWrites } from '@/features/buying/campaigns/writes';
import { noticeLinesOf } from '@/features/buying/tracking/actions';
import { fetchAllBuyerTracking } from '@/features/buying/tracking/api';
import { trackingWrites } from '@/features/buying/tracking/writes';
import { fetchOrderState, fetchPaymentPlan, fetchStateHistory } from '@/features/orders/api';
import { ORDER_STATE } from '@/features/orders/orderState';
import { fetchOrderCampaign } from '@/features/sales/campaigns/api';
import { saleCampaignWrites } from '@/features/sales/campaigns/writes';
import { createPaymentHeader } from '@/features/sales/payment/api';
import { fetchLegacyPayments } from '@/features/sales/proforma/api';
import { proformaWrites } from '@/features/sales/proforma/writes';
import { CAMPAIGN, STORE } from '@/fixtures/buying';
import { fetchBasketCampaign } from '../../src/features/orders/campaigns/api';
import { BUYER, SELLER, shopIdOf } from '../accounts';
import { RESTRICTED_CAMPAIGN } from '../books/order';
import { seededOrderId } from '../books/seed';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

const bought = (place: number) => seededOrderId({ shopId: shopIdOf(1) }, place);
const STATE = 'PUT sal/order/orderStateChange';
const [HOME, SHOP, MALL] = ['dev-wh-1', 'dev-wh-2', 'dev-wh-3'];
const VOUCHER = 'AUTUMN-10';

const rowOf = async (orderHeaderId: string) => {
  const row = (await fetchAllBuyerTracking()).find((one) => one.orderHeaderId === orderHeaderId);
  if (!row) throw new Error('The request is gone.');
  return row;
};
/** As a colleague at the buyer, or the seller, sends it back. */
const sendBack = ({ colleague }: World, orderHeaderId: string, editStateBackDesc?: string) =>
  colleague('PUT', 'sal/order/orderStateChange', { orderHeaderId, stateForward: false, editStateBackDesc });

const redeemed = async (orderHeaderId: string) => (await fetchBasketCampaign(orderHeaderId))?.voucherCode;

/** The baskets with a campaign that the buyer gets from now on. */
async function openCampaign({ colleague }: World) {
  const old = new Set((await fetchBaskets('goods')).map(({ orderHeaderId }) => orderHeaderId));
  const read = async () =>
    (await fetchBaskets('goods')).filter(({ orderHeaderId }) => !old.has(orderHeaderId));
  const { salesCampaignId, title } = CAMPAIGN;
  return {
    read,
    purchase: { sellerOwnerId: STORE.masterOwnerId, salesCampaignId, campaignTitle: title },
    held: async () =>
      Promise.all(
        (await read()).map(async ({ orderHeaderId }) =>
          (await fetchBasketCampaign(orderHeaderId))?.salesCampaignId === salesCampaignId ? 'tied' : 'untied',
        ),
      ),
    make: () => colleague('POST', 'sal/order', { ownerNetworkId: STORE.ownerNetworkId, title }),
  };
}

const KINDS: Kind[] = [
  {
    name: 'confirm a payment notice',
    writes: ['PUT fin/receipt/stateChange'],
    by: BUYER,
    colleague: SELLER,
    async open(world) {
      const row = await rowOf(bought(1));
      const { orderHeaderId, noticeReceiptId: receiptId } = row;
      const seen = noticeLinesOf(await fetchPaymentPlan(orderHeaderId, row.ownerGradeId));
      return {
        press: (form) => trackingWrites.confirmNotice({ row, receiptId: receiptId ?? '', seen }, form),
        held: () => fetchOrderState(orderHeaderId),
        after: ORDER_STATE.awaitingSellerFinancialApproval,
        opposite: {
          act: () => sendBack(world, orderHeaderId),
          after: ORDER_STATE.purchaseRequest,
          stops: true,
        },
      };
    },
  },
  {
    name: 'choose the receiving warehouse',
    writes: ['PUT sal/order/mirror/warehouse'],
    cases: ['corrected'],
    by: BUYER,
    async open({ colleague }) {
      const orderHeaderId = bought(9);
      const write = (warehouseId: string) => (form: object) =>
        trackingWrites.setWarehouse(
          { orderHeaderId, choices: [], seen: { warehouseId: null }, typed: { warehouseId } },
          form,
        );
      return {
        press: write(HOME),
        held: async () => (await fetchBasketHeader(orderHeaderId)).warehouseId,
        after: HOME,
        corrected: { press: write(SHOP), after: SHOP },
        opposite: {
          act: () => colleague('PUT', 'sal/order/mirror/warehouse', { orderHeaderId, warehouseId: MALL }),
          after: MALL,
          stops: true,
        },
      };
    },
  },
  {
    name: 'take a request back for a revision',
    writes: [STATE],
    cases: ['corrected', 'elsewhere'],
    by: BUYER,
    async open(world) {
      const row = await rowOf(bought(6));
      const { orderHeaderId } = row;
      const write = (reason: string) => (form: object) => trackingWrites.revise({ row, reason }, form);
      return {
        press: write('قیمت'),
        held: async () => (await fetchStateHistory(orderHeaderId)).flatMap(({ reason }) => reason ?? []),
        after: ['قیمت'],
        corrected: { press: write('تعداد'), after: ['تعداد'] },
        opposite: { act: () => sendBack(world, orderHeaderId, 'دیگر'), after: ['دیگر'], stops: true },
        elsewhere: {
          act: () =>
            world.colleague('PUT', 'sal/order/mirror/warehouse', { orderHeaderId, warehouseId: MALL }),
          after: ['قیمت'],
        },
      };
    },
  },
  {
    name: 'open another basket of a campaign',
    writes: ['POST sal/order', 'POST sal/salesCampaign/buyer/order'],
    cases: ['elsewhere'],
    by: BUYER,
    async open(world) {
      const { purchase, held, make } = await openCampaign(world);
      return {
        press: (form) => buyWithCampaign({ ...purchase, forceNew: true }, form),
        held,
        after: ['tied'],
        opposite: { act: make, after: ['tied', 'untied'], stops: false },
        elsewhere: { act: make, after: ['tied', 'untied'] },
      };
    },
  },
  {
    name: 'go on with the open basket of a campaign',
    writes: ['POST sal/salesCampaign/buyer/order'],
    by: BUYER,
    async open(world) {
      const { colleague } = world;
      await colleague('DELETE', 'sal/order', { orderHeaderIds: [bought(3)] });
      const { purchase, read, held, make } = await openCampaign(world);
      await make();
      const [basket] = await read();
      return {
        press: (form) => buyWithCampaign(purchase, form),
        held,
        after: ['tied'],
        opposite: {
          act: () => colleague('DELETE', 'sal/order', { orderHeaderIds: [basket?.orderHeaderId] }),
          after: ['tied'],
          stops: false,
        },
      };
    },
  },
  {
    name: 'redeem a voucher',
    writes: ['POST sal/salesCampaign/buyer/voucher/redeem'],
    cases: ['undone', 'elsewhere'],
    by: BUYER,
    async open({ colleague }) {
      const orderHeaderId = bought(3);
      return {
        press: (form) =>
          campaignWrites.redeem(
            { orderHeaderId, seen: { voucherCode: null }, typed: { voucherCode: VOUCHER } },
            form,
          ),
        held: () => redeemed(orderHeaderId),
        after: VOUCHER,
        opposite: {
          act: () =>
            colleague('POST', 'sal/salesCampaign/buyer/voucher/redeem', {
              orderHeaderId: bought(4),
              code: VOUCHER,
            }),
          after: null,
          stops: true,
        },
        undone: {
          act: () =>
            colleague('POST', 'sal/salesCampaign/buyer/voucher/redeem', { orderHeaderId, code: null }),
          after: null,
        },
        elsewhere: {
          act: () => colleague('PUT', 'sal/order', { orderHeaderId, warehouseId: MALL }),
          after: VOUCHER,
        },
      };
    },
  },
  {
    name: 'take a voucher off',
    writes: ['POST sal/salesCampaign/buyer/voucher/redeem'],
    cases: ['undone'],
    by: BUYER,
    async open({ colleague }) {
      const orderHeaderId = bought(3);
      const redeem = (code: string | null) =>
        colleague('POST', 'sal/salesCampaign/buyer/voucher/redeem', { orderHeaderId, code });
      await redeem(VOUCHER);
      return {
        press: (form) =>
          campaignWrites.redeem(
            { orderHeaderId, seen: { voucherCode: VOUCHER }, typed: { voucherCode: null } },
            form,
          ),
        held: () => redeemed(orderHeaderId),
        after: null,
        opposite: { act: () => redeem(null), after: null, stops: false },
        undone: { act: () => redeem(VOUCHER), after: VOUCHER },
      };
    },
  },
  {
    name: 'apply a campaign to a new sale',
    writes: ['POST sal/salesCampaign/order'],
    cases: ['corrected', 'elsewhere'],
    by: SELLER,
    async open({ colleague }) {
      const orderHeaderId = seededOrderId({ shopId: shopIdOf(2) }, 54);
      const write = (salesCampaignId: string) => (form: object) =>
        saleCampaignWrites.apply(
          { orderHeaderId, seen: { salesCampaignId: null }, typed: { salesCampaignId } },
          form,
        );
      const other = RESTRICTED_CAMPAIGN.salesCampaignId;
      return {
        press: write(CAMPAIGN.salesCampaignId),
        held: async () => (await fetchOrderCampaign(orderHeaderId))?.salesCampaignId,
        after: CAMPAIGN.salesCampaignId,
        corrected: { press: write(other), after: other },
        opposite: {
          act: () => colleague('POST', 'sal/salesCampaign/order', { orderHeaderId, salesCampaignId: other }),
          after: other,
          stops: true,
        },
        elsewhere: {
          act: () => colleague('PUT', 'sal/order', { orderHeaderId, factorDescription: 'فوری' }),
          after: CAMPAIGN.salesCampaignId,
        },
      };
    },
  },
  {
    name: 'confirm a proforma with its payments',
    writes: [STATE],
    by: BUYER,
    async open({ colleague }) {
      const orderHeaderId = bought(5);
      // Sent back once it was paid, it still has its payments.
      for (const stateId of [ORDER_STATE.financialReview, ORDER_STATE.proformaReceived]) {
        await colleague('POST', '/control/orders', { orderHeaderId, stateId });
      }
      const seen = await createPaymentHeader(orderHeaderId, null, null, 'buyer');
      const state = ORDER_STATE.proformaReceived;
      return {
        press: (form) => proformaWrites.confirm({ orderHeaderId, shopGradeId: null, state, seen }, form),
        held: () => fetchOrderState(orderHeaderId),
        after: ORDER_STATE.financialReview,
        opposite: {
          act: () => colleague('DELETE', `orderPayment/delete/withDetails/${orderHeaderId}`),
          after: state,
          stops: true,
        },
      };
    },
  },
  {
    name: 'correct the payments of a returned proforma',
    writes: ['PUT orderPayment/*'],
    cases: ['corrected'],
    by: BUYER,
    async open({ colleague }) {
      const orderHeaderId = bought(10);
      const seen = await fetchLegacyPayments(orderHeaderId);
      const rowsWith = (trackingNumber: string) =>
        seen.map((row, place) => (place ? { ...row, trackingNumber, imageName: 'b.jpg' } : row));
      const write = (trackingNumber: string) => (form: object) =>
        proformaWrites.correct(
          {
            orderHeaderId,
            seen,
            typed: { [seen[1]?.orderPaymentId ?? '']: { trackingNumber, imageName: 'b.jpg' } },
          },
          form,
        );
      return {
        press: write('77'),
        held: async () => (await fetchLegacyPayments(orderHeaderId)).map((row) => row.trackingNumber),
        after: ['448812', '77'],
        corrected: { press: write('78'), after: ['448812', '78'] },
        opposite: {
          act: () => colleague('PUT', `orderPayment/${orderHeaderId}`, rowsWith('99').slice(1)),
          after: ['448812', '99'],
          stops: true,
        },
      };
    },
  },
];

simulate(KINDS);
