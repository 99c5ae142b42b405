/*
 * Holds the requests of the buying screens, from baskets and the gallery to the tracking of sent
 * requests. Each function builds parameters or a body, calls one of the service clients in `api`,
 * and turns the reply into the records that screens use, mostly through `listOf` or `arrayOf`, so
 * that an odd reply becomes an empty result. Nothing is cached or kept between calls. Reads take
 * an optional `signal` for cancelling; errors are not caught here and reach the caller.
 */
import { hasServerMessage } from '@/core/envelope';
import { api } from '@/core/services';
import type { OrderStateChangeBody } from '../sales/orderStateChange';
import type { PaymentPlan } from '../sales/payments';
import type { BrandScope } from './catalogTree';
import {
  type BasketHeader,
  type BasketLine,
  type BasketLinesPage,
  type BasketRow,
  type BuyingKind,
  type CatalogGroup,
  type Choice,
  type DefaultListHeader,
  type FacetAttribute,
  type FacetCategory,
  GALLERY_PAGE_SIZE,
  type GalleryFacets,
  type GalleryItem,
  type GalleryPage,
  type GalleryQuery,
  type ItemDescription,
  type ItemFeature,
  type ItemImage,
  type NewBasket,
  type OwnerSource,
  type QuickSearchItem,
  type QuickSearchPage,
  type SellerPrintContext,
  type SellerStore,
  type StateHistoryEntry,
  type StoreBrands,
  type TableRow,
  type TrackingItems,
  type Vehicle,
  type Warehouse,
} from './records';
import {
  DRAFT_STATE_ID,
  itemTypeFor,
  type LineQuery,
  lineQueryParams,
  orderCategoryFor,
  validBrandCards,
  vehiclesFrom,
} from './rules';
import { shipCitySummaryOf, type TrackingTotals, toWarehouseChoices } from './tracking/actions';
import {
  itemFilterBody,
  type TrackingRange,
  type TrackingRow,
  toPurchasedItemOptions,
} from './tracking/rows';

const QUICK_SEARCH_PAGE_SIZE = 50;
/** Purchase requests. */
const REQUEST_KIND = 0;
/** Columns that a screen draws in its own way. */
const OWN_COLUMNS: ReadonlySet<string> = new Set(['action', 'actions', 'checkbox', 'rowNumber']);

/**
 * For ids placed in a path or in a URL written by hand: 'a/b' becomes 'a%2Fb' and stays one
 * segment. Ids given through `params` must stay raw, or they would be encoded twice.
 */
const id = encodeURIComponent;

/**
 * Checks only that the reply is an array; the type of the rows is the caller's claim. Null, a text
 * or a record gives an empty list.
 */
const arrayOf = <Row>(reply: unknown): Row[] => (Array.isArray(reply) ? reply : []);

/** Lists come bare or in a record that holds them. */
function listOf<Row>(reply: unknown): Row[] {
  if (Array.isArray(reply)) return reply;
  // The cast only lets `list` be read. A null reply, or a `list` that is no array, ends as an
  // empty list.
  return arrayOf((reply as { list?: unknown } | null | undefined)?.list);
}

/**
 * Writes a list as a repeated key, so `groupIds` with g1 and g2 gives `groupIds=g1&groupIds=g2`.
 * Null, undefined and an empty list add nothing, but an empty text is still written as `key=`;
 * callers that want it gone pass null instead.
 */
function queryString(entries: readonly (readonly [string, string | readonly string[] | null | undefined])[]) {
  const query = new URLSearchParams();
  for (const [key, value] of entries) {
    // A text must be wrapped first, since iterating over it directly would append its characters
    // one by one.
    for (const one of typeof value === 'string' ? [value] : (value ?? [])) query.append(key, one);
  }
  return query.toString();
}

/**
 * A filter that is off is left out of the query rather than sent as 'false'.
 */
const flag = (isSet: boolean | undefined) => (isSet ? 'true' : null);

// Baskets and their lines

/** Drafts are the only baskets there are; a request that was sent back is one again. */
export async function fetchBaskets(
  kind: BuyingKind,
  _state: 'draft',
  signal?: AbortSignal,
): Promise<BasketRow[]> {
  const { data } = await api.sal.get('order/orderHeaderSummery', {
    params: { orderStateId: DRAFT_STATE_ID, isInTejor: true, category: orderCategoryFor(kind) },
    signal,
  });
  return listOf(data);
}

export async function fetchBasketLines(
  orderHeaderId: string,
  pageNumber: number,
  pageSize: number,
  lineQuery?: LineQuery | null,
  signal?: AbortSignal,
): Promise<BasketLinesPage> {
  // The order's id goes both into the path, encoded, and into `ohId`, raw. Without a `lineQuery`
  // the spread adds nothing.
  const { data } = await api.sal.get<{
    header?: BasketHeader | null;
    list?: BasketLine[] | null;
    totalRecords?: number | null;
  } | null>(`order/orderHeaderListSummery/${id(orderHeaderId)}`, {
    params: { ohId: orderHeaderId, pageNumber, pageSize, ...(lineQuery && lineQueryParams(lineQuery)) },
    signal,
  });
  // Always a whole page: a null reply gives an empty header, no lines and a total of 0.
  return { header: data?.header ?? {}, lines: listOf(data), totalRecords: data?.totalRecords ?? 0 };
}

/**
 * Optional fields are handled in two ways. A default list or a title that is empty is left out of
 * the body, whereas `requestedOwnerSourceId` is always present and becomes null when empty.
 */
export async function addBasket(basket: NewBasket): Promise<void> {
  const title = basket.title?.trim();
  await api.sal.post('order', {
    ownerNetworkId: basket.ownerNetworkId,
    ...(basket.defaultListHeaderId ? { defaultListHeaderId: basket.defaultListHeaderId } : {}),
    requestedOwnerSourceId: basket.requestedOwnerSourceId || null,
    category: orderCategoryFor(basket.kind),
    ...(title ? { title } : {}),
  });
}

export async function updateBasketTitle(orderHeaderId: string, title: string): Promise<void> {
  await api.sal.put('order', { orderHeaderId, title: title.trim() });
}

/**
 * The ids travel in the body of the DELETE, which the client takes from `data`, and one request
 * covers them all.
 */
export async function deleteBaskets(orderHeaderIds: string[]): Promise<void> {
  await api.sal.delete('order', { data: { orderHeaderIds } });
}

/**
 * Uses the same PUT as `updateBasketTitle`; the body names only the order and the field to change.
 */
export async function setBasketWarehouse(orderHeaderId: string, warehouseId: string): Promise<void> {
  await api.sal.put('order', { orderHeaderId, warehouseId });
}

/**
 * Moves the basket one state forward and names the draft state as the one it leaves, so it fits
 * only baskets that are still drafts. `requestRevision` uses the same endpoint with a body from
 * its caller.
 */
export async function sendBasket(orderHeaderId: string): Promise<void> {
  const body: OrderStateChangeBody = { orderHeaderId, stateForward: true, currentState: DRAFT_STATE_ID };
  await api.sal.put('order/orderStateChange', body);
}

export async function updateLineQty(orderDetailId: string, orderQty: number): Promise<void> {
  await api.sal.put('order/orderDetail', { orderDetailId, orderQty });
}

/**
 * Needs the order as well as the line, unlike `updateLineQty`, which sends the line's id alone.
 */
export async function deleteLine(orderHeaderId: string, orderDetailId: string): Promise<void> {
  await api.sal.delete('order/orderDetail', { data: { orderHeaderId, orderDetailId } });
}

export type GalleryAddition = {
  kind: BuyingKind;
  ownerNetworkId: string;
  orderHeaderId: string;
  marketSourceBaseItemId: string;
  qty: number;
};

/**
 * The endpoint takes several stores with several items each; this sends one of both. `qty` is
 * renamed to `orderQty` on the way.
 */
export async function addGalleryItem(addition: GalleryAddition): Promise<void> {
  const { kind, ownerNetworkId, orderHeaderId, marketSourceBaseItemId, qty } = addition;
  await api.sal.post('order/selectedItems/add', {
    category: orderCategoryFor(kind),
    stores: [{ ownerNetworkId, orderHeaderId, items: [{ marketSourceBaseItemId, orderQty: qty }] }],
  });
}

// What a basket needs

export async function fetchStores(signal?: AbortSignal): Promise<SellerStore[]> {
  const { data } = await api.buz.get('ownerNetwork', {
    params: { FromList: 1, isActive: true },
    signal,
  });
  return listOf(data);
}

export async function fetchDefaultLists(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<DefaultListHeader[]> {
  const { data } = await api.sal.get(`defaultlistHeaders/list/${id(ownerNetworkId)}`, {
    params: { ownerNetworkId, isActive: true },
    signal,
  });
  return listOf(data);
}

export async function fetchOwnerSources(
  ownerNetworkId: string,
  signal?: AbortSignal,
): Promise<OwnerSource[]> {
  const { data } = await api.buz.get('ownerSource/buyerSelectable', { params: { ownerNetworkId }, signal });
  return listOf(data);
}

export async function fetchWarehouses(signal?: AbortSignal): Promise<Warehouse[]> {
  // The small first letter of `checkUser` matters: `fetchMirrorWarehouseChoices` calls the same
  // path with another spelling.
  const { data } = await api.inv.get('warehouse', { params: { checkUser: false }, signal });
  return listOf(data);
}

// Gallery, search, catalog and item information

type FacetReply = { id: string; title?: string | null };
/**
 * Every field may be missing or null, so readers supply a default for each. The bare array that
 * the server may also send is covered by the call's own type in `searchGallery`.
 */
type GalleryReply = {
  list?: GalleryItem[] | null;
  totalPages?: number | null;
  currentPage?: number | null;
  facets?: {
    categories?: FacetCategory[] | null;
    brands?: FacetReply[] | null;
    attributes?: (FacetReply & { values?: FacetReply[] | null })[] | null;
  } | null;
};

/**
 * Renamed to `facetId` because `id` is the encoder in this module. A missing title becomes an
 * empty text.
 */
const facetOf = ({ id: facetId, title }: FacetReply) => ({ id: facetId, title: title ?? '' });

/**
 * Null means that the reply had no facets, which differs from facets that are there but empty. A
 * brand with a missing or empty title gets a dash to show. An attribute group without values is
 * dropped, as it would offer nothing to choose.
 */
function facetsOf(facets: GalleryReply['facets']): GalleryFacets | null {
  if (!facets) return null;
  return {
    categories: facets.categories ?? [],
    brands: (facets.brands ?? []).map((brand) => ({ id: brand.id, title: brand.title || '—' })),
    attributes: (facets.attributes ?? []).flatMap((group): FacetAttribute[] =>
      group.values?.length ? [{ ...facetOf(group), values: group.values.map(facetOf) }] : [],
    ),
  };
}

/**
 * Facets are requested with page 1 only, so a caller that loads further pages has to keep those of
 * the first.
 */
export async function searchGallery(
  query: GalleryQuery,
  pageNumber: number,
  signal?: AbortSignal,
): Promise<GalleryPage> {
  // Built by hand because the lists must appear as repeated keys. Search text of blanks only and
  // an empty `warehouseId` are turned into null, which keeps them out of the URL.
  const search = queryString([
    ['searchText', query.searchText.trim() || null],
    ['groupIds', query.groupIds],
    ['sourceIds', query.sourceIds],
    ['attributes', query.attributes],
    ['sort', query.sort],
    ['itemType', itemTypeFor(query.kind)],
    ['ownerNetworkId', query.ownerNetworkId],
    ['sellerItemsOnly', flag(query.sellerItemsOnly)],
    ['galleryOthersOnly', flag(query.galleryOthersOnly)],
    ['marketSourceIds', query.marketSourceIds],
    ['warehouseId', query.warehouseId || null],
    ['pageNumber', String(pageNumber)],
    ['pageSize', String(GALLERY_PAGE_SIZE)],
    ['includeFacets', String(pageNumber === 1)],
  ]);
  const { data } = await api.inv.get<GalleryReply | GalleryItem[] | null>(`items/search?${search}`, {
    signal,
  });
  // A bare array has no page counts, so it is taken as the whole result, whichever page was asked
  // for. This must come before the reads below, which expect a record.
  if (Array.isArray(data)) return { list: data, totalPages: 1, currentPage: 1, facets: null };
  return {
    list: listOf(data),
    totalPages: data?.totalPages ?? 1,
    currentPage: data?.currentPage ?? pageNumber,
    facets: facetsOf(data?.facets),
  };
}

/**
 * Sends the search as a POST body, so the paging sits there too. An empty `ownerNetworkId` becomes
 * null, and vehicles are requested for goods only.
 */
export async function quickSearch(
  search: { kind: BuyingKind; ownerNetworkId: string; searchString: string; pageNumber: number },
  signal?: AbortSignal,
): Promise<QuickSearchPage> {
  const { kind, ownerNetworkId, searchString, pageNumber } = search;
  const { data } = await api.inv.post<{
    list?: QuickSearchItem[] | null;
    totalPages?: number | null;
    currentPage?: number | null;
  } | null>(
    'msbiomsbi',
    {
      pageSize: QUICK_SEARCH_PAGE_SIZE,
      searchString,
      ownerNetworkId: ownerNetworkId || null,
      itemType: itemTypeFor(kind),
      withVehicles: kind === 'goods',
      pageNumber,
    },
    { signal },
  );
  // Without page counts the reply is taken as having one page, and the current page is the one
  // that was requested: a null reply to page 2 gives no rows, 1 page in all and page 2 as current.
  return {
    list: listOf(data),
    totalPages: data?.totalPages ?? 1,
    currentPage: data?.currentPage ?? pageNumber,
  };
}

export async function fetchCatalogGroups(
  scope: { ownerNetworkId: string; kind: BuyingKind; brand?: BrandScope | null; includeEmpty?: boolean },
  signal?: AbortSignal,
): Promise<CatalogGroup[]> {
  // Without a `brand` its four filters are undefined and vanish from the query, which leaves the
  // store and the kind of item.
  const { ownerNetworkId, kind, brand, includeEmpty } = scope;
  const search = queryString([
    ['ownerNetworkId', ownerNetworkId],
    ['itemType', itemTypeFor(kind)],
    ['sourceIds', brand?.sourceIds],
    ['sellerItemsOnly', flag(brand?.sellerItemsOnly)],
    ['galleryOthersOnly', flag(brand?.galleryOthersOnly)],
    ['marketSourceIds', brand?.marketSourceIds],
    ['includeEmpty', flag(includeEmpty)],
  ]);
  const { data } = await api.inv.get(`items/catalog-groups?${search}`, { signal });
  // Groups that come without `children` get an empty list, so the tree can be walked without a
  // check at this level. The groups inside `children` are passed on as they came.
  return listOf<CatalogGroup>(data).map((group) => ({ ...group, children: group.children ?? [] }));
}

export async function fetchCatalogBrands(signal?: AbortSignal): Promise<StoreBrands[]> {
  const { data } = await api.inv.get('items/catalog-brands', { signal });
  // Reads a bare array only, unlike the groups above. Missing cards count as none before
  // `validBrandCards` sees them.
  return arrayOf<StoreBrands>(data).map((store) => ({ ...store, cards: validBrandCards(store.cards ?? []) }));
}

export async function fetchFavoriteIds(signal?: AbortSignal): Promise<string[]> {
  const { data } = await api.sal.get('favoriteList', { signal });
  // `flatMap` maps and filters in one step: an id is kept as one entry, and the empty array that
  // stands in for a missing or empty id adds none.
  return listOf<{ marketSourceBaseItemId?: string | null }>(data).flatMap(
    ({ marketSourceBaseItemId }) => marketSourceBaseItemId || [],
  );
}

export async function addFavorite(marketSourceBaseItemId: string, ownerNetworkId: string): Promise<void> {
  // The `undefined` fills the place of the body, so that `params` is read as configuration and not
  // sent as content.
  await api.sal.post(`favoriteList/${id(marketSourceBaseItemId)}`, undefined, { params: { ownerNetworkId } });
}

export async function removeFavorite(marketSourceBaseItemId: string): Promise<void> {
  await api.sal.delete(`favoriteList/${id(marketSourceBaseItemId)}`);
}

export async function fetchVehicles(signal?: AbortSignal): Promise<Vehicle[]> {
  const { data } = await api.inv.get('vehicles', { signal });
  return vehiclesFrom(listOf(data));
}

export async function fetchItemImages(
  referenceId: string,
  tableName: string,
  signal?: AbortSignal,
): Promise<ItemImage[]> {
  const { data } = await api.prd.get('referenceImage', { params: { referenceId, tableName }, signal });
  return arrayOf(data);
}

export async function fetchLegacyImages(
  item: { marketAbbreviation: string; oemPartNumber: string; partNumber?: string | null },
  signal?: AbortSignal,
): Promise<string[]> {
  const { marketAbbreviation, oemPartNumber, partNumber } = item;
  // The part number is optional, and an empty one is left out instead of being sent blank.
  const { data } = await api.prd.get('legacyItemImages', {
    params: { marketAbbreviation, oemPartNumber, ...(partNumber ? { partNumber } : {}) },
    signal,
  });
  return arrayOf(data);
}

/**
 * Takes one of two kinds of id and posts the object as it is, so the key that the caller chose
 * tells the server which id it is. It is a read in spite of the POST.
 */
export async function fetchItemFeatures(
  item: { baseItemId: string } | { marketSourceBaseItemId: string },
  signal?: AbortSignal,
): Promise<ItemFeature[]> {
  const { data } = await api.prd.post('baseItemFeature/list', item, { signal });
  return arrayOf(data);
}

export async function fetchItemDescriptions(
  referenceId: string,
  tableName: string,
  signal?: AbortSignal,
): Promise<ItemDescription[]> {
  const { data } = await api.prd.get('referenceLangDesc', { params: { referenceId, tableName }, signal });
  return arrayOf(data);
}

// Tracking of sent requests

export async function fetchBuyerActionCount(signal?: AbortSignal): Promise<number> {
  const { data } = await api.sal.get<unknown>('order/buyerActionCount', { signal });
  // Accepts a real number only; null, a record or even the text '3' counts as 0.
  return typeof data === 'number' ? data : 0;
}

/**
 * Narrows the shared state list to purchase requests that were sent to the network. `itemIds`
 * limits the rows further through `itemFilterBody`.
 */
export async function fetchBuyerTracking(
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  const { data } = await api.sal.post(
    'order/orderStateList',
    { requestKind: REQUEST_KIND, sentToNetworkOnly: true, ...itemFilterBody(itemIds) },
    { signal },
  );
  return listOf(data);
}

/**
 * Calls the same endpoint as `fetchBuyerTracking` without its two restrictions, so only the item
 * filter shapes the body.
 */
export async function fetchAllBuyerTracking(
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  const { data } = await api.sal.post('order/orderStateList', itemFilterBody(itemIds), { signal });
  return listOf(data);
}

/** Empty dates stand for all time. */
export async function fetchPurchaseTracking(
  { fromDate, toDate }: TrackingRange,
  itemIds: readonly string[] = [],
  signal?: AbortSignal,
): Promise<TrackingRow[]> {
  // Both dates are sent as they come, empty or not, because an empty one has a meaning of its own
  // here.
  const { data } = await api.sal.post(
    'order/orderStateSellerList',
    { fromDate, toDate, requestKind: REQUEST_KIND, ...itemFilterBody(itemIds) },
    { signal },
  );
  return listOf(data);
}

export async function fetchTrackingItems(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<TrackingItems> {
  const { data } = await api.sal.get<{
    list?: TableRow[] | null;
    meta?: { field?: string | null; headerName?: string | null }[] | null;
    header?: unknown;
  } | null>(`order/orderConfirmdListDetail/${id(orderHeaderId)}`, { params: { withShipCity: true }, signal });
  // Columns without a `field` cannot be matched to the rows and are dropped, together with those
  // in `OWN_COLUMNS`. A column with a `field` but no heading shows the field's name, so 'qty'
  // alone becomes 'qty' with the heading 'qty'.
  return {
    list: listOf(data),
    meta: (data?.meta ?? []).flatMap(({ field, headerName }) =>
      field && !OWN_COLUMNS.has(field) ? { field, headerName: headerName ?? field } : [],
    ),
    shipCities: shipCitySummaryOf(data?.header),
  };
}

export async function fetchTrackingHistory(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<StateHistoryEntry[]> {
  const { data } = await api.sal.get(`order/stateHistory/${id(orderHeaderId)}`, { signal });
  return listOf(data);
}

export async function fetchTrackingTotals(
  orderHeaderId: string,
  orderState: string,
  signal?: AbortSignal,
): Promise<TrackingTotals | null> {
  // The state is part of the path and the order is a query value. Both are encoded by hand, since
  // the URL is written out as text: an order 'a&b' would otherwise split into two parameters.
  const { data } = await api.sal.get(
    `order/orderConfirmdList/${id(orderState)}?orderHeaderId=${id(orderHeaderId)}&allList=true`,
    { signal },
  );
  // The totals are the first row of the list; further rows are ignored, and an empty list gives
  // null.
  return listOf<TrackingTotals>(data)[0] ?? null;
}

export async function fetchNoticePayments(
  orderHeaderId: string,
  shopGradeId: string | null | undefined,
  signal?: AbortSignal,
): Promise<PaymentPlan | null> {
  const { data } = await api.root.post<PaymentPlan | null>(
    'orderPayment/v1/list',
    { orderHeaderId, shopGradeId },
    { signal },
  );
  // Turns an undefined reply into null, so callers have one value for "no plan".
  return data ?? null;
}

export async function confirmPaymentNotice(receiptId: string): Promise<void> {
  await api.fin.put('receipt/stateChange', { receiptId, stateForward: true });
}

/** `hadMessage` tells that the server's own message was shown, so that the caller shows none. */
export async function requestRevision(body: OrderStateChangeBody): Promise<{ hadMessage: boolean }> {
  // Set by the transform while the reply is processed, which happens before the awaited call
  // resolves, so it holds its final value at the return. It is local, so parallel calls do not
  // mix.
  let hadMessage = false;
  await api.sal.put('order/orderStateChange', body, {
    // The envelope is whole only here: the client unwraps it afterwards.
    transformResponse: [
      ...[api.sal.defaults.transformResponse ?? []].flat(),
      (reply: unknown) => {
        // Only looks at the reply and returns it unchanged, because the client still has to unwrap
        // it. It stands after the default transforms, as those turn the raw text into an object.
        // They are repeated in the list since a `transformResponse` given with a request replaces
        // the defaults.
        hadMessage = hasServerMessage(reply);
        return reply;
      },
    ],
  });
  return { hadMessage };
}

export async function fetchSellerPrintContext(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<SellerPrintContext | null> {
  const { data } = await api.sal.get<SellerPrintContext | null>(
    `invoice/${id(orderHeaderId)}/seller-print-context`,
    { signal },
  );
  // A context without the seller's order id is treated like no context at all, so callers that get
  // a record can rely on that id.
  return data?.sellerOrderHeaderId ? data : null;
}

export async function fetchNeedsMirrorWarehouse(
  orderHeaderId: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const { data } = await api.sal.get<{ needsMirrorWarehouse?: unknown } | null>(
    `order/orderHeaderId/${id(orderHeaderId)}`,
    { signal, background: true },
  );
  // Compares with `true` itself, so a text such as 'true', a number or a missing reply means no.
  return data?.needsMirrorWarehouse === true;
}

export async function fetchMirrorWarehouseChoices(signal?: AbortSignal): Promise<Choice[]> {
  // Not the flag of `fetchWarehouses`: the server reads either spelling in its own way.
  const { data } = await api.inv.get('warehouse', { params: { CheckUser: true }, signal });
  // The warehouses are reduced to choices here, so the caller gets entries for a picker and not
  // the records of `fetchWarehouses`.
  return toWarehouseChoices(listOf(data));
}

export async function setMirrorWarehouse(body: {
  orderHeaderId: string;
  warehouseId: string;
}): Promise<void> {
  // `silentError` is passed to the client along with the request; nothing is caught here, and the
  // reply is not returned.
  await api.sal.put('order/mirror/warehouse', body, { silentError: true });
}

export async function fetchPurchasedItemOptions(signal?: AbortSignal): Promise<Choice[]> {
  const { data } = await api.sal.get('PurchaseOwnerMarketSourceBaseItem/owner', { signal });
  // The rows are turned into choices, the same type that `fetchMirrorWarehouseChoices` returns.
  return toPurchasedItemOptions(listOf(data));
}
