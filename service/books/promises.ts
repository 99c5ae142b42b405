/** What the warehouses have, what is promised of it, and what has left for an order. */
import { ORDER_STATE } from '../../src/features/orders/orderState';
import { sum } from '../../src/fixtures/values';
import type { CatalogItem } from './catalog';
import type { Goods } from './goods';
import type { Line, Order } from './order';
import { WAREHOUSES } from './warehouses';

/** Pieces that lie in a warehouse and are promised. */
type Held = { item: CatalogItem; warehouseId: string; qty: number };

const shelfOf = ({ shelves }: CatalogItem, id: string) => shelves[id] ?? { onHand: 0, locked: 0 };

export function createPromises(goods: Goods, orders: ReadonlyMap<string, Order>) {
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

  return {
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
    /** Takes what the order holds out of the warehouses, or brings it back. */
    ship(order: Order, isShipped: boolean, at = new Date()): void {
      if (order.isShipped === isShipped || order.externalSeller) return;
      order.isShipped = isShipped;
      for (const { item, allocation } of order.lines) {
        for (const [warehouseId, qty] of Object.entries(allocation)) {
          moveSold(order, item, warehouseId, isShipped ? -qty : qty, at);
        }
      }
    },
    /** What one warehouse was to give of an order stays there. */
    release(order: Order, warehouseId: string): void {
      for (const line of order.lines) {
        const { [warehouseId]: qty = 0, ...elsewhere } = line.allocation;
        line.allocation = elsewhere;
        if (order.isShipped) moveSold(order, line.item, warehouseId, qty);
      }
    },
  };
}
