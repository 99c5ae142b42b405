/**
 * The orders between the businesses. A buyer's basket is an order in the draft state; once it is sent, the seller
 * of its store finds it too. Whoever acts on it moves it on with `enterState`.
 */
import { randomUUID } from 'node:crypto';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import { type Business, businessNameOf, placesOf } from '../accounts';
import type { ServiceContext } from '../context';
import { accountOf, isSold } from './accounts';
import type { CatalogItem, Store } from './catalog';
import { type Customer, createCustomers } from './customers';
import { priceOf } from './figures';
import { createGoods } from './goods';
import { seedPastSales } from './history';
import {
  givenQtyOf,
  isAssigned,
  isDraft,
  isFrom,
  type Line,
  noteChange,
  type Order,
  placeOf,
  receiptIdOf,
} from './order';
import { type PaidDetail, payByTransfer, standingOf } from './payments';
import { seedAwaitingInvoice, seedOrders, seedSales } from './seed';
import { WAREHOUSES } from './warehouses';

const [CENTRAL] = WAREHOUSES;

/** Pieces that lie in a warehouse and are promised. */
type Held = { item: CatalogItem; warehouseId: string; qty: number };

export function createOrders({ state: { accounts }, use }: Pick<ServiceContext, 'state' | 'use'>) {
  const goods = use(createGoods);
  const orders = new Map<string, Order>();
  const customers = createCustomers(accounts, goods.stores);
  let lastNumber = 1000;
  const find = (id: unknown) => orders.get(String(id));
  const where = (holds: (order: Order) => boolean) =>
    [...orders.values()].filter(holds).sort((a, b) => Number(b.insertDate) - Number(a.insertDate));
  const isBuyers = (order: Order, { shopId }: Business) =>
    order.buyer?.shopId === shopId && (!order.isFaceToFace || isAssigned(order));
  const isSellers = (order: Order, { shopId }: Business) =>
    order.store.sellerShopId === shopId && !order.externalSeller && !isDraft(order);

  /** Documents of the warehouses hold goods too. */
  const holders: (() => Iterable<Held>)[] = [];
  function forEachHeld(see: (held: Held) => void): void {
    for (const { isShipped, externalSeller, state, lines } of orders.values()) {
      if (isShipped || externalSeller || state === ORDER_STATE.canceled) continue;
      for (const { item, allocation } of lines) {
        for (const warehouseId in allocation) see({ item, warehouseId, qty: allocation[warehouseId] ?? 0 });
      }
    }
    for (const holdsOf of holders) for (const held of holdsOf()) see(held);
  }
  /** What is promised of the goods that still lie in a warehouse. */
  function heldOf(item: CatalogItem, warehouseId: string): number {
    let total = 0;
    forEachHeld((held) => {
      if (held.item === item && held.warehouseId === warehouseId) total += held.qty;
    });
    return total;
  }
  const shelfOf = ({ shelves }: CatalogItem, id: string) => shelves[id] ?? { onHand: 0, locked: 0 };

  /** Takes sold pieces out of a warehouse, or brings them back into it. */
  function moveSold(
    order: Order,
    item: CatalogItem,
    warehouseId: string,
    qty: number,
    at = new Date(),
  ): void {
    goods.move(item, {
      at,
      warehouseId,
      qty,
      kind: qty < 0 ? 'فروش' : 'برگشت از فروش',
      reference: String(order.number),
      party: order.contact.fullName,
    });
  }

  /** Takes what the order holds out of the warehouses, or brings it back. */
  function ship(order: Order, isShipped: boolean, at = new Date()): void {
    if (order.isShipped === isShipped || order.externalSeller) return;
    order.isShipped = isShipped;
    for (const { item, allocation } of order.lines) {
      for (const [warehouseId, qty] of Object.entries(allocation)) {
        moveSold(order, item, warehouseId, isShipped ? -qty : qty, at);
      }
    }
  }

  const ofCustomer = (customer: Customer) => where((order) => order.customer === customer);
  const accountOfCustomer = (customer: Customer) => accountOf(customer, ofCustomer(customer));
  const settle = (customer: Customer | null) => {
    if (customer) customer.creditBalance = accountOfCustomer(customer).freeCredit;
  };

  const made = {
    customers,
    /** Those whom a business sells to. */
    customersOf: ({ shopId }: Business) => customers.filter(({ store }) => store.sellerShopId === shopId),
    /** A business as each of those knows it who sell to it. */
    asCustomer: ({ shopId }: Business) => customers.filter(({ business }) => business?.shopId === shopId),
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
    remove: (order: Order) => orders.delete(order.orderHeaderId),
    isBuyers,
    isSellers,
    /** Drafts and requests, the newest first. */
    ofBuyer: (business: Business) => where((order) => isBuyers(order, business)),
    /** What the business was sent, and what it wrote itself. */
    ofSeller: (business: Business) => where((order) => isSellers(order, business)),
    ofCustomer,
    accountOf: accountOfCustomer,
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
    holders,
    /** What is promised of each item that still lies in a warehouse, or in any. */
    heldIn(warehouseId?: string): ReadonlyMap<CatalogItem, number> {
      const totals = new Map<CatalogItem, number>();
      forEachHeld((held) => {
        if (!warehouseId || held.warehouseId === warehouseId) {
          totals.set(held.item, (totals.get(held.item) ?? 0) + held.qty);
        }
      });
      return totals;
    },
    /** What a warehouse can still promise. */
    freeOf(item: CatalogItem, warehouseId: string): number {
      const { onHand, locked } = shelfOf(item, warehouseId);
      return Math.max(0, onHand - locked - heldOf(item, warehouseId));
    },
    ship,
    /** What one warehouse was to give stays there, and the rest stays sold; what was paid for it is the customer's. */
    takeBack(order: Order, warehouseId: string, by: Business, reason: string): void {
      for (const line of order.lines) {
        const { [warehouseId]: qty = 0, ...elsewhere } = line.allocation;
        line.allocation = elsewhere;
        if (order.isShipped) moveSold(order, line.item, warehouseId, qty);
      }
      order.appliedCredit = (order.appliedCredit ?? 0) + Math.min(0, standingOf(order).open);
      noteChange(order, order.state, order.state, businessNameOf(by), new Date(), reason);
      settle(order.customer);
    },

    open(buyer: Business | null, store: Store, more: Partial<Order> = {}): Order {
      const customer =
        more.customer ??
        customers.find((one) => buyer && one.store === store && one.business?.shopId === buyer.shopId) ??
        null;
      const order: Order = {
        orderHeaderId: randomUUID(),
        number: ++lastNumber,
        kind: 'goods',
        buyer,
        store,
        customer,
        contact: {
          fullName: customer?.shopName ?? '',
          tel: customer?.mobileNumber ?? '',
          address: customer?.address ?? '',
        },
        isFaceToFace: false,
        externalSeller: null,
        title: null,
        state: ORDER_STATE.draft,
        insertDate: new Date(),
        sentDate: null,
        invoicedAt: null,
        isShipped: false,
        lines: [],
        warehouseId: null,
        campaign: null,
        voucher: null,
        leakage: 0,
        description: null,
        isRejected: false,
        editStateBackDesc: null,
        pull: null,
        purchaseNo: null,
        customerChanges: [],
        payments: null,
        olderPayments: [],
        appliedCredit: null,
        noticeReceiptId: null,
        isNoticeConfirmed: false,
        history: [],
        ...more,
      };
      orders.set(order.orderHeaderId, order);
      return order;
    },

    /** What the warehouses have for a line beside what it holds. */
    warehousesFor: ({ item, allocation }: Line) =>
      WAREHOUSES.map(({ warehouseId, warehouseName }) => ({
        warehouseId,
        warehouseName,
        qty: Math.max(0, shelfOf(item, warehouseId).onHand - heldOf(item, warehouseId)),
        assignmentQty: allocation[warehouseId] ?? 0,
      })),

    /** Gives a line as much of the quantity as the warehouse has and the line still needs. */
    allocate(line: Line, warehouseId: string, wanted: number): number {
      const { [warehouseId]: own = 0, ...elsewhere } = line.allocation;
      const { onHand, locked } = shelfOf(line.item, warehouseId);
      const free = onHand - locked - heldOf(line.item, warehouseId) + own;
      const needed = line.qty - sum(Object.values(elsewhere), (part) => part);
      const qty = Math.max(0, Math.min(wanted, free, needed));
      line.allocation = qty ? { ...elsewhere, [warehouseId]: qty } : elsewhere;
      line.isStale = false;
      return qty;
    },

    /** `by` is who moves it. A seller who sends it back to the buyer rejects it. */
    enterState(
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
      if (isDraft(order)) {
        // Open again, the order follows the seller's prices and stock.
        for (const line of order.lines) {
          Object.assign(line, { allocation: {}, unitPrice: undefined, discount: undefined });
        }
        Object.assign(order, { leakage: 0, payments: null });
      }
      if (isAssigned(order)) {
        for (const line of order.lines) Object.assign(line, { unitPrice: priceOf(line), isStale: false });
      }
      const isPaid = isFrom(order, ORDER_STATE.financialReview);
      order.appliedCredit = isPaid ? standingOf(order).credit : null;
      order.invoicedAt = isSold(order) ? (order.invoicedAt ?? at) : null;
      // While it is collected, a part of the goods may have left already.
      if (isSold(order) || !isFrom(order, ORDER_STATE.collectingByCounterparty)) {
        ship(order, isSold(order), at);
      }
      settle(order.customer);
      // A confirmed receipt stays so, wherever the order goes.
      order.isNoticeConfirmed ||= isFrom(order, ORDER_STATE.awaitingSellerFinancialApproval);
      const hasReceipt = isPaid || order.isNoticeConfirmed;
      order.noticeReceiptId = hasReceipt ? (order.noticeReceiptId ?? receiptIdOf(order)) : null;
    },

    /** Moves an order as if both sides had done their part: the seller gives what there is, the buyer pays it. */
    play(order: Order, state: string, ...rest: [by: Business, reason?: string | null, at?: Date]): void {
      const goesTo = (first: string) => placeOf(state) >= placeOf(first);
      if (goesTo(ORDER_STATE.proformaReceived) && !isAssigned(order)) {
        for (const line of order.lines) {
          if (!givenQtyOf(line)) made.allocate(line, CENTRAL.warehouseId, line.qty);
        }
      }
      if (goesTo(ORDER_STATE.financialReview)) payByTransfer(order);
      made.enterState(order, state, ...rest);
    },
  };
  for (const { business } of placesOf(accounts)) {
    if (business.needsSetup) continue;
    seedOrders(made, goods, business);
    seedSales(made, goods, business);
  }
  for (const store of goods.stores) seedPastSales(made, goods, store);
  for (const { business } of placesOf(accounts)) {
    const store = goods.storeOf(business);
    if (store) seedAwaitingInvoice(made, store, business);
  }
  // Nothing that was bought before has used it.
  for (const customer of customers) {
    if (customer.business) customer.openingCredit = customer.store.creditBalance;
    settle(customer);
  }
  return made;
}

export type Orders = ReturnType<typeof createOrders>;
