/** What the accountant's dashboard says of receipts, debtors and cheques. */
import { toServerDate } from '../../src/design/format/dates';
import {
  APPROVED_DOCUMENT_STATE,
  TEMPORARY_DOCUMENT_STATE,
} from '../../src/features/accounting/review/cells';
import type { TopDebtor } from '../../src/features/home/dashboards/records';
import type { Period } from '../../src/fixtures/home';
import { followupReply } from '../../src/fixtures/receivables';
import { sum } from '../../src/fixtures/values';
import { ACCOUNT, balancesOf, type LedgerDocument, PAYMENT_DOCUMENT } from '../accounting/ledger';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { isSold, soldOn } from '../books/accounts';
import type { Customer } from '../books/customers';
import { detailsOf } from '../books/payments';
import { claimsOfSeller } from '../reports/receivables';
import { isIn } from './sales';

/**
 * `day` is a server date without a time, so that days can be compared as strings; `way` is meant
 * to be a key of `WAYS`.
 */
export type Receipt = { day: string; way: string; amount: number };
/** `customer` is missing for a walk-in customer. */
type CustomerReceipt = Receipt & { customer: Customer | null; payer: string };
/**
 * The method mix gets one row per key, in this order, even when nothing was paid that way. A
 * receipt with another `way` would count in the totals but in no row.
 */
const WAYS = { cash: 'نقدی', pos: 'کارتخوان', voucher: 'حواله', cheque: 'چک' } as const;
const TOP_DEBTORS = 5;
const DOCUMENT_STATES = [
  { key: 'draft', title: 'موقت', state: TEMPORARY_DOCUMENT_STATE },
  { key: 'finalized', title: 'تایید شده', state: APPROVED_DOCUMENT_STATE },
] as const;

/**
 * All that customers have paid, for an invoice or for none; what came over the gateway has reached an account like a
 * transfer.
 */
export const receiptsOf = ({ orders }: Books, business: Business): CustomerReceipt[] => [
  ...orders
    .ofSeller(business)
    .filter(isSold)
    .flatMap((order) => {
      const { customer, contact } = order;
      // Identifies who paid, so that payers can be counted once. Walk-in customers have just their
      // contact name, and two of the same name count as one.
      const payer = customer?.shopNetworkId ?? contact.fullName;
      // Whatever was paid for an order is dated to the day of its sale, not to a day of the
      // payment's own.
      const paid = { day: toServerDate(soldOn(order)), customer, payer };
      const cash = order.payments?.cashBox?.amount;
      // Cash makes a receipt of its own, left out when it is zero or missing. The other payments
      // give one receipt each; those without a type are taken for transfers, as online ones are.
      return [
        ...(cash ? [{ ...paid, way: 'cash', amount: cash }] : []),
        ...detailsOf(order).map(({ paymentType, amount }) => ({
          ...paid,
          way: paymentType === 'online' ? 'voucher' : (paymentType ?? 'voucher'),
          amount,
        })),
      ];
    }),
  ...orders.customersOf(business).flatMap((customer) =>
    customer.receipts.map(({ day, amount }) => ({
      day: toServerDate(day),
      way: 'voucher',
      amount,
      customer,
      payer: customer.shopNetworkId,
    })),
  ),
];

export const amountOf = (receipts: readonly Receipt[]) => sum(receipts, ({ amount }) => amount);

export function receiptFiguresOf(receipts: readonly Receipt[], period: Period) {
  // The period narrows the amount, the count and the mix. Today's amount is taken from the full
  // list instead, so it stays right for a period that does not include today.
  const own = receipts.filter(({ day }) => isIn(period, day));
  const today = toServerDate(new Date());
  return {
    todayReceiptAmount: amountOf(receipts.filter(({ day }) => day === today)),
    receiptAmount: amountOf(own),
    receiptCount: own.length,
    receiptMethodMix: Object.entries(WAYS).map(([key, title]) => {
      const paid = own.filter(({ way }) => way === key);
      return { key, title, count: paid.length, amount: amountOf(paid), sharePercent: 0 };
    }),
  };
}

/** What was paid out of the cash box and the accounts, and the documents of the period. */
export function documentFiguresOf(documents: readonly LedgerDocument[], period: Period) {
  // The amount of a payment document is what its lines credit to the banks account; lines on other
  // accounts add nothing. A document with 500 credited to banks and 500 debited elsewhere counts
  // as 500, not 1000 or 0.
  const payments = documents
    .filter(({ type }) => type === PAYMENT_DOCUMENT)
    .map(({ day, lines }) => ({
      day,
      way: 'voucher',
      amount: sum(lines, ({ accountId, credit }) => (accountId === ACCOUNT.banks ? credit : 0)),
    }));
  const own = payments.filter(({ day }) => isIn(period, day));
  // Documents of whatever type count here, as long as they balance.
  const written = documents.filter(({ day, isBalanced }) => isBalanced && isIn(period, day));
  const today = toServerDate(new Date());
  // Balances run up to today whatever the period is, unlike the payment figures beside them.
  const balance = balancesOf(documents, { to: today });
  // `payments` goes out uncut by the period, because the accountant's chart picks its days from
  // it.
  return {
    payments,
    figures: {
      cashAndBankBalance: balance(ACCOUNT.cash, ACCOUNT.banks),
      cashBalance: balance(ACCOUNT.cash),
      bankBalance: balance(ACCOUNT.banks),
      todayPaymentAmount: amountOf(payments.filter(({ day }) => day === today)),
      paymentAmount: amountOf(own),
      paymentCount: own.length,
      paymentMethodMix: [
        { key: 'voucher', title: WAYS.voucher, count: own.length, amount: amountOf(own), sharePercent: 100 },
      ],
      documentCount: written.length,
      documentStates: DOCUMENT_STATES.map(({ key, title, state }) => ({
        key,
        title,
        count: written.filter((document) => document.state === state).length,
        amount: 0,
        sharePercent: 0,
      })),
    },
  };
}

export function topDebtorsOf({ orders }: Books, business: Business) {
  // Open claims are grouped by customer. The count covers all the groups, while the list keeps the
  // first five in the order in which `followupReply` returns them.
  const { list } = followupReply({ groupBy: 'customer' }, claimsOfSeller(orders, business));
  return {
    debtorCount: list.length,
    topDebtors: list.slice(0, TOP_DEBTORS).map(
      (row): TopDebtor => ({
        groupKey: String(row.groupKey),
        name: row.groupLabel ?? '',
        totalAmount: row.totalAmount,
        overdueAmount: row.overdueAmount,
        itemCount: row.itemCount,
        maxOverdueDays: row.maxOverdueDays,
        oldestDueDate: row.oldestDueDate,
      }),
    ),
  };
}
