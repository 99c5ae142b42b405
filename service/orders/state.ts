/**
 * The orders between the businesses. A buyer's basket is an order in the draft state; once it is sent, the seller
 * of its store finds it too. Whoever acts on it moves it on with `enterState`.
 */
import { randomUUID } from 'node:crypto';
import { formatJalaliDateTime } from '../../src/design/format/dates';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import { type Business, businessNameOf, placesOf } from '../accounts';
import { WAREHOUSES } from '../business/routes';
import type { ServiceContext } from '../context';
import type { Store } from './catalog';
import { type Customer, createCustomers } from './customers';
import { priceOf } from './figures';
import {
  givenQtyOf,
  isAssigned,
  isDraft,
  isFrom,
  type Line,
  type Order,
  placeOf,
  stateLabel,
  stepOf,
} from './order';
import { payByTransfer, standingOf } from './payments';
import { seedOrders, seedSales } from './seed';

const [CENTRAL, SHOP] = WAREHOUSES;
/** The shop's shelf is being counted: it shows more than it gives. */
const SHELF = { shown: 10, given: 6 };

/** A receipt is found by the same address at every start. */
export const receiptIdOf = ({ orderHeaderId }: Pick<Order, 'orderHeaderId'>) =>
  `aaaaaaaa${orderHeaderId.slice(8)}`;

export function createOrders({ state: { accounts } }: Pick<ServiceContext, 'state'>) {
  const orders = new Map<string, Order>();
  const customers = createCustomers(accounts);
  let lastNumber = 1000;
  const find = (id: unknown) => orders.get(String(id));
  const where = (holds: (order: Order) => boolean) =>
    [...orders.values()].filter(holds).sort((a, b) => Number(b.insertDate) - Number(a.insertDate));
  const isBuyers = (order: Order, { shopId }: Business) =>
    order.buyer?.shopId === shopId && (!order.isFaceToFace || isAssigned(order));
  const isSellers = (order: Order, { shopId }: Business) =>
    order.store.sellerShopId === shopId && !order.externalSeller && !isDraft(order);

  /** What the seller's orders hold of an item in a warehouse. */
  function heldOf({ store }: Order, { item }: Line, warehouseId: string): number {
    let held = 0;
    for (const order of orders.values()) {
      if (order.store !== store || order.state === ORDER_STATE.canceled) continue;
      for (const line of order.lines) if (line.item === item) held += line.allocation[warehouseId] ?? 0;
    }
    return held;
  }

  const made = {
    customers,
    /** Those whom a business sells to. */
    customersOf: ({ shopId }: Business) => customers.filter(({ store }) => store.sellerShopId === shopId),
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
    ofCustomer: (customer: Customer) => where((order) => order.customer === customer),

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
    warehousesFor: (order: Order, line: Line) =>
      [
        { ...CENTRAL, stock: line.item.stock },
        { ...SHOP, stock: SHELF.shown },
      ].map(({ warehouseId, warehouseName, stock }) => ({
        warehouseId,
        warehouseName,
        qty: Math.max(0, stock - heldOf(order, line, warehouseId)),
        assignmentQty: line.allocation[warehouseId] ?? 0,
      })),

    /** Gives a line as much of the quantity as the warehouse has and the line still needs. */
    allocate(order: Order, line: Line, warehouseId: string, wanted: number): number {
      const { [warehouseId]: own = 0, ...elsewhere } = line.allocation;
      const stock = warehouseId === SHOP.warehouseId ? SHELF.given : line.item.stock;
      const free = stock - heldOf(order, line, warehouseId) + own;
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
      const { date, time } = formatJalaliDateTime(at);
      order.history.push({
        rowNumber: order.history.length + 1,
        stage: stepOf(state).stage,
        fromState: stateLabel(order.state),
        toState: stateLabel(state),
        changeDateStr: date,
        changeTimeStr: time,
        changeUserName: businessNameOf(by),
        reason,
      });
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
      const credit = isPaid ? standingOf(order).credit : 0;
      if (order.customer) order.customer.creditBalance += (order.appliedCredit ?? 0) - credit;
      order.appliedCredit = isPaid ? credit : null;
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
          if (!givenQtyOf(line)) made.allocate(order, line, CENTRAL.warehouseId, line.qty);
        }
      }
      if (goesTo(ORDER_STATE.financialReview)) payByTransfer(order);
      made.enterState(order, state, ...rest);
    },
  };
  for (const { business } of placesOf(accounts)) {
    if (business.needsSetup) continue;
    seedOrders(made, business);
    seedSales(made, business);
  }
  return made;
}

export type Orders = ReturnType<typeof createOrders>;
