/*
 * Holds the queries behind the item details and merges their replies. An item can have two
 * records, the base item and the seller's own, and `useItemInfo` asks for both side by side. The
 * seller's record wins for features and texts, and its pictures come first among equals. Missing
 * ids become empty strings, which keep the queries that need them switched off.
 */
import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS } from '@/core/queries';
import type { Vehicle } from '../../orders/items/uses';
import { vehicleOptions, vehiclesFrom } from '../../orders/items/uses';
import type { BuyingKind } from '../../orders/kinds';
import { quickSearch } from '../catalog/api';
import { QUICK_SEARCH_MIN } from '../catalog/records';
import { basketKeys } from '../keys';
import {
  fetchItemDescriptions,
  fetchItemFeatures,
  fetchItemImages,
  fetchLegacyImages,
  fetchVehicles,
} from './api';
import {
  BASE_ITEM_TABLE,
  type ItemDescription,
  type ItemFeature,
  type ItemImage,
  MSBI_TABLE,
} from './records';

export function useVehicleOptions(enabled = true) {
  return useQuery({
    queryKey: basketKeys.vehicles(),
    // The options are built inside the query function, so the cache holds finished options and not
    // the raw vehicles. They count as fresh for half an hour.
    queryFn: async ({ signal }) => vehicleOptions(await fetchVehicles(signal)),
    enabled,
    staleTime: 30 * MINUTE_MS,
  });
}

/**
 * Finds an item's vehicles by way of the quick search. It runs for goods with an id, a store and a
 * part number of at least `QUICK_SEARCH_MIN` characters after trimming.
 */
export function useItemVehicles(item: {
  kind: BuyingKind;
  ownerNetworkId: string | null | undefined;
  marketSourceBaseItemId: string | null | undefined;
  partNumber: string | null | undefined;
  enabled: boolean;
}) {
  const { kind } = item;
  const store = item.ownerNetworkId ?? '';
  const itemId = item.marketSourceBaseItemId ?? '';
  const searchString = (item.partNumber ?? '').trim();
  return useQuery({
    queryKey: basketKeys.itemVehicles(store, itemId),
    queryFn: async ({ signal }): Promise<Vehicle[]> => {
      const search = { kind, ownerNetworkId: store, searchString, pageNumber: 1 };
      const { list } = await quickSearch(search, signal);
      // The search goes by part number and may return other items too, so the match is made by id.
      // Only the first page is looked at; an item not on it goes to `vehiclesFrom` as undefined.
      return vehiclesFrom(list.find((found) => found.marketSourceBaseItemId === itemId)?.vehicles);
    },
    enabled:
      item.enabled && kind === 'goods' && !!itemId && !!store && searchString.length >= QUICK_SEARCH_MIN,
    staleTime: 30 * MINUTE_MS,
  });
}

export type ItemInfo = {
  images: string[];
  imagesLoading: boolean;
  features: { name: string; value: string }[];
  featuresLoading: boolean;
  /** HTML texts. */
  descriptions: { short: string | null; long: string | null; article: string | null };
  descriptionsLoading: boolean;
};

type ItemInfoInput = {
  baseItemId?: string | null;
  marketSourceBaseItemId?: string | null;
  marketAbbreviation?: string | null;
  oemPartNumber?: string | null;
  partNumber?: string | null;
};

/**
 * Covers come first, then the lower `sortOrder`, with a missing one counting as 0. The sort is
 * stable, so on a tie the seller's pictures stay ahead of the base ones: a base cover with order 5
 * still precedes a seller's picture with order 1. Spreading into a new array keeps the sort from
 * changing the cached lists.
 */
function imagePathsOf(own: readonly ItemImage[] = [], base: readonly ItemImage[] = []): string[] {
  return [...own, ...base]
    .sort((a, b) => Number(!!b.isCover) - Number(!!a.isCover) || (a.sortOrder ?? 0) - (b.sortOrder ?? 0))
    .map(({ filePath }) => filePath);
}

function featuresOf(base: readonly ItemFeature[] = [], own: readonly ItemFeature[] = []) {
  // A name set again keeps its first place in the map.
  const values = new Map<string, string>();
  // The seller's values come last and overwrite those of the base. Empty values are skipped, so a
  // blank in the seller's record can't erase a base value.
  for (const { featureName, value } of [...base, ...own]) if (value) values.set(featureName, value);
  return [...values].map(([name, value]) => ({ name, value }));
}

export function useItemInfo(item: ItemInfoInput): ItemInfo {
  const baseId = item.baseItemId ?? '';
  const ownId = item.marketSourceBaseItemId ?? '';
  const marketAbbreviation = item.marketAbbreviation ?? '';
  const oemPartNumber = item.oemPartNumber ?? '';
  const partNumber = item.partNumber ?? '';

  const baseImages = useQuery({
    queryKey: basketKeys.info('images-base', baseId),
    queryFn: ({ signal }) => fetchItemImages(baseId, BASE_ITEM_TABLE, signal),
    enabled: !!baseId,
  });
  const ownImages = useQuery({
    queryKey: basketKeys.info('images-msbi', ownId),
    queryFn: ({ signal }) => fetchItemImages(ownId, MSBI_TABLE, signal),
    enabled: !!ownId,
  });
  // A query that is switched off stays pending, so a missing id has to count as settled here;
  // otherwise an item with one id would wait forever. A failed query is no longer pending and
  // counts as settled as well.
  const areImagesSettled = (!baseId || !baseImages.isPending) && (!ownId || !ownImages.isPending);
  const images = imagePathsOf(ownImages.data, baseImages.data);
  // A last resort, asked for when both records are settled without a picture. It goes by market
  // and OEM number instead of an id, so both of these must be present.
  const legacyImages = useQuery({
    queryKey: basketKeys.info('images-legacy', [marketAbbreviation, oemPartNumber, partNumber].join('|')),
    queryFn: ({ signal }) => fetchLegacyImages({ marketAbbreviation, oemPartNumber, partNumber }, signal),
    enabled: areImagesSettled && !images.length && !!marketAbbreviation && !!oemPartNumber,
  });

  const baseFeatures = useQuery({
    queryKey: basketKeys.info('features-base', baseId),
    queryFn: ({ signal }) => fetchItemFeatures({ baseItemId: baseId }, signal),
    enabled: !!baseId,
  });
  const ownFeatures = useQuery({
    queryKey: basketKeys.info('features-msbi', ownId),
    queryFn: ({ signal }) => fetchItemFeatures({ marketSourceBaseItemId: ownId }, signal),
    enabled: !!ownId,
  });

  const baseTexts = useQuery({
    queryKey: basketKeys.info('desc-base', baseId),
    queryFn: ({ signal }) => fetchItemDescriptions(baseId, BASE_ITEM_TABLE, signal),
    enabled: !!baseId,
  });
  const ownTexts = useQuery({
    queryKey: basketKeys.info('desc-msbi', ownId),
    queryFn: ({ signal }) => fetchItemDescriptions(ownId, MSBI_TABLE, signal),
    enabled: !!ownId,
  });
  // Looks a text up in the seller's record first and then in the base one. `??` passes over a
  // missing entry and a null text alike, but an empty string from the seller is kept.
  const textOf = (name: ItemDescription['fieldName']) => {
    const isNamed = ({ fieldName }: ItemDescription) => fieldName === name;
    return ownTexts.data?.find(isNamed)?.desc ?? baseTexts.data?.find(isNamed)?.desc ?? null;
  };

  // The id is checked too, since a switched-off query would otherwise look as if it were loading.
  const isBaseFeatureLoading = !!baseId && baseFeatures.isPending;
  const isOwnFeatureLoading = !!ownId && ownFeatures.isPending;
  // `isLoading` suits the legacy pictures because it is false for a query that is switched off,
  // while `isPending` would stay true. With both ids given, features count as loading until one
  // reply is in, but descriptions until both are, so that a base text isn't shown and then swapped
  // for the seller's.
  return {
    images: images.length ? images : (legacyImages.data ?? []),
    imagesLoading: !areImagesSettled || legacyImages.isLoading,
    features: featuresOf(baseFeatures.data, ownFeatures.data),
    // The first features to arrive are shown while the others are on their way.
    featuresLoading:
      (isBaseFeatureLoading || isOwnFeatureLoading) &&
      (!baseId || isBaseFeatureLoading) &&
      (!ownId || isOwnFeatureLoading),
    descriptions: { short: textOf('ShortDesc'), long: textOf('LongDesc'), article: textOf('Article') },
    descriptionsLoading: (!!baseId && baseTexts.isPending) || (!!ownId && ownTexts.isPending),
  };
}
