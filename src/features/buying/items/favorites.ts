/*
 * Reads the shop's favorites as a set and switches single items on or off; a write outdates the
 * same query key that `useFavorites` reads.
 */
import { useQuery } from '@tanstack/react-query';
import { useShopId } from '@/core/queries';
import { setting } from '@/core/writes/kinds';
import { useWrite } from '@/core/writes/useWrite';
import { basketKeys } from '../keys';
import { addFavorite, fetchFavoriteIds, removeFavorite } from './api';

/**
 * Defined once outside the hook, so that the query can reuse the selected set between renders
 * instead of building a new one.
 */
const asSet = (ids: string[]): ReadonlySet<string> => new Set(ids);

export function useFavorites() {
  return useQuery({
    queryKey: basketKeys.favorites(useShopId()),
    queryFn: ({ signal }) => fetchFavoriteIds(signal),
    select: asSet,
  });
}

type FavoriteChange = { marketSourceBaseItemId: string; ownerNetworkId: string; on: boolean };

export const toggleFavorite = setting<FavoriteChange, void>({
  send: ({ marketSourceBaseItemId: id, ownerNetworkId, on }) =>
    on ? addFavorite(id, ownerNetworkId) : removeFavorite(id),
  // Fetches the list afresh and compares it with the wanted state, so an absent item counts as
  // held when `on` is false.
  isHeld: async ({ marketSourceBaseItemId: id, on }) => (await fetchFavoriteIds()).includes(id) === on,
});

export const useToggleFavorite = () =>
  useWrite(toggleFavorite, { outdates: [basketKeys.favorites(useShopId())] });
