/**
 * What the sellers in the buyers' networks offer. It never changes, so every service shares it:
 *
 *     STORE (of the fixtures)  a few parts, among them one without stock, one priced by the sale policy
 *     large                    10,000 parts
 *     services                 no goods, only services
 *     closed                   takes no orders
 */
import { toLatinDigits } from '../../src/core/digits';
import { normalizeForMatch } from '../../src/features/buying/catalogTree';
import type {
  BrandCard,
  BuyingKind,
  CatalogGroup,
  DefaultListHeader,
  FacetAttribute,
  FacetCategory,
  GalleryFacets,
  GalleryItem,
  OwnerSource,
  SellerStore,
  Vehicle,
} from '../../src/features/buying/records';
import { itemTypeFor } from '../../src/features/buying/rules';
import { BRAND_CARDS, CATALOG_ITEMS, STORE } from '../../src/fixtures/buying';

/**
 * itemOf builds these. It works out groupIds, vehicles and searchText itself and takes the rest
 * from the offer or from defaults.
 */
export type CatalogItem = GalleryItem & {
  marketSourceBaseItemId: string;
  title: string;
  /**
   * Holds the ancestors too, so filtering by a parent category is a plain lookup here.
   */
  groupIds: string[];
  vehicles: Vehicle[];
  storeId: string;
  kind: BuyingKind;
  attributeIds: string[];
  /** Comes from an authorised source; the others are the seller's own. */
  marketSourceId?: string;
  /**
   * The most that a proforma assigns; a buyer may order more than this.
   */
  stock: number;
  discountPercent: number;
  /** What the seller asks in the proforma for an item that has no price in the catalog. */
  proformaPrice: number;
  searchText: string;
};

/**
 * Two keys lead to a store: ownerNetworkId, which orders hold, and masterOwnerId, which campaigns
 * and vouchers hold.
 */
export type Store = SellerStore & {
  masterOwnerId: string;
  masterOwnerBusinessName: string;
  /**
   * When set, it is the refusal that the buyer reads, both on opening a basket and on sending one.
   */
  cannotOrderReason: string | null;
  /** What the seller owes the buyer; it goes off the next proforma. */
  creditBalance: number;
  cards: BrandCard[];
  /**
   * itemIds are `marketSourceBaseItemId` values, the keys of itemById.
   */
  lists: (DefaultListHeader & { itemIds: string[] })[];
  sources: OwnerSource[];
  items: CatalogItem[];
};

/**
 * idOf(1, 3) gives b0000000-0001-4000-8000-000000000003. The kind has to be one digit to keep the
 * shape of a UUID.
 */
const idOf = (kind: number, number: number) =>
  `b0000000-000${kind}-4000-8000-${String(number).padStart(12, '0')}`;

// Categories. Items name their own category and all above it.

type Category = { id: string; title: string; children?: Category[] };

const PARTS: Category = {
  id: 'dev-g-parts',
  title: 'کاتالوگ قطعات',
  children: [
    {
      id: 'dev-g-engine',
      title: 'موتور و متعلقات',
      children: [
        { id: 'dev-g-piston', title: 'پیستون و رینگ' },
        { id: 'dev-g-filter', title: 'فیلتر' },
        { id: 'dev-g-oil', title: 'روغن' },
      ],
    },
    { id: 'dev-g-brake', title: 'ترمز' },
    { id: 'dev-g-electric', title: 'لوازم برقی' },
    { id: 'dev-g-suspension', title: 'جلوبندی و تعلیق' },
    { id: 'dev-g-body', title: 'بدنه' },
  ],
};
const SERVICES: Category = {
  id: 'dev-g-services',
  title: 'خدمات',
  children: [
    { id: 'dev-g-install', title: 'نصب و راه‌اندازی' },
    { id: 'dev-g-maintenance', title: 'سرویس دوره‌ای' },
  ],
};
/**
 * The id prefixes carry meaning: VEHICLES picks out 'dev-v-', and the categories text of an item
 * takes 'dev-g-' alone, so vehicles and places stay out of it.
 */
const USES: Category = {
  id: 'dev-g-cars',
  title: 'خودروهای سبک',
  children: [
    {
      id: 'dev-g-sedan',
      title: 'سواری',
      children: [
        { id: 'dev-v-1', title: 'سمند' },
        { id: 'dev-v-2', title: 'دنا' },
        { id: 'dev-v-3', title: 'تیبا' },
        { id: 'dev-v-4', title: 'کوییک' },
        { id: 'dev-v-5', title: 'شاهین' },
        { id: 'dev-v-7', title: 'ساینا' },
      ],
    },
    { id: 'dev-g-pickup', title: 'وانت', children: [{ id: 'dev-v-6', title: 'آریسان' }] },
    {
      id: 'dev-g-places',
      title: 'محل مصرف',
      children: [
        { id: 'dev-p-1', title: 'موتور' },
        { id: 'dev-p-2', title: 'چرخ' },
      ],
    },
  ],
};
/**
 * USES is left out because it belongs to no kind; facetsOf adds it on its own.
 */
const ROOTS = { goods: PARTS, service: SERVICES } as const;

/** The ids from the root down to each category. */
const pathOf = new Map<string, string[]>();
const titleOf = new Map<string, string>();
/**
 * Records a category before its children, so titleOf runs depth first. The path of 'dev-g-filter'
 * becomes 'dev-g-parts', 'dev-g-engine', 'dev-g-filter'.
 */
function enter(category: Category, above: string[]): void {
  const path = [...above, category.id];
  pathOf.set(category.id, path);
  titleOf.set(category.id, category.title);
  for (const child of category.children ?? []) enter(child, path);
}
// Has to run before the first itemOf call, which reads both maps while the stores are being built.
for (const root of [PARTS, SERVICES, USES]) enter(root, []);

/**
 * Follows the order of the tree, not of the ids: 'dev-v-7' stands before 'dev-v-6'. largeItem
 * picks from it by position, so a reordered tree gives other items.
 */
export const VEHICLES: readonly Vehicle[] = [...titleOf]
  .filter(([id]) => id.startsWith('dev-v-'))
  .map(([id, title]) => ({ id, title }));

const ATTRIBUTES: FacetAttribute[] = [
  {
    id: 'dev-a-grade',
    title: 'درجهٔ کیفی',
    values: [
      { id: 'dev-a-original', title: 'اصلی' },
      { id: 'dev-a-first', title: 'درجه یک' },
      { id: 'dev-a-economy', title: 'اقتصادی' },
    ],
  },
];
export const attributeTitle = new Map(ATTRIBUTES[0]?.values.map(({ id, title }) => [id, title]));

/**
 * Used for the items' texts and for the query alike; a change to only one side would stop them
 * from matching.
 */
export const searchFormOf = (text: string) => normalizeForMatch(toLatinDigits(text));

type Offer = GalleryItem & Partial<CatalogItem> & Pick<CatalogItem, 'marketSourceBaseItemId' | 'title'>;

/** `uses` are the categories that the item belongs to; their parents come by themselves. */
function itemOf(storeId: string, offer: Offer, uses: string[]): CatalogItem {
  // Two vehicles of one branch bring the same parents, and the Set keeps these once: 'dev-v-1' and
  // 'dev-v-2' give four ids, not six. countGroups relies on this to count an item once in a group.
  // A use that is not in the tree adds nothing.
  const groupIds = [...new Set(uses.flatMap((id) => pathOf.get(id) ?? []))];
  const vehicles = VEHICLES.filter(({ id }) => uses.includes(id));
  const texts = [offer.title, offer.partNumber, offer.oemPartNumber, offer.producer];
  // Defaults stand before the offer, which may override them, even with undefined. The store and
  // the derived fields come after it, so an offer can't replace them.
  return {
    kind: 'goods',
    attributeIds: [],
    stock: 500,
    discountPercent: 0,
    proformaPrice: 12_500_000,
    categories: uses
      .filter((id) => id.startsWith('dev-g-'))
      .map((id) => titleOf.get(id))
      .join('، '),
    ...offer,
    storeId,
    groupIds,
    vehicles,
    searchText: searchFormOf([...texts, ...vehicles.map(({ title }) => title)].filter(Boolean).join(' ')),
  };
}

// The small store of the fixtures, with the awkward cases beside its own items.

const SOURCE_OF_BRAND = new Map<string, string>(BRAND_CARDS.map(({ key, title }) => [title, key]));
/**
 * Matched to CATALOG_ITEMS by position. A fixture item past the end of this list gets no
 * categories and no vehicles.
 */
const USES_OF_FIXTURES = [
  ['dev-g-piston', 'dev-v-1', 'dev-v-2', 'dev-p-1'],
  ['dev-g-piston', 'dev-v-1'],
  ['dev-g-filter', 'dev-v-3', 'dev-p-1'],
  ['dev-g-brake', 'dev-v-1', 'dev-v-3', 'dev-v-6', 'dev-p-2'],
  ['dev-g-oil'],
];
/**
 * `more` comes last, so it can take a default away, as the null price of item 8 does.
 */
const small = (number: number, title: string, more: Partial<CatalogItem>, uses: string[]) =>
  itemOf(
    STORE.ownerNetworkId,
    {
      itemId: `dev-item-${number}`,
      marketSourceBaseItemId: `dev-msbi-${number}`,
      baseItemId: `dev-base-${number}`,
      partNumber: `7000${number}`,
      producer: 'کوهسار',
      sourceId: 'dev-brand-kuhsar',
      price: 4_500_000,
      title,
      ...more,
    },
    uses,
  );

/**
 * The seed of a buyer picks from items by position, so new ones belong at the end. Cards are
 * copied down to sourceIds, which keeps the fixtures apart from the store.
 */
const smallStore: Store = {
  ...STORE,
  cannotOrderReason: null,
  creditBalance: 12_265_000,
  cards: BRAND_CARDS.map((card) => ({ ...card, sourceIds: [...card.sourceIds] })),
  lists: [
    { id: 'dev-list-1', listName: 'کالاهای پرمصرف', itemIds: ['dev-msbi-1', 'dev-msbi-3', 'dev-msbi-4'] },
    { id: 'dev-list-2', listName: 'سرویس کامل', itemIds: CATALOG_ITEMS.map((i) => i.marketSourceBaseItemId) },
  ],
  sources: [{ ownerSourceId: 'dev-source-1', ownerSourceName: 'انبار کارخانه' }],
  items: [
    ...CATALOG_ITEMS.map((item, index) =>
      itemOf(
        STORE.ownerNetworkId,
        {
          ...item,
          sourceId: SOURCE_OF_BRAND.get(item.producer) ?? 'dev-brand-kuhsar',
          discountPercent: index === 3 ? 5 : 0,
        },
        USES_OF_FIXTURES[index] ?? [],
      ),
    ),
    small(
      6,
      'مجموعهٔ کامل تسمه تایم، تسمه سفت‌کن، هرزگرد و واتر پمپ با پیچ و واشر و دستورالعمل نصب، مناسب موتورهای چهار سیلندر تنفس طبیعی و توربوشارژ',
      { mrq: 3, price: 48_750_000 },
      ['dev-g-engine', 'dev-v-1', 'dev-v-2', 'dev-v-3', 'dev-v-4', 'dev-v-5', 'dev-v-6'],
    ),
    small(7, 'دیسک ترمز خنک‌شونده', { stock: 0, price: 21_300_000 }, ['dev-g-brake', 'dev-v-2', 'dev-p-2']),
    small(8, 'کیت کلاچ', { isSalePolicy: true, price: null }, ['dev-g-engine', 'dev-v-5']),
  ],
};

// The large store: every part for every vehicle by every brand, in three grades.

const LARGE_STORE_ITEMS = 10_000;
/**
 * The seed of a buyer has this id written out and throws if no store answers to it.
 */
const LARGE_ID = '00000000-0000-0000-0000-00000000a002';
const PART_KINDS = [
  ['dev-g-piston', ['رینگ پیستون', 'پیستون', 'گژن پین', 'یاتاقان متحرک', 'یاتاقان ثابت', 'واشر سرسیلندر']],
  ['dev-g-filter', ['فیلتر روغن', 'فیلتر هوا', 'فیلتر بنزین', 'فیلتر کابین']],
  ['dev-g-oil', ['روغن موتور', 'روغن گیربکس', 'روغن هیدرولیک']],
  ['dev-g-brake', ['لنت جلو', 'لنت عقب', 'دیسک چرخ', 'کاسه چرخ', 'سیلندر چرخ', 'پمپ ترمز', 'شیلنگ ترمز']],
  [
    'dev-g-electric',
    ['شمع', 'وایر شمع', 'کویل', 'باتری', 'دینام', 'استارت', 'سنسور اکسیژن', 'رله', 'فن رادیاتور'],
  ],
  [
    'dev-g-suspension',
    ['کمک فنر جلو', 'کمک فنر عقب', 'طبق', 'سیبک فرمان', 'بوش طبق', 'میل موجگیر', 'توپی چرخ'],
  ],
  ['dev-g-body', ['چراغ جلو', 'چراغ عقب', 'آینه جانبی', 'دستگیره در', 'سپر جلو', 'گلگیر']],
] as const;
/**
 * Comes to 42 parts. With 7 vehicles, 12 brands and 3 grades that makes 10,584 combinations,
 * enough for 10,000 items without a repeat.
 */
const PARTS_OF_LARGE = PART_KINDS.flatMap(([group, titles]) => titles.map((title) => ({ group, title })));
const LARGE_BRANDS = [
  'آذرخش',
  'سپیدار',
  'کوهسار',
  'پولاد',
  'نیک‌ساز',
  'رهنورد',
  'البرزیدک',
  'تندر',
  'مهرکار',
  'زاگرس',
  'کیان‌قطعه',
  'آرمان',
].map((title, index) => ({ id: idOf(1, index + 1), title }));
const LARGE_SOURCE = { id: idOf(2, 1), title: 'نمایندگی کوهسار' };
/**
 * Dealt out in turn by index; the two empty entries leave two items in five without any of these
 * fields.
 */
const PACKS = [{ batchSize: 10, cartonQty: 40 }, { batchSize: 6 }, { mrq: 5 }, {}, {}];

/**
 * Reads the index as a number with mixed bases, so the same index always gives the same item. For
 * index 100: 100 % 42 is 16, the fourth brake part; the rest, 2, picks the third vehicle; then 0
 * remains, for the first brand and the first grade.
 */
function largeItem(index: number): CatalogItem {
  let rest = index;
  const take = <T>(list: readonly T[]): T => {
    const one = list[rest % list.length] as T;
    rest = Math.floor(rest / list.length);
    return one;
  };
  // The order of these four calls decides which item an index stands for. The part changes
  // fastest, so neighbouring items are different parts for the same vehicle.
  const { group, title } = take(PARTS_OF_LARGE);
  const vehicle = take(VEHICLES);
  const brand = take(LARGE_BRANDS);
  const grade = take(ATTRIBUTES[0]?.values ?? []);
  // Every third item, from index 0, has a picture, and it serves as both cover and gallery.
  const picture = index % 3 === 0 ? `catalog/${index}.jpg` : null;
  // Holds for index 96, 193 and so on, which get no price. Index 100, 201 and so on have no price
  // either, but without this flag. Elsewhere the price follows from the index: for 1 it is 450,000
  // + 2919 × 10,000 = 29,640,000.
  const isSalePolicy = index % 97 === 96;
  return itemOf(
    LARGE_ID,
    {
      itemId: idOf(3, index),
      marketSourceBaseItemId: idOf(4, index),
      baseItemId: idOf(5, index),
      title: `${title} ${vehicle.title} ${grade.title}`,
      partNumber: String(3_000_000 + index * 7),
      oemPartNumber: index % 3 === 1 ? `OEM-${index}` : null,
      producer: brand.title,
      sourceId: brand.id,
      marketSourceId: brand.title === 'کوهسار' ? LARGE_SOURCE.id : undefined,
      marketAbbreviation: 'DEV',
      price: isSalePolicy || index % 101 === 100 ? null : 450_000 + ((index * 7919) % 5000) * 10_000,
      isSalePolicy,
      coverImagePath: picture,
      imagePaths: picture ? [picture] : [],
      attributeIds: [grade.id],
      stock: index % 17 === 16 ? 0 : 400,
      discountPercent: index % 6 === 5 ? 5 : 0,
      ...PACKS[index % PACKS.length],
    },
    [group, vehicle.id, group === 'dev-g-brake' ? 'dev-p-2' : 'dev-p-1'],
  );
}

const largeItems = Array.from({ length: LARGE_STORE_ITEMS }, (_, index) => largeItem(index));
/**
 * Goes through all 10,000 items on each call; the cards call it eight times, once, while the
 * module loads.
 */
const countOf = (holds: (item: CatalogItem) => boolean) => largeItems.filter(holds).length;

/**
 * The cards split the items without overlap: six brands, the authorised source, and the others.
 * The source's brand is not among the six, so their counts add up to 10,000.
 */
const largeStore: Store = {
  ownerNetworkId: LARGE_ID,
  masterOwnerId: 'dev-owner-2',
  masterOwnerBusinessName: 'پخش سراسری قطعات کوهستان',
  cannotOrderReason: null,
  creditBalance: 0,
  cards: [
    ...LARGE_BRANDS.slice(3, 9).map(
      ({ id, title }, index): BrandCard => ({
        kind: 'brand',
        key: id,
        title,
        logoPath: index % 3 === 2 ? null : `brands/${index}.png`,
        sourceIds: [id],
        itemCount: countOf((item) => item.sourceId === id),
      }),
    ),
    {
      kind: 'source',
      key: LARGE_SOURCE.id,
      title: LARGE_SOURCE.title,
      logoPath: 'brands/source.png',
      itemCount: countOf((item) => !!item.marketSourceId),
    },
    {
      kind: 'others',
      key: 'others',
      title: 'سایر برندها',
      logoPath: 'brands/others.png',
      sourceIds: [],
      itemCount: countOf(
        ({ sourceId, marketSourceId }) =>
          !marketSourceId && !LARGE_BRANDS.slice(3, 9).some(({ id }) => id === sourceId),
      ),
    },
  ],
  lists: [
    {
      id: 'dev-list-3',
      listName: 'صد قلم پرفروش',
      itemIds: largeItems.slice(0, 100).map((item) => item.marketSourceBaseItemId),
    },
  ],
  sources: [],
  items: largeItems,
};

// A seller of services, and one that takes no orders.

const SERVICES_ID = '00000000-0000-0000-0000-00000000a003';
/**
 * The last service has a null price, which also marks it as priced by the sale policy.
 */
const serviceStore: Store = {
  ownerNetworkId: SERVICES_ID,
  masterOwnerId: 'dev-owner-3',
  masterOwnerBusinessName: 'خدمات فنی ایمن‌کار',
  cannotOrderReason: null,
  creditBalance: 0,
  cards: [],
  lists: [],
  sources: [],
  items: [
    ['نصب جک دو ستون', 'dev-g-install', 85_000_000],
    ['راه‌اندازی دستگاه بالانس چرخ', 'dev-g-install', 42_000_000],
    ['سرویس سالانهٔ کمپرسور باد', 'dev-g-maintenance', 18_500_000],
    ['کالیبراسیون دستگاه تنظیم زاویهٔ چرخ', 'dev-g-maintenance', null],
  ].map(([title, group, price], index) =>
    itemOf(
      SERVICES_ID,
      {
        itemId: `dev-service-${index + 1}`,
        marketSourceBaseItemId: `dev-service-msbi-${index + 1}`,
        baseItemId: `dev-service-base-${index + 1}`,
        title: String(title),
        partNumber: `S-10${index + 1}`,
        price: typeof price === 'number' ? price : null,
        isSalePolicy: price === null,
        kind: 'service',
      },
      [String(group)],
    ),
  ),
};

const CLOSED_ID = '00000000-0000-0000-0000-00000000a004';
/**
 * Its item is still found by a search over all stores; the refusal comes when a basket is opened.
 */
const closedStore: Store = {
  ownerNetworkId: CLOSED_ID,
  masterOwnerId: 'dev-owner-4',
  masterOwnerBusinessName: 'شرکت بازرگانی و پخش لوازم یدکی و مصرفی خودروهای سبک و سنگین برادران نمونه و شرکا',
  cannotOrderReason: 'حساب شما نزد این فروشنده بسته است؛ برای بازگشایی با فروشنده تماس بگیرید.',
  creditBalance: 0,
  cards: [],
  lists: [],
  sources: [],
  items: [
    itemOf(
      CLOSED_ID,
      {
        itemId: 'dev-closed-1',
        marketSourceBaseItemId: 'dev-closed-msbi-1',
        title: 'تیغهٔ برف‌پاک‌کن',
        partNumber: '90001',
        price: 2_100_000,
      },
      ['dev-g-body', 'dev-v-1'],
    ),
  ],
};

/**
 * Without a sort, a search over all stores lists its results in this order.
 */
export const STORES: readonly Store[] = [smallStore, largeStore, serviceStore, closedStore];
export const storeOf = new Map(STORES.map((store) => [store.ownerNetworkId, store]));
export const storeOfSeller = new Map(STORES.map((store) => [store.masterOwnerId, store]));
/** By `marketSourceBaseItemId`. */
export const itemById = new Map(
  STORES.flatMap(({ items }) => items).map((item) => [item.marketSourceBaseItemId, item]),
);
/** By `baseItemId`. */
export const itemByBase = new Map([...itemById.values()].map((item) => [item.baseItemId ?? '', item]));

/**
 * A missing or unknown type counts as goods.
 */
export const kindOfItemType = (itemType: string | null | undefined): BuyingKind =>
  itemType === itemTypeFor('service') ? 'service' : 'goods';

// Search

export type Scope = {
  /**
   * Null, undefined or an empty string searches all stores.
   */
  storeId?: string | null;
  kind: BuyingKind;
  text?: string;
  groupIds?: string[];
  sourceIds?: string[];
  attributeIds?: string[];
  marketSourceIds?: string[];
  sellerItemsOnly?: boolean;
  othersOnly?: boolean;
  sort?: string;
};

/**
 * An empty or missing list means no filter and lets everything through. Once there is a list, an
 * item without an id fails it.
 */
const hasAny = (wanted: readonly string[] | undefined, own: readonly (string | null | undefined)[]) =>
  !wanted?.length || own.some((id) => !!id && wanted.includes(id));

/** An item must suit the chosen parts and the chosen vehicles; among either, one is enough. */
function suitsGroups(wanted: readonly string[], item: CatalogItem): boolean {
  // An unknown id has no path and counts as a part. No item holds it, so on its own it finds
  // nothing.
  const isUse = (id: string) => pathOf.get(id)?.[0] === USES.id;
  // For 'dev-g-brake', 'dev-v-1' and 'dev-v-2' an item has to be a brake part and fit at least one
  // of the two vehicles.
  return (
    hasAny(
      wanted.filter((id) => isUse(id)),
      item.groupIds,
    ) &&
    hasAny(
      wanted.filter((id) => !isUse(id)),
      item.groupIds,
    )
  );
}

export function findItems(scope: Scope): CatalogItem[] {
  // An unknown store id gives a list with undefined in it, and so no items, rather than a search
  // over all stores.
  const stores = scope.storeId ? [storeOf.get(scope.storeId)] : STORES;
  // The words may stand in any order and match inside longer words. An empty text leaves no words,
  // and then every item passes.
  const words = searchFormOf(scope.text ?? '')
    .split(' ')
    .filter(Boolean);
  const found = stores.flatMap((store) => {
    // Collected per store from its brand cards alone, so othersOnly means the items whose brand
    // has no card in their own store.
    const brands = new Set(
      store?.cards.flatMap(({ kind, sourceIds }) => (kind === 'brand' ? sourceIds : [])),
    );
    return (store?.items ?? []).filter(
      (item) =>
        item.kind === scope.kind &&
        words.every((word) => item.searchText.includes(word)) &&
        (!scope.groupIds?.length || suitsGroups(scope.groupIds, item)) &&
        hasAny(scope.sourceIds, [item.sourceId]) &&
        hasAny(scope.attributeIds, item.attributeIds) &&
        hasAny(scope.marketSourceIds, [item.marketSourceId]) &&
        !(scope.sellerItemsOnly && item.marketSourceId) &&
        !(scope.othersOnly && brands.has(item.sourceId ?? '')),
    );
  });
  // The result is a new array from flatMap, so the sort below does not disturb the items of the
  // store.
  if (scope.sort !== 'price_asc' && scope.sort !== 'price_desc') return found;
  // Applied only between two priced items, so turning the direction does not bring unpriced ones
  // to the front. A price of 0 counts as none.
  const direction = scope.sort === 'price_asc' ? 1 : -1;
  // What has no price comes last either way.
  return found.sort((a, b) =>
    a.price && b.price ? direction * (a.price - b.price) : Number(!a.price) - Number(!b.price),
  );
}

/**
 * Page 0 or NaN becomes 1, size 0 or NaN becomes 50, and negative values are raised to 1. With 120
 * records and size 50 there are 3 pages, the last with 20. A page past the end gives an empty
 * list, and an empty list still has one page.
 */
export function pageOf<T>(list: readonly T[], pageNumber: number, pageSize: number) {
  const currentPage = Math.max(1, pageNumber || 1);
  const size = Math.max(1, pageSize || 50);
  return {
    list: list.slice((currentPage - 1) * size, currentPage * size),
    totalPages: Math.max(1, Math.ceil(list.length / size)),
    currentPage,
    totalRecords: list.length,
  };
}

/**
 * An item counts in its own category and in all above it, so a parent's number already includes
 * its children's.
 */
function countGroups(items: readonly CatalogItem[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const { groupIds } of items) for (const id of groupIds) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
}

/** The filters of a store's gallery: what its items of the kind have among them. */
export function facetsOf(storeId: string, kind: BuyingKind): GalleryFacets {
  const items = findItems({ storeId, kind });
  const counts = countGroups(items);
  // A category without items is dropped with its whole branch. Nothing is lost, since an item
  // below it would have counted for it too.
  const held = (category: Category): FacetCategory[] =>
    counts.has(category.id)
      ? [{ id: category.id, title: category.title, children: (category.children ?? []).flatMap(held) }]
      : [];
  // Keyed by source id: a brand appears once, under the producer of its last item. Items without a
  // source id, such as the services, add none.
  const brands = new Map(items.flatMap(({ sourceId, producer }) => (sourceId ? [[sourceId, producer]] : [])));
  const attributeIds = new Set(items.flatMap((item) => item.attributeIds));
  return {
    categories: [...(ROOTS[kind].children ?? []).flatMap(held), ...held(USES)],
    brands: [...brands].map(([id, title]) => ({ id: String(id), title: title ?? '' })),
    attributes: ATTRIBUTES.map((attribute) => ({
      ...attribute,
      values: attribute.values.filter(({ id }) => attributeIds.has(id)),
    })),
  };
}

export function catalogGroupsOf(scope: Scope, includeEmpty: boolean): CatalogGroup[] {
  // The whole scope applies, so the numbers follow the search text and the other filters, not just
  // the store.
  const counts = countGroups(findItems(scope));
  const root = ROOTS[scope.kind];
  // Returns a flat list, each group followed by those below it; masterGroupItemId holds the tree
  // together. The facets, by contrast, nest their children.
  const below = (parent: Category): CatalogGroup[] =>
    (parent.children ?? []).flatMap((child) => {
      const itemCount = counts.get(child.id) ?? 0;
      if (!itemCount && !includeEmpty) return [];
      // Only groups without children of their own get a picture.
      const imagePath = child.children ? null : `groups/${child.id}.png`;
      const group = { groupItemId: child.id, masterGroupItemId: parent.id, description: child.title };
      return [{ ...group, imagePath, itemCount }, ...below(child)];
    });
  const children = below(root);
  // When nothing matches, the root is left out as well. With includeEmpty this does not happen, as
  // both roots have children.
  if (!children.length) return [];
  return [
    {
      groupItemId: root.id,
      description: root.title,
      code: scope.kind === 'goods' ? 'PARTS' : 'SERVICES',
      itemType: itemTypeFor(scope.kind),
      itemCount: counts.get(root.id) ?? 0,
      children,
    },
  ];
}
