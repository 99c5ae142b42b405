/** The orders of a business as its own lists of sale and purchase requests are sent them. */
import { toLatinDigits } from '../../src/core/text/digits';
import { parseJalaliInput } from '../../src/design/format/dates';
import { startOfDay } from '../../src/design/format/jalali';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderKind } from '../../src/features/orders/records';
import { daysText, type ListedOrder, ORDER_ITEM_COLUMNS, ORDER_ORIGINS } from '../../src/fixtures/orders';
import { buyerBasisOf, figuresOf } from '../books/figures';
import { type Order, placeOf, ROAD, sellerStateOf } from '../books/order';
import { invoiceNoOf, listLabelOf, momentOf, requestNoOf, sellerNameOf } from './rows';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * A state in this set ends the waiting: the row is then not open and has no day count.
 */
const CLOSED: ReadonlySet<string> = new Set([
  ORDER_STATE.invoice,
  ORDER_STATE.goodsReceived,
  ORDER_STATE.canceled,
]);

/** Whoever wrote the order finds it as his own, the other side as its mirror. */
function originOf({ pull, isFaceToFace }: Order, kind: OrderKind): keyof typeof ORDER_ORIGINS {
  // A pull order has this origin on both sides, so it is tested before the sides are compared.
  if (pull) return 'Pull';
  return isFaceToFace === (kind === 'sale') ? 'Direct' : 'Mirrored';
}

/**
 * The state depends on who reads: the seller's comes from sellerStateOf, the buyer's is
 * order.state. Openness and days follow that state, while the progress stages follow order.state
 * for both.
 */
export function listedOrderOf(order: Order, kind: OrderKind): ListedOrder {
  const isSale = kind === 'sale';
  const { customer, history, insertDate, isFaceToFace } = order;
  const state = isSale ? sellerStateOf(order) : order.state;
  const { gross, discount, net } = figuresOf(order, buyerBasisOf(order));
  const given = figuresOf(order, 'given');
  const change = history.at(-1);
  // Counts from the last change in the history, or from the day of entry if there is no change or
  // its date cannot be read.
  const since = parseJalaliInput(change?.changeDateStr ?? '') ?? startOfDay(insertDate);
  const isOpen = !CLOSED.has(state);
  // Rounding keeps the count whole where a clock change makes a day shorter or longer: 71 hours
  // over 24 is 2.96, which gives 3.
  const days = isOpen ? Math.round((startOfDay(new Date()).getTime() - since.getTime()) / DAY_MS) : null;
  const origin = originOf(order, kind);
  // The slice takes in the present place as well, hence the plus one: place 2 gives three stages.
  // Places that share a stage show it once, because the Set below keeps the first of each.
  const stages = ROAD.slice(0, placeOf(order.state) + 1).map(({ stage }) => stage);
  return {
    orderHeaderId: order.orderHeaderId,
    poNoStr: requestNoOf(order, kind),
    invoiceNoStr: invoiceNoOf(order),
    refNo: null,
    counterpartyRefNo:
      isFaceToFace || order.externalSeller ? null : requestNoOf(order, isSale ? 'purchase' : 'sale'),
    sellerBusinessName: isSale ? order.contact.fullName : sellerNameOf(order),
    insertDate: momentOf(insertDate),
    isRejected: order.isRejected,
    orderState: state,
    orderStateStr: listLabelOf(state),
    prev: isSale ? (customer?.province ?? null) : null,
    city: isSale ? (customer?.city ?? null) : null,
    totalItems: order.lines.length,
    totalAssignmentQty: given.totalQty,
    netAmount: net,
    sumGrossAmount: gross,
    sumDiscount: discount,
    netAssignmentAmount: given.net,
    orderTypeDesc: isFaceToFace ? 'فروش حضوری' : 'سفارش خریدار',
    userName: history[0]?.changeUserName ?? null,
    isFaceToFace,
    isInPersonDelivery: isFaceToFace,
    orderOriginType: origin,
    orderOriginTypeDesc: ORDER_ORIGINS[origin],
    progressStr: [...new Set(stages)].join(' ← '),
    isOpen,
    currentStateSinceStr: change && toLatinDigits(`${change.changeDateStr} ${change.changeTimeStr}`.trim()),
    daysInCurrentState: days,
    daysInCurrentStateStr: daysText(days),
  };
}

/**
 * The detail id is taken from the order line at the same index, so figuresOf must keep the lines
 * in their own order and leave none out.
 */
export const listedItemsOf = (order: Order) => ({
  list: figuresOf(order, buyerBasisOf(order)).lines.map(({ item, qty, price, netAmount }, index) => ({
    orderDetailId: order.lines[index]?.orderDetailId,
    rowNumber: index + 1,
    itemName: item.title,
    itemDesc: item.title,
    partNumber: item.partNumber,
    assignmentQty: qty,
    price,
    totalPrice: netAmount,
  })),
  meta: ORDER_ITEM_COLUMNS,
});
