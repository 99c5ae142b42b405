/*
 * Reads the catalog through React Query: brands, gallery pages, quick search and the category
 * tree. The keys carry the shop id, so shops do not share cached answers, and they hold the inputs
 * of the request, so a change of input starts a read of its own. The paged reads begin at page 1
 * and let `nextPageOf` find the next. The tree joins two reads, the store's groups and those of a
 * chosen brand, into one state for the screen.
 */
import { useQuery } from '@tanstack/react-query';
import { uniqueRows } from '@/core/http/replies';
import { useShownFailure } from '@/core/lastingFailure';
import { MINUTE_MS, nextPageOf, usePages, useShopId } from '@/core/queries';
import type { BuyingKind } from '../../orders/kinds';
import { basketKeys } from '../keys';
import { fetchCatalogBrands, fetchCatalogGroups, quickSearch, searchGallery } from './api';
import { type BrandScope, type CategoryNode, catalogTreeOf } from './catalogTree';
import { type CatalogGroup, type GalleryItem, type GalleryQuery, QUICK_SEARCH_MIN } from './records';

/**
 * Constants, so that missing data is the same array on every render.
 */
const NO_GROUPS: CatalogGroup[] = [];
const NO_CATEGORIES: CategoryNode[] = [];

export function useCatalogBrands(enabled = true) {
  return useQuery({
    queryKey: basketKeys.catalogBrands(useShopId()),
    // Passing the signal on lets a read be cancelled when its result is no longer wanted.
    queryFn: ({ signal }) => fetchCatalogBrands(signal),
    enabled,
    staleTime: 5 * MINUTE_MS,
  });
}

/** What a store offers of which brands; undefined while that is not known. */
export const useStoreBrands = (storeId: string | null) =>
  useCatalogBrands().data?.find(({ ownerNetworkId }) => ownerNetworkId === storeId);

/**
 * The whole query is part of the key, so changing a filter or the sort begins again from the first
 * page.
 */
export function useGallery(query: GalleryQuery, enabled = true) {
  return usePages({
    queryKey: basketKeys.gallery(useShopId(), query),
    queryFn: ({ pageParam, signal }) => searchGallery(query, pageParam, signal),
    enabled,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });
}

/** The items that were read so far. */
export const galleryItemsOf = (data: ReturnType<typeof useGallery>['data']): GalleryItem[] =>
  uniqueRows(data?.pages.flatMap(({ list }) => list) ?? [], ({ itemId }) => itemId);

export function useQuickSearch(storeId: string, kind: BuyingKind, text: string) {
  // Trimmed before it enters the key and the length check: ' abc ' shares the answer of 'abc', and
  // ' ab ' counts 2 characters, too few for a read.
  const searchString = text.trim();
  return usePages({
    queryKey: basketKeys.quick(useShopId(), storeId, kind, searchString),
    queryFn: ({ pageParam, signal }) =>
      quickSearch({ kind, ownerNetworkId: storeId, searchString, pageNumber: pageParam }, signal),
    enabled: searchString.length >= QUICK_SEARCH_MIN,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });
}

type CatalogTree = {
  categories: CategoryNode[];
  isLoading: boolean;
  isError: boolean;
  refetch: () => void;
};

/**
 * Without a store nothing is read. With a brand, both reads must succeed at least once before the
 * tree can be trusted to show which categories the brand has.
 */
export function useCatalogTree(
  storeId: string | null | undefined,
  kind: BuyingKind,
  brand: BrandScope | null,
): CatalogTree {
  const shop = useShopId();
  const store = storeId ?? '';
  // Includes empty categories, so the tree stays whole whichever brand is chosen.
  const all = useQuery({
    queryKey: basketKeys.catalogGroups(shop, store, kind, null, true),
    queryFn: ({ signal }) => fetchCatalogGroups({ ownerNetworkId: store, kind, includeEmpty: true }, signal),
    enabled: !!store,
    staleTime: 10 * MINUTE_MS,
  });
  // Idle without a brand. The brand is part of the key, so going back to an earlier one can use
  // its cached groups.
  const ofBrand = useQuery({
    queryKey: basketKeys.catalogGroups(shop, store, kind, brand, false),
    queryFn: ({ signal }) => fetchCatalogGroups({ ownerNetworkId: store, kind, brand }, signal),
    enabled: !!store && !!brand,
    staleTime: 10 * MINUTE_MS,
  });

  // The screens say in place of the categories that they failed, but not why.
  useShownFailure(all.error, true, false);
  useShownFailure(ofBrand.error, !ofBrand.data, false);

  // Without the brand's groups every category would look empty.
  const isBrandMissing = !!brand && ofBrand.isError && !ofBrand.data;
  const groups = all.data ?? NO_GROUPS;
  // Null means that no brand is chosen; an empty list means that a brand is chosen and has no
  // groups so far.
  const brandGroups = brand ? (ofBrand.data ?? NO_GROUPS) : null;
  return {
    categories: isBrandMissing ? NO_CATEGORIES : catalogTreeOf(groups, brandGroups, kind),
    isLoading: all.isLoading || (!!brand && ofBrand.isLoading),
    isError: all.isError || isBrandMissing,
    // Repeats what failed: one read or both. When neither failed, the store's groups are read
    // again and the brand's are left alone.
    refetch: () => {
      if (all.isError || !isBrandMissing) all.refetch();
      if (isBrandMissing) ofBrand.refetch();
    },
  };
}
