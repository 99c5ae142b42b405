/** What an order is and what it amounts to. */
import { formatCode, formatMoney } from '../../src/design/format/money';
import type {
  BasketCampaign,
  CampaignPreview,
  CampaignProgress,
  SalesCampaign,
} from '../../src/features/buying/campaigns/records';
import { isItemInCampaign, mandatoryItemIdsOf } from '../../src/features/buying/campaigns/rules';
import type { BuyingKind, StateHistoryEntry } from '../../src/features/buying/records';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentPlan } from '../../src/features/sales/payments';
import { refusal } from '../context';
import { type CatalogItem, itemById } from './buyingCatalog';

/**
 * Both minimums are tested against the lines the campaign covers, not the whole order, and a
 * minimum of 0 is always met. `percent` is a plain percentage: 5 means five hundredths of the
 * price.
 */
export type Campaign = SalesCampaign & {
  sellerOwnerId: string;
  percent: number;
  minAmount: number;
  minQty: number;
  /** Buying enough of a category brings a further discount on it. */
  groups: { groupId: string; title: string; minAmount: number; percent: number }[];
};

export type Voucher = {
  code: string;
  amount: number;
  sellerOwnerId: string;
  campaignTitle: string;
  until: Date;
};

/**
 * `unitPrice` overrides the catalogue price once set. A missing `assignedQty` counts as 0 on the
 * assigned basis, not as the ordered quantity.
 */
export type Line = {
  orderDetailId: string;
  item: CatalogItem;
  qty: number;
  /** What the seller gives of the ordered quantity, and the price asked: known from the proforma on. */
  assignedQty?: number;
  unitPrice?: number;
};

/**
 * No totals are stored here. `figuresOf` works them out from the lines, campaign, voucher and
 * state on each call, so changing any of these changes the amounts.
 */
export type Order = {
  orderHeaderId: string;
  number: number;
  kind: BuyingKind;
  storeId: string;
  /** Set for a seller outside the platform, who has no store. */
  externalSeller?: string;
  title: string | null;
  state: string;
  insertDate: Date;
  sentDate: Date | null;
  lines: Line[];
  warehouseId: string | null;
  requestedOwnerSourceId: string | null;
  campaign: Campaign | null;
  voucher: Voucher | null;
  isRejected: boolean;
  editStateBackDesc: string | null;
  payments: PaymentPlan | null;
  /** The receipt of the payment notice. */
  noticeReceiptId: string | null;
  isNoticeConfirmed: boolean;
  history: StateHistoryEntry[];
};

/**
 * Taken on what remains after the discounts and the voucher, see `figuresOf`.
 */
const VAT_PERCENT = 10;

/** The states that an order passes, with the part of the road each belongs to. */
export const ROAD: readonly { state: string; label: string; stage: string }[] = [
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
];
export const isRoadState = (state: string) => ROAD.some((step) => step.state === state);
/**
 * Stands in for whatever is missing from ROAD, so an unknown state also reads as canceled.
 */
const OFF_ROAD = { state: ORDER_STATE.canceled, label: 'لغو شده', stage: 'لغو' };
/**
 * The position in ROAD, which makes the order of that list matter: `isAssigned` compares
 * positions. A state off the road gives -1 and so sorts before the draft.
 */
export const placeOf = (state: string) => ROAD.findIndex((step) => step.state === state);
export const stepOf = (state: string) => ROAD[placeOf(state)] ?? OFF_ROAD;
export const stateLabel = (state: string) => stepOf(state).label;

/** The price as a text; the sale policy shows none. */
export const priceText = ({ isSalePolicy }: CatalogItem, price: number) =>
  isSalePolicy && !price ? 'سیاست فروش' : `${formatMoney(price)} ریال`;

/**
 * The common shape that order lines and basket lines are brought to, so that both go through the
 * same campaign rules. The caller decides which quantity and price go in.
 */
type Entry = { item: CatalogItem; qty: number; price: number };
const grossOf = ({ qty, price }: Entry) => qty * price;
const sum = <T>(list: readonly T[], of: (one: T) => number) =>
  list.reduce((total, one) => total + of(one), 0);
/**
 * Rounds to a whole amount: 15 percent of 1,990 is 298.5 and becomes 299.
 */
const partOf = (amount: number, percent: number) => Math.round((amount * percent) / 100);

/** What a campaign takes off one piece once its conditions hold. */
export const unitDiscountOf = (campaign: Campaign | null, item: CatalogItem, price: number) =>
  campaign && isItemInCampaign(campaign, item) ? partOf(price, campaign.percent) : 0;

/** What a campaign makes of some lines. */
export function campaignOutcome(campaign: Campaign, entries: readonly Entry[]) {
  const eligible = entries.filter(({ item }) => isItemInCampaign(campaign, item));
  const eligibleAmount = sum(eligible, grossOf);
  const eligibleQty = sum(eligible, ({ qty }) => qty);
  // A line with quantity 0 yields an empty array, which `flatMap` drops, so it does not count as
  // having ordered a mandatory item.
  const ordered = new Set(entries.flatMap(({ item, qty }) => (qty > 0 ? item.marketSourceBaseItemId : [])));
  const { minAmount, minQty } = campaign;
  // This list decides whether the campaign applies: one entry is enough to withhold the discount.
  // Checks add to it independently, so the buyer sees every unmet condition at once.
  const reasons = [...mandatoryItemIdsOf(campaign)]
    .filter((id) => !ordered.has(id))
    .map((id) => `کالای اجباری «${itemById.get(id)?.title}» سفارش داده نشده است.`);
  if (eligibleAmount < minAmount) reasons.push('حداقل خرید طرح هنوز نرسیده است.');
  if (eligibleQty < minQty) reasons.push(`حداقل تعداد طرح ${formatCode(minQty)} عدد است.`);

  // Group thresholds count the gross of eligible lines only, and an item in two groups counts
  // towards both. With a minimum of 1,000,000 and 640,000 bought, 360,000 remains and the share is
  // 64.
  const groups = campaign.groups.map((group) => {
    const bought = sum(
      eligible.filter(({ item }) => item.groupIds.includes(group.groupId)),
      grossOf,
    );
    return {
      ...group,
      reached: bought >= group.minAmount,
      remainingAmount: Math.max(0, group.minAmount - bought),
      shareReached: Math.min(100, Math.round((bought / group.minAmount) * 100)),
    };
  });
  // `applied` needs every condition, while `reached` covers only the two minimums and can be true
  // with a mandatory item still missing. Percentages are rounded for display: 498 of 500 shows 100
  // although `reached` is false, so decisions belong on the flags.
  const progress: CampaignProgress = {
    applied: !reasons.length,
    reasons,
    minAmount,
    eligibleAmount,
    remainingAmount: Math.max(0, minAmount - eligibleAmount),
    percent: minAmount ? Math.min(100, Math.round((eligibleAmount / minAmount) * 100)) : 100,
    reached: eligibleAmount >= minAmount && eligibleQty >= minQty,
    minQty,
    eligibleQty,
    remainingQty: Math.max(0, minQty - eligibleQty),
    groups: groups.map(({ title, minAmount: min, remainingAmount, shareReached, reached }) => ({
      title,
      minAmount: min,
      remainingAmount,
      percent: shareReached,
      reached,
    })),
  };
  // Percentages add up instead of compounding: a campaign of 5 with a reached group of 3 takes 8
  // percent off the gross. Items outside the campaign get 0, even if they belong to a reached
  // group.
  const percentFor = (item: CatalogItem) =>
    isItemInCampaign(campaign, item)
      ? campaign.percent +
        sum(groups, (group) => (group.reached && item.groupIds.includes(group.groupId) ? group.percent : 0))
      : 0;
  return {
    progress,
    // All or nothing: while any reason stands, no line gets a discount, not even for a group
    // already reached.
    discountOf: (entry: Entry) => (reasons.length ? 0 : partOf(grossOf(entry), percentFor(entry.item))),
  };
}

export const isDraft = ({ state }: Order) => state === ORDER_STATE.draft;
/**
 * True from the proforma onwards. A canceled order has position -1 and therefore counts as not
 * assigned.
 */
export const isAssigned = (order: Order) => placeOf(order.state) >= placeOf(ORDER_STATE.proformaReceived);

/**
 * The amounts of an order: `ordered` as the buyer asked, `assigned` as the seller gives. A campaign discounts only
 * what was sent; a draft's discount of it is an estimate (`previewOf`).
 */
export function figuresOf(order: Order, basis: 'ordered' | 'assigned' = 'ordered') {
  // On the assigned basis a line the seller has not answered weighs 0, which also lowers the
  // campaign's eligible amount and quantity. An agreed unit price comes before the catalogue
  // price, and a line with neither costs 0.
  const entries = order.lines.map(({ item, qty, assignedQty, unitPrice }) => ({
    item,
    qty: basis === 'assigned' ? (assignedQty ?? 0) : qty,
    price: unitPrice ?? item.price ?? 0,
  }));
  const outcome = order.campaign && campaignOutcome(order.campaign, entries);
  // `entries` was mapped from the same lines in the same order, so the index pairs them up.
  // Filtering or sorting one of them alone would break this.
  const lines = order.lines.map((line, index) => {
    const entry = entries[index] as Entry;
    const amount = grossOf(entry);
    const campaignDiscount = isDraft(order) ? 0 : (outcome?.discountOf(entry) ?? 0);
    // Both discounts are measured on the gross amount. With 200,000 at an item discount of 10
    // percent and a campaign of 5, 20,000 and 10,000 come off, leaving 170,000.
    const discount = partOf(amount, line.item.discountPercent) + campaignDiscount;
    return {
      line,
      rowNumber: index + 1,
      qty: entry.qty,
      price: entry.price,
      amount,
      discount,
      campaignDiscount,
      netAmount: amount - discount,
    };
  });
  const gross = sum(lines, ({ amount }) => amount);
  // Adds the discounts already rounded per line, so the total agrees with the rows shown.
  const discount = sum(lines, (line) => line.discount);
  // The voucher is capped at what is left to pay. For a gross of 1,000,000 with 150,000 discount
  // and a voucher of 50,000, VAT is 80,000 on 800,000 and the payable amount 880,000.
  const voucherDiscount = isDraft(order) ? 0 : Math.min(order.voucher?.amount ?? 0, gross - discount);
  const vat = partOf(gross - discount - voucherDiscount, VAT_PERCENT);
  return {
    lines,
    gross,
    discount,
    campaignDiscount: sum(lines, (line) => line.campaignDiscount),
    voucherDiscount,
    vat,
    payable: gross - discount - voucherDiscount + vat,
    totalQty: sum(lines, ({ qty }) => qty),
    progress: outcome?.progress,
  };
}

/**
 * Prices a basket that is not yet an order. Unlike `figuresOf` on a draft, it does count the
 * campaign discount, and it leaves out voucher and VAT.
 */
export function previewOf(
  lines: readonly { marketSourceBaseItemId: string; qty: number; unitPrice: number }[],
  campaign: Campaign | null,
): CampaignPreview {
  const entries = lines.map(({ marketSourceBaseItemId: id, qty, unitPrice }) => {
    const item = itemById.get(id);
    // One unknown item refuses the whole preview, since totals without it would mislead.
    if (!item) throw refusal(400, 'کالایی از این سبد در فهرست فروشنده نیست.');
    // The catalogue price wins over the one sent with the basket, which serves only where the
    // catalogue has none.
    return { item, qty, price: item.price ?? unitPrice };
  });
  const outcome = campaign && campaignOutcome(campaign, entries);
  const rows = entries.map((entry) => {
    const gross = grossOf(entry);
    const discount = partOf(gross, entry.item.discountPercent) + (outcome?.discountOf(entry) ?? 0);
    return {
      marketSourceBaseItemId: entry.item.marketSourceBaseItemId,
      gross,
      discount,
      net: gross - discount,
    };
  });
  const totalGross = sum(rows, ({ gross }) => gross);
  const totalDiscount = sum(rows, ({ discount }) => discount);
  return {
    totalGross,
    totalDiscount,
    totalNet: totalGross - totalDiscount,
    totalGrossStr: formatMoney(totalGross),
    totalDiscountStr: formatMoney(totalDiscount),
    totalNetStr: formatMoney(totalGross - totalDiscount),
    lines: rows,
    campaigns:
      campaign && outcome
        ? [
            {
              salesCampaignId: campaign.salesCampaignId,
              title: campaign.title,
              applied: outcome.progress.applied,
              reasons: outcome.progress.reasons,
              discountAmountStr: formatMoney(sum(entries, outcome.discountOf)),
            },
          ]
        : [],
  };
}

/** The campaign state of one order. */
export function basketCampaignOf(order: Order): BasketCampaign & Record<string, unknown> {
  const { campaign, voucher } = order;
  const assigned = isAssigned(order);
  // Until the proforma there are no assigned quantities, so the progress is measured on what the
  // buyer asked and marked as an estimate below.
  const figures = figuresOf(order, assigned ? 'assigned' : 'ordered');
  return {
    salesCampaignId: campaign?.salesCampaignId ?? null,
    campaignTitle: campaign?.title ?? null,
    itemsRestricted: campaign?.itemsRestricted ?? false,
    voucherCode: voucher?.code ?? null,
    voucherAmount: voucher?.amount ?? 0,
    campaignDiscount: figures.campaignDiscount,
    voucherDiscount: figures.voucherDiscount,
    pendingOnBasket: !!campaign && isDraft(order),
    campaignCreditFirst: !!campaign?.remainingExtraCredit,
    remainingExtraCredit: campaign?.remainingExtraCredit ?? null,
    campaignPaymentSummary: campaign?.paymentSummary ?? null,
    progress: figures.progress && {
      ...figures.progress,
      basis: assigned ? 'تخصیص فروشنده' : 'درخواست مشتری',
      isEstimate: !assigned,
    },
  };
}
