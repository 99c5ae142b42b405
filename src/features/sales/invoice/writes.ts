import { toPersianDigits } from '@/core/text/digits';
import { isLost, markShown } from '@/core/writes/failures';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { defineWrite, type Write } from '@/core/writes/write';
import { amountOfText, formatMoney, readTypedAmount } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { ORDER_STATE } from '../../orders/orderState';
import type { OrderStateChangeBody } from '../../orders/orderStateChange';
import type { ConfirmedOrderRow } from '../records';
import {
  addLine,
  assignLine,
  bulkAllocate,
  changeBuyer,
  changeState,
  deleteLine,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  fetchLine,
  fetchLineWarehouses,
  registerPurchase,
  saveDescription,
  updateLine,
  updateTotals,
} from './api';
import type {
  BulkAllocation,
  BuyerChange,
  InvoiceLine,
  LineAssignment,
  LineChange,
  LineUpdate,
  LineValues,
  LineWarehouse,
  NewLine,
  OrderHeader,
  PurchaseInvoice,
  SellerTotals,
} from './records';
import { discountAmountOf, holdsHeaderDiscount, payableTextOf, percentText } from './rules';

type OneInvoice = { orderHeaderId: string };
type OneLine = OneInvoice & { line: Pick<InvoiceLine, 'orderDetailId' | 'rowNumber'> };

const nothing = () => undefined;
const readHeader = ({ orderHeaderId }: OneInvoice) => fetchInvoiceHeader(orderHeaderId);
const readSummary = ({ orderHeaderId }: OneInvoice) => fetchInvoiceSummary(orderHeaderId);
const readLine = ({ orderHeaderId, line }: OneLine) => fetchLine(orderHeaderId, line);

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

/** The Rial of a typed discount, a percentage being one of what is allocated by now. */
const lineDiscountOf = (discount: LineValues['discount'], { assignmentAmt }: InvoiceLine): number =>
  typeof discount === 'number' ? discount : discountAmountOf(discount.percent, assignmentAmt ?? 0);

const isSameAmount = (one: number, other: number) => Math.abs(one - other) < 1;

/** Whether a line's discount is still the same share: it moves with the quantity and the price by itself. */
const hasSameShare = (line: InvoiceLine, seen: InvoiceLine): boolean =>
  !!seen.assignmentAmt &&
  isSameAmount(line.discount ?? 0, ((seen.discount ?? 0) * (line.assignmentAmt ?? 0)) / seen.assignmentAmt);

function lineValuesOf(line: InvoiceLine, { seen, typed, line: seenLine }: LineChange): LineValues {
  const values = { qty: line.qty ?? 0, price: line.price ?? 0, discount: line.discount ?? 0 };
  if (typed.discount === undefined) return values;
  if (isSameAmount(lineDiscountOf(typed.discount, line), values.discount)) {
    return { ...values, discount: typed.discount };
  }
  return hasSameShare(line, seenLine) ? { ...values, discount: seen.discount ?? 0 } : values;
}

function lineUpdateOf({ typed }: LineChange, line: InvoiceLine): LineUpdate {
  const { orderDetailId } = line;
  if (typed.qty !== undefined) return { orderDetailId, orderQty: typed.qty };
  if (typed.price !== undefined) return { orderDetailId, price: typed.price };
  return { orderDetailId, discount: lineDiscountOf(typed.discount ?? 0, line) };
}

const lineChange = (isOneField: boolean) =>
  change<OneInvoice & LineChange, Partial<LineValues>, InvoiceLine, void>({
    record: ({ line, typed }) => ['invoiceLine', line.orderDetailId, ...Object.keys(typed)],
    read: readLine,
    valuesOf: lineValuesOf,
    names: { qty: 'تعداد', price: 'قیمت', discount: 'تخفیف' },
    textOf: (name, _, line) =>
      name === 'qty' ? toPersianDigits(line.qty ?? 0) : formatMoney(line[name] ?? 0),
    isOneField,
    send: (_, input, line) => updateLine(lineUpdateOf(input, line)),
    found: nothing,
  });

/** A bulk allocation, with the lines as they stood when its form was opened. */
type BulkInput = {
  allocation: BulkAllocation;
  seen: readonly InvoiceLine[] | undefined;
  warehouseNames: ReadonlyMap<string, string>;
};

const isIn = ({ rowNumber }: InvoiceLine, range: BulkAllocation['assignmentRows'][number]) =>
  rowNumber != null && rowNumber >= range.fromRowNumber && rowNumber <= range.toRowNumber;

const linesIn = (lines: readonly InvoiceLine[], { assignmentRows }: BulkAllocation) =>
  lines.filter((line) => assignmentRows.some((range) => isIn(line, range)));

const standOf = ({ orderDetailId, qty, assignmentQty, warehouseQty }: InvoiceLine) =>
  JSON.stringify([orderDetailId, qty ?? 0, assignmentQty ?? 0, warehouseQty ?? '']);

/** The rows of a bulk allocation that are no more as the user saw them, in words. */
function bulkDifference(lines: readonly InvoiceLine[], { allocation, seen }: BulkInput): string | null {
  if (!seen) return null;
  const known = new Map(linesIn(seen, allocation).map((line) => [line.rowNumber, standOf(line)]));
  const changed = lines.filter((line) => known.get(line.rowNumber) !== standOf(line));
  if (!changed.length && lines.length === known.size) return null;
  const rows = changed.map(({ rowNumber }) => toPersianDigits(rowNumber ?? 0)).join('، ');
  return `در این فاصله ${rows ? `ردیف ${rows}` : 'ردیف‌ها'} تغییر کرده است. اگر باز هم همین تخصیص را می‌خواهید، دوباره بزنید.`;
}

/** Whether all lines hold what they need, and each a part of it where it was to come from. */
const isAllocated = (lines: readonly InvoiceLine[], { allocation, warehouseNames }: BulkInput) =>
  lines.length > 0 &&
  lines.every(
    (line) =>
      (line.assignmentQty ?? 0) >= (line.qty ?? 0) &&
      allocation.assignmentRows
        .filter((range) => isIn(line, range))
        .every(({ warehouseId }) =>
          String(line.warehouseQty ?? '').includes(warehouseNames.get(warehouseId ?? '') ?? ''),
        ),
  );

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

type Assignment = OneInvoice & LineAssignment & Edit<{ qty: number }>;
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
  /** Gives the id of the new line, or null where nobody tells it. */
  addLine: creation<NewLine, InvoiceLine, string | null>({
    record: ({ orderHeaderId, marketSourceBaseItemId }) => [
      'invoiceLines',
      orderHeaderId,
      marketSourceBaseItemId,
    ],
    read: async ({ orderHeaderId, marketSourceBaseItemId }) =>
      (await fetchInvoiceLines(orderHeaderId)).rows.filter(({ msbiId }) => msbiId === marketSourceBaseItemId),
    idOf: ({ orderDetailId }) => orderDetailId,
    isOf: ({ qty }, { orderQty }) => qty === orderQty,
    send: addLine,
    found: ({ orderDetailId }) => orderDetailId,
    correct: async ({ orderDetailId }, { orderQty }) => {
      await updateLine({ orderDetailId, orderQty });
      return orderDetailId;
    },
  }),

  /** For the fields of a line's card, which are written one by one as they are left. */
  changeLineField: lineChange(true),
  changeLine: lineChange(false),

  deleteLine: removal<OneLine, InvoiceLine, void>({
    record: ({ line }) => ['invoiceLine', line.orderDetailId],
    read: readLine,
    send: ({ orderHeaderId }, { orderDetailId }) => deleteLine(orderHeaderId, orderDetailId),
    found: nothing,
  }),

  /** Gives the quantity that the server accepted, when it tells. */
  allocate: change<Assignment, { qty: number }, LineWarehouse, number | null>({
    record: ({ orderDetailId, warehouseId }) => ['allocation', orderDetailId, warehouseId],
    read: async ({ orderDetailId, warehouseId }) =>
      (await fetchLineWarehouses(orderDetailId)).find((row) => row.warehouseId === warehouseId),
    valuesOf: ({ assignmentQty }) => ({ qty: assignmentQty ?? 0 }),
    names: { qty: 'تخصیص' },
    textOf: (_, { qty }) => toPersianDigits(qty),
    isOneField: true,
    send: ({ qty }, { orderDetailId, warehouseId }) => assignLine({ orderDetailId, warehouseId, qty }),
    found: ({ assignmentQty }) => assignmentQty ?? 0,
  }),

  bulkAllocate: step<BulkInput, readonly InvoiceLine[], void>({
    record: ({ allocation }) => ['bulkAllocation', allocation.orderHeaderId],
    read: async ({ allocation }) =>
      linesIn((await fetchInvoiceLines(allocation.orderHeaderId)).rows, allocation),
    isDone: isAllocated,
    isSeen: () => true,
    differs: bulkDifference,
    send: ({ allocation }) => bulkAllocate(allocation),
    found: nothing,
  }),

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
    found: nothing,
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
    found: nothing,
  }),

  changeBuyer: change<{ body: BuyerChange } & Edit<Buyer>, Buyer, OrderHeader, void>({
    record: ({ body }) => ['invoiceBuyer', body.orderHeaderId],
    read: ({ body }) => readHeader(body),
    valuesOf: ({ ownerNetworkId, warehouseId }) => buyerOf(ownerNetworkId, warehouseId),
    names: { buyer: 'مشتری' },
    textOf: (_name, _values, { fullName }) => fullName,
    send: (_, { body }) => changeBuyer(body),
    found: nothing,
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
