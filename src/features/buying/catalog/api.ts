/*
 * Sends the catalog's searches, groups and brands to the inventory service and evens out the
 * replies. Query values that are absent, empty or false are turned into null or passed on as they
 * are, and `queryString` leaves them out of the URL. Missing reply fields get defaults here, so
 * callers can read lists and page counts without null checks. The functions keep no state; the
 * abort signal goes straight through to the request.
 */
import { arrayOf, listOf, queryString } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { FacetCategory } from '../../orders/items/uses';
import { type BuyingKind, itemTypeFor } from '../../orders/kinds';
import type { BrandScope } from './catalogTree';
import {
  type CatalogGroup,
  type FacetAttribute,
  GALLERY_PAGE_SIZE,
  type GalleryFacets,
  type GalleryItem,
  type GalleryPage,
  type GalleryQuery,
  type QuickSearchItem,
  type QuickSearchPage,
  type StoreBrands,
} from './records';
import { validBrandCards } from './rules';

const QUICK_SEARCH_PAGE_SIZE = 50;
/**
 * False and undefined both become null, which drops the parameter: a flag is sent as `true` or not
 * at all.
 */
const flag = (isSet: boolean | undefined) => (isSet ? 'true' : null);

type FacetReply = { id: string; title?: string | null };
type AttributeReply = FacetReply & { values?: FacetReply[] | null };
type GalleryReply = {
  list?: GalleryItem[] | null;
  totalPages?: number | null;
  currentPage?: number | null;
  facets?: {
    categories?: FacetCategory[] | null;
    brands?: FacetReply[] | null;
    attributes?: AttributeReply[] | null;
  } | null;
};

const facetOf = ({ id: facetId, title }: FacetReply) => ({ id: facetId, title: title ?? '' });

/**
 * Null means that the reply carried no facets, which differs from facets whose lists are all
 * empty.
 */
function facetsOf(facets: GalleryReply['facets']): GalleryFacets | null {
  if (!facets) return null;
  return {
    categories: facets.categories ?? [],
    brands: arrayOf<FacetReply>(facets.brands).map((brand) => ({ id: brand.id, title: brand.title || '—' })),
    attributes: arrayOf<AttributeReply>(facets.attributes).flatMap((group): FacetAttribute[] => {
      const values = arrayOf<FacetReply>(group.values).map(facetOf);
      // A group without values offers nothing to choose, so `flatMap` drops it by returning an
      // empty array.
      return values.length ? [{ ...facetOf(group), values }] : [];
    }),
  };
}

/**
 * Pages count from 1. Facets are asked for with page 1 alone, so a caller that reads on has to
 * keep those of the first page.
 */
export async function searchGallery(
  query: GalleryQuery,
  pageNumber: number,
  signal?: AbortSignal,
): Promise<GalleryPage> {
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
  // A reply without paging fields is taken as the whole result: page 1 of 1, whichever page was
  // asked for.
  if (Array.isArray(data)) return { list: data, totalPages: 1, currentPage: 1, facets: null };
  // Without `totalPages` the count is 1, which ends the paging; without `currentPage` the page
  // asked for stands in, so a bare `{ list }` for page 2 reports page 2 of 1.
  return {
    list: listOf(data),
    totalPages: data?.totalPages ?? 1,
    currentPage: data?.currentPage ?? pageNumber,
    facets: facetsOf(data?.facets),
  };
}

/**
 * Searches by POST, with the criteria in the body. There an empty network id is sent as null
 * rather than left out, and `withVehicles` is true for goods alone.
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
      searchString: searchString.trim(),
      ownerNetworkId: ownerNetworkId || null,
      itemType: itemTypeFor(kind),
      withVehicles: kind === 'goods',
      pageNumber,
    },
    { signal },
  );
  return {
    list: listOf(data),
    totalPages: data?.totalPages ?? 1,
    currentPage: data?.currentPage ?? pageNumber,
  };
}

/**
 * Narrows the groups to those of a brand when a scope is given; without one, the four brand
 * parameters are absent from the URL.
 */
export async function fetchCatalogGroups(
  scope: { ownerNetworkId: string; kind: BuyingKind; brand?: BrandScope | null; includeEmpty?: boolean },
  signal?: AbortSignal,
): Promise<CatalogGroup[]> {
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
  // Fills in `children` on the top level alone. That is enough for the tree builder, which reads a
  // root's descendants from one flat list.
  return listOf<CatalogGroup>(data).map((group) => ({ ...group, children: group.children ?? [] }));
}

export async function fetchCatalogBrands(signal?: AbortSignal): Promise<StoreBrands[]> {
  const { data } = await api.inv.get('items/catalog-brands', { signal });
  // `cards` may be missing, hence the empty list before the check. A reply that is not an array
  // yields no stores.
  return arrayOf<StoreBrands>(data).map((store) => ({ ...store, cards: validBrandCards(store.cards ?? []) }));
}
