/*
 * Keeps the state of a gallery search and turns it into a query, whose answer feeds back into the
 * state. Kind, sort and filter make the query together with the categories seen so far; the first
 * page then brings facets, which are remembered for the filter and for later queries. Two pieces
 * of state are set during render, and both are guarded so that they settle. The store and the
 * search text belong to the caller.
 */
import { useState } from 'react';
import { type FacetCategory, usesIndex } from '../../../orders/items/uses';
import type { BuyingKind } from '../../../orders/kinds';
import { useGallery, useStoreBrands } from '../queries';
import type { GalleryFacets, GallerySort } from '../records';
import { type BrandChoice, brandChoicesOf } from '../rules';
import type { GalleryFilterChoice } from './GalleryFilterSheet';
import { brandFilterOf, type GalleryFilter, galleryQueryOf, NO_FILTER } from './galleryFilter';

/** The facets of the last first page, and the categories of the store from its first one. */
type Seen = { facets: GalleryFacets | null; categories: FacetCategory[] };
const NOTHING_SEEN: Seen = { facets: null, categories: [] };

type GallerySearchStart = {
  storeId: string | null;
  searchText: string;
  initialKind: BuyingKind;
  /** Chosen as soon as the brands of the store are known. */
  initialBrandKey: string | undefined;
};

/** What the gallery of a store is asked for, and what it answers. */
export function useGallerySearch(start: GallerySearchStart) {
  const { storeId, searchText } = start;
  // An empty key counts as no key, like undefined.
  const [pendingBrand, setPendingBrand] = useState(start.initialBrandKey || null);
  const [kind, setKind] = useState(start.initialKind);
  const [sort, setSort] = useState<GallerySort>('popular');
  const [filter, setFilter] = useState<GalleryFilter>(NO_FILTER);
  const [seen, setSeen] = useState(NOTHING_SEEN);

  const offer = useStoreBrands(storeId);
  const brands = offer ? brandChoicesOf(offer) : [];
  // Replaces the brand's three fields and keeps categories, attributes and vehicles.
  const chooseBrand = (brand: BrandChoice | undefined) => setFilter({ ...filter, ...brandFilterOf(brand) });
  // Runs once, when the brands first arrive. The pending key is cleared even if no brand has it;
  // otherwise setting state during render would repeat without end, and a later choice of the
  // buyer would be overwritten.
  if (pendingBrand && brands.length) {
    const brand = brands.find(({ key }) => key === pendingBrand);
    setPendingBrand(null);
    if (brand) chooseBrand(brand);
  }

  const { categories } = seen;
  const query = galleryQueryOf({
    kind,
    ownerNetworkId: storeId ?? '',
    searchText,
    sort,
    filter,
    categories,
  });
  const gallery = useGallery(query, !!storeId);
  const facets = gallery.data?.pages[0]?.facets;
  // Compared by identity: after the update the same object is found and the render settles. Facets
  // missing during a new read leave the old ones on show.
  if (facets && facets !== seen.facets) {
    // The first list of categories that is not empty stays until `startAnew`, whatever later
    // answers bring.
    setSeen({ facets, categories: categories.length ? categories : facets.categories });
  }

  return {
    offer,
    brands,
    kind,
    sort,
    setSort,
    filter,
    chooseBrand,
    applyFilter: (choice: GalleryFilterChoice) => {
      // A choice without a kind keeps the current one. The new kind is needed at once below,
      // before the state has changed.
      const nextKind = choice.kind ?? kind;
      // Starting from `NO_FILTER` drops `galleryOthersOnly` and `marketSourceIds`, so a brand set
      // through them ends here. Services take no vehicles.
      setFilter({
        ...NO_FILTER,
        groupIds: choice.groups,
        sourceIds: choice.sources,
        attributes: choice.attributes,
        vehicles: nextKind === 'service' ? [] : choice.vehicles,
      });
      setKind(nextKind);
    },
    /** For another store, which has brands and categories of its own. */
    startAnew: () => {
      // The vehicles go along to the next store, as do kind and sort, which are not touched.
      setFilter({ ...NO_FILTER, vehicles: filter.vehicles });
      setSeen(NOTHING_SEEN);
    },
    facets: seen.facets,
    categories,
    uses: usesIndex(categories),
    gallery,
    question: JSON.stringify(query),
  };
}

export type GallerySearch = ReturnType<typeof useGallerySearch>;
