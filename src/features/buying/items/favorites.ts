import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { invalidate, useShopId } from '@/core/queries';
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

export function useToggleFavorite() {
  const client = useQueryClient();
  const shop = useShopId();
  return useMutation({
    mutationFn: (input: { marketSourceBaseItemId: string; ownerNetworkId: string; on: boolean }) =>
      input.on
        ? addFavorite(input.marketSourceBaseItemId, input.ownerNetworkId)
        : removeFavorite(input.marketSourceBaseItemId),
    onSuccess: () => invalidate(client, [basketKeys.favorites(shop)]),
  });
}
