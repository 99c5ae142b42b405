/** What customers may buy on credit. Only the credits are kept: what is used of them follows from the orders. */
import { toServerDate } from '../../src/design/format/dates';
import type { CreditLine } from '../../src/features/customers/credit/records';
import { dayOf, lineAmountDigits } from '../../src/features/customers/credit/rules';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { CONFIRMED_RECEIPT_STATE } from '../../src/features/orders/payments';
import { mixedCredits, oneCredit } from '../../src/fixtures/credits';
import { sum } from '../../src/fixtures/values';
import type { ServiceContext } from '../context';
import type { Customer } from './customers';
import { isFrom } from './order';
import { detailsOf, standingOf } from './payments';
import { createOrders } from './state';

const STANDARD = 500_000_000;
const SMALL = 60_000_000;

/** Businesses have credits of every kind. Of the persons one has used up a small credit, and one has none. */
function seedOf({ shopNetworkId, business, detailCode }: Customer): { lines: CreditLine[]; owed: number } {
  if (business) return { lines: mixedCredits(shopNetworkId), owed: 0 };
  // The detail code is 1000 plus the customer's number unless one is given, and it spreads the
  // persons over the cases: 1005 gets the small credit with all of it owed, 1006 gets no lines,
  // 1007 gets the standard one.
  if (detailCode % 5 === 0) return { lines: oneCredit(shopNetworkId, SMALL), owed: SMALL };
  if (detailCode % 5 === 1) return { lines: [], owed: 0 };
  return { lines: oneCredit(shopNetworkId, STANDARD), owed: 0 };
}

/**
 * Both ends of the period count, so a line whose last day is today still holds. A line without a
 * receipt needs none; one with a receipt counts only once that is confirmed.
 */
function isInForce({ isActive, fromDate, toDate, receiptId, receiptState }: CreditLine): boolean {
  const today = toServerDate(new Date());
  const isCovered = !receiptId || receiptState === CONFIRMED_RECEIPT_STATE;
  return !!isActive && isCovered && dayOf(fromDate) <= today && today <= dayOf(toDate);
}

export function createCredits({ use }: Pick<ServiceContext, 'use'>) {
  const orders = use(createOrders);
  // Each customer is seeded once, and `linesOf` hands out the kept array itself, so a line that a
  // caller adds to it counts in the next `standingOf`.
  const known = new Map<string, ReturnType<typeof seedOf>>();

  function accountOf(customer: Customer) {
    const account = known.get(customer.shopNetworkId) ?? seedOf(customer);
    known.set(customer.shopNetworkId, account);
    return account;
  }

  return {
    linesOf: (customer: Customer): CreditLine[] => accountOf(customer).lines,
    /** How a customer stands with the seller. */
    standingOf(customer: Customer) {
      const { lines, owed } = accountOf(customer);
      const own = orders.ofCustomer(customer);
      // An order falls on one side of the invoice only, so what it defers counts either as used or
      // as reserved, not as both.
      const deferredOf = (isInvoiced: boolean) =>
        sum(own, (order) =>
          isFrom(order, ORDER_STATE.invoice) === isInvoiced ? standingOf(order).deferred : 0,
        );
      const active = sum(lines, (line) => (isInForce(line) ? Number(lineAmountDigits(line)) : 0));
      const used = owed + deferredOf(true);
      const reserved = deferredOf(false);
      // With 500 million active, 120 million deferred on invoices and 80 million on orders before
      // that, 300 million remain. The rest can fall below zero: an expired line leaves `active`
      // while the debt stays.
      return {
        active,
        used,
        reserved,
        remaining: active - used - reserved,
        balance: customer.creditBalance,
        cheques: sum(own.flatMap(detailsOf), ({ paymentType, amount }) =>
          paymentType === 'cheque' ? amount : 0,
        ),
      };
    },
  };
}

export type Credits = ReturnType<typeof createCredits>;
