import { toPersianDigits } from '@/core/text/digits';
import { isLost, markShown } from '@/core/writes/failures';
import { change, type Edit, step } from '@/core/writes/kinds';
import { defineWrite, type Write } from '@/core/writes/write';
import { amountOfText, readTypedAmount } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import type { ConfirmedOrderRow } from '../records';
import { allocationWrites } from './allocationWrites';
import {
  changeBuyer,
  changeState,
  fetchInvoiceHeader,
  fetchInvoiceSummary,
  registerPurchase,
  saveDescription,
  updateTotals,
} from './api';
import { lineWrites } from './lines/writes';
import type { BuyerChange, OrderHeader, PurchaseInvoice, SellerTotals } from './records';
import { holdsHeaderDiscount, payableTextOf, percentText } from './rules';

type OneInvoice = { orderHeaderId: string };

const readHeader = ({ orderHeaderId }: OneInvoice) => fetchInvoiceHeader(orderHeaderId);
const readSummary = ({ orderHeaderId }: OneInvoice) => fetchInvoiceSummary(orderHeaderId);

/** The totals come by a call that nobody repeats by itself. */
const readTotals = ({ orderHeaderId }: OneInvoice) =>
  updateTotals(orderHeaderId, null).catch((error) => {
    if (!isLost(error) || error.kind === 'unavailable') throw error;
    markShown(error);
    return updateTotals(orderHeaderId, null);
  });

/** The states of a sale that is registered; the goods may have been received by the time that one looks. */
const REGISTERED = [ORDER_STATE.invoice, ORDER_STATE.goodsReceived];
/** The states of an order whose proforma was issued. */
const ISSUED: ReadonlySet<string | null | undefined> = new Set([
  ORDER_STATE.proforma,
  ORDER_STATE.proformaUnderReview,
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collecting,
  ...REGISTERED,
]);

/** Where a change of state leads. A service may go straight from its draft to the invoice. */
function targetsOf({ doCancel, stateForward, currentState }: OrderStateChangeBody): string[] {
  if (doCancel) return [ORDER_STATE.canceled, ORDER_STATE.invoiceCanceled];
  if (!stateForward) return [ORDER_STATE.draft];
  return currentState === ORDER_STATE.draft ? [ORDER_STATE.proforma, ...REGISTERED] : REGISTERED;
}

type Proforma = {
  body: OrderStateChangeBody;
  /** What the user was told that the customer will pay. */
  payable: string;
};

const amountIn = (text: string) => amountOfText(readTypedAmount(text, { decimals: true }));
const isPayable = (row: ConfirmedOrderRow | null, payable: string) =>
  amountIn(payableTextOf(row)) === amountIn(payable);

const ISSUED_BY_OTHERS =
  'در این فاصله پیش‌فاکتور این سفارش صادر شده است، شاید با مبلغ یا مدت اعتبار دیگری. وضعیت تازه را ببینید.';
const ISSUED_BEFORE =
  'پیش‌فاکتور با تلاش پیشین شما صادر شده است، ولی با مدت اعتباری که پیش از اصلاح نوشته بودید.';
/** An earlier try may have been carried out: only of this one is it known that it changed nothing. */
const MOVED = 'در این فاصله وضعیت این سفارش تغییر کرده است و این بار چیزی ثبت نشد. وضعیت تازه را ببینید.';

type Id = string | null | undefined;

/** A warehouse is its customer's, so both count as one value. */
export const buyerOf = (ownerNetworkId: Id, warehouseId: Id) => ({
  buyer: [ownerNetworkId || null, warehouseId || null],
});
type Buyer = ReturnType<typeof buyerOf>;
type DiscountEdit = OneInvoice &
  Edit<{ discount: number }> & {
    /** In Rial: a discount that was given as an amount makes another percentage of each new sum. */
    seenAmount: number;
  };

const isPurchased = (row: ConfirmedOrderRow | null) => !!row?.purchaseNo || !!row?.hasPurchaseOrder;

const PURCHASED = (row: ConfirmedOrderRow | null) =>
  `خرید این سفارش پیش از این ثبت شده است${row?.purchaseNo ? `: ${toPersianDigits(row.purchaseNo)}` : ''}. آنچه نوشته‌اید ثبت نشد.`;

export const invoiceWrites = {
  ...lineWrites,
  ...allocationWrites,

  setHeaderDiscount: change<DiscountEdit, { discount: number }, SellerTotals, SellerTotals>({
    record: ({ orderHeaderId }) => ['headerDiscount', orderHeaderId],
    read: readTotals,
    valuesOf(totals, { seen, typed, seenAmount }) {
      if (holdsHeaderDiscount(totals, typed.discount)) return typed;
      const isSeen = [seen.discount, seenAmount].some((discount) => holdsHeaderDiscount(totals, discount));
      return isSeen ? seen : { discount: totals.discountPercent ?? 0 };
    },
    names: { discount: 'تخفیف کلی' },
    textOf: (_, { discount }) => `${toPersianDigits(percentText(discount))}٪`,
    isOneField: true,
    send: ({ discount }, { orderHeaderId }) => updateTotals(orderHeaderId, discount),
    found: (totals) => totals,
  }),

  /** The state that the user saw is the `currentState` of the body. */
  changeState: step<OrderStateChangeBody, OrderHeader, void>({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId],
    read: readHeader,
    isDone: ({ orderState }, body) => targetsOf(body).includes(orderState ?? ''),
    isSeen: ({ orderState }, { currentState }) => !currentState || orderState === currentState,
    moved: () => MOVED,
    send: changeState,
  }),

  /** No reading tells for how long a proforma is valid: only after an earlier try is one taken for the seller's own. */
  issueProforma: defineWrite<Proforma, ConfirmedOrderRow | null, void>({
    record: ({ body }) => ['proforma', body.orderHeaderId],
    read: ({ body }) => readSummary(body),
    judge(row, { body, payable }, { lost, told }) {
      if (row?.orderStateId === (body.currentState ?? ORDER_STATE.draft)) {
        const isAgreed = isPayable(row, payable) || (!!told && isPayable(row, payableTextOf(told)));
        if (isAgreed) return { send: () => changeState(body), showsLost: false };
        return {
          ask: `در این فاصله خالص پرداختی به ${withRial(toPersianDigits(payableTextOf(row)))} تغییر کرده است. اگر درست است، دوباره بزنید.`,
        };
      }
      if (!ISSUED.has(row?.orderStateId)) return { refuse: MOVED };
      if (!lost || !isPayable(row, payableTextOf(lost.before))) return { refuse: ISSUED_BY_OTHERS };
      const isAsTyped = lost.sent.every((sent) => sent.body.validTime === body.validTime);
      return isAsTyped ? { found: undefined } : { refuse: ISSUED_BEFORE };
    },
  }),

  saveDescription: change<
    OneInvoice & Edit<{ factorDescription: string }>,
    { factorDescription: string },
    OrderHeader,
    void
  >({
    record: ({ orderHeaderId }) => ['invoiceDescription', orderHeaderId],
    read: readHeader,
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) => saveDescription(orderHeaderId, factorDescription),
  }),

  changeBuyer: change<{ body: BuyerChange } & Edit<Buyer>, Buyer, OrderHeader, void>({
    record: ({ body }) => ['invoiceBuyer', body.orderHeaderId],
    read: ({ body }) => readHeader(body),
    valuesOf: ({ ownerNetworkId, warehouseId }) => buyerOf(ownerNetworkId, warehouseId),
    names: { buyer: 'مشتری' },
    textOf: (_name, _values, { fullName }) => fullName,
    send: (_, { body }) => changeBuyer(body),
  }),

  /** An order has one purchase at most, and tells nothing of it but its number: who registered it isn't known. */
  registerPurchase: defineWrite<PurchaseInvoice, ConfirmedOrderRow | null, void>({
    record: ({ orderHeaderId }) => ['purchase', orderHeaderId],
    read: readSummary,
    judge(row, purchase, { lost }) {
      if (!isPurchased(row)) return { send: () => registerPurchase(purchase) };
      const isOwn = lost?.sent.every((sent) => JSON.stringify(sent) === JSON.stringify(purchase));
      return isOwn ? { found: undefined } : { refuse: PURCHASED(row) };
    },
  }) satisfies Write<PurchaseInvoice, void>,
};
