import { toPersianDigits } from '@/core/text/digits';
import { isLost, markShown } from '@/core/writes/failures';
import { change, type Edit } from '@/core/writes/kinds';
import { isSame } from '@/core/writes/same';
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
  fetchInvoiceLines,
  fetchInvoiceSummary,
  registerPurchase,
  saveDescription,
  updateTotals,
} from './api';
import { changedRowsOf } from './lines/changedRows';
import { lineWrites } from './lines/writes';
import type { BuyerChange, InvoiceLine, OrderHeader, PurchaseInvoice, SellerTotals } from './records';
import { holdsHeaderDiscount, payableTextOf, percentText } from './rules';
import { changeSaleState, MOVED, REGISTERED } from './stateChange';

type OneInvoice = { orderHeaderId: string };

const readHeader = ({ orderHeaderId }: OneInvoice) => fetchInvoiceHeader(orderHeaderId);

/** The totals come by a call that nobody repeats by itself. */
const readTotals = ({ orderHeaderId }: OneInvoice) =>
  updateTotals(orderHeaderId, null).catch((error) => {
    if (!isLost(error) || error.kind === 'unavailable') throw error;
    markShown(error);
    return updateTotals(orderHeaderId, null);
  });

/** The states of an order whose proforma was issued. */
const ISSUED: ReadonlySet<string | null | undefined> = new Set([
  ORDER_STATE.proforma,
  ORDER_STATE.proformaUnderReview,
  ORDER_STATE.financialReview,
  ORDER_STATE.awaitingSellerFinancialApproval,
  ORDER_STATE.collecting,
  ...REGISTERED,
]);

type Proforma = {
  body: OrderStateChangeBody;
  /** What the user was told that the customer will pay. */
  payable: string;
};

const amountIn = (text: string) => amountOfText(readTypedAmount(text, { decimals: true }));
const isPayable = (draft: Draft, payable: string) => amountIn(draft.payable) === amountIn(payable);

/** An order that leaves its draft: where it stands, and what the customer will pay. */
type Draft = { state: string | null | undefined; payable: string };

/** The summary may tell neither. */
async function readDraft(order: OneInvoice): Promise<Draft> {
  const row = await fetchInvoiceSummary(order.orderHeaderId);
  const { totalNetAssignmentPayableAmtStr, totalNetAssignmentAmtStr } = row ?? {};
  const isTold = !!totalNetAssignmentPayableAmtStr || !!totalNetAssignmentAmtStr;
  return {
    state: row?.orderStateId || (await readHeader(order)).orderState,
    payable: isTold ? payableTextOf(row) : (await readTotals(order)).totalStr || payableTextOf(row),
  };
}

const ISSUED_BY_OTHERS =
  'در این فاصله پیش‌فاکتور این سفارش صادر شده است، شاید با مبلغ یا مدت اعتبار دیگری. وضعیت تازه را ببینید.';
const ISSUED_BEFORE =
  'پیش‌فاکتور با تلاش پیشین شما صادر شده است، ولی با مدت اعتباری که پیش از اصلاح نوشته بودید.';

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

/** `lines`: what is bought, as the user saw it. */
type Purchase = { purchase: PurchaseInvoice; lines: readonly InvoiceLine[] | undefined };
type PurchaseStanding = { row: ConfirmedOrderRow | null; lines: readonly InvoiceLine[] | undefined };

const LINES_CHANGED = (rows: string) =>
  `در این فاصله ${rows} تغییر کرده است. اگر خرید همین اقلام درست است، دوباره بزنید.`;
const PURCHASED = (row: ConfirmedOrderRow | null) =>
  `خرید این سفارش پیش از این ثبت شده است${row?.purchaseNo ? `: ${toPersianDigits(row.purchaseNo)}` : ''}. آنچه نوشته‌اید ثبت نشد.`;

export const invoiceWrites = {
  ...lineWrites,
  ...allocationWrites,

  setHeaderDiscount: change<DiscountEdit, { discount: number }, SellerTotals, SellerTotals>({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'discount'],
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

  changeState: changeSaleState,

  /**
   * Leads on from the draft: goods to their proforma, a service even further. No reading tells for how long a proforma is
   * valid: only after an earlier try is one taken for the seller's own.
   */
  issueProforma: defineWrite<Proforma, Draft, void>({
    record: ({ body }) => ['invoice', body.orderHeaderId],
    read: ({ body }) => readDraft(body),
    judge(draft, { body, payable }, { lost, told }) {
      if (draft.state === (body.currentState ?? ORDER_STATE.draft)) {
        const isAgreed = isPayable(draft, payable) || (!!told && isPayable(draft, told.payable));
        if (isAgreed) return { send: () => changeState(body), showsLost: false };
        return {
          ask: `در این فاصله خالص پرداختی به ${withRial(toPersianDigits(draft.payable))} تغییر کرده است. اگر درست است، دوباره بزنید.`,
        };
      }
      if (!ISSUED.has(draft.state)) return { refuse: MOVED };
      if (!lost || !isPayable(draft, lost.before.payable)) return { refuse: ISSUED_BY_OTHERS };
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
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'description'],
    read: readHeader,
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) => saveDescription(orderHeaderId, factorDescription),
  }),

  changeBuyer: change<{ body: BuyerChange } & Edit<Buyer>, Buyer, OrderHeader, void>({
    record: ({ body }) => ['invoice', body.orderHeaderId, 'buyer'],
    read: ({ body }) => readHeader(body),
    valuesOf: ({ ownerNetworkId, warehouseId }) => buyerOf(ownerNetworkId, warehouseId),
    names: { buyer: 'مشتری' },
    textOf: (_name, _values, { fullName }) => fullName,
    send: (_, { body }) => changeBuyer(body),
  }),

  /** An order has one purchase at most, and tells nothing of it but its number: who registered it isn't known. */
  registerPurchase: defineWrite<Purchase, PurchaseStanding, void>({
    kind: 'purchase',
    record: ({ purchase }) => ['invoice', purchase.orderHeaderId],
    async read({ purchase, lines }) {
      const { orderHeaderId } = purchase;
      const row = await fetchInvoiceSummary(orderHeaderId);
      return { row, lines: lines && (await fetchInvoiceLines(orderHeaderId)).rows };
    },
    judge({ row, lines }, { purchase, lines: seen }, { lost, told }) {
      if (isPurchased(row)) {
        const isOwn = lost?.sent.every((sent) => isSame(sent.purchase, purchase));
        return isOwn ? { found: undefined } : { refuse: PURCHASED(row) };
      }
      const known = told?.lines ?? seen;
      const rows = lines && known && changedRowsOf(lines, known);
      if (rows) return { ask: LINES_CHANGED(rows) };
      return { send: () => registerPurchase(purchase), showsLost: false };
    },
  }) satisfies Write<Purchase, void>,
};
