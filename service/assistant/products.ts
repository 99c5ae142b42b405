/** Finds goods by what somebody says of them. */
import type { AssistantProduct, ProductsResult } from '../../src/features/assistant/protocol/records';
import { minOrderQtyOf } from '../../src/features/buying/quantity/orderUnits';
import type { Business } from '../accounts';
import type { Books } from '../books';
import { type CatalogItem, type Store, searchFormOf } from '../books/catalog';
import { onHandOf } from '../books/goods';

/**
 * Also the most articles that a comparison shows.
 */
const PAGE_SIZE = 10;

/** Words that say what to do with the goods, not which. */
const OTHER_WORDS = new Set(
  searchFormOf(
    'را رو از به در با و که این آن همین ها های من ما چی چیه چند چقدر چقدره آیا لطفا بگو ' +
      'داری دارید دارد هست موجود موجودی قیمت مقایسه فروشنده کالا کالاها کالاهای نشون نشان بده بدهید بدید ' +
      'ارزان گران بیشترین ترین سفارش بخر بخرید خرید می خواهم میخواهم سبد اضافه کن کنید حذف بردار تعداد تا عدد دانه',
  ).split(' '),
);
/**
 * One to five digits that start a word, followed by a unit or by کن, which must end its word. For
 * 12 عدد it captures 12; a number without such a word isn't a quantity.
 */
const QUANTITY = /(?:^|\s)(\d{1,5})\s*(?:تا|عدد|دانه|کن)(?=\s|$)/;

/**
 * Separators inside numbers go first, then punctuation becomes spaces. In the other order 1,200
 * عدد would turn into 1 200 عدد and be read as 200 instead of 1200.
 */
const plain = (text: string) =>
  searchFormOf(text)
    .replace(/(\d)[,٬،](?=\d{3}(?!\d))/g, '$1')
    .replace(/[؟?!.،,:;«»()]/g, ' ');

/**
 * The quantity is cut out before splitting, or its digits would be searched for as a name. Other
 * numbers stay, since they may belong to an article.
 */
const wordsOf = (text: string) =>
  plain(text)
    .replace(QUANTITY, ' ')
    .split(/\s+/)
    .filter((word) => word && !OTHER_WORDS.has(word));

/**
 * Null means that no quantity was named. A written zero comes back as 0, because the test is on
 * the string of digits; callers have to tell the two apart.
 */
export function quantityOf(text: string): number | null {
  const [, digits] = QUANTITY.exec(plain(text)) ?? [];
  return digits ? Number(digits) : null;
}
/**
 * False when nothing but filler words and a quantity remain, as in 12 عدد.
 */
export const namesGoods = (text: string) => wordsOf(text).length > 0;

type Order = (a: CatalogItem, b: CatalogItem) => number;
/**
 * Tried from the top, and the first wish found in the text decides. Goods without a price come
 * last both ways: they count as the largest number when cheapest is first and as zero when dearest
 * is first.
 */
const ORDERS: readonly (readonly [wish: RegExp, order: Order])[] = [
  [/ارزان/, (a, b) => (a.price ?? Number.MAX_VALUE) - (b.price ?? Number.MAX_VALUE)],
  [/گران/, (a, b) => (b.price ?? 0) - (a.price ?? 0)],
  [/بیشترین موجودی/, (a, b) => onHandOf(b) - onHandOf(a)],
];
/**
 * The wish is tested on the whole text, because wordsOf drops words such as ارزان and گران.
 */
const orderOf = (text: string) => ORDERS.find(([wish]) => wish.test(searchFormOf(text)))?.[1];
export const isOrdered = (text: string) => !!orderOf(text);

/** Those that fit the most words; all when the text names none. */
export function searchItems(items: readonly CatalogItem[], text: string): CatalogItem[] {
  // The leading space, also put before the searched text, lets a word match only where a word
  // begins, so part of a name matches from its start but not from its middle.
  const words = wordsOf(text).map((word) => ` ${word}`);
  // Starting at 1 keeps out goods that fit none of the words. Without words it starts at 0, where
  // all goods score 0 and stay in.
  let best = words.length ? 1 : 0;
  let found: CatalogItem[] = [];
  for (const item of items) {
    const searched = ` ${item.searchText}`;
    const score = words.filter((word) => searched.includes(word)).length;
    if (item.kind !== 'goods' || score < best) continue;
    // A better score throws away what was collected so far. With scores 1, 2, 1, 2 the first is
    // dropped by the second, the third is skipped, and the second and fourth remain.
    if (score > best) found = [];
    best = score;
    found.push(item);
  }
  // Sorting happens in place on the list built here, so the items passed in keep their order.
  const order = orderOf(text);
  return order ? found.sort(order) : found;
}

export const productOf = (item: CatalogItem): AssistantProduct => ({
  product_id: item.baseItemId ?? item.itemId,
  msbi_id: item.marketSourceBaseItemId,
  name: item.producer ? `${item.title} — ${item.producer}` : item.title,
  brand: item.producer,
  part_number: item.partNumber,
  unit_price_rial: item.price ?? null,
  min_order_qty: minOrderQtyOf(item),
  images: item.imagePaths ?? [],
  coverImagePath: item.coverImagePath,
});

/** Nobody buys from themselves. */
export const buyableBy = ({ goods }: Books, business: Business): CatalogItem[] =>
  goods.storesFor(business).flatMap(({ items }) => items);

/**
 * Chooses between the two shapes of result in productsFor.
 */
const isComparison = (text: string) => searchFormOf(text).includes('مقایسه');

/** The same article at each seller, beside what the business itself asks for it. */
function comparisonOf(
  stores: readonly Store[],
  items: readonly CatalogItem[],
  own: Store | undefined,
  text: string,
): ProductsResult {
  // A seller with nothing on offer gets no column.
  const columns = stores.filter((store) => store.items.length);
  const products = items.map((item): AssistantProduct => {
    const offers = columns.flatMap((store) => {
      // Sellers are matched by exact title, and the first item with that title is the seller's
      // offer. A seller without one is missing from the prices of that row but keeps its column.
      const offer = store.items.find(({ title }) => title === item.title);
      return offer ? [{ store, offer }] : [];
    });
    // Compared by identity, so own has to be the very object that is in stores. Without an own
    // offer the available quantity stays undefined.
    const ownOffer = offers.find(({ store }) => store === own)?.offer;
    return {
      ...productOf(item),
      prices: offers.map(({ store, offer }) => ({
        seller: store.masterOwnerBusinessName,
        price_rial: offer.price,
      })),
      available_qty: ownOffer && onHandOf(ownOffer),
    };
  });
  return {
    items: products,
    total_matches: products.length,
    query: text,
    price_columns: columns.map((store) => ({ seller: store.masterOwnerBusinessName, own: store === own })),
  };
}

/** A page of what a text names. The text itself goes back with it, to ask for the next. */
export function productsFor(books: Books, business: Business, text: string, page = 1): ProductsResult {
  const found = searchItems(buyableBy(books, business), text);
  if (isComparison(text)) {
    // Keeps the first item of each title. The list is already sorted, so a wish for the cheapest
    // also decides which seller's item stands for the article.
    const articles = found.filter(
      (item, place) => found.findIndex(({ title }) => title === item.title) === place,
    );
    const compared = articles.slice(0, PAGE_SIZE);
    // Searches among what can be bought but compares across all stores, so that the business's own
    // price can stand beside the others. The page number has no effect here.
    return comparisonOf(books.goods.stores, compared, books.goods.storeOf(business), text);
  }
  // With 23 found, page 2 holds the items 10 to 19 and there are 3 pages. Nothing found still
  // counts as one page, and a page past the end is empty.
  return {
    items: found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map(productOf),
    total_matches: found.length,
    page,
    pages: Math.max(1, Math.ceil(found.length / PAGE_SIZE)),
    query: text,
  };
}
