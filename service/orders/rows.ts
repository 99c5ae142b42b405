import { toLatinDigits } from '../../src/core/text/digits';
import { formatJalaliDate, formatJalaliDateTime, toServerDate } from '../../src/design/format/dates';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderKind } from '../../src/features/orders/records';
import type { ConfirmedOrderRow } from '../../src/features/sales/records';
import { ORDER_STATE_LABELS } from '../../src/fixtures/orders';
import { amountText, sum } from '../../src/fixtures/values';
import { type Basis, figuresOf } from '../books/figures';
import { type Order, stateLabel } from '../books/order';

/** A moment as the service writes it: local, without a zone. */
export const momentOf = (date: Date) => `${toServerDate(date)}T${date.toTimeString().slice(0, 8)}`;
/** As the texts of the service have a day. */
export const jalaliDayOf = (date: Date) => toLatinDigits(formatJalaliDate(date));
/** The same of a change, in the histories that have Latin digits. */
export function changeTextsOf(at: Date) {
  const { date, time } = formatJalaliDateTime(at);
  return { changeDateStr: toLatinDigits(date), changeTimeStr: toLatinDigits(time) };
}
export const sellerNameOf = ({ externalSeller, store }: Order) =>
  externalSeller ?? store.masterOwnerBusinessName;

/** The names of the states in lists of orders. */
const LABELS = new Map<string, string>(
  (Object.keys(ORDER_STATE_LABELS) as (keyof typeof ORDER_STATE_LABELS)[]).map((key) => [
    ORDER_STATE[key],
    ORDER_STATE_LABELS[key],
  ]),
);
export const listLabelOf = (state: string) => LABELS.get(state) ?? stateLabel(state);

/** Both sides know an order by one number, each under letters of its own. */
export const requestNoOf = ({ number }: Order, kind: OrderKind) =>
  `${kind === 'sale' ? 'SO' : 'PO'}-140500${number}`;
export const invoiceNoOf = ({ state, number }: Order) =>
  state === ORDER_STATE.invoice || state === ORDER_STATE.goodsReceived ? `IN-${number}` : null;

const textOrNull = (amount: number) => (amount ? amountText(amount) : null);

/** An order with its totals, as both sides are sent it. */
export function orderRowOf(order: Order, basis: Basis): ConfirmedOrderRow & Record<string, unknown> {
  const { gross, discount, net, voucherDiscount, headerDiscount, vat, payable, totalQty } = figuresOf(
    order,
    basis,
  );
  const leakage = voucherDiscount + headerDiscount;
  return {
    orderHeaderId: order.orderHeaderId,
    poNo: order.number,
    insertDate: momentOf(order.insertDate),
    sellerBusinessName: sellerNameOf(order),
    isRejected: order.isRejected,
    editStateBackDesc: order.editStateBackDesc,
    salesCampaignId: order.campaign?.salesCampaignId ?? null,
    salesCampaignTitle: order.campaign?.title ?? null,
    itemCount: order.lines.length,
    itemCountStr: String(order.lines.length),
    totalItems: sum(order.lines, ({ qty }) => qty),
    assignmentQty: totalQty,
    assignmentQtyStr: amountText(totalQty),
    assignmentAmount: gross,
    assignmentAmountStr: amountText(gross),
    totalNetAmt: gross,
    totalDiscount: discount,
    totalDiscountStr: textOrNull(discount),
    leakage,
    leakageStr: textOrNull(leakage),
    vat,
    vatStr: amountText(vat),
    totalNetAssignmentAmt: net,
    totalNetAssignmentAmtStr: amountText(net),
    totalNetAssignmentPayableAmt: payable,
    totalNetAssignmentPayableAmtStr: amountText(payable),
  };
}
