/*
 * Answers catalogue requests in two areas: `inv` serves searches, stores, groups and vehicles, and
 * `prd` serves pictures, features and descriptions. A search turns its query or body into criteria
 * for `findItems`, cuts one page from the result with `pageOf`, and reshapes just that page's
 * items for sending. Where a `prd` route looks an item up, it uses either the item's own id or its
 * base id, and a failed lookup hands the request on with `next()` instead of answering. No route
 * here changes the catalogue state.
 */
import { orderUnitOf } from '../../src/features/buying/quantity/orderUnits';
import { MSBI_TABLE, type QuickSearchItem } from '../../src/features/buying/records';
import { ok, readBody, requireSession, type ServiceContext } from '../context';
import {
  attributeTitle,
  type CatalogItem,
  catalogGroupsOf,
  facetsOf,
  findItems,
  itemByBase,
  itemById,
  kindOfItemType,
  pageOf,
  type Scope,
  STORES,
  storeOf,
  VEHICLES,
} from '../state/buyingCatalog';
import { priceText } from '../state/buyingFigures';

/** What the gallery is sent of an item; the rest is the service's own knowledge. */
function galleryItemOf(item: CatalogItem) {
  // The fields named here are held back and the rest are sent, so a field newly added to
  // `CatalogItem` reaches the client unless it is also named in this list.
  const { storeId, kind, attributeIds, stock, discountPercent, proformaPrice, searchText, ...shown } = item;
  return shown;
}

/**
 * The title and the part number each go out under two names. An item without a price keeps
 * `salePrice` undefined, while its display text is made from 0. The `vehicles` key is left out
 * altogether, not sent empty, unless it was asked for.
 */
const quickItemOf = (item: CatalogItem, withVehicles: boolean): QuickSearchItem => ({
  ownerMarketSourceBaseItemId: item.itemId,
  marketSourceBaseItemId: item.marketSourceBaseItemId,
  display: item.title,
  itemPartNumber: item.partNumber,
  partNumber: item.partNumber,
  baseItemName: item.title,
  producer: item.producer,
  salePrice: item.price,
  salePriceDisplay: priceText(item, item.price ?? 0),
  hasDisplayColor: !!item.isSalePolicy,
  batchSize: item.batchSize,
  cartonQty: item.cartonQty,
  mrq: item.mrq,
  ...(withVehicles ? { vehicles: item.vehicles } : {}),
});

/** Items, categories, brands and what is known of an item. */
export function buyingCatalogRoutes({ area }: ServiceContext): void {
  const inv = area('inv');
  const prd = area('prd');

  inv.get('items/search', (c) => {
    const query = c.req.query();
    // A repeated key gives all its values, so `groupIds=a&groupIds=b` becomes `['a', 'b']`, and an
    // absent key becomes an empty list.
    const many = (name: string) => c.req.queries(name) ?? [];
    const scope: Scope = {
      storeId: query.ownerNetworkId,
      kind: kindOfItemType(query.itemType),
      text: query.searchText,
      groupIds: many('groupIds'),
      sourceIds: many('sourceIds'),
      attributeIds: many('attributes'),
      marketSourceIds: many('marketSourceIds'),
      sellerItemsOnly: query.sellerItemsOnly === 'true',
      othersOnly: query.galleryOthersOnly === 'true',
      sort: query.sort,
    };
    const page = pageOf(findItems(scope), Number(query.pageNumber), Number(query.pageSize));
    const facets =
      query.includeFacets === 'true' && query.ownerNetworkId
        ? facetsOf(query.ownerNetworkId, scope.kind)
        : null;
    // Facets are worked out from the store and the kind alone, so the text and the filters chosen
    // in the same request do not narrow them. They are null unless they were asked for and a store
    // was named.
    return ok({ ...page, list: page.list.map(galleryItemOf), facets });
  });

  inv.post('msbiomsbi', async (c, next) => {
    const body = await readBody<{
      searchString: string;
      ownerNetworkId: string;
      itemType: string;
      withVehicles: boolean;
      pageNumber: number;
      pageSize: number;
    }>(c);
    // Without a store a seller searches the items that it sells itself.
    if (!body.ownerNetworkId && requireSession(c).business.ownerTypeCode === 'seller') return next();
    const found = findItems({
      storeId: body.ownerNetworkId,
      kind: kindOfItemType(body.itemType),
      text: body.searchString,
    });
    // The defaults stand in for a missing or null value only; a 0 is passed to `pageOf` as it is.
    const page = pageOf(found, body.pageNumber ?? 1, body.pageSize ?? 50);
    return ok({ ...page, list: page.list.map((item) => quickItemOf(item, !!body.withVehicles)) });
  });

  // Whether a store takes orders is derived from its reason for refusing: no reason, or an empty
  // one, means that it does. `itemCount` covers the store's items of whatever kind.
  inv.get('items/catalog-brands', () =>
    ok(
      STORES.map((store) => ({
        ownerNetworkId: store.ownerNetworkId,
        sellerName: store.masterOwnerBusinessName,
        sellerOwnerId: store.masterOwnerId,
        canOrder: !store.cannotOrderReason,
        cannotOrderReason: store.cannotOrderReason,
        sellerLogoPath: null,
        itemCount: store.items.length,
        cards: store.cards,
      })),
    ),
  );
  // The flags hold only for the exact text `true`, so `1` counts as false. Unlike in the item
  // search, absent id lists stay undefined here and are not turned into empty lists.
  inv.get('items/catalog-groups', (c) => {
    const { ownerNetworkId, itemType, sellerItemsOnly, galleryOthersOnly, includeEmpty } = c.req.query();
    const scope: Scope = {
      storeId: ownerNetworkId,
      kind: kindOfItemType(itemType),
      sourceIds: c.req.queries('sourceIds'),
      marketSourceIds: c.req.queries('marketSourceIds'),
      sellerItemsOnly: sellerItemsOnly === 'true',
      othersOnly: galleryOthersOnly === 'true',
    };
    return ok(catalogGroupsOf(scope, includeEmpty === 'true'));
  });
  inv.get('vehicles', () => ok(VEHICLES));

  prd.get('referenceImage', (c, next) => {
    const { referenceId = '', tableName } = c.req.query();
    // For any other table the id is a base id. A known one is answered with an empty list, meaning
    // no pictures, and only an unknown one is passed on.
    if (tableName !== MSBI_TABLE) return itemByBase.has(referenceId) ? ok([]) : next();
    // The position in `imagePaths` becomes the sort order, and position 0 is the cover. An item
    // without paths gives an empty list.
    const item = itemById.get(referenceId);
    if (!item) return next();
    return ok(
      (item.imagePaths ?? []).map((filePath, sortOrder) => ({ filePath, sortOrder, isCover: !sortOrder })),
    );
  });
  // The path is put together from the number alone, without looking up an item; no number gives an
  // empty list.
  prd.get('legacyItemImages', (c) => {
    const { oemPartNumber } = c.req.query();
    return ok(oemPartNumber ? [`legacy/${oemPartNumber}.jpg`] : []);
  });
  prd.post('baseItemFeature/list', async (c, next) => {
    const body = await readBody<{ baseItemId: string; marketSourceBaseItemId: string }>(c);
    // The base id is tried first, and the seller's own item is looked up only if that finds
    // nothing. The two give different features, so swapping the lookups would change the answer
    // when both ids are sent.
    const product = itemByBase.get(body.baseItemId ?? '');
    if (product) {
      return ok([
        { featureName: 'کشور سازنده', value: 'ایران' },
        { featureName: 'ضمانت', value: product.kind === 'goods' ? 'شش ماه' : 'یک ماه' },
      ]);
    }
    const item = itemById.get(body.marketSourceBaseItemId ?? '');
    if (!item) return next();
    // There is one row for each attribute and a last one for the order unit: two attributes give
    // three rows, and none still gives one.
    return ok([
      ...item.attributeIds.map((id) => ({ featureName: 'درجهٔ کیفی', value: attributeTitle.get(id) })),
      { featureName: 'واحد سفارش', value: String(orderUnitOf(item).size) },
    ]);
  });
  prd.get('referenceLangDesc', (c, next) => {
    const { referenceId = '', tableName } = c.req.query();
    // The table name decides which key `referenceId` is, and so also which text follows: a short
    // one naming the seller, or a long one about the product.
    const item = (tableName === MSBI_TABLE ? itemById : itemByBase).get(referenceId);
    if (!item) return next();
    if (tableName === MSBI_TABLE) {
      const seller = storeOf.get(item.storeId)?.masterOwnerBusinessName;
      return ok([{ fieldName: 'ShortDesc', desc: `<p>عرضه شده از سوی ${seller}</p>` }]);
    }
    return ok([
      {
        fieldName: 'LongDesc',
        desc: `<p>${item.title}</p><ul><li>بسته‌بندی استاندارد</li><li>تحویل از انبار فروشنده</li></ul>`,
      },
    ]);
  });
}
