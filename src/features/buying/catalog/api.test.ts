/*
 * Checks the catalog requests against canned server replies, looking both at the URL or body that
 * was sent and at the value that comes back. The replies are deliberately uneven: wrapped lists,
 * bare arrays, null and missing fields. Each has to end up in the one shape that the callers read.
 */
import { answerRequests } from '@/testing/server';
import { itemTypeFor } from '../../orders/kinds';
import { fetchCatalogBrands, fetchCatalogGroups, quickSearch, searchGallery } from './api';
import type { GalleryQuery } from './records';

test('searches the gallery page by page', async () => {
  const facets = {
    categories: null,
    brands: [{ id: 'b' }],
    attributes: [
      { id: 'empty', title: 'x', values: [] },
      { id: 'a', title: 'y', values: [{ id: 'v', title: 'z' }] },
    ],
  };
  // Replies are taken in order, so page 1 gets the object with facets and page 2 the bare array.
  const replies: unknown[] = [{ list: [], facets, totalPages: 3 }, [{ itemId: 'i' }]];
  const sent = answerRequests({ 'GET items/search': () => replies.shift() });
  const query: GalleryQuery = {
    kind: 'goods',
    ownerNetworkId: 'store',
    searchText: ' ۲ b ',
    groupIds: ['g1', 'g2'],
    sourceIds: [],
    attributes: ['v'],
    sort: 'popular',
    sellerItemsOnly: true,
    galleryOthersOnly: false,
  };
  // The brand without a title gets a dash, and the attribute group without values disappears.
  expect(await searchGallery(query, 1)).toEqual({
    list: [],
    totalPages: 3,
    currentPage: 1,
    facets: { categories: [], brands: [{ id: 'b', title: '—' }], attributes: [facets.attributes[1]] },
  });
  // A bare array counts as one complete page, so `currentPage` is 1 although page 2 was asked for.
  expect(await searchGallery(query, 2)).toMatchObject({ totalPages: 1, currentPage: 1, facets: null });
  const type = itemTypeFor('goods');
  // The text is trimmed but its Persian digit stays; the empty `sourceIds` and the false flag
  // leave no parameter behind.
  expect(sent[0]?.url).toBe(
    `items/search?searchText=%DB%B2+b&groupIds=g1&groupIds=g2&attributes=v&sort=popular&itemType=${type}&ownerNetworkId=store&sellerItemsOnly=true&pageNumber=1&pageSize=24&includeFacets=true`,
  );
  expect(sent[1]?.url).toContain('pageNumber=2&pageSize=24&includeFacets=false');
});

test('reads replies of unexpected shapes as empty', async () => {
  const sent = answerRequests({
    'GET items/catalog-brands': () => ({ list: [{}] }),
    'GET items/catalog-groups': () => [{ groupItemId: 'g' }],
    'POST msbiomsbi': () => null,
  });
  expect(await fetchCatalogBrands()).toEqual([]);
  expect(await fetchCatalogGroups({ ownerNetworkId: 's', kind: 'goods' })).toEqual([
    { groupItemId: 'g', children: [] },
  ]);
  const search = { kind: 'service', ownerNetworkId: '', searchString: ' كد ۵ ', pageNumber: 2 } as const;
  // With a null reply the page number falls back to the one asked for.
  expect(await quickSearch(search)).toEqual({ list: [], totalPages: 1, currentPage: 2 });
  expect(sent[2]?.body).toMatchObject({
    searchString: 'كد ۵',
    ownerNetworkId: null,
    withVehicles: false,
    pageSize: 50,
  });
});
