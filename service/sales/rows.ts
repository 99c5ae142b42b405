/** An order as the seller's screens are sent it. */
import { isItemInCampaign } from '../../src/features/orders/campaigns/rules';
import { itemTypeFor } from '../../src/features/orders/kinds';
import type { OrderCampaign } from '../../src/features/sales/campaigns/records';
import type { InvoiceLine, OrderHeader, SellerTotals } from '../../src/features/sales/invoice/records';
import type { ConfirmedOrderRow } from '../../src/features/sales/records';
import { amountText, at } from '../../src/fixtures/values';
import type { Customer } from '../books/customers';
import { type Basis, figuresOf } from '../books/figures';
import { givenQtyOf, type Order, sellerStateOf } from '../books/order';
import { WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import { basketCampaignOf } from '../buying/rows';
import { invoiceNoOf, listLabelOf, momentOf, orderRowOf } from '../orders/rows';

/** The groups of customers. */
export const GRADES = ['همکار', 'عمده‌فروش', 'مصرف‌کننده'].map((name, index) => ({
  shopGradeId: `d0000000-0000-4000-8000-00000000000${index + 1}`,
  name,
}));
export const GRADE = at(GRADES, 0);
/** Those who were put into a group of their own. */
const grades = new WeakMap<Customer, typeof GRADE>();
/**
 * The map is keyed by the customer object and not by an id, so a group lasts as long as that
 * object does. Another object for the same customer would be back in the default group.
 */
export const gradeOf = (customer: Customer) => grades.get(customer) ?? GRADE;
export function setGrade(customer: Customer, shopGradeId: unknown): void {
  // Anything but a non-empty text is ignored, and the customer keeps the group held before.
  if (typeof shopGradeId !== 'string' || !shopGradeId) return;
  // An id that is not among GRADES is still stored, with an empty name.
  const name = GRADES.find((grade) => grade.shopGradeId === shopGradeId)?.name ?? '';
  grades.set(customer, { shopGradeId, name });
}

/**
 * A pull order counts as Pull even when it was also written face to face, so pull has to be tested
 * first.
 */
const originOf = ({ pull, isFaceToFace }: Order) => (pull ? 'Pull' : isFaceToFace ? 'FaceToFace' : 'Basket');

/**
 * Name, phone and address come from the order's contact, which is there even without a known
 * customer. What depends on a customer record, such as its id and detail code, is null when there
 * is none.
 */
export function saleHeaderOf(order: Order): OrderHeader & Record<string, unknown> {
  const { customer, contact } = order;
  return {
    orderHeaderId: order.orderHeaderId,
    orderState: sellerStateOf(order),
    orderType: order.isFaceToFace ? 2 : 0,
    orderOriginType: originOf(order),
    ownerNetworkId: customer?.shopNetworkId ?? null,
    ownerNetworkGradeId: customer && gradeOf(customer).shopGradeId,
    fullName: contact.fullName,
    detailCode: customer?.detailCode ?? null,
    tel: contact.tel,
    address: contact.address,
    insertDate: momentOf(order.insertDate),
    poNo: order.number,
    warehouseId: order.warehouseId,
    invoiceNoStr: invoiceNoOf(order),
    factorDescription: order.description,
  };
}

export function saleRowOf(order: Order): ConfirmedOrderRow & Record<string, unknown> {
  const { customer, pull } = order;
  const orderState = sellerStateOf(order);
  // The general row is spread first so that the seller's fields win over any of the same name. The
  // pull fields come last for the same reason, and their warehouseId is the first warehouse.
  // Without a pull, nothing is spread and those keys are not set here.
  return {
    ...orderRowOf(order, 'given'),
    orderStateId: orderState,
    orderState,
    orderStateDesc: listLabelOf(orderState),
    ownerBusinessName: order.contact.fullName,
    ownerNetworkId: customer?.shopNetworkId ?? null,
    legalType: customer?.legalType ?? null,
    prev: customer?.province ?? null,
    warehouseCity: customer?.city ?? null,
    saleTypeDesc: order.isFaceToFace ? 'فروش حضوری' : 'سفارش خریدار',
    insertUserBusinessName: order.isFaceToFace ? order.store.masterOwnerBusinessName : order.contact.fullName,
    hasReturn: false,
    orderOriginType: originOf(order),
    purchaseNo: order.purchaseNo,
    hasPurchaseOrder: !!order.purchaseNo,
    ...(pull && {
      pullProcurementStatus: pull.isProcured ? 'Finalized' : 'Requested',
      pullOwnerSourceId: pull.source.ownerSourceId,
      pullOwnerSourceName: pull.source.ownerSourceName,
      requestedOwnerSourceId: pull.source.ownerSourceId,
      requestedOwnerSourceName: pull.source.ownerSourceName,
      warehouseId: WAREHOUSES[0].warehouseId,
    }),
  };
}

export function saleLinesOf(order: Order): InvoiceLine[] {
  const { campaign } = order;
  // Each line carries two sets of numbers. The amounts use the ordered qty, while the assignment
  // fields come from the figures of what was given. With 20 ordered at 10,000,000 and 6 given,
  // amount is 200,000,000 and assignmentQty is 6.
  return figuresOf(order, 'given').lines.map((figures, index) => {
    const { item, price, discount, campaignDiscount } = figures;
    // Figures and order lines are paired by index alone, so figuresOf has to keep the order of the
    // lines. The defaults cover an index without a line.
    const { orderDetailId = '', qty = 0, allocation = {} } = order.lines[index] ?? {};
    const inCampaign = !!campaign && isItemInCampaign(campaign, item);
    // One text for each warehouse in the allocation. With no entries the joined text is empty and
    // is sent as null.
    const held = Object.entries(allocation).map(([id, part]) => `${warehouseNameOf(id)}: ${part}`);
    return {
      orderDetailId,
      rowNumber: index + 1,
      itemNumber: item.itemId,
      msbiId: item.marketSourceBaseItemId,
      baseItemId: item.baseItemId,
      itemType: itemTypeFor(item.kind),
      partNumber: item.partNumber,
      itemDesc: item.title,
      producer: item.producer,
      vehicles: item.vehicles,
      hasDisplayColor: !!item.isSalePolicy,
      redFlag: !!item.isSalePolicy,
      mrq: item.mrq,
      qty,
      price,
      discount,
      amount: qty * price,
      amountStr: amountText(qty * price),
      netAmountStr: amountText(qty * price - discount),
      assignmentQty: figures.qty,
      assignmentAmt: figures.amount,
      netAssignmentAmtStr: amountText(figures.netAmount),
      warehouseQty: held.join('، ') || null,
      inCampaign,
      campaignDiscountStr: inCampaign ? amountText(campaignDiscount) : null,
    };
  });
}

export function sellerTotalsOf(order: Order): SellerTotals {
  // The percentage covers the header discount alone, while the amount also includes the voucher.
  // On a net of 90,000,000, a header discount of 9,000,000 and a voucher of 1,000,000 give 10
  // percent but an amount of 10,000,000. A net of zero gives 0 rather than a division by zero.
  const { net, discount, voucherDiscount, headerDiscount, vat, payable } = figuresOf(order, 'given');
  const headerDiscountAmt = voucherDiscount + headerDiscount;
  return {
    discountPercent: net ? (headerDiscount / net) * 100 : 0,
    headerDiscountBase: net,
    headerDiscountAmt,
    totalDiscount: discount,
    vatStr: amountText(vat),
    totalStr: amountText(payable),
  };
}

/** Until something is allocated, the progress is an estimate from what was ordered. */
export function saleCampaignOf(order: Order): OrderCampaign & Record<string, unknown> {
  const basis: Basis = order.lines.some(givenQtyOf) ? 'given' : 'ordered';
  // The discounts are read from what was given even while the progress is still estimated from
  // what was ordered.
  const { campaignDiscount, voucherDiscount } = figuresOf(order, 'given');
  // Row numbers start at 1, as in the lines sent to the screen: if the first and third lines are
  // stale, the result is [1, 3].
  const staleRowNumbers = order.lines.flatMap(({ isStale }, index) => (isStale ? index + 1 : []));
  return {
    ...basketCampaignOf(order, basis),
    campaignActiveToday: !!order.campaign,
    campaignDiscount,
    campaignDiscountStr: amountText(campaignDiscount),
    voucherDiscount,
    voucherDiscountStr: amountText(voucherDiscount),
    voucherAmountStr: order.voucher && amountText(order.voucher.amount),
    needsReapply: staleRowNumbers.length > 0,
    staleRowNumbers,
  };
}
