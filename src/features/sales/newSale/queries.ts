import { useInfiniteQuery, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSafeRetry } from '@/core/lostAnswers';
import { invalidate, MINUTE_MS, nextPageOf } from '@/core/queries';
import { fetchOwnerSources } from '../../buying/baskets/api';
import { saleKeys } from '../keys';
import { useSaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { fetchPendingInvoices } from '../saleList/queries';
import {
  createBuyer,
  createInvoice,
  fetchBuyerWarehouses,
  fetchCities,
  fetchProvinces,
  fetchShopGrades,
  searchBuyers,
} from './api';
import type { CustomerKind, NewCustomerValues } from './records';
import { newSaleIn } from './rules';

type Id = string | null | undefined;

/** Starts with its first page whenever it is shown anew. */
export const useBuyerSearch = (legalType: number, text: string) =>
  useInfiniteQuery({
    queryKey: saleKeys.buyers(legalType, text),
    queryFn: ({ pageParam, signal }) => searchBuyers(legalType, text, pageParam, signal),
    staleTime: 0,
    gcTime: 0,
    initialPageParam: 1,
    getNextPageParam: nextPageOf,
  });

export const useProvinces = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.provinces,
    queryFn: ({ signal }) => fetchProvinces(signal),
    enabled,
    staleTime: 30 * MINUTE_MS,
  });

export const useCities = (provinceId: Id) =>
  useQuery({
    queryKey: saleKeys.cities(provinceId ?? ''),
    queryFn: ({ signal }) => fetchCities(provinceId ?? '', signal),
    enabled: !!provinceId,
  });

export const useShopGrades = (enabled: boolean) =>
  useQuery({
    queryKey: saleKeys.shopGrades,
    queryFn: ({ signal }) => fetchShopGrades(signal),
    enabled,
  });

export const useBuyerWarehouses = (buyerNetworkId: Id) =>
  useQuery({
    queryKey: saleKeys.buyerWarehouses(buyerNetworkId ?? ''),
    queryFn: ({ signal }) => fetchBuyerWarehouses(buyerNetworkId ?? '', signal),
    enabled: !!buyerNetworkId,
  });

/** Where the goods for a buyer may come from, besides the seller's stock. */
export const usePullSources = (buyerNetworkId: Id) =>
  useQuery({
    queryKey: saleKeys.pullSources(buyerNetworkId ?? ''),
    queryFn: ({ signal }) => fetchOwnerSources(buyerNetworkId ?? '', signal),
    enabled: !!buyerNetworkId,
  });

export function useCreateBuyer() {
  const client = useQueryClient();
  return useMutation({
    mutationFn: ({ kind, values }: { kind: CustomerKind; values: NewCustomerValues }) =>
      createBuyer(kind, values),
    // Not awaited: the order of the new customer must not wait for a list.
    onSuccess: () => void invalidate(client, [saleKeys.allBuyers]),
  });
}

export function useCreateInvoice() {
  const client = useQueryClient();
  const { kind } = useSaleKind();
  const create = useSafeRetry({
    write: createInvoice,
    before: () => {
      const lists = client.getQueriesData<ConfirmedOrderRow[]>({ queryKey: saleKeys.allPending });
      return new Set(lists.flatMap(([, rows]) => rows?.map(({ orderHeaderId }) => orderHeaderId) ?? []));
    },
    find: async (body, known) => newSaleIn(await fetchPendingInvoices(undefined, kind), body, known),
  });
  return useMutation({
    mutationFn: create,
    onSettled: () => void invalidate(client, [saleKeys.allPending]),
  });
}
