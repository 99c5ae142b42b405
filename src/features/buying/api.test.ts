/*
 * Runs the buying requests against a fake server and checks both directions: the parameters, URLs
 * and bodies that go out, and the records made of the replies. `answerRequests` maps a method and
 * path to a reply and returns the list of sent requests, which the tests read by index in the
 * order of their calls.
 */
import { answerRequests } from '@/testing/server';
import {
  addBasket,
  fetchBasketLines,
  fetchBaskets,
  fetchCatalogBrands,
  fetchCatalogGroups,
  fetchNeedsMirrorWarehouse,
  fetchTrackingItems,
  fetchTrackingTotals,
  quickSearch,
  requestRevision,
  searchGallery,
} from './api';
import type { GalleryQuery } from './records';
import { DRAFT_STATE_ID, EMPTY_LINE_QUERY, itemTypeFor, orderCategoryFor } from './rules';

// The reply wraps its rows in `list`, and the caller gets the bare rows.
test('lists the drafts of a kind', async () => {
  const sent = answerRequests({ 'GET order/orderHeaderSummery': () => ({ list: [{ orderHeaderId: 'a' }] }) });
  expect(await fetchBaskets('service', 'draft')).toEqual([{ orderHeaderId: 'a' }]);
  expect(sent[0]?.params).toEqual({
    orderStateId: DRAFT_STATE_ID,
    isInTejor: true,
    category: orderCategoryFor('service'),
  });
});

test('encodes ids in paths and sends no empty filter', async () => {
  const sent = answerRequests({
    'GET order/orderHeaderListSummery/a%2Fb': () => null,
    'GET order/orderConfirmdList/s%3F': () => ({}),
  });
  // A null reply still yields a whole page record, so a screen can read `header` and `lines`
  // without checks.
  expect(await fetchBasketLines('a/b', 2, 50, EMPTY_LINE_QUERY)).toEqual({
    header: {},
    lines: [],
    totalRecords: 0,
  });
  // The id is encoded in the path only; as a parameter it is handed over raw. The empty line query
  // adds no keys at all.
  expect(sent[0]?.params).toEqual({ ohId: 'a/b', pageNumber: 2, pageSize: 50 });
  // The reply holds no list, so there is no first row and the totals are null.
  expect(await fetchTrackingTotals('a&b', 's?')).toBeNull();
  expect(sent[1]?.url).toBe('order/orderConfirmdList/s%3F?orderHeaderId=a%26b&allList=true');
});

test('creates a basket with the fields that were filled', async () => {
  const sent = answerRequests({ 'POST order': () => null });
  // A title of blanks is trimmed to nothing and left out, while the missing source is still sent
  // as an explicit null.
  await addBasket({ kind: 'goods', ownerNetworkId: 'store', title: '  ' });
  await addBasket({
    kind: 'goods',
    ownerNetworkId: 'store',
    title: ' t ',
    defaultListHeaderId: 'l',
    requestedOwnerSourceId: 's',
  });
  const base = { ownerNetworkId: 'store', category: orderCategoryFor('goods') };
  expect(sent.map(({ body }) => body)).toEqual([
    { ...base, requestedOwnerSourceId: null },
    { ...base, requestedOwnerSourceId: 's', defaultListHeaderId: 'l', title: 't' },
  ]);
});

test('searches the gallery page by page', async () => {
  const facets = {
    categories: null,
    brands: [{ id: 'b' }],
    attributes: [
      { id: 'empty', title: 'x', values: [] },
      { id: 'a', title: 'y', values: [{ id: 'v', title: 'z' }] },
    ],
  };
  // The replies are used up in turn: first a record with facets, then a bare array.
  const replies: unknown[] = [{ list: [], facets, totalPages: 3 }, [{ itemId: 'i' }]];
  const sent = answerRequests({ 'GET items/search': () => replies.shift() });
  const query: GalleryQuery = {
    kind: 'goods',
    ownerNetworkId: 'store',
    searchText: ' a b ',
    groupIds: ['g1', 'g2'],
    sourceIds: [],
    attributes: ['v'],
    sort: 'popular',
    sellerItemsOnly: true,
    galleryOthersOnly: false,
  };
  // The reply names no current page, so the requested one is filled in. The brand without a title
  // gets a dash, and the attribute group without values disappears.
  expect(await searchGallery(query, 1)).toEqual({
    list: [],
    totalPages: 3,
    currentPage: 1,
    facets: { categories: [], brands: [{ id: 'b', title: '—' }], attributes: [facets.attributes[1]] },
  });
  // A bare array carries no paging and counts as page 1 of 1, even though page 2 was asked for.
  expect(await searchGallery(query, 2)).toMatchObject({ totalPages: 1, currentPage: 1, facets: null });
  const type = itemTypeFor('goods');
  // Repeated `groupIds` keys carry the list, the trimmed text has its inner blank as a plus, and
  // the empty `sourceIds` and the false flag leave no trace.
  expect(sent[0]?.url).toBe(
    `items/search?searchText=a+b&groupIds=g1&groupIds=g2&attributes=v&sort=popular&itemType=${type}&ownerNetworkId=store&sellerItemsOnly=true&pageNumber=1&pageSize=24&includeFacets=true`,
  );
  expect(sent[1]?.url).toContain('pageNumber=2&pageSize=24&includeFacets=false');
});

test('reads replies of unexpected shapes as empty', async () => {
  const sent = answerRequests({
    'GET items/catalog-brands': () => ({ list: [{}] }),
    'GET items/catalog-groups': () => [{ groupItemId: 'g' }],
    'POST msbiomsbi': () => null,
    'GET order/orderHeaderId/o': () => ({ needsMirrorWarehouse: 'true' }),
    'GET order/orderConfirmdListDetail/o': () => ({
      meta: [{ field: 'actions' }, { field: 'rowNumber' }, { headerName: 'x' }, { field: 'qty' }],
    }),
  });
  // Brands are accepted as a bare array only, so a `list` inside a record is not opened.
  expect(await fetchCatalogBrands()).toEqual([]);
  expect(await fetchCatalogGroups({ ownerNetworkId: 's', kind: 'goods' })).toEqual([
    { groupItemId: 'g', children: [] },
  ]);
  const search = { kind: 'service', ownerNetworkId: '', searchString: 'abc', pageNumber: 2 } as const;
  expect(await quickSearch(search)).toEqual({ list: [], totalPages: 1, currentPage: 2 });
  // Index 2, because the brands and the groups were asked for first.
  expect(sent[2]?.body).toMatchObject({ ownerNetworkId: null, withVehicles: false, pageSize: 50 });
  // The text 'true' is not the boolean, and only the boolean counts.
  expect(await fetchNeedsMirrorWarehouse('o')).toBe(false);
  // Two columns belong to the screen and one has no `field`; the one that is left takes its
  // `field` as its heading.
  expect(await fetchTrackingItems('o')).toEqual({
    list: [],
    meta: [{ field: 'qty', headerName: 'qty' }],
    shipCities: null,
  });
});

// One reply has a message with a description and the other has none, which is the whole difference
// between the two results.
test('tells whether the server commented on a revision', async () => {
  const replies = [
    { success: true, message: { description: 'شد' } },
    { success: true, data: null },
  ];
  answerRequests({ 'PUT order/orderStateChange': () => replies.shift() });
  expect(await requestRevision({ orderHeaderId: 'o' })).toEqual({ hadMessage: true });
  expect(await requestRevision({ orderHeaderId: 'o' })).toEqual({ hadMessage: false });
});
