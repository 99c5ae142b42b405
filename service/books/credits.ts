/** What customers may buy on credit. Only the credits are kept: what is used of them follows from the orders. */
import { toServerDate } from '../../src/design/format/dates';
import type { CreditLine } from '../../src/features/customers/credit/records';
import { dayOf, lineAmountDigits } from '../../src/features/customers/credit/rules';
import { CONFIRMED_RECEIPT_STATE } from '../../src/features/orders/payments';
import { mixedCredits, oneCredit } from '../../src/fixtures/credits';
import { sum } from '../../src/fixtures/values';
import type { ServiceContext } from '../context';
import type { Customer } from './customers';
import type { Order } from './order';
import { createOrders } from './orders';
import { standingOf } from './payments';

const STANDARD = 500_000_000;
const SMALL = 60_000_000;

function isInForce({ isActive, fromDate, toDate, receiptId, receiptState }: CreditLine): boolean {
  const today = toServerDate(new Date());
  const isCovered = !receiptId || receiptState === CONFIRMED_RECEIPT_STATE;
  return !!isActive && isCovered && dayOf(fromDate) <= today && today <= dayOf(toDate);
}

export function createCredits({ use }: Pick<ServiceContext, 'use'>) {
  const orders = use(createOrders);
  /** Businesses have credits of every kind. Of the others one has used up a small credit, and one has none. */
  function seedOf(customer: Customer): CreditLine[] {
    const { shopNetworkId, business, detailCode } = customer;
    if (business) return mixedCredits(shopNetworkId);
    if (detailCode % 5 === 0) {
      return oneCredit(shopNetworkId, Math.max(0, orders.accountOf(customer).balance) || SMALL);
    }
    return detailCode % 5 === 1 ? [] : oneCredit(shopNetworkId, STANDARD);
  }
  const known = new Map(orders.customers.map((customer) => [customer.shopNetworkId, seedOf(customer)]));

  function linesOf({ shopNetworkId }: Customer): CreditLine[] {
    const lines = known.get(shopNetworkId) ?? [];
    known.set(shopNetworkId, lines);
    return lines;
  }

  const made = {
    linesOf,
    /** Why the deferred part of an order, which may have grown, cannot stand; nothing when it can. */
    reasonAgainst(order: Order): string | null {
      if (!order.customer || standingOf(order).deferred <= 0) return null;
      return made.standingOf(order.customer).remaining < 0 ? 'اعتبار مشتری کافی نیست.' : null;
    },
    /** How a customer stands with the seller. */
    standingOf(customer: Customer) {
      const { balance, inFlight, openCheques } = orders.accountOf(customer);
      const active = sum(linesOf(customer), (line) => (isInForce(line) ? Number(lineAmountDigits(line)) : 0));
      const used = Math.max(0, balance);
      const reserved = sum(inFlight, (order) => standingOf(order).deferred);
      return {
        active,
        used,
        reserved,
        remaining: active - used - reserved,
        balance: Math.max(0, -balance),
        cheques: sum(openCheques, ({ amount }) => amount),
      };
    },
  };
  return made;
}

export type Credits = ReturnType<typeof createCredits>;
