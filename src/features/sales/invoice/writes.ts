/*
 * Describes how the description, buyer, overall discount and purchase of an invoice are written,
 * and gathers them with the writes of its lines, allocations and states. Each description tells
 * the shared `change` and `step` which record it touches, how to read what stands, how to compare
 * that with what the user saw, and what to send. Nothing is kept here between calls: what stands
 * is read from the service through the functions of `api`.
 */
import { toPersianDigits } from '@/core/text/digits';
import { isLost, skipToast } from '@/core/writes/failures';
import type { FieldKind } from '@/core/writes/field';
import { change, type Edit, step } from '@/core/writes/kinds';
import { isSame } from '@/core/writes/same';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import type { ConfirmedOrderRow } from '../records';
import { allocationWrites } from './allocationWrites';
import {
  changeBuyer,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  registerPurchase,
  saveDescription,
  updateTotals,
} from './api';
import { lineFacts } from './lines/facts';
import { lineWrites } from './lines/writes';
import type {
  BuyerChange,
  Discount,
  InvoiceLine,
  OrderHeader,
  PurchaseInvoice,
  SellerTotals,
} from './records';
import { headerDiscountOf, holdsHeaderDiscount, percentText } from './rules';
import { stateWrites } from './stateChange';

type OneInvoice = { orderHeaderId: string };

const readHeader = ({ orderHeaderId }: OneInvoice) => fetchInvoiceHeader(orderHeaderId);

/** The totals come by a call that nobody repeats by itself. */
const readTotals = ({ orderHeaderId }: OneInvoice) =>
  updateTotals(orderHeaderId, null).catch((error) => {
    // Only a lost answer is worth a second call, and not where the service is unavailable. The
    // first failure is kept from the user because the second call may still succeed; if that fails
    // too, its error goes to the caller.
    if (!isLost(error) || error.kind === 'unavailable') throw error;
    skipToast(error);
    return updateTotals(orderHeaderId, null);
  });

/**
 * An absent id may come as null or undefined. `buyerOf` turns both into null, so that
 * `buyerOf('n', undefined)` and `buyerOf('n', null)` count as the same buyer.
 */
type Id = string | null | undefined;

/** A warehouse is its customer's, so both count as one value. */
export const buyerOf = (ownerNetworkId: Id, warehouseId: Id) => ({
  buyer: [ownerNetworkId || null, warehouseId || null],
});
type Buyer = ReturnType<typeof buyerOf>;

/**
 * Either sign is enough, as the flag may be set without a number. An order without a summary row
 * counts as not purchased.
 */
const isPurchased = (row: ConfirmedOrderRow | null) => !!row?.purchaseNo || !!row?.hasPurchaseOrder;

/** `lines`: what is bought, as the user saw it. */
type Purchase = { purchase: PurchaseInvoice; lines: readonly InvoiceLine[] | undefined };
type PurchaseStanding = { row: ConfirmedOrderRow | null; lines: readonly InvoiceLine[] };

/**
 * The number is added only where the row has one.
 */
const PURCHASED = (row: ConfirmedOrderRow | null) =>
  `خرید این سفارش پیش از این ثبت شده است${row?.purchaseNo ? `: ${toPersianDigits(row.purchaseNo)}` : ''}. آنچه نوشته‌اید ثبت نشد.`;

/** The discount on the whole, which stays as it was given when the lines change: as a percentage or as an amount. */
export const discountOnWhole: FieldKind<OneInvoice, Discount, SellerTotals> = {
  record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'discount'],
  nameOf: () => 'تخفیف کلی',
  // Only a missing percentage makes it an amount: 0 percent is still shown as a percentage.
  textOf: ({ percent, amount }) =>
    percent === undefined ? withRial(formatMoney(amount)) : `${toPersianDigits(percentText(percent))}٪`,
  read: readTotals,
  valueOf: headerDiscountOf,
  holds: holdsHeaderDiscount,
  // The service takes one number, and the percentage goes first: `{ percent: 0, amount: 500 }`
  // sends 0, and `{ amount: 500 }` sends 500. The result is read from the answer, so it is what
  // the service made of it.
  send: async ({ percent, amount = 0 }, { orderHeaderId }) =>
    headerDiscountOf(await updateTotals(orderHeaderId, percent ?? amount)),
};

export const invoiceWrites = {
  ...lineWrites,
  ...allocationWrites,
  ...stateWrites,

  saveDescription: change<
    OneInvoice & Edit<{ factorDescription: string }>,
    { factorDescription: string },
    OrderHeader,
    void
  >({
    record: ({ orderHeaderId }) => ['invoice', orderHeaderId, 'description'],
    read: readHeader,
    // A description that was never given equals an emptied one, so going from one to the other is
    // no change.
    valuesOf: ({ factorDescription }) => ({ factorDescription: factorDescription ?? '' }),
    names: { factorDescription: 'توضیحات فاکتور' },
    send: ({ factorDescription }, { orderHeaderId }) => saveDescription(orderHeaderId, factorDescription),
  }),

  changeBuyer: change<{ body: BuyerChange } & Edit<Buyer>, Buyer, OrderHeader, void>({
    record: ({ body }) => ['invoice', body.orderHeaderId, 'buyer'],
    read: ({ body }) => readHeader(body),
    valuesOf: ({ ownerNetworkId, warehouseId }) => buyerOf(ownerNetworkId, warehouseId),
    names: { buyer: 'مشتری' },
    // The compared value is a pair of ids, which tells a reader nothing, so the name in the header
    // stands for it.
    textOf: (_name, _values, { fullName }) => fullName,
    // What is sent is `body` alone, not the edited value. Whoever calls this has to build both
    // from the same choice, or the comparison is about another buyer than the one saved.
    send: (_, { body }) => changeBuyer(body),
  }),

  /** An order has one purchase at most, and tells nothing of it but its number: who registered it isn't known. */
  registerPurchase: step<Purchase, PurchaseStanding, void>({
    kind: 'purchase',
    record: ({ purchase }) => ['invoice', purchase.orderHeaderId],
    async read({ purchase: { orderHeaderId } }) {
      const [row, { rows }] = await Promise.all([
        fetchInvoiceSummary(orderHeaderId),
        fetchInvoiceLines(orderHeaderId),
      ]);
      return { row, lines: rows };
    },
    seen: ({ lines }) => ({ 'تعداد ردیف': lines && lineFacts(lines) }),
    // Once the order is purchased its lines are left untold, and `isDone` or `moved` settles the
    // outcome.
    facts: ({ row, lines }) => ({ 'تعداد ردیف': isPurchased(row) ? undefined : lineFacts(lines) }),
    // A purchase that is found counts as the user's own only after an earlier try whose answer was
    // lost, and only if everything sent then equals this one. Without such a try, or with other
    // contents, it isn't done, `canStart` refuses, and the user reads `PURCHASED`.
    isDone: ({ row }, { purchase }, lost) =>
      isPurchased(row) && !!lost?.sent.every((sent) => isSame(sent.purchase, purchase)),
    canStart: ({ row }) => !isPurchased(row),
    moved: ({ row }) => PURCHASED(row),
    send: ({ purchase }) => registerPurchase(purchase),
  }),
};
