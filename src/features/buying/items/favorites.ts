import { useQuery } from '@tanstack/react-query';
import { writeOnce } from '@/core/lostAnswers';
import { useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes';
import { basketKeys } from '../keys';
import { addFavorite, fetchFavoriteIds, removeFavorite } from './api';

const asSet = (ids: string[]): ReadonlySet<string> => new Set(ids);

export function useFavorites() {
  return useQuery({
    queryKey: basketKeys.favorites(useShopId()),
    queryFn: ({ signal }) => fetchFavoriteIds(signal),
    select: asSet,
  });
}

type FavoriteChange = { marketSourceBaseItemId: string; ownerNetworkId: string; on: boolean };

export const useToggleFavorite = () =>
  useWrite({
    write: ({ marketSourceBaseItemId: id, ownerNetworkId, on }: FavoriteChange) =>
      writeOnce(
        on ? addFavorite(id, ownerNetworkId) : removeFavorite(id),
        async () => (await fetchFavoriteIds()).includes(id) === on,
      ),
    outdates: [basketKeys.favorites(useShopId())],
  });
