/**
 * What the sellers offer. It never changes, so every service shares it:
 *
 *     STORE (of the fixtures)  a few parts and services; its seller is `SELLER`
 *     large                    10,000 parts, some without stock or price; its seller is `OWNER_OF_TWO`
 *     closed                   takes no orders
 */
import { toLatinDigits } from '../../src/core/digits';
import type { SellerStore } from '../../src/features/buying/baskets/records';
import type { BrandCard, GalleryItem } from '../../src/features/buying/catalog/records';
import type { Vehicle } from '../../src/features/buying/items/records';
import type { BuyingKind } from '../../src/features/orders/kinds';
import { BRAND_CARDS, CATALOG_ITEMS, STORE } from '../../src/fixtures/buying';
import { at } from '../../src/fixtures/values';
import { type Business, shopIdOf } from '../accounts';

/**
 * An item as a store offers it. `itemOf` makes each one and fills in the category path, the
 * vehicles and the search text itself, so these agree with the uses it was given.
 */
export type CatalogItem = GalleryItem & {
  marketSourceBaseItemId: string;
  title: string;
  kind: BuyingKind;
  /** Its category and its vehicles, with all that stand above them. */
  groupIds: string[];
  vehicles: Vehicle[];
  stock: number;
  discountPercent: number;
  /** What the seller asks in the proforma for an item without a price. */
  proformaPrice: number;
  /**
   * Already in the form of `searchFormOf`. A query has to go through the same function before it
   * is compared, or other spellings of the same word would not match.
   */
  searchText: string;
};

export type Store = SellerStore & {
  masterOwnerId: string;
  masterOwnerBusinessName: string;
  /** The seller's business here. */
  sellerShopId: string | null;
  cannotOrderReason: string | null;
  /** What the seller owes its buyers; it goes off their next proforma. */
  creditBalance: number;
  cards: BrandCard[];
  items: CatalogItem[];
};

// Categories

type Category = { id: string; parent: string | null; title: string };
const category = (id: string, parent: string | null, title: string): Category => ({
  id: `dev-${id}`,
  parent: parent && `dev-${parent}`,
  title,
});

export const ROOT_OF_KIND = { goods: 'dev-g-parts', service: 'dev-g-services' } as const;
export const USES_ROOT = 'dev-g-cars';
export const CATEGORIES: readonly Category[] = [
  category('g-parts', null, 'کاتالوگ قطعات'),
  category('g-engine', 'g-parts', 'موتور و متعلقات'),
  category('g-piston', 'g-engine', 'پیستون و رینگ'),
  category('g-filter', 'g-engine', 'فیلتر'),
  category('g-oil', 'g-engine', 'روغن'),
  category('g-brake', 'g-parts', 'ترمز'),
  category('g-electric', 'g-parts', 'لوازم برقی'),
  category('g-body', 'g-parts', 'بدنه'),
  category('g-services', null, 'خدمات'),
  category('g-install', 'g-services', 'نصب و راه‌اندازی'),
  category('g-cars', null, 'خودروهای سبک'),
  category('g-sedan', 'g-cars', 'سواری'),
  ...['سمند', 'دنا', 'تیبا', 'کوییک', 'شاهین', 'آریسان'].map((title, index) =>
    category(`v-${index + 1}`, 'g-sedan', title),
  ),
];
/**
 * Has to be filled before the first item is made, since `itemOf` walks it through `pathOf` while
 * the module loads.
 */
const categoryOf = new Map(CATEGORIES.map((one) => [one.id, one]));
/**
 * Climbs from a category to its root and returns the way from the top down: `dev-g-piston` gives
 * `dev-g-parts`, `dev-g-engine`, `dev-g-piston`. Null gives an empty list, and an id that is not
 * in the map gives just itself. The parents must not form a loop, as the recursion ends only at a
 * null parent.
 */
const pathOf = (id: string | null): string[] =>
  id ? [...pathOf(categoryOf.get(id)?.parent ?? null), id] : [];
export const isUse = (id: string) => pathOf(id)[0] === USES_ROOT;
/**
 * The `dev-v-` prefix tells the vehicles from the groups above them, so a new vehicle needs it to
 * be found here.
 */
export const VEHICLES: readonly Vehicle[] = CATEGORIES.filter(({ id }) => id.startsWith('dev-v-')).map(
  ({ id, title }) => ({ id, title }),
);

/**
 * Brings different spellings to one: a zero-width non-joiner becomes a space, and the Arabic yeh
 * and kaf become the Persian letters.
 */
export const searchFormOf = (text: string) =>
  toLatinDigits(text).replaceAll('\u200c', ' ').replaceAll('ي', 'ی').replaceAll('ك', 'ک').toLowerCase();

/** `uses` are the categories of the item; their parents come by themselves. */
function itemOf(
  offer: Pick<CatalogItem, 'marketSourceBaseItemId' | 'title'> & Partial<CatalogItem>,
  uses: readonly string[],
): CatalogItem {
  // Only ids of vehicles pass here; the other groups among `uses` count for `groupIds` alone.
  const vehicles = VEHICLES.filter(({ id }) => uses.includes(id));
  const texts = [offer.title, offer.partNumber, offer.producer, ...vehicles.map(({ title }) => title)];
  // The order matters. What stands before `...offer` is a default that the offer may replace, such
  // as a stock of 0 instead of 500; what follows it is derived and wins over the offer. The paths
  // of two uses can share parents, so the set keeps each id once.
  return {
    itemId: offer.marketSourceBaseItemId,
    baseItemId: offer.marketSourceBaseItemId,
    kind: 'goods',
    stock: 500,
    discountPercent: 0,
    proformaPrice: 12_500_000,
    ...offer,
    groupIds: [...new Set(uses.flatMap(pathOf))],
    vehicles,
    searchText: searchFormOf(texts.join(' ')),
  };
}

const brandIdOf = new Map<string, string>(BRAND_CARDS.map(({ key, title }) => [title, key]));
const GROUPS_OF_FIXTURES = ['dev-g-piston', 'dev-g-piston', 'dev-g-filter', 'dev-g-brake', 'dev-g-oil'];
const smallItems = [
  ...CATALOG_ITEMS.map((item, index) =>
    itemOf(
      {
        ...item,
        sourceId: brandIdOf.get(item.producer) ?? 'dev-brand-kuhsar',
        discountPercent: index === 3 ? 5 : 0,
        mrq: index === 1 ? 4 : null,
      },
      [GROUPS_OF_FIXTURES[index] ?? 'dev-g-parts', 'dev-v-1'],
    ),
  ),
  ...['نصب جک دو ستون', 'راه‌اندازی دستگاه بالانس چرخ'].map((title, index) =>
    itemOf(
      {
        marketSourceBaseItemId: `dev-service-${index + 1}`,
        title,
        kind: 'service',
        partNumber: `S-10${index + 1}`,
        price: 42_000_000,
      },
      ['dev-g-install'],
    ),
  ),
];

// The large store: every part for every vehicle by every brand, as often as it takes.

const LARGE_STORE_ITEMS = 10_000;
const PARTS = [
  ['dev-g-piston', 'رینگ پیستون'],
  ['dev-g-filter', 'فیلتر روغن'],
  ['dev-g-oil', 'روغن موتور'],
  ['dev-g-brake', 'لنت جلو'],
  ['dev-g-electric', 'وایر شمع'],
  ['dev-g-brake', 'دیسک چرخ'],
  ['dev-g-body', 'چراغ جلو'],
] as const;
const LARGE_BRANDS = ['آذرخش', 'سپیدار', 'کوهسار', 'پولاد', 'زاگرس'];
const PACKS = [{ batchSize: 10, cartonQty: 40 }, { batchSize: 6 }, { mrq: 5 }, {}, {}];

/**
 * Everything follows from the index, so the store is the same at every start. The vehicle steps
 * every 7 items and the brand every 42, which is 7 parts times 6 vehicles. Index 100 has brand 2,
 * no picture, and a price of 450,000 + 1,900 × 10,000 = 19,450,000.
 */
const largeItems = Array.from({ length: LARGE_STORE_ITEMS }, (_, index) => {
  const [group, part] = at(PARTS, index);
  const vehicle = at(VEHICLES, Math.floor(index / PARTS.length));
  // After 210 items the first brand comes again. The 10,000 items do not divide evenly: the first
  // three brands have 2,016 each, the fourth 1,978 and the last 1,974.
  const brand = Math.floor(index / PARTS.length / VEHICLES.length) % LARGE_BRANDS.length;
  const picture = index % 3 ? null : `catalog/${index}.jpg`;
  // Index 96, 193 and so on have no price; `itemOf` leaves them its default `proformaPrice`.
  const isSalePolicy = index % 97 === 96;
  return itemOf(
    {
      marketSourceBaseItemId: `dev-large-${index}`,
      title: `${part} ${vehicle.title}`,
      partNumber: String(3_000_000 + index * 7),
      producer: LARGE_BRANDS[brand],
      sourceId: `dev-large-brand-${brand}`,
      price: isSalePolicy ? null : 450_000 + ((index * 7919) % 5000) * 10_000,
      isSalePolicy,
      coverImagePath: picture,
      imagePaths: picture ? [picture] : [],
      stock: index % 17 === 16 ? 0 : 400,
      discountPercent: index % 6 === 5 ? 5 : 0,
      ...at(PACKS, index),
    },
    [group, vehicle.id],
  );
});

/**
 * `number` has to be one digit, to keep the last group of the network id at twelve characters.
 * `more` comes last, so whatever it holds replaces the defaults.
 */
const storeAfter = (number: number, masterOwnerBusinessName: string, more: Partial<Store>): Store => ({
  ownerNetworkId: `00000000-0000-0000-0000-00000000a00${number}`,
  masterOwnerId: `dev-owner-${number}`,
  masterOwnerBusinessName,
  sellerShopId: null,
  cannotOrderReason: null,
  creditBalance: 0,
  cards: [],
  items: [],
  ...more,
});

/**
 * The place in this list goes into the customers' ids: `newCustomer` multiplies the index by
 * 100,000, so moving a store changes the ids of its customers. A new store belongs at the end.
 */
export const STORES: readonly Store[] = [
  storeAfter(1, STORE.masterOwnerBusinessName, {
    ...STORE,
    sellerShopId: shopIdOf(2),
    creditBalance: 12_265_000,
    cards: BRAND_CARDS.map((card) => ({ ...card, sourceIds: [...card.sourceIds] })),
    items: smallItems,
  }),
  storeAfter(2, 'تولیدی البرز', {
    sellerShopId: shopIdOf(4),
    cards: LARGE_BRANDS.map((title, index) => ({
      kind: 'brand',
      key: `dev-large-brand-${index}`,
      title,
      logoPath: index % 3 === 2 ? null : `brands/${index}.png`,
      sourceIds: [`dev-large-brand-${index}`],
      itemCount: largeItems.filter(({ producer }) => producer === title).length,
    })),
    items: largeItems,
  }),
  storeAfter(3, 'شرکت بازرگانی و پخش لوازم یدکی و مصرفی خودروهای سبک و سنگین برادران نمونه و شرکا', {
    cannotOrderReason: 'حساب شما نزد این فروشنده بسته است؛ برای بازگشایی با فروشنده تماس بگیرید.',
  }),
];
export const storeById = new Map(STORES.map((store) => [store.ownerNetworkId, store]));
/** By `marketSourceBaseItemId`. */
export const itemById = new Map(
  STORES.flatMap(({ items }) => items).map((item) => [item.marketSourceBaseItemId, item]),
);

/** Where a business sells; not all do. */
export const storeOf = ({ shopId }: Pick<Business, 'shopId'>) =>
  STORES.find(({ sellerShopId }) => sellerShopId === shopId);

/** Nobody buys from themselves. */
export const storesFor = ({ shopId }: Business) =>
  STORES.filter(({ sellerShopId }) => sellerShopId !== shopId);
