/*
 * Turns what the buyer has filtered by into the query for the gallery, and translates between a
 * brand of the strip and the part of the filter that it sets. A brand goes into the filter through
 * `brandFilterOf` and is found again with `brandKeyOf`, so the two must agree on which fields make
 * up a brand. The functions are pure and leave the filter they are given as it is.
 */
import type { FacetCategory } from '../../../orders/items/uses';
import type { BuyingKind } from '../../../orders/kinds';
import type { GalleryQuery, GallerySort } from '../records';
import { type BrandChoice, topMostCategories } from '../rules';

export type GalleryFilter = {
  /** Ids of categories. */
  groupIds: string[];
  sourceIds: string[];
  /** Ids of attribute values. */
  attributes: string[];
  galleryOthersOnly: boolean;
  marketSourceIds: string[];
  /** Values of vehicle options, each the ids of its categories joined by commas. */
  vehicles: string[];
};

/**
 * Serves as the base that other filters are spread from. Its arrays are shared by those copies, so
 * replace an array instead of changing it in place.
 */
export const NO_FILTER: GalleryFilter = {
  groupIds: [],
  sourceIds: [],
  attributes: [],
  galleryOthersOnly: false,
  marketSourceIds: [],
  vehicles: [],
};

type BrandScopeFilter = Pick<GalleryFilter, 'sourceIds' | 'galleryOthersOnly' | 'marketSourceIds'>;

/** The part of the filter that a brand of the strip sets; no brand empties it. */
export function brandFilterOf(choice: BrandChoice | undefined): BrandScopeFilter {
  const { sourceIds, galleryOthersOnly, marketSourceIds } = choice ?? NO_FILTER;
  return { sourceIds, galleryOthersOnly, marketSourceIds };
}

/**
 * Ignores order. Lengths and membership are all it compares, so it expects lists without repeated
 * ids.
 */
const areSame = (some: readonly string[], others: readonly string[]) =>
  some.length === others.length && some.every((id) => others.includes(id));

/** The brand of the strip that the filter stands for; null when it is none of them. */
export function brandKeyOf(filter: BrandScopeFilter, choices: readonly BrandChoice[]): string | null {
  // The first field that is set decides: market sources, then the others, then plain sources. The
  // remaining fields are not compared in the first two cases.
  const choice = choices.find((candidate) => {
    if (filter.marketSourceIds.length) return areSame(candidate.marketSourceIds, filter.marketSourceIds);
    if (filter.galleryOthersOnly) return candidate.galleryOthersOnly;
    // A market source brand can have no `sourceIds`, so without these two conditions a filter with
    // none would match it.
    return (
      !candidate.galleryOthersOnly &&
      candidate.marketSourceIds.length === 0 &&
      areSame(candidate.sourceIds, filter.sourceIds)
    );
  });
  return choice?.key ?? null;
}

/**
 * Market sources add 1 together, however many ids they hold; the other lists add their lengths.
 */
export const filterCountOf = (filter: GalleryFilter) =>
  filter.groupIds.length +
  filter.vehicles.length +
  filter.sourceIds.length +
  filter.attributes.length +
  Number(filter.galleryOthersOnly) +
  Number(filter.marketSourceIds.length > 0);

type GallerySearch = {
  kind: BuyingKind;
  ownerNetworkId: string;
  searchText: string;
  sort: GallerySort;
  filter: GalleryFilter;
  categories: readonly FacetCategory[];
};

/**
 * A chosen category reaches the query when it is found in `categories`. While that list is empty,
 * `groupIds` holds the categories of the vehicles alone.
 */
export function galleryQueryOf(search: GallerySearch): GalleryQuery {
  const { kind, ownerNetworkId, searchText, sort, filter, categories } = search;
  const { groupIds, vehicles, sourceIds, attributes, galleryOthersOnly, marketSourceIds } = filter;
  // One option can stand for several categories: 'v1,v2' gives two ids. Splitting an empty value
  // gives one empty string, which the filter drops.
  const vehicleGroups = vehicles.flatMap((value) => value.split(',')).filter(Boolean);
  return {
    kind,
    ownerNetworkId,
    warehouseId: null,
    searchText,
    sort,
    groupIds: [...new Set([...topMostCategories(categories, new Set(groupIds)), ...vehicleGroups])],
    sourceIds,
    attributes,
    sellerItemsOnly: marketSourceIds.length === 0,
    galleryOthersOnly,
    marketSourceIds,
  };
}
