/** What a customer owes, and what follows from it. Nothing is kept: the orders and receipts say it all. */
import { addDays, startOfDay } from '../../src/design/format/jalali';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import type { Customer } from './customers';
import { figuresOf } from './figures';
import { averageCostOf } from './goods';
import { isFrom, type Order } from './order';
import { DAYS_OF_PERIOD, detailsOf, dueRowsOf, payableOf, standingOf } from './payments';

export type AccountEntry = {
  day: Date;
  /** As a customer, or as somebody whom the seller buys from. */
  role: 'customer' | 'supplier';
  document: string;
  number: number;
  debit: number;
  credit: number;
  order: Order | null;
};

/**
 * Something that is still to be paid: 0 on credit, 1 by a cheque that is missing or came back, 2 without an agreement.
 * A cheque that waits for its day is none of them.
 */
export type OpenItem = { id: string; kind: 0 | 1 | 2; amount: number; due: Date; order: Order };

export const INVOICE_ENTRY = 'فاکتور فروش';
export const RECEIPT_ENTRY = 'رسید دریافت';
export const RETURNED_CHEQUE_ENTRY = 'چک برگشتی';
export const OPENING_ENTRY = 'مانده از پیش';

/** The names in the books of the buyer. */
export const PURCHASE_ENTRY = 'فاکتور خرید';
export const PAYMENT_ENTRY = 'رسید پرداخت';

/** Some customers sell too, though not here. What was bought from them has been paid. */
const SUPPLIED = 18_500_000;
const SUPPLIED_ENTRIES = [
  { daysAgo: 50, document: PURCHASE_ENTRY, debit: 0, credit: SUPPLIED },
  { daysAgo: 20, document: PAYMENT_ENTRY, debit: SUPPLIED, credit: 0 },
];
const isSupplier = ({ business, detailCode }: Customer) => !business && detailCode % 3 === 0;

/** An invoice of the seller; what comes before it is no debt yet. */
export const isSold = (order: Order) => !order.externalSeller && isFrom(order, ORDER_STATE.invoice);
export const soldOn = ({ invoicedAt, insertDate }: Order) => invoicedAt ?? insertDate;

export const chequesOf = (order: Order) =>
  detailsOf(order).filter(({ paymentType }) => paymentType === 'cheque');
const openChequesOf = (order: Order) =>
  chequesOf(order).filter(({ chequeOutcome }) => !chequeOutcome || chequeOutcome === 'atBank');
const bouncedOf = (order: Order) =>
  chequesOf(order).filter(({ chequeOutcome }) => chequeOutcome === 'returned');

/** What is open on an invoice. */
function openItemsOf(order: Order): OpenItem[] {
  if (!isSold(order)) return [];
  const { credit, payable } = standingOf(order);
  const rows = dueRowsOf(order);
  const items: Omit<OpenItem, 'order'>[] = [
    ...rows.map(({ orderPaymentId, period, dueDate, remain }) => ({
      id: orderPaymentId,
      kind: dueDate ? 0 : period ? 1 : (2 as OpenItem['kind']),
      amount: remain - (period ? 0 : credit),
      due: dueDate ? new Date(dueDate) : addDays(order.insertDate, period * DAYS_OF_PERIOD),
    })),
    ...bouncedOf(order).map(({ paymentId, amount, chequeDateTime }) => ({
      id: paymentId,
      kind: 1 as const,
      amount,
      due: new Date(chequeDateTime ?? soldOn(order)),
    })),
  ];
  if (!rows.length) {
    items.push({ id: order.orderHeaderId, kind: 2, amount: payable - credit, due: soldOn(order) });
  }
  return items
    .filter(({ amount }) => amount > 0)
    .map((item) => ({ ...item, due: startOfDay(item.due), order }));
}

/** What an invoice has earned. Amounts are without tax. */
export function earningsOf(order: Order) {
  const { payable, vat, lines, totalQty } = figuresOf(order, 'given');
  const net = payable - vat;
  const open = sum(openItemsOf(order), ({ amount }) => amount);
  return {
    net,
    vat,
    cost: sum(lines, ({ item, qty }) => (item.kind === 'service' ? 0 : averageCostOf(item) * qty)),
    /** The part of it that was paid; cheques count as paid. */
    collected: payable ? Math.round((net * (payable - open)) / payable) : 0,
    qty: totalQty,
  };
}

const byDay = (a: AccountEntry, b: AccountEntry) => Number(startOfDay(a.day)) - Number(startOfDay(b.day));

const entry = (
  day: Date,
  document: string,
  number: number,
  amount: number,
  order: Order | null = null,
): AccountEntry[] =>
  amount
    ? [
        {
          day,
          role: 'customer',
          document,
          number,
          debit: Math.max(0, amount),
          credit: Math.max(0, -amount),
          order,
        },
      ]
    : [];

/** An invoice and what was paid for it. */
export const entriesOfSale = (order: Order): AccountEntry[] => [
  ...entry(soldOn(order), INVOICE_ENTRY, order.number, payableOf(order), order),
  ...entry(soldOn(order), RECEIPT_ENTRY, order.number, -standingOf(order).paid, order),
  ...bouncedOf(order).flatMap(({ amount }) =>
    entry(soldOn(order), RETURNED_CHEQUE_ENTRY, order.number, amount, order),
  ),
];

function entriesOf(customer: Customer, sold: readonly Order[]): AccountEntry[] {
  const entries: AccountEntry[] = [
    ...sold.flatMap(entriesOfSale),
    ...customer.receipts.flatMap(({ day, number, amount }) => entry(day, RECEIPT_ENTRY, number, -amount)),
  ].sort(byDay);
  const start = addDays(entries[0]?.day ?? new Date(), -1);
  return [...entry(start, OPENING_ENTRY, 0, -customer.openingCredit), ...entries];
}

/** The account of a customer, from all of its orders. */
export function accountOf(customer: Customer, orders: readonly Order[]) {
  const sold = orders.filter(isSold);
  const entries = entriesOf(customer, sold);
  const balance = sum(entries, ({ debit, credit }) => debit - credit);
  // What was paid ahead, and went off no order, settles the oldest debts.
  let rest =
    customer.openingCredit +
    sum(customer.receipts, ({ amount }) => amount) -
    sum(orders, ({ appliedCredit }) => appliedCredit ?? 0);
  const openItems = sold
    .flatMap(openItemsOf)
    .sort((a, b) => Number(a.due) - Number(b.due))
    .flatMap((item) => {
      const settled = Math.min(rest, item.amount);
      rest -= settled;
      return settled === item.amount ? [] : [{ ...item, amount: item.amount - settled }];
    });
  const inFlight = orders.filter(
    (order) => !isSold(order) && !order.externalSeller && isFrom(order, ORDER_STATE.proformaReceived),
  );
  const supplied = isSupplier(customer)
    ? SUPPLIED_ENTRIES.map(
        ({ daysAgo, ...one }): AccountEntry => ({
          ...one,
          day: addDays(startOfDay(new Date()), -daysAgo),
          role: 'supplier',
          number: 2,
          order: null,
        }),
      )
    : [];
  return {
    /** Above 0 the customer owes the seller. Cheques count as paid. */
    balance,
    entries: [...entries, ...supplied].sort(byDay),
    sold,
    openItems,
    openCheques: sold.flatMap(openChequesOf),
    /** Proformas, paid or not. */
    inFlight,
    /** What the seller owes and no order has used. */
    freeCredit: Math.max(0, rest),
  };
}
export type CustomerAccount = ReturnType<typeof accountOf>;

const BUYERS_NAMES: Readonly<Record<string, string>> = {
  [INVOICE_ENTRY]: PURCHASE_ENTRY,
  [RECEIPT_ENTRY]: PAYMENT_ENTRY,
};

/** The entries in the books of the customer: what one side is owed, the other owes. */
export const purchaseEntriesOf = ({ entries }: CustomerAccount): AccountEntry[] =>
  entries.map(({ document, debit, credit, ...entry }) => ({
    ...entry,
    role: 'supplier',
    document: BUYERS_NAMES[document] ?? document,
    debit: credit,
    credit: debit,
  }));
