/** An order as the buyer's screens are sent it. */
import { formatMoney } from '../../src/design/format/money';
import type { BasketLine, BasketRow } from '../../src/features/buying/baskets/records';
import type { TrackingRow } from '../../src/features/buying/tracking/records';
import type { BasketCampaign, CampaignPreview } from '../../src/features/orders/campaigns/records';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { amountText } from '../../src/fixtures/values';
import type { CatalogItem } from '../books/catalog';
import { amountsOf, buyerBasisOf, type Entry, entriesOf, figuresOf, unitDiscountOf } from '../books/figures';
import { type Campaign, isAssigned, isDraft, type Order, SALES_CAMPAIGN, stateLabel } from '../books/order';
import { CASH_TERM, standingOf } from '../books/payments';
import { warehouseNameOf } from '../books/warehouses';
import { invoiceNoOf, momentOf, orderRowOf, requestNoOf, sellerNameOf } from '../orders/rows';

/**
 * Cities are given to order lines by position. The first one also serves as the city of the
 * warehouse in totalsOf.
 */
const SHIP_CITIES = ['تهران', 'اصفهان', 'تبریز'] as const;
/**
 * Each field must be a key of the rows that trackedItemsOf builds, otherwise the column finds no
 * value.
 */
const ITEM_COLUMNS = [
  { field: 'rowNumber', headerName: 'ردیف' },
  { field: 'partNumber', headerName: 'کد فنی' },
  { field: 'itemDesc', headerName: 'شرح' },
  { field: 'orderQty', headerName: 'تعداد درخواست' },
  { field: 'sumAssignment', headerName: 'تعداد تخصیص' },
  { field: 'price', headerName: 'قیمت واحد' },
  { field: 'discount', headerName: 'تخفیف' },
  { field: 'netAmount', headerName: 'ارزش خالص' },
];

const rial = (amount: number) => `${formatMoney(amount)} ریال`;
/** An order that the seller wrote, or one outside the platform: the buyer has no counterpart of it. */
const isDirect = ({ externalSeller, isFaceToFace }: Order) => !!externalSeller || isFaceToFace;

/** The price as a text; the sale policy shows none. */
export const priceText = ({ isSalePolicy }: CatalogItem, price: number) =>
  isSalePolicy && !price ? 'سیاست فروش' : rial(price);

/**
 * total is what remains after the discount, and totalGrossAmt is the sum before it: a gross of
 * 1000 with a discount of 150 gives a total of 850.
 */
export function basketRowOf(order: Order): BasketRow {
  const { gross, discount } = figuresOf(order);
  return {
    orderHeaderId: order.orderHeaderId,
    storeId: order.store.ownerNetworkId,
    storeName: sellerNameOf(order),
    title: order.title,
    isCampaignBasket: !!order.campaign,
    isRejected: order.isRejected,
    editStateBackDesc: order.editStateBackDesc,
    itemCount: order.lines.length,
    total: gross - discount,
    totalStr: rial(gross - discount),
    totalGrossAmt: gross,
    sumDiscount: discount,
    insertDate: momentOf(order.insertDate),
  };
}

/**
 * Lines with a quantity of 0 are counted in itemCount and again in zeroQtyCount. They are the ones
 * that sendBasket drops when the basket is sent.
 */
export function basketHeaderOf(order: Order) {
  const { gross, discount, totalQty } = figuresOf(order);
  return {
    basketNumber: order.number,
    itemCount: order.lines.length,
    totalItems: totalQty,
    totalAmount: gross - discount,
    totalAmountStr: rial(gross - discount),
    totalDiscount: discount,
    zeroQtyCount: order.lines.filter(({ qty }) => !qty).length,
    warehouseId: order.warehouseId,
    isPullProcurementFinalized: false,
  };
}

export function basketLinesOf(order: Order): BasketLine[] {
  // The figures carry no id of the line, so it is taken from order.lines at the same index. This
  // holds only while figuresOf returns the lines in the order of the basket and leaves none out.
  return figuresOf(order).lines.map((entry, index) => {
    // A price of 0 is sent as null, while priceStr still gets a text for it. The amounts stay
    // numbers even when they are 0.
    const { item, qty, price, amount, discount, netAmount } = entry;
    return {
      orderDetailId: order.lines[index]?.orderDetailId ?? '',
      rowNumber: index + 1,
      itemDesc: item.title,
      partNumber: item.partNumber,
      producer: item.producer,
      qty,
      price: price || null,
      priceStr: priceText(item, price),
      amount,
      amountStr: rial(amount),
      discount,
      netAmount,
      netAmountStr: rial(netAmount),
      msbiId: item.marketSourceBaseItemId,
      baseItemId: item.baseItemId,
      itemNumber: item.itemId,
      mrq: item.mrq,
      batchSize: item.batchSize,
      cartonQty: item.cartonQty,
      campaignUnitDiscount: unitDiscountOf(order.campaign, entry),
      redFlag: !!item.isSalePolicy,
      hasDisplayColor: !!item.isSalePolicy,
      vehicles: item.vehicles,
    };
  });
}

/**
 * The order waits for the buyer in two states: when a proforma has arrived, and during the
 * financial review until the payment notice is confirmed. The count of open actions and the mark
 * on each row both rest on this test.
 */
export const needsBuyer = (order: Order) =>
  order.state === ORDER_STATE.proformaReceived ||
  (order.state === ORDER_STATE.financialReview && !order.isNoticeConfirmed);

export function trackingRowOf(order: Order): TrackingRow & Record<string, unknown> {
  // The gross amount uses the default basis of figuresOf and is always sent. The assigned amounts
  // are worked out separately and exist only once the order is assigned; until then assigned is
  // null, and spreading it adds no fields.
  const { gross } = figuresOf(order);
  const assigned = isAssigned(order) ? figuresOf(order, 'given') : null;
  // Credit is set off only while a proforma waits for acceptance. With 900 payable and a credit of
  // 200, the row carries a creditOffsetAmount of 200 and a payableAfterCreditOffset of 700. An
  // offset of 0 leaves both fields out.
  const offset = order.state === ORDER_STATE.proformaReceived ? standingOf(order).credit : 0;
  return {
    orderHeaderId: order.orderHeaderId,
    poNo: order.number,
    poNoStr: requestNoOf(order, 'purchase'),
    title: order.title,
    sellerBusinessName: sellerNameOf(order),
    insertDate: momentOf(order.insertDate),
    sentDate: order.sentDate && momentOf(order.sentDate),
    orderState: order.state,
    orderStateStr: stateLabel(order.state),
    orderOriginType: order.externalSeller ? 'Manual' : 'Basket',
    orderOriginTypeDesc: order.externalSeller ? 'ثبت دستی' : 'سبد خرید',
    salesCampaignId: order.campaign?.salesCampaignId ?? null,
    salesCampaignTitle: order.campaign?.title ?? null,
    invoiceNoStr: invoiceNoOf(order),
    isRejected: order.isRejected,
    editStateBackDesc: order.editStateBackDesc,
    orderType: isDirect(order) ? 2 : 0,
    // Both sides know the order by one id.
    counterpartyOrderHeaderId: isDirect(order) ? null : order.orderHeaderId,
    ownerNetworkId: order.store.ownerNetworkId,
    ownerGradeId: 'dev-grade-1',
    noticeReceiptId: order.noticeReceiptId,
    needsBuyerAction: needsBuyer(order),
    itemCount: order.lines.length,
    totalAmount: gross,
    totalAmountStr: formatMoney(gross),
    ...(assigned && {
      totalAssignmentAmt: assigned.gross,
      totalAssignmentAmtStr: formatMoney(assigned.gross),
      netAmount: assigned.payable,
    }),
    ...(assigned &&
      offset && { creditOffsetAmount: offset, payableAfterCreditOffset: assigned.payable - offset }),
    sellerPrintWithVat: true,
  };
}

/** The purchase list knows a request by other names, and nothing of what the buyer has to do. */
export function purchaseRowOf(order: Order) {
  // Five fields are taken out of the tracking row, and two of them come back under their new
  // names. Everything else passes through, so a field added to trackingRowOf also reaches the
  // purchase list unless it is taken out here.
  const { itemCount, totalAmount, totalAmountStr, needsBuyerAction, noticeReceiptId, ...row } =
    trackingRowOf(order);
  return { ...row, totalItems: itemCount, sumGrossAmount: totalAmount };
}

export function totalsOf(order: Order) {
  const { warehouseId } = order;
  // The shared order row is spread first, so the fields below win where names coincide. The cities
  // follow the number of lines: an order with two lines names the first two, and one with five
  // lines names all three.
  return {
    ...orderRowOf(order, buyerBasisOf(order)),
    orderStateId: order.state,
    orderStateDesc: stateLabel(order.state),
    ownerNetworkId: order.store.ownerNetworkId,
    ownerGradeId: 'dev-grade-1',
    counterpartyOrderHeaderId: isDirect(order) ? null : order.orderHeaderId,
    warehouseCityNames: SHIP_CITIES.slice(0, order.lines.length).join('، '),
    warehouseCity: SHIP_CITIES[0],
    warehouseAddress: warehouseId && warehouseNameOf(warehouseId),
  };
}

export function trackedItemsOf(order: Order) {
  // Prices and amounts follow the buyer's basis, whereas orderQty is read from the order itself at
  // the same index. That keeps the requested quantity visible next to the assigned one.
  const list = figuresOf(order, buyerBasisOf(order)).lines.map((entry, index) => {
    const { item, price, discount, netAmount } = entry;
    const { orderDetailId, qty: orderQty = 0 } = order.lines[index] ?? {};
    // The quantity of the entry counts as an assignment only once the order is assigned. Before
    // that the row shows 0 and no city.
    const sumAssignment = isAssigned(order) ? entry.qty : 0;
    // The remainder starts the cities over after the third: index 3 gives 3 % 3 = 0, the first
    // city again.
    const city = SHIP_CITIES[index % SHIP_CITIES.length];
    return {
      orderDetailId,
      rowNumber: index + 1,
      partNumber: item.partNumber,
      itemDesc: item.title,
      orderQty,
      sumAssignment,
      price: amountText(price),
      discount: amountText(discount),
      netAmount: amountText(netAmount),
      shipCities: sumAssignment ? [{ city, qty: sumAssignment }] : [],
    };
  });
  // Each line with an assignment adds exactly one city, so the length of sentTo is also the number
  // of assigned lines. With four lines of which the third has nothing assigned, the first city has
  // 2 items, the second has 1, and unassignedCount is 4 - 3 = 1.
  const sentTo = list.flatMap(({ shipCities }) => shipCities.map(({ city }) => city));
  return {
    list,
    meta: ITEM_COLUMNS,
    header: {
      cities: [...new Set(sentTo)].map((city) => ({
        city,
        itemCount: sentTo.filter((other) => other === city).length,
      })),
      unassignedCount: list.length - sentTo.length,
    },
  };
}

/** The campaign state of one order. */
export function basketCampaignOf(
  order: Order,
  basis = buyerBasisOf(order),
): BasketCampaign & Record<string, unknown> {
  // The discounts and the progress must be worked out on the same basis, so it is passed to both
  // calculations. A caller may choose it; otherwise it follows from the order.
  const { campaign, voucher } = order;
  const { campaignDiscount, voucherDiscount } = figuresOf(order, basis);
  const { progress } = amountsOf(entriesOf(order, basis), campaign);
  // The payment terms are limited for one campaign, which is recognised by identity: a copy with
  // equal fields would get an empty list. Progress on ordered quantities is marked as an estimate,
  // and without progress the field stays empty.
  return {
    salesCampaignId: campaign?.salesCampaignId ?? null,
    campaignTitle: campaign?.title ?? null,
    itemsRestricted: campaign?.itemsRestricted ?? false,
    voucherCode: voucher?.code ?? null,
    voucherAmount: voucher?.amount ?? 0,
    campaignDiscount,
    voucherDiscount,
    pendingOnBasket: !!campaign && isDraft(order),
    campaignPaymentSummary: campaign?.paymentSummary ?? null,
    campaignAllowedPaymentTerms:
      campaign === SALES_CAMPAIGN ? [{ ownerPaymentTermId: CASH_TERM.paymentTermId }] : [],
    progress: progress && {
      ...progress,
      basis: basis === 'given' ? 'تخصیص فروشنده' : 'درخواست مشتری',
      isEstimate: basis === 'ordered',
    },
  };
}

/** What a campaign would make of a basket. */
export function previewOf(entries: readonly Entry[], campaign: Campaign | null): CampaignPreview {
  // Takes entries and a campaign instead of an order, so a campaign can be tried before it is set
  // on the basket. Without a campaign the amounts are still given, but the list of campaigns is
  // empty.
  const { lines, progress, gross, discount, campaignDiscount } = amountsOf(entries, campaign);
  return {
    totalGross: gross,
    totalDiscount: discount,
    totalNet: gross - discount,
    totalGrossStr: formatMoney(gross),
    totalDiscountStr: formatMoney(discount),
    totalNetStr: formatMoney(gross - discount),
    lines: lines.map((line) => ({
      marketSourceBaseItemId: line.item.marketSourceBaseItemId,
      gross: line.amount,
      discount: line.discount,
      net: line.netAmount,
    })),
    campaigns:
      campaign && progress
        ? [
            {
              salesCampaignId: campaign.salesCampaignId,
              title: campaign.title,
              applied: progress.applied,
              reasons: progress.reasons,
              discountAmountStr: formatMoney(campaignDiscount),
            },
          ]
        : [],
  };
}
