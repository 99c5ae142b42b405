/*
 * Turns the chosen kind, search text, sort and filters of a product list into the body of one page
 * request, and works out which page comes next. Both the request and the count of active filters
 * read the conditions that filterModelFor builds, so the two agree on what is in force. Price text
 * is parsed here on the way into a condition, while priceRangeErrors reports on the same text
 * separately and does not stop a request from being built. The grid part is added only when a
 * filter applies or the order is not the default.
 */
import { type GridFilter, type GridRequest, gridRequestOf, rangeFilter } from '@/core/http/gridRequest';
import { itemTypeFor } from '../../orders/kinds';
import type { PriceViewPage, ProductKind } from '../records';
import { parseNumberInput } from '../rules';

/**
 * Serves both as the page size and as the row window of the grid part, which have to describe the
 * same page.
 */
export const PAGE_SIZE = 20;
export const SEARCH_DEBOUNCE_MS = 400;

export const STOCK_OPTIONS = [
  { value: 'all', label: 'همه' },
  { value: 'inStock', label: 'موجود' },
  { value: 'outOfStock', label: 'ناموجود' },
] as const;

export type ProductFilters = {
  stock: (typeof STOCK_OPTIONS)[number]['value'];
  /** The text of an option. */
  showPrice: string | null;
  brand: string;
  group: string;
  /** The plain text of a number. */
  minPrice: string;
  maxPrice: string;
  /** Sold for less than the average purchase price. */
  belowCost: boolean;
};

export const EMPTY_FILTERS: ProductFilters = {
  stock: 'all',
  showPrice: null,
  brand: '',
  group: '',
  minPrice: '',
  maxPrice: '',
  belowCost: false,
};

/**
 * Two entries can share a colId, so an order is identified by its value. The first entry is also
 * what priceViewRequest falls back to.
 */
export const SORT_OPTIONS = [
  { value: 'code', label: 'کد', colId: 'itemPartNumber', sort: 'asc', goodsOnly: false },
  { value: 'name', label: 'نام', colId: 'itemDesc', sort: 'asc', goodsOnly: false },
  { value: 'priceDesc', label: 'گران‌ترین', colId: 'salePrice', sort: 'desc', goodsOnly: false },
  { value: 'priceAsc', label: 'ارزان‌ترین', colId: 'salePrice', sort: 'asc', goodsOnly: false },
  { value: 'stockDesc', label: 'بیشترین موجودی', colId: 'stock', sort: 'desc', goodsOnly: true },
  { value: 'stockAsc', label: 'کمترین موجودی', colId: 'stock', sort: 'asc', goodsOnly: true },
] as const;
export type ProductSort = (typeof SORT_OPTIONS)[number]['value'];
export const DEFAULT_SORT: ProductSort = 'code';

export const isProductSort = (value: unknown): value is ProductSort =>
  SORT_OPTIONS.some((option) => option.value === value);

/**
 * A service is offered the list without the orders marked goodsOnly, which are the two by stock.
 */
export const sortOptionsFor = (kind: ProductKind) =>
  SORT_OPTIONS.filter(({ goodsOnly }) => kind === 'goods' || !goodsOnly);

/** A choice that the kind lacks stays chosen, and counts again for the other kind. */
export const effectiveSort = (sort: ProductSort, kind: ProductKind): ProductSort =>
  sortOptionsFor(kind).some(({ value }) => value === sort) ? sort : DEFAULT_SORT;

export type ProductListQuery = {
  kind: ProductKind;
  search: string | null;
  sort: ProductSort;
  filters: ProductFilters;
};

type FilterModel = Record<string, GridFilter>;

const contains = (filter: string): GridFilter => ({ filterType: 'text', type: 'contains', filter });
const compared = (type: string, filter: number): GridFilter => ({ filterType: 'number', type, filter });

const priceFilterOf = ({ minPrice, maxPrice }: ProductFilters): GridFilter | null =>
  rangeFilter('number', parseNumberInput(minPrice).value, parseNumberInput(maxPrice).value);

/**
 * Stock, brand and below-cost conditions are left out for a service even while they are set, so
 * changing the kind needs no reset of the filters. Brand and group are trimmed first, so a brand
 * of two spaces adds no key.
 */
export function filterModelFor(filters: ProductFilters, kind: ProductKind): FilterModel {
  const { stock, showPrice, belowCost } = filters;
  const isGoods = kind === 'goods';
  const [brand, group, price] = [filters.brand.trim(), filters.group.trim(), priceFilterOf(filters)];
  return {
    ...(isGoods && stock === 'inStock' && { stock: compared('greaterThan', 0) }),
    ...(isGoods && stock === 'outOfStock' && { stock: compared('lessThanOrEqual', 0) }),
    ...(showPrice && { showPrice: contains(showPrice) }),
    ...(isGoods && brand && { producer: contains(brand) }),
    ...(group && { baseItemGroupNames: contains(group) }),
    ...(price && { salePrice: price }),
    ...(isGoods && belowCost && { 'averagePrice.profit': compared('lessThan', 0) }),
  };
}

/**
 * A price range counts once even with both ends set, because they share the salePrice key.
 */
export const activeFilterCount = (filters: ProductFilters, kind: ProductKind): number =>
  Object.keys(filterModelFor(filters, kind)).length;

export function priceRangeErrors(
  filters: Pick<ProductFilters, 'minPrice' | 'maxPrice'>,
): Partial<Record<'minPrice' | 'maxPrice', string>> {
  const [least, most] = [parseNumberInput(filters.minPrice), parseNumberInput(filters.maxPrice)];
  // Both keys are present here even if only one field is wrong, so look at the values and not at
  // the number of keys.
  if (least.error || most.error) return { minPrice: least.error, maxPrice: most.error };
  // A range with an open end has nothing to compare. For 500 and 300 the mistake is put on the
  // maximum.
  return least.value !== null && most.value !== null && least.value > most.value
    ? { maxPrice: 'حداکثر قیمت باید از حداقل بیشتر باشد.' }
    : {};
}

export type PriceViewRequest = {
  itemType: string;
  searchString: string | null;
  pageNumber: number;
  pageSize: number;
  includeImage: true;
  /** One item alone. */
  omsbiId?: string;
  agGridRequest?: GridRequest;
};

/** The usual order without filters is left to the server. */
export function priceViewRequest(
  { kind, search, sort, filters }: ProductListQuery,
  pageNumber: number,
): PriceViewRequest {
  const filterModel = filterModelFor(filters, kind);
  // The sort is taken as given, so a goods-only order has to pass through effectiveSort before it
  // is used for a service.
  const order = SORT_OPTIONS.find(({ value }) => value === sort) ?? SORT_OPTIONS[0];
  const isPlain = order.value === DEFAULT_SORT && !Object.keys(filterModel).length;
  // Pages count from 1: page 3 gives startRow 40 and endRow 60.
  return {
    itemType: itemTypeFor(kind),
    searchString: search,
    pageNumber,
    pageSize: PAGE_SIZE,
    includeImage: true,
    ...(!isPlain && {
      agGridRequest: gridRequestOf({
        startRow: (pageNumber - 1) * PAGE_SIZE,
        endRow: pageNumber * PAGE_SIZE,
        sortModel: [{ colId: order.colId, sort: order.sort }],
        filterModel,
      }),
    }),
  };
}

/**
 * The default sort and empty filters keep this request plain, so no 20-row window goes along with
 * the page size of 1.
 */
export const itemRequest = (kind: ProductKind, id: string): PriceViewRequest => ({
  ...priceViewRequest({ kind, search: null, sort: DEFAULT_SORT, filters: EMPTY_FILTERS }, 1),
  pageSize: 1,
  omsbiId: id,
});

/**
 * With 2 of 5 pages loaded this gives 3. An empty page ends the list even if totalPages promises
 * more.
 */
export const nextPageOf = ({ list, totalPages }: PriceViewPage, loadedPages: number): number | undefined =>
  list.length && loadedPages < totalPages ? loadedPages + 1 : undefined;
