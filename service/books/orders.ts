/**
 * The orders between the businesses. A buyer's basket is an order in the draft state; once it is sent, the seller
 * of its store finds it too. Whoever acts on it moves it on with `enterState`.
 */
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { type Business, businessNameOf, placesOf } from '../accounts';
import type { ServiceContext } from '../context';
import { accountOf, isSold } from './accounts';
import type { Store } from './catalog';
import { type Customer, createCustomers } from './customers';
import { priceOf } from './figures';
import { createGoods, type Goods } from './goods';
import { seedPastSales } from './history';
import {
  givenQtyOf,
  isAssigned,
  isDraft,
  isFrom,
  newOrder,
  noteChange,
  type Order,
  placeOf,
  receiptIdOf,
} from './order';
import { type PaidDetail, payByTransfer, standingOf } from './payments';
import { createPromises } from './promises';
import { seedAwaitingInvoice, seedOrders, seedSales } from './seed';
import { WAREHOUSES } from './warehouses';

const [CENTRAL] = WAREHOUSES;

const isBuyers = (order: Order, { shopId }: Business) =>
  order.buyer?.shopId === shopId && (!order.isFaceToFace || isAssigned(order));
const isSellers = (order: Order, { shopId }: Business) =>
  order.store.sellerShopId === shopId && !order.externalSeller && !isDraft(order);

/** Open again, the order follows the seller's prices and stock. */
function forgetOffer(order: Order): void {
  for (const line of order.lines) {
    Object.assign(line, { allocation: {}, unitPrice: undefined, discount: undefined });
  }
  Object.assign(order, { leakage: 0, payments: null });
}

function fixPrices({ lines }: Order): void {
  for (const line of lines) Object.assign(line, { unitPrice: priceOf(line), isStale: false });
}

function openOrders(goods: Goods, customers: Customer[]) {
  const orders = new Map<string, Order>();
  const promises = createPromises(goods, orders);
  let lastNumber = 1000;
  const find = (id: unknown) => orders.get(String(id));
  const where = (holds: (order: Order) => boolean) =>
    [...orders.values()].filter(holds).sort((a, b) => Number(b.insertDate) - Number(a.insertDate));

  const ofCustomer = (customer: Customer) => where((order) => order.customer === customer);
  const accountOfCustomer = (customer: Customer) => accountOf(customer, ofCustomer(customer));
  const settle = (customer: Customer | null) => {
    if (customer) customer.creditBalance = accountOfCustomer(customer).freeCredit;
  };

  /** `by` is who moves it. A seller who sends it back to the buyer rejects it. */
  function enterState(
    order: Order,
    state: string,
    by: Business,
    reason: string | null = null,
    at = new Date(),
  ): void {
    noteChange(order, order.state, state, businessNameOf(by), at, reason);
    const isBack = placeOf(state) < placeOf(order.state);
    order.state = state;
    order.isRejected = isBack && by.shopId !== order.buyer?.shopId && state !== ORDER_STATE.purchaseRequest;
    order.editStateBackDesc = reason;
    order.sentDate = isDraft(order) ? null : (order.sentDate ?? at);
    if (isDraft(order)) forgetOffer(order);
    if (isAssigned(order)) fixPrices(order);
    const isPaid = isFrom(order, ORDER_STATE.financialReview);
    order.appliedCredit = isPaid ? standingOf(order).credit : null;
    order.invoicedAt = isSold(order) ? (order.invoicedAt ?? at) : null;
    // While it is collected, a part of the goods may have left already.
    if (isSold(order) || !isFrom(order, ORDER_STATE.collectingByCounterparty)) {
      promises.ship(order, isSold(order), at);
    }
    settle(order.customer);
    // A confirmed receipt stays so, wherever the order goes.
    order.isNoticeConfirmed ||= isFrom(order, ORDER_STATE.awaitingSellerFinancialApproval);
    const hasReceipt = isPaid || order.isNoticeConfirmed;
    order.noticeReceiptId = hasReceipt ? (order.noticeReceiptId ?? receiptIdOf(order)) : null;
  }

  const { release, ...stock } = promises;
  return {
    ...stock,
    find,
    /** The order with this id, when the business buys it. */
    findBought(id: unknown, buyer: Business): Order | undefined {
      const order = find(id);
      return order && isBuyers(order, buyer) ? order : undefined;
    },
    /** The order with this id, when the business sells it. */
    findSold(id: unknown, seller: Business): Order | undefined {
      const order = find(id);
      return order && isSellers(order, seller) ? order : undefined;
    },
    findWhere(holds: (order: Order) => boolean): Order | undefined {
      for (const order of orders.values()) if (holds(order)) return order;
      return undefined;
    },
    isBuyers,
    isSellers,
    /** Drafts and requests, the newest first. */
    ofBuyer: (business: Business) => where((order) => isBuyers(order, business)),
    /** What the assistant calls the cart: the newest basket at the one seller with whom the buyer shares it. */
    cartOf: (buyer: Business): Order | undefined =>
      where((order) => isBuyers(order, buyer) && isDraft(order)).find(
        ({ kind, isRejected, store }) =>
          kind === 'goods' && !isRejected && store.masterOwnerId === buyer.cartSellerOwnerId,
      ),
    /** What the business was sent, and what it wrote itself. */
    ofSeller: (business: Business) => where((order) => isSellers(order, business)),

    customers,
    /** Those whom a business sells to. */
    customersOf: ({ shopId }: Business) => customers.filter(({ store }) => store.sellerShopId === shopId),
    /** A business as each of those knows it who sell to it. */
    asCustomer: ({ shopId }: Business) => customers.filter(({ business }) => business?.shopId === shopId),
    /** The same two businesses the other way round: the customer as the one who sells. */
    counterpartOf: ({ business, store }: Customer) =>
      customers.find(
        (other) =>
          business &&
          other.store.sellerShopId === business.shopId &&
          other.business?.shopId === store.sellerShopId,
      ),
    ofCustomer,
    accountOf: accountOfCustomer,
    /** Works out again what the seller owes a customer. */
    settle,
    /** Books what a customer paid for no particular order. */
    receive(customer: Customer, receipt: Customer['receipts'][number]): void {
      customer.receipts.push(receipt);
      settle(customer);
    },
    /** What has become of a cheque that came with an order; it counts on the account of the customer. */
    settleCheque({ customer }: Order, cheque: PaidDetail, outcome: PaidDetail['chequeOutcome']): void {
      cheque.chequeOutcome = outcome;
      settle(customer);
    },

    open(buyer: Business | null, store: Store, more: Partial<Order> = {}): Order {
      const customer =
        more.customer ??
        customers.find((one) => buyer && one.store === store && one.business?.shopId === buyer.shopId) ??
        null;
      const order = newOrder(++lastNumber, { buyer, store, customer }, more);
      orders.set(order.orderHeaderId, order);
      return order;
    },
    remove: (order: Order) => orders.delete(order.orderHeaderId),
    enterState,
    /** What one warehouse was to give stays there, and the rest stays sold; what was paid for it is the customer's. */
    takeBack(order: Order, warehouseId: string, by: Business, reason: string): void {
      release(order, warehouseId);
      order.appliedCredit = (order.appliedCredit ?? 0) + Math.min(0, standingOf(order).open);
      noteChange(order, order.state, order.state, businessNameOf(by), new Date(), reason);
      settle(order.customer);
    },
    /** Moves an order as if both sides had done their part: the seller gives what there is, the buyer pays it. */
    play(order: Order, state: string, ...rest: [by: Business, reason?: string | null, at?: Date]): void {
      const goesTo = (first: string) => placeOf(state) >= placeOf(first);
      if (goesTo(ORDER_STATE.proformaReceived) && !isAssigned(order)) {
        for (const line of order.lines) {
          if (!givenQtyOf(line)) promises.allocate(line, CENTRAL.warehouseId, line.qty);
        }
      }
      if (goesTo(ORDER_STATE.financialReview)) payByTransfer(order);
      enterState(order, state, ...rest);
    },
  };
}

export type Orders = ReturnType<typeof openOrders>;

/** With what the businesses have sold and begun already. */
export function createOrders({ state: { accounts }, use }: Pick<ServiceContext, 'state' | 'use'>): Orders {
  const goods = use(createGoods);
  const customers = createCustomers(accounts, goods.stores);
  const orders = openOrders(goods, customers);
  const places = placesOf(accounts);

  for (const { business } of places) {
    if (business.needsSetup) continue;
    seedOrders(orders, goods, business);
    seedSales(orders, goods, business);
  }
  for (const store of goods.stores) seedPastSales(orders, goods, store);
  for (const { business } of places) {
    const store = goods.storeOf(business);
    if (store) seedAwaitingInvoice(orders, store, business);
  }
  // Nothing that was bought before has used it.
  for (const customer of customers) {
    if (customer.business) customer.openingCredit = customer.store.creditBalance;
    orders.settle(customer);
  }
  return orders;
}
