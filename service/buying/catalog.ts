/** The gallery, the search of items and what is known of an item. */

import type { QuickSearchItem } from '../../src/features/buying/catalog/records';
import { MSBI_TABLE } from '../../src/features/buying/items/records';
import type { FacetCategory } from '../../src/features/orders/items/uses';
import { itemTypeFor } from '../../src/features/orders/kinds';
import { type ListRequest, listPageOf } from '../../src/fixtures/gridRequest';
import { createBooks } from '../books';
import {
  CATEGORIES,
  type CatalogItem,
  isUse,
  ROOT_OF_KIND,
  searchFormOf,
  USES_ROOT,
  VEHICLES,
} from '../books/catalog';
import type { Goods } from '../books/goods';
import type { Area } from '../context';
import { ok } from '../replies';
import { readBody, requireSession } from '../requests';
import { priceText } from './rows';

/**
 * Only the item type of a service gives services. A missing, null or unknown type counts as goods,
 * so a search without an itemType lists goods and not both kinds.
 */
const kindOf = (itemType: unknown) => (itemType === itemTypeFor('service') ? 'service' : 'goods');

/**
 * What narrows a search. Apart from itemType, a field that is missing, null or empty narrows
 * nothing. groupIds may mix uses with other groups; findItems takes them apart.
 */
type Scope = {
  itemType?: string | null;
  ownerNetworkId?: string | null;
  searchText?: string | null;
  groupIds?: string[];
  sourceIds?: string[];
};

function findItems(
  goods: Goods,
  { itemType, ownerNetworkId, searchText, groupIds = [], sourceIds = [] }: Scope,
) {
  // An id that matches no store gives an empty list. Only an empty or missing id opens the search
  // to all goods.
  const items = ownerNetworkId ? (goods.storeById(ownerNetworkId)?.items ?? []) : goods.all();
  // Each word has to occur somewhere in the item's searchText, in whatever order. An empty string
  // splits into one empty word, which every text includes, so a search without text keeps all
  // items.
  const words = searchFormOf(searchText ?? '').split(/\s+/);
  // A part and a vehicle narrow each other; among either, one is enough.
  const choices = [groupIds.filter(isUse), groupIds.filter((id) => !isUse(id))].filter(
    ({ length }) => length,
  );
  // With groupIds of uses A and B and part P, choices is [[A, B], [P]]: an item needs P and at
  // least one of A and B. With no groupIds, choices is empty and every() lets all items through.
  // An item without a source compares as an empty string, so it drops out once sources are chosen
  // by their ids.
  return items.filter(
    (item) =>
      item.kind === kindOf(itemType) &&
      words.every((word) => item.searchText.includes(word)) &&
      choices.every((ids) => ids.some((id) => item.groupIds.includes(id))) &&
      (!sourceIds.length || sourceIds.includes(item.sourceId ?? '')),
  );
}

/**
 * Builds the tree from the flat list by looking for the children of each category in turn. A
 * category without children ends its branch with an empty list, so the parent links must never
 * form a circle.
 */
const facetsBelow = (parent: string): FacetCategory[] =>
  CATEGORIES.filter((one) => one.parent === parent).map(({ id, title }) => ({
    id,
    title,
    children: facetsBelow(id),
  }));

/** Without what concerns the seller alone. */
const galleryItemOf = ({ shelves, cost, searchText, ...item }: CatalogItem) => item;

/**
 * The quick search expects some values under two names, so title and partNumber are each sent
 * twice. An item without a price keeps it missing in salePrice, while the text is made from 0: the
 * words for the sale policy, or zero rial.
 */
const quickItemOf = (item: CatalogItem): QuickSearchItem => ({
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
  vehicles: item.vehicles,
});

export const catalogRoutes: Area = ({ area, use }) => {
  const { goods } = use(createBooks);
  // Each item is entered under both of its ids, so that a lookup needs no knowledge of which one
  // it was given. The map is filled once, when the routes are set up, and an item that joins the
  // goods later is not in it. If two items share an id, the later one is kept.
  const knownItems = new Map(
    goods.all().flatMap((item) => [
      [item.marketSourceBaseItemId, item],
      [item.baseItemId ?? '', item],
    ]),
  );
  const inv = area('inv');
  const prd = area('prd');

  inv.get('items/search', (c) => {
    const query = c.req.query();
    // query() holds one text per name, while these two names may be repeated in the address. They
    // are read as lists and placed after the spread, since a plain text in their place has no
    // filter() for findItems to call. A name that is absent gives undefined, and the empty default
    // applies.
    const items = findItems(goods, {
      ...query,
      groupIds: c.req.queries('groupIds'),
      sourceIds: c.req.queries('sourceIds'),
    });
    // Only the two price orders are known. Any other value leaves the sort model empty instead of
    // being refused.
    const sort = query.sort === 'price_asc' ? 'asc' : query.sort === 'price_desc' ? 'desc' : null;
    const page = listPageOf(items, {
      ...query,
      sortModel: sort ? [{ colId: 'price', sort }] : [],
    });
    const list = page.list.map(galleryItemOf);
    // Facets need a second search, so they are worked out only when the query holds the text
    // 'true'.
    if (query.includeFacets !== 'true') return ok({ ...page, list, facets: null });
    // Brands come from the kind and the store alone. If the text, groups or chosen sources counted
    // too, picking one brand would take the others off the list. The map keeps one entry for each
    // source, with the producer of its last item.
    const brands = new Map(
      findItems(goods, { itemType: query.itemType, ownerNetworkId: query.ownerNetworkId }).map((item) => [
        item.sourceId,
        item.producer,
      ]),
    );
    // The root of the kind is left out and its children stand at the top, while the root of the
    // uses stays as a node of its own. Brands whose source id is missing are dropped, as they
    // could not be chosen.
    const facets = {
      categories: [
        ...facetsBelow(ROOT_OF_KIND[kindOf(query.itemType)]),
        ...CATEGORIES.filter(({ id }) => id === USES_ROOT).map((root) => ({
          ...root,
          children: facetsBelow(root.id),
        })),
      ],
      brands: [...brands].flatMap(([id, title]) => (id ? { id, title } : [])),
      attributes: [],
    };
    return ok({ ...page, list, facets });
  });

  inv.post('msbiomsbi', async (c) => {
    const body = await readBody<
      ListRequest & { searchString: string; ownerNetworkId: string; itemType: string }
    >(c);
    // Without a store a seller searches the items that it sells itself.
    const ownerNetworkId = body.ownerNetworkId ?? goods.storeOf(requireSession(c).business)?.ownerNetworkId;
    // The resolved store comes after the spread so that it replaces the one in the body. Only a
    // null or missing store falls back to the seller's own; an empty text is kept and searches all
    // goods, as does a business that has no store.
    const page = listPageOf(
      findItems(goods, { ...body, ownerNetworkId, searchText: body.searchString }),
      body,
    );
    return ok({ ...page, list: page.list.map(quickItemOf) });
  });

  // canOrder is derived from the reason, so a store that can be ordered from never carries a
  // reason against it.
  inv.get('items/catalog-brands', (c) =>
    ok(
      goods.storesFor(requireSession(c).business).map((store) => ({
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
  inv.get('items/catalog-groups', (c) => {
    const query = c.req.query();
    // An item counts once in each of its groups: one item in three groups adds 1 to all three. The
    // counts can therefore add up to more than the number of items found.
    const counts = new Map<string, number>();
    for (const { groupIds } of findItems(goods, { ...query, sourceIds: c.req.queries('sourceIds') })) {
      for (const id of groupIds) counts.set(id, (counts.get(id) ?? 0) + 1);
    }
    const rootId = ROOT_OF_KIND[kindOf(query.itemType)];
    // Uses are not groups here. Groups without items appear only on request, and the root not even
    // then: it has to be counted through the items that list it.
    const groups = CATEGORIES.filter(
      ({ id }) => !isUse(id) && (counts.has(id) || (query.includeEmpty === 'true' && id !== rootId)),
    ).map(({ id, parent, title }) => ({
      groupItemId: id,
      masterGroupItemId: parent,
      description: title,
      itemCount: counts.get(id) ?? 0,
    }));
    // The tree is one level deep: every other group hangs directly below the root, and its real
    // parent is told only by masterGroupItemId. When no found item lists the root, the answer is
    // an empty list, even if empty groups were asked for.
    const root = groups.find(({ groupItemId }) => groupItemId === rootId);
    return ok(root ? [{ ...root, children: groups.filter((group) => group !== root) }] : []);
  });
  inv.get('vehicles', () => ok(VEHICLES));

  // What is known of an item, by either of its ids; other records are for the next area.
  prd.get('referenceImage', (c, next) => {
    const { referenceId = '', tableName } = c.req.query();
    const item = knownItems.get(referenceId);
    if (!item) return next();
    // A known item is answered here whatever the table, but pictures are given only for
    // MSBI_TABLE. Another table gets an empty list and does not reach the next route.
    const images = tableName === MSBI_TABLE ? (item.imagePaths ?? []) : [];
    // The position in the list is the sort order, and position 0 makes the cover.
    return ok(images.map((filePath, sortOrder) => ({ filePath, sortOrder, isCover: !sortOrder })));
  });
  prd.get('legacyItemImages', () => ok([]));
  prd.get('referenceLangDesc', (c, next) => {
    const item = knownItems.get(c.req.query('referenceId') ?? '');
    return item ? ok([{ fieldName: 'ShortDesc', desc: `<p>${item.title}</p>` }]) : next();
  });
  prd.post('baseItemFeature/list', async (c, next) => {
    const { baseItemId, marketSourceBaseItemId } = await readBody(c);
    // The keys of the map are texts, so a numeric id has to be turned into one before it can
    // match. The second id counts only when the first is null or missing.
    const isKnown = knownItems.has(String(baseItemId ?? marketSourceBaseItemId));
    return isKnown ? ok([{ featureName: 'کشور سازنده', value: 'ایران' }]) : next();
  });
};
