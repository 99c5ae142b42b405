import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '../queries';
import { listOf } from '../replies';
import { api } from '../services';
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
