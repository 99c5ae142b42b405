import { randomUUID } from 'node:crypto';
import { formatJalaliDateTime, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import { CONDITION_TYPE, type SalesCampaign } from '../../src/features/orders/campaigns/records';
import { campaignItemIdsOf } from '../../src/features/orders/campaigns/rules';
import type { BuyingKind } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { StateHistoryEntry } from '../../src/features/orders/records';
import type { CustomerChange } from '../../src/features/sales/invoice/records';
import type { LegacyPaymentRow } from '../../src/features/sales/proforma/records';
import { CAMPAIGN } from '../../src/fixtures/buying';
import { sum } from '../../src/fixtures/values';
import { type Business, idOf } from '../accounts';
import type { CatalogItem, Store } from './catalog';
import type { Customer, Supplier } from './customers';
import type { Payments } from './payments';

const dayFromNow = (days: number) => toServerDate(addDays(new Date(), days));

/** The campaign of the fixtures, with what its texts promise. It runs whenever the service starts. */
export const SALES_CAMPAIGN = {
  ...CAMPAIGN,
  fromDate: dayFromNow(-40),
  toDate: dayFromNow(60),
  percent: 8,
  minAmount: 50_000_000,
  minQty: 10,
};
export type Campaign = SalesCampaign & { percent: number; minAmount: number; minQty: number };

/** Takes no other items. */
export const RESTRICTED_CAMPAIGN: Campaign = {
  ...SALES_CAMPAIGN,
  salesCampaignId: idOf(6, 2),
  title: 'طرح ویژهٔ لنت ترمز',
  benefitSummary: '۵٪ تخفیف با خرید بالای ۲۰ میلیون',
  paymentSummary: 'نقد ۳۰٪، ۶۰ روزه ۷۰٪',
  itemsRestricted: true,
  percent: 5,
  minAmount: 20_000_000,
  minQty: 0,
  itemConditions: ['dev-msbi-4', 'dev-msbi-2'].map((refId, index) => ({
    conditionType: CONDITION_TYPE.item,
    refId,
    isMandatory: !index,
  })),
};
/** Of the seller of the fixtures. */
export const CAMPAIGNS: readonly Campaign[] = [SALES_CAMPAIGN, RESTRICTED_CAMPAIGN];

export type Line = {
  orderDetailId: string;
  item: CatalogItem;
  qty: number;
  /** What the seller gives of the ordered quantity, by warehouse. */
  allocation: Readonly<Record<string, number>>;
  /** What the seller asks; without it the price of the item. Fixed from the proforma on. */
  unitPrice?: number;
  /** What the seller takes off the line, in Rial; without it the discount of the item. */
  discount?: number;
  /** The quantity was changed after the campaign discount was worked out. */
  isStale?: boolean;
};

export type Order = {
  orderHeaderId: string;
  number: number;
  kind: BuyingKind;
  /** The buyer's business; none for a customer who is not on the platform. */
  buyer: Business | null;
  store: Store;
  /** The buyer as the seller knows it; none for a walk-in customer. */
  customer: Customer | null;
  /** As it is written on the order. */
  contact: { fullName: string; tel: string; address: string };
  /** The seller wrote the order. The buyer finds it once its proforma is issued. */
  isFaceToFace: boolean;
  /** Set for a seller outside the platform, who never sees the order. */
  externalSeller: string | null;
  title: string | null;
  /** As the buyer knows it; `sellerStateOf` tells what the seller is shown. */
  state: string;
  insertDate: Date;
  sentDate: Date | null;
  invoicedAt: Date | null;
  /** The allocated goods have left the warehouses. */
  isShipped: boolean;
  lines: Line[];
  warehouseId: string | null;
  campaign: Campaign | null;
  voucher: { code: string; amount: number } | null;
  /** The seller's discount on the whole: a percentage up to 100, above that an amount in Rial. */
  leakage: number;
  description: string | null;
  isRejected: boolean;
  editStateBackDesc: string | null;
  /** Set when the goods first have to come from a supplier. */
  pull: { source: Supplier; isProcured: boolean } | null;
  purchaseNo: string | null;
  customerChanges: CustomerChange[];
  payments: Payments | null;
  /** Payments in the older form, which a proforma that was sent back may still have. */
  olderPayments: LegacyPaymentRow[];
  /** What went off for the seller's debt to the buyer; known once the order is paid. */
  appliedCredit: number | null;
  /** The receipt of the payment notice. */
  noticeReceiptId: string | null;
  isNoticeConfirmed: boolean;
  history: StateHistoryEntry[];
};

/** The states that an order passes, as the buyer is told them. */
export const ROAD = [
  { state: ORDER_STATE.draft, label: 'پیش‌نویس', stage: 'درخواست' },
  { state: ORDER_STATE.purchaseRequest, label: 'درخواست خرید', stage: 'درخواست' },
  { state: ORDER_STATE.proformaReceived, label: 'پیش فاکتور دریافت شده', stage: 'پیش فاکتور' },
  { state: ORDER_STATE.financialReview, label: 'بررسی مالی', stage: 'پرداخت' },
  {
    state: ORDER_STATE.awaitingSellerFinancialApproval,
    label: 'در انتظار تایید مالی فروشنده',
    stage: 'پرداخت',
  },
  { state: ORDER_STATE.collectingByCounterparty, label: 'در حال جمع‌آوری توسط فروشنده', stage: 'تحویل' },
  { state: ORDER_STATE.invoice, label: 'فاکتور', stage: 'فاکتور' },
  { state: ORDER_STATE.goodsReceived, label: 'کالا دریافت شده', stage: 'تحویل' },
] as const;
const OFF_ROAD = { label: 'لغو شده', stage: 'لغو' };
export const placeOf = (state: string) => ROAD.findIndex((step) => step.state === state);
const stepOf = (state: string) => ROAD[placeOf(state)] ?? OFF_ROAD;
export const isRoadState = (state: string) => placeOf(state) >= 0;
export const stateLabel = (state: string) => stepOf(state).label;
export const nextState = ({ state }: Order): string | undefined => ROAD[placeOf(state) + 1]?.state;
export const isDraft = ({ state }: Order) => state === ORDER_STATE.draft;
export const isFrom = ({ state }: Order, first: string) => placeOf(state) >= placeOf(first);
export const isAssigned = (order: Order) => isFrom(order, ORDER_STATE.proformaReceived);

/** The seller works on a request as on a draft, and registers the invoice from the proforma, paid or not. */
const SELLER_STATES: Readonly<Record<string, string>> = {
  [ORDER_STATE.purchaseRequest]: ORDER_STATE.draft,
  [ORDER_STATE.proformaReceived]: ORDER_STATE.proforma,
  [ORDER_STATE.financialReview]: ORDER_STATE.proforma,
  [ORDER_STATE.awaitingSellerFinancialApproval]: ORDER_STATE.proforma,
};
export const sellerStateOf = ({ state }: Order) => SELLER_STATES[state] ?? state;

export const newLine = (item: CatalogItem, qty: number): Line => ({
  orderDetailId: randomUUID(),
  item,
  qty,
  allocation: {},
});

/** A basket, unless `more` says otherwise. */
export const newOrder = (
  number: number,
  { buyer, store, customer }: Pick<Order, 'buyer' | 'store' | 'customer'>,
  more: Partial<Order>,
): Order => ({
  orderHeaderId: randomUUID(),
  number,
  kind: 'goods',
  buyer,
  store,
  customer,
  contact: {
    fullName: customer?.shopName ?? '',
    tel: customer?.mobileNumber ?? '',
    address: customer?.address ?? '',
  },
  isFaceToFace: false,
  externalSeller: null,
  title: null,
  state: ORDER_STATE.draft,
  insertDate: new Date(),
  sentDate: null,
  invoicedAt: null,
  isShipped: false,
  lines: [],
  warehouseId: null,
  campaign: null,
  voucher: null,
  leakage: 0,
  description: null,
  isRejected: false,
  editStateBackDesc: null,
  pull: null,
  purchaseNo: null,
  customerChanges: [],
  payments: null,
  olderPayments: [],
  appliedCredit: null,
  noticeReceiptId: null,
  isNoticeConfirmed: false,
  history: [],
  ...more,
});

/** Its items come with it, none of them ordered yet. */
export function applyCampaign(order: Order, campaign: Campaign | null): void {
  order.campaign = campaign;
  if (campaign) order.leakage = 0;
  for (const id of campaignItemIdsOf(campaign)) {
    const item = order.store.items.find(({ marketSourceBaseItemId }) => marketSourceBaseItemId === id);
    if (item && !order.lines.some((line) => line.item === item)) order.lines.push(newLine(item, 0));
  }
}

/** Services need no warehouse: all that is ordered is given. */
export const givenQtyOf = ({ item, qty, allocation }: Line) =>
  item.kind === 'service' ? qty : sum(Object.values(allocation), (part) => part);

/** A receipt is found by the same address at every start. */
export const receiptIdOf = ({ orderHeaderId }: Pick<Order, 'orderHeaderId'>) =>
  `aaaaaaaa${orderHeaderId.slice(8)}`;

/** Writes a change of state into the history. */
export function noteChange(
  { history }: Order,
  from: string,
  to: string,
  changeUserName: string,
  at: Date,
  reason: string | null = null,
): void {
  const { date, time } = formatJalaliDateTime(at);
  history.push({
    rowNumber: history.length + 1,
    stage: stepOf(to).stage,
    fromState: stateLabel(from),
    toState: stateLabel(to),
    changeDateStr: date,
    changeTimeStr: time,
    changeUserName,
    reason,
  });
}
