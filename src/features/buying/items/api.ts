/*
 * Wraps the server calls for favorites, vehicles, pictures, features and descriptions of items.
 * The reading functions take the query's abort signal and bring the reply into a list through
 * `listOf` or `arrayOf`; errors are not caught here and reach the caller.
 */
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import type { Vehicle } from '../../orders/items/uses';
import { vehiclesFrom } from '../../orders/items/uses';
import type { ItemDescription, ItemFeature, ItemImage } from './records';

export async function fetchFavoriteIds(signal?: AbortSignal): Promise<string[]> {
  const { data } = await api.sal.get('favoriteList', { signal });
  // Entries without an id are dropped: `flatMap` flattens the empty array to nothing, so the
  // result holds plain non-empty strings.
  return listOf<{ marketSourceBaseItemId?: string | null }>(data).flatMap(
    ({ marketSourceBaseItemId }) => marketSourceBaseItemId || [],
  );
}

export async function addFavorite(marketSourceBaseItemId: string, ownerNetworkId: string): Promise<void> {
  // The id is encoded because it becomes part of the path. The undefined fills the place of the
  // body, so that `params` lands in the request options.
  await api.sal.post(`favoriteList/${encodeURIComponent(marketSourceBaseItemId)}`, undefined, {
    params: { ownerNetworkId },
  });
}

export async function removeFavorite(marketSourceBaseItemId: string): Promise<void> {
  await api.sal.delete(`favoriteList/${encodeURIComponent(marketSourceBaseItemId)}`);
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
  // An empty or missing `partNumber` is left out of the parameters altogether instead of being
  // sent as a blank value.
  const { data } = await api.prd.get('legacyItemImages', {
    params: { marketAbbreviation, oemPartNumber, ...(partNumber ? { partNumber } : {}) },
    signal,
  });
  return arrayOf(data);
}

export async function fetchItemFeatures(
  item: { baseItemId: string } | { marketSourceBaseItemId: string },
  signal?: AbortSignal,
): Promise<ItemFeature[]> {
  // A read in spite of the POST: the body names the record, either the base item or the seller's
  // own, by the one id it carries.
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
