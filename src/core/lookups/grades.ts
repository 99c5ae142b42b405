import { useQuery } from '@tanstack/react-query';
import { listOf } from '../http/replies';
import { api } from '../http/services';
import { MINUTE_MS, useShopId } from '../queries';
import { choicesOf } from './choices';

/** The grades that a seller gives to customers. */
export const useShopGrades = (enabled = true) =>
  useQuery({
    queryKey: ['lookups', 'grades', useShopId()],
    queryFn: async ({ signal }) => {
      const { data } = await api.root.get('shopGrade/list', { signal });
      return choicesOf(listOf(data), ['shopGradeId'], ['shopGrade', 'shopGradeName', 'name']);
    },
    enabled,
    staleTime: 5 * MINUTE_MS,
  });
