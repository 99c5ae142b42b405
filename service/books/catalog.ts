/**
 * What the sellers offer when a service starts; `goods.ts` keeps what becomes of it:
 *
 *     STORE (of the fixtures)  57 parts and a few services; its seller is `SELLER`
 *     large                    10,000 parts, some without stock or price; its seller is `OWNER_OF_TWO`
 *     closed                   takes no orders
 */

import { toLatinDigits } from '../../src/core/text/digits';
import type { SellerStore } from '../../src/features/buying/baskets/records';
import type { BrandCard, GalleryItem } from '../../src/features/buying/catalog/records';
import type { Vehicle } from '../../src/features/orders/items/uses';
import type { BuyingKind } from '../../src/features/orders/kinds';
import { BRAND_CARDS, BRANDS, CATALOG_ITEMS, STORE } from '../../src/fixtures/buying';
import { SHOW_PRICE_OPTIONS } from '../../src/fixtures/products';
import { at } from '../../src/fixtures/values';
import { shopIdOf } from '../accounts';
import { WAREHOUSES } from './warehouses';

type Shelf = {
  /**
   * Includes the locked pieces, as `onHandOf` adds up this field alone: 10 on hand with 4 locked
   * leaves 6 to give.
   */
  onHand: number;
  /** Being counted: shown as stock, but not given. */
  locked: number;
};

/**
 * `createGoods` keys movements and price changes by the item object itself, so change an item in
 * place: a copy put in its stead would lose both.
 */
export type CatalogItem = GalleryItem & {
  /**
   * Must be unique across all stores, since `createGoods` and `titleOf` look items up in one map
   * for all of them.
   */
  marketSourceBaseItemId: string;
  title: string;
  kind: BuyingKind;
  /** Its category and its vehicles, with all that stand above them. */
  groupIds: string[];
  vehicles: Vehicle[];
  /** By warehouse. */
  shelves: Record<string, Shelf>;
  /** What a piece was last bought for. */
  cost: number;
  /** The price is shown to buyers, told on the phone or left to the sale policy. */
  displayPrice: string;
  discountPercent: number;
  /** What the seller asks in the proforma for an item without a price. */
  proformaPrice: number;
  /**
   * Built once in `itemOf`; a later change of title or part number does not reach it.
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

/**
 * Written with the `dev-` prefix that `category` adds, so these must change together with the
 * parentless entries of `CATEGORIES`.
 */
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
const categoryOf = new Map(CATEGORIES.map((one) => [one.id, one]));
/**
 * Climbs from a category to its root and lists the root first: 'dev-g-piston' gives 'dev-g-parts',
 * 'dev-g-engine', 'dev-g-piston'. Null gives an empty list and an unknown id just itself. Parents
 * must not form a circle, or this never ends.
 */
const pathOf = (id: string | null): string[] =>
  id ? [...pathOf(categoryOf.get(id)?.parent ?? null), id] : [];
export const isUse = (id: string) => pathOf(id)[0] === USES_ROOT;
/**
 * The prefix leaves out the groups above the vehicles. Generated items pick a vehicle by its place
 * here, so a new order changes their titles.
 */
export const VEHICLES: readonly Vehicle[] = CATEGORIES.filter(({ id }) => id.startsWith('dev-v-')).map(
  ({ id, title }) => ({ id, title }),
);

/**
 * Turns the zero-width non-joiner into a space and Arabic yeh and kaf into their Persian forms. A
 * query has to pass through here as well to match `searchText`.
 */
export const searchFormOf = (text: string) =>
  toLatinDigits(text).replaceAll('\u200c', ' ').replaceAll('ي', 'ی').replaceAll('ك', 'ک').toLowerCase();

const PROFORMA_PRICE = 12_500_000;
const [CENTRAL, SHOP] = WAREHOUSES;

/** `uses` are the categories of the item; their parents come by themselves. */
function itemOf(
  {
    stock = 500,
    ...offer
  }: Pick<CatalogItem, 'marketSourceBaseItemId' | 'title'> & Partial<CatalogItem> & { stock?: number },
  uses: readonly string[],
): CatalogItem {
  // Only vehicles named in `uses` themselves count; a group such as 'dev-g-sedan' does not bring
  // in the vehicles below it.
  const vehicles = VEHICLES.filter(({ id }) => uses.includes(id));
  // A missing part number or producer is harmless, as `join` writes undefined and null as nothing.
  const texts = [offer.title, offer.partNumber, offer.producer, ...vehicles.map(({ title }) => title)];
  // The order matters: the offer may replace the defaults above it, but not the groups, vehicles
  // and search text below it. A stock of 0 empties both warehouses, while 500 makes 510 pieces
  // with the shop's 10. A price of 1,200,000 gives a cost of 1,020,000; without a price the cost
  // follows from the proforma price.
  return {
    itemId: offer.marketSourceBaseItemId,
    baseItemId: offer.marketSourceBaseItemId,
    kind: 'goods',
    shelves: {
      [CENTRAL.warehouseId]: { onHand: stock, locked: 0 },
      [SHOP.warehouseId]: stock ? { onHand: 10, locked: 4 } : { onHand: 0, locked: 0 },
    },
    cost: Math.round((offer.price ?? PROFORMA_PRICE) * 0.85),
    displayPrice: SHOW_PRICE_OPTIONS[offer.isSalePolicy ? 2 : 0].id,
    discountPercent: 0,
    proformaPrice: PROFORMA_PRICE,
    ...offer,
    groupIds: [...new Set(uses.flatMap(pathOf))],
    vehicles,
    searchText: searchFormOf(texts.join(' ')),
  };
}

const namedBrands = new Map<string, string>(BRAND_CARDS.map(({ key, title }) => [title, key]));
/**
 * A producer whose title is on no brand card gets the fallback id.
 */
const brandIdOf = (producer: string) => namedBrands.get(producer) ?? 'dev-brand-kuhsar';
/**
 * Matched to `CATALOG_ITEMS` by position; items beyond the end of this list go under
 * 'dev-g-parts'.
 */
const GROUPS_OF_FIXTURES = ['dev-g-piston', 'dev-g-piston', 'dev-g-filter', 'dev-g-brake', 'dev-g-oil'];
/**
 * Its length also sets when the generated items move on to the next vehicle, so a new row gives
 * existing ids other titles.
 */
const PARTS = [
  ['dev-g-piston', 'رینگ پیستون'],
  ['dev-g-filter', 'فیلتر روغن'],
  ['dev-g-oil', 'روغن موتور'],
  ['dev-g-brake', 'لنت جلو'],
  ['dev-g-electric', 'وایر شمع'],
  ['dev-g-brake', 'دیسک چرخ'],
  ['dev-g-body', 'چراغ جلو'],
] as const;

const serviceOf = (title: string, index: number) =>
  itemOf(
    {
      marketSourceBaseItemId: `dev-service-${index + 1}`,
      title,
      kind: 'service',
      partNumber: `S-10${index + 1}`,
      price: 42_000_000 - index * 3_500_000,
      stock: 0,
    },
    ['dev-g-install'],
  );

/**
 * Counts the fixtures' own goods but not the services, which come on top.
 */
const SMALL_STORE_GOODS = 57;
/**
 * Fixtures stand first because `createGoods` keeps only the first `storeSize` items of a store.
 */
const smallItems = [
  ...CATALOG_ITEMS.map((item, index) =>
    itemOf(
      {
        ...item,
        sourceId: brandIdOf(item.producer),
        discountPercent: index === 3 ? 5 : 0,
        mrq: index === 1 ? 4 : null,
      },
      [GROUPS_OF_FIXTURES[index] ?? 'dev-g-parts', 'dev-v-1'],
    ),
  ),
  ...['نصب جک دو ستون', 'راه‌اندازی دستگاه بالانس چرخ', 'سرویس دوره‌ای', 'عیب‌یابی برقی'].map(serviceOf),
  ...Array.from({ length: SMALL_STORE_GOODS - CATALOG_ITEMS.length }, (_, index) => {
    const [group, part] = at(PARTS, index);
    // Moves on after a full round of the 7 parts: items 0 to 6 are for the first vehicle, 7 to 13
    // for the second.
    const vehicle = at(VEHICLES, Math.floor(index / PARTS.length));
    const { title } = at(BRANDS, index);
    // The multipliers scatter the values but give the same ones at every start. Item 3 costs (12 +
    // 111 % 90) * 100,000 = 3,300,000. Every ninth item is out of stock, the others have 20 to 159
    // pieces in the central warehouse.
    return itemOf(
      {
        marketSourceBaseItemId: `dev-part-${index + 1}`,
        title: `${part} ${vehicle.title}`,
        partNumber: String(71_000 + 17 * index),
        producer: title,
        sourceId: brandIdOf(title),
        price: (12 + ((37 * index) % 90)) * 100_000,
        stock: index % 9 === 8 ? 0 : 20 + ((13 * index) % 140),
      },
      [group, vehicle.id],
    );
  }),
];

// The large store: every part for every vehicle by every brand, as often as it takes.

const LARGE_STORE_ITEMS = 10_000;
/**
 * The position makes the brand id on both items and cards, while the cards count their items by
 * title, so titles must differ.
 */
const LARGE_BRANDS = ['آذرخش', 'سپیدار', 'کوهسار', 'پولاد', 'زاگرس'];
const PACKS = [{ batchSize: 10, cartonQty: 40 }, { batchSize: 6 }, { mrq: 5 }, {}, {}];

const largeItems = Array.from({ length: LARGE_STORE_ITEMS }, (_, index) => {
  const [group, part] = at(PARTS, index);
  const vehicle = at(VEHICLES, Math.floor(index / PARTS.length));
  // Changes after 42 items, 7 parts for 6 vehicles, and starts over after 210. From there on
  // titles and brands repeat, and only the id and part number are sure to differ.
  const brand = Math.floor(index / PARTS.length / VEHICLES.length) % LARGE_BRANDS.length;
  const picture = index % 3 ? null : `catalog/${index}.jpg`;
  // One item in 97, the first at index 96, has no price and is left to the sale policy.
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
 * `number` has to be a single digit: it completes the fixed-width id, and `newCustomer` reads the
 * last character back to keep the customer ids of the stores apart.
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
 * The first store also supplies the goods of businesses without a store. Services work on copies
 * made by `createGoods`, so nothing here should be changed at run time.
 */
export const STORES: readonly Store[] = [
  storeAfter(1, STORE.masterOwnerBusinessName, {
    ...STORE,
    sellerShopId: shopIdOf(2),
    creditBalance: 12_265_000,
    cards: BRAND_CARDS.map((card) => ({
      ...card,
      sourceIds: [...card.sourceIds],
      itemCount: smallItems.filter(
        ({ sourceId, kind }) =>
          kind === 'goods' && (card.kind === 'others' ? sourceId === brandIdOf('') : sourceId === card.key),
      ).length,
    })),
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

/**
 * Taken from the full catalog, so an item that `storeSize` cuts off still has its title.
 */
const titles = new Map(
  STORES.flatMap(({ items }) => items).map((item) => [item.marketSourceBaseItemId, item.title]),
);
/** By `marketSourceBaseItemId`. */
export const titleOf = (id: string) => titles.get(id) ?? '';
