/** The goods and services of a business as its own screens are sent them. */
import type { ItemSale, ItemSalesAnalytics } from '../../src/features/orders/items/salesHistory';
import { itemTypeFor } from '../../src/features/orders/kinds';
import type { PriceLogRow, PriceViewItem, WarehouseStock } from '../../src/features/products/records';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { purchasePriceOf, showPriceOf } from '../../src/fixtures/products';
import { sum } from '../../src/fixtures/values';
import type { Books } from '../books';
import { isSold, soldOn } from '../books/accounts';
import { CATEGORIES, type CatalogItem, isUse, searchFormOf } from '../books/catalog';
import { figuresOf } from '../books/figures';
import { averageCostOf, onHandOf } from '../books/goods';
import type { Order } from '../books/order';
import { WAREHOUSES } from '../books/warehouses';
import { listPageOf } from '../listPages';
import { invoiceNoOf, jalaliDayOf } from '../orders/rows';
import type { Locations } from '../warehouse/locations';

/**
 * Stands for the day of the opening price, both in the log and as the last change of an item whose
 * price never changed.
 */
const FIRST_PRICE_DAY = '1405/03/15 08:00';
/**
 * The first two texts describe the opening row of a price log; the third goes with each later
 * change.
 */
const OPENING = { by: 'سیستم', source: 'ثبت اولیه', changed: 'قیمت‌گذاری دستی' };
const YEAR_MS = 365 * 24 * 60 * 60 * 1000;
const LAST_SALES = 8;
const TREND_POINTS = 10;

/**
 * Takes the last of the item's groups that is not a use. When there is none, or it is not in the
 * categories, the name is undefined.
 */
const groupNameOf = ({ groupIds }: CatalogItem) =>
  CATEGORIES.find(({ id }) => id === groupIds.findLast((own) => !isUse(own)))?.title;

/**
 * For a service the stock figures are null, meaning that they do not apply, whereas goods without
 * stock show 0. The held quantity is passed in, so that it is worked out once for a whole list.
 */
function priceViewOf({ goods }: Books, item: CatalogItem, held: number): PriceViewItem {
  const isService = item.kind === 'service';
  const salePrice = item.price ?? 0;
  const stock = isService ? null : onHandOf(item);
  // Changes come newest first, so the first one is the latest.
  const [change] = goods.priceChangesOf(item);
  return {
    itemNumber: item.itemId,
    itemPartNumber: item.partNumber,
    itemDesc: item.title,
    producer: item.producer,
    baseItemGroupNames: groupNameOf(item),
    coverImagePath: item.coverImagePath,
    vehicles: item.vehicles,
    stock,
    blockQty: isService ? null : held,
    inTransitQty: isService ? null : 0,
    totalWithInTransitQty: stock,
    salePrice,
    ...showPriceOf(item.displayPrice),
    lastPrice: isService ? null : purchasePriceOf(item.cost, salePrice),
    averagePrice: purchasePriceOf(averageCostOf(item), salePrice),
    maxWarehouseAvgPrice: isService
      ? null
      : { warehouseName: WAREHOUSES[0].warehouseName, avgPrice: averageCostOf(item) },
    mrq: item.mrq,
    batchSize: item.batchSize,
    cartonQty: item.cartonQty,
    lastPriceChangeDateStr: change?.at ?? FIRST_PRICE_DAY,
    lastPriceChangeUserName: change?.by ?? OPENING.by,
  };
}

export type ProductsRequest = ListRequest & {
  itemType?: string | null;
  searchString?: string | null;
  omsbiId?: string | null;
};

export function productPageOf(
  books: Books,
  offered: readonly CatalogItem[],
  { itemType, searchString, omsbiId, ...request }: ProductsRequest,
) {
  // Each word has to occur in the item's search text, in whatever order they were typed.
  const words = searchFormOf(searchString ?? '').split(/\s+/);
  // Whatever is not the type of a service, a missing type included, lists goods.
  const kind = itemType === itemTypeFor('service') ? 'service' : 'goods';
  // An id replaces the choice of kind, so a service is found by its id even when no type was sent.
  // The search words still count.
  const found = offered.filter(
    (item) =>
      (omsbiId ? item.itemId === omsbiId : item.kind === kind) &&
      words.every((word) => item.searchText.includes(word)),
  );
  const held = books.orders.heldIn();
  const viewOf = (item: CatalogItem) => priceViewOf(books, item, held.get(item) ?? 0);
  // A filter model that is present but has no keys counts as no filter.
  const sortsOrFilters =
    !!request.sortModel?.length ||
    !!request.agGridRequest ||
    Object.keys(request.filterModel ?? {}).length > 0;
  // A whole store is only written out where its columns count.
  if (!sortsOrFilters) {
    // Cuts the page before the rows are built: for 20 items out of 5,000, only 20 views are made.
    // Sorting or filtering needs the values of all 5,000.
    const page = listPageOf(found, request);
    return { ...page, list: page.list.map(viewOf) };
  }
  // Two columns are not plain fields of the row: the profit lies inside averagePrice, and
  // showPrice is compared by the text that the user sees.
  return listPageOf(found.map(viewOf), request, (item, column) => {
    if (column === 'averagePrice.profit') return item.averagePrice?.profit;
    return column === 'showPrice' ? item.showPriceStr : item[column as keyof PriceViewItem];
  });
}

/**
 * Gives the changes newest first and closes with an opening row, so even an item that never
 * changed has one entry.
 */
export function priceLogOf({ goods }: Books, item: CatalogItem): PriceLogRow[] {
  const changes = goods.priceChangesOf(item);
  // The opening price is what the oldest change replaced, or today's price when nothing has
  // changed.
  const first = changes.at(-1)?.prevSalePrice ?? item.price ?? 0;
  // With changes from 100 to 120 and then to 150, the rows are 150, 120 and 100, numbered 3, 2 and
  // 1, with rises of 25 and 20 percent. Counting from the end keeps the id of a row the same when
  // newer changes join the log. A previous price of null or 0 gives no percentage, which avoids
  // dividing by zero.
  return [
    ...changes.map(({ salePrice, prevSalePrice, at, by }) => ({
      salePrice,
      prevSalePrice,
      insertDateStr: at,
      insertUserName: by,
      changeSourceDesc: OPENING.changed,
    })),
    {
      salePrice: first,
      prevSalePrice: null,
      insertDateStr: FIRST_PRICE_DAY,
      insertUserName: OPENING.by,
      changeSourceDesc: OPENING.source,
    },
  ].map((row, index) => ({
    ...row,
    priceLogId: `${item.itemId}-log-${changes.length + 1 - index}`,
    salePriceChanged: row.prevSalePrice !== null,
    salePriceChangePercent: row.prevSalePrice ? (row.salePrice / row.prevSalePrice - 1) * 100 : null,
    avgPrice: averageCostOf(item),
    lastPurchasePrice: item.cost,
  }));
}

/**
 * Lists each warehouse, also those without the item, which show a quantity of 0 and no location.
 */
export const warehousesOf = (item: CatalogItem, locations: ReturnType<Locations>): WarehouseStock[] =>
  WAREHOUSES.map(({ warehouseId, warehouseName }) => ({
    warehouseOmsbiId: `${item.itemId}-${warehouseId}`,
    warehouseId,
    warehouseName,
    omsbiLocation: locations.find(warehouseId, item)?.omsbiLocation ?? null,
    warehouseQty: item.shelves[warehouseId]?.onHand ?? 0,
    warehouseInTransitQty: 0,
    warehouseAvgPrice: averageCostOf(item),
    warehouseLastPurchasePrice: item.cost,
  }));

/**
 * The added fields are raw values for sums and dates; they are taken off again before the last
 * sales are sent.
 */
type Sale = ItemSale & { day: Date; qty: number; amount: number; discount: number };

/**
 * Gives a list of one sale or none, so that flatMap drops the orders without this item.
 */
function saleOf(order: Order, item: CatalogItem): Sale[] {
  // Compares the objects themselves, so the item must be the very one that the order lines hold,
  // not a copy.
  const line = figuresOf(order, 'given').lines.find((one) => one.item === item);
  if (!line?.qty) return [];
  // Rounds to one decimal: a discount of 1 on 30 is 33.3 per thousand, rounded to 33, so 3.3
  // percent. An amount of 0 would divide by zero and counts as no discount.
  const discountPercent = line.amount ? Math.round((line.discount * 1000) / line.amount) / 10 : 0;
  return [
    {
      day: soldOn(order),
      qty: line.qty,
      amount: line.amount,
      discount: line.discount,
      orderHeaderId: order.orderHeaderId,
      insertDateStr: jalaliDayOf(soldOn(order)),
      invoiceNo: invoiceNoOf(order),
      buyerBusinessName: order.contact.fullName,
      saleType: order.payments?.rows.some(({ dueDate }) => dueDate) ? 'نسیه' : 'نقدی',
      price: line.price,
      discountPercent,
      discountPercentStr: String(discountPercent),
      assignmentQty: line.qty,
    },
  ];
}

/**
 * Weighs each sale by its amount: 10 off 100 together with nothing off 300 is 10 of 400, so 2.5
 * percent and not the 5 of a plain mean.
 */
const percentOf = (sales: readonly Sale[]) => {
  const amount = sum(sales, (sale) => sale.amount);
  return amount ? String(Math.round((sum(sales, ({ discount }) => discount) * 1000) / amount) / 10) : '0';
};

/** What became of an item in the last year; of a customer, also what it and its city bought. */
export function salesOf(
  sold: readonly Order[],
  item: CatalogItem,
  ownerNetworkId?: string | null,
): ItemSalesAnalytics {
  // Keeps what was sold within the last 365 days, counted back from this moment and not from the
  // start of a calendar year.
  const year = sold.filter((order) => isSold(order) && Date.now() - Number(soldOn(order)) < YEAR_MS);
  // Looks through all orders, not just those of the year, so the city is known even for a customer
  // who bought nothing lately.
  const customer = sold.find((order) => order.customer?.shopNetworkId === ownerNetworkId)?.customer;
  const salesIn = (orders: readonly Order[]) => orders.flatMap((order) => saleOf(order, item));
  const sales = salesIn(year);
  // The city's figures include the purchases of the customer too.
  const ofCity = customer ? salesIn(year.filter((order) => order.customer?.city === customer.city)) : [];
  const ofCustomer = customer ? salesIn(year.filter((order) => order.customer === customer)) : [];
  const prices = sales.map(({ price }) => price ?? 0);
  const qtyOf = (some: readonly Sale[]) => sum(some, ({ qty }) => qty);
  // Nothing sorts the sales here, so the last sales and the trend both rely on the orders coming
  // newest first. The trend takes the first ten and turns them round, to run from old to new, and
  // cuts the year off: 1405/03/15 becomes 03/15. With no sales the lowest and highest price are
  // null, because Math.min of nothing is Infinity.
  return {
    customerCity: customer?.city ?? null,
    yearAssignmentQty: qtyOf(sales),
    cityAssignmentQty: qtyOf(ofCity),
    customerAssignmentQty: qtyOf(ofCustomer),
    yearAvgDiscountPercentStr: percentOf(sales),
    cityAvgDiscountPercentStr: percentOf(ofCity),
    customerAvgDiscountPercentStr: percentOf(ofCustomer),
    minPrice: prices.length ? Math.min(...prices) : null,
    maxPrice: prices.length ? Math.max(...prices) : null,
    lastSales: sales.slice(0, LAST_SALES).map(({ day, qty, amount, discount, ...sale }) => sale),
    priceTrend: sales
      .slice(0, TREND_POINTS)
      .reverse()
      .map(({ day, price }) => ({ dateStr: jalaliDayOf(day).slice(5), weightedAvgPrice: price })),
  };
}
