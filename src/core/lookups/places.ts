import { useQuery } from '@tanstack/react-query';
import { arrayOf } from '../http/replies';
import { api } from '../http/services';
import { MINUTE_MS } from '../queries';
import { choicesOf } from './choices';

/** Places are the same for every business. */
const PLACES = ['lookups', 'places'] as const;
const RARELY_CHANGED = { staleTime: 30 * MINUTE_MS } as const;

export const useProvinces = (enabled = true) =>
  useQuery({
    queryKey: [...PLACES, 'provinces'],
    queryFn: async ({ signal }) => {
      const { data } = await api.public.get('provinceList', { signal });
      return choicesOf(arrayOf(data), ['provinceId', 'id'], ['provinceName', 'meaning', 'name']);
    },
    enabled,
    ...RARELY_CHANGED,
  });

/** The cities of a province; none before one is chosen. */
export const useCities = (provinceId: string | null | undefined) =>
  useQuery({
    queryKey: [...PLACES, 'cities', provinceId ?? ''],
    queryFn: async ({ signal }) => {
      const { data } = await api.public.get(`cityList/${encodeURIComponent(provinceId ?? '')}`, { signal });
      return choicesOf(arrayOf(data), ['cityId', 'id'], ['cityName', 'meaning', 'name']);
    },
    enabled: !!provinceId,
    ...RARELY_CHANGED,
  });
