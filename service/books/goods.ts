/** What each business offers: price, packs and stock of an item stand here and nowhere else. */
import { toLatinDigits } from '../../src/core/text/digits';
import { formatJalaliDateTime } from '../../src/design/format/dates';
import { sum } from '../../src/fixtures/values';
import type { Business } from '../accounts';
import type { ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { type CatalogItem, STORES, type Store } from './catalog';

/** Why a piece came or went; the stock is the sum of all. */
export type Movement = {
  at: Date;
  warehouseId: string;
  /** Below 0 what went out. */
  qty: number;
  /** As a stock card names it: فروش, رسید خرید ... */
  kind: string;
  /** The number of the order or receipt. */
  reference: string;
  party: string;
};
type PriceChange = { salePrice: number; prevSalePrice: number | null; at: string; by: string };
type Offer = Partial<Pick<CatalogItem, 'price' | 'mrq' | 'batchSize' | 'cartonQty' | 'displayPrice'>>;

const SALE_POLICY = 'dp-policy';

const ownItem = (item: CatalogItem): CatalogItem => ({
  ...item,
  shelves: Object.fromEntries(Object.entries(item.shelves).map(([id, shelf]) => [id, { ...shelf }])),
});

export function createGoods({ storeSize }: Pick<ServiceContext, 'storeSize'>) {
  const stores = STORES.map(
    (store): Store => ({ ...store, items: store.items.slice(0, storeSize).map(ownItem) }),
  );
  const byId = new Map(
    stores.flatMap(({ items }) => items).map((item) => [item.marketSourceBaseItemId, item]),
  );
  const movements = new Map<CatalogItem, Movement[]>();
  const changes = new Map<CatalogItem, PriceChange[]>();
  /** Where a business sells; not all do. */
  const storeOf = ({ shopId }: Pick<Business, 'shopId'>) =>
    stores.find(({ sellerShopId }) => sellerShopId === shopId);
  /** Who has no store prices goods of its own, which nobody buys here. */
  const ownOffer = perBusiness(() => STORES[0]?.items.map(ownItem) ?? []);

  return {
    stores,
    storeOf,
    storeById: (id: unknown) => stores.find(({ ownerNetworkId }) => ownerNetworkId === id),
    /** Nobody buys from themselves. */
    storesFor: ({ shopId }: Business) => stores.filter(({ sellerShopId }) => sellerShopId !== shopId),
    /** An item of a store by its `marketSourceBaseItemId`. */
    find: (id: unknown) => byId.get(String(id)),
    all: () => [...byId.values()],
    offeredBy: (business: Business): readonly CatalogItem[] => storeOf(business)?.items ?? ownOffer(business),

    /** Brings pieces into a warehouse, or takes them out of it. */
    move(item: CatalogItem, { warehouseId, qty, ...why }: Movement): void {
      if (!qty) return;
      const shelf = item.shelves[warehouseId] ?? { onHand: 0, locked: 0 };
      shelf.onHand += qty;
      item.shelves[warehouseId] = shelf;
      const known = movements.get(item) ?? [];
      known.push({ warehouseId, qty, ...why });
      movements.set(item, known);
    },
    /** The oldest first; what was there before them is the rest of the stock. */
    movementsOf: (item: CatalogItem): readonly Movement[] => movements.get(item) ?? [],

    /** Fields that are missing stay as they are. */
    offer(item: CatalogItem, { price, ...more }: Offer, by: string): void {
      if (price !== undefined && price !== null && price !== item.price) {
        const { date, time } = formatJalaliDateTime(new Date());
        const at = toLatinDigits(`${date} ${time}`);
        const change = { salePrice: price, prevSalePrice: item.price ?? null, at, by };
        changes.set(item, [change, ...(changes.get(item) ?? [])]);
        item.price = price;
      }
      for (const [field, value] of Object.entries(more)) {
        if (value !== undefined && value !== null) Object.assign(item, { [field]: value });
      }
      item.isSalePolicy = item.displayPrice === SALE_POLICY;
    },
    /** The newest first. */
    priceChangesOf: (item: CatalogItem): readonly PriceChange[] => changes.get(item) ?? [],
  };
}

export type Goods = ReturnType<typeof createGoods>;

/** What its pieces were bought for on average. */
export const averageCostOf = ({ cost }: CatalogItem) => Math.round(0.97 * cost);
export const onHandOf = ({ shelves }: CatalogItem) => sum(Object.values(shelves), ({ onHand }) => onHand);
export const stockValueOf = (items: readonly CatalogItem[]) =>
  sum(items, (item) => averageCostOf(item) * onHandOf(item));
