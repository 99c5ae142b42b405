import { useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { OUTDATED_BY } from '@/core/outdated';
import { nextPageOf } from '@/core/queries';
import { useWrite } from '@/core/writes';
import { fetchOwnerSources } from '../../buying/baskets/api';
import { saleKeys } from '../keys';
import { useSaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { fetchPendingInvoices } from '../saleList/queries';
import { createBuyer, createInvoice, findCreatedBuyer, searchBuyers } from './api';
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

/** Where the goods for a buyer may come from, besides the seller's stock. */
export const usePullSources = (buyerNetworkId: Id) =>
  useQuery({
    queryKey: saleKeys.pullSources(buyerNetworkId ?? ''),
    queryFn: ({ signal }) => fetchOwnerSources(buyerNetworkId ?? '', signal),
    enabled: !!buyerNetworkId,
  });

type NewBuyer = { kind: CustomerKind; values: NewCustomerValues };

/** Nobody waits for the lists: the order of the new customer comes next. */
export const useCreateBuyer = () =>
  useWrite({
    write: ({ kind, values }: NewBuyer) => createBuyer(kind, values),
    find: ({ kind, values }) => findCreatedBuyer(kind, values),
    outdates: OUTDATED_BY.partner,
    waitsForScreens: false,
  });

export function useCreateInvoice() {
  const client = useQueryClient();
  const { kind } = useSaleKind();
  return useWrite({
    write: createInvoice,
    before: () => {
      const lists = client.getQueriesData<ConfirmedOrderRow[]>({ queryKey: saleKeys.allPending });
      return new Set(lists.flatMap(([, rows]) => rows?.map(({ orderHeaderId }) => orderHeaderId) ?? []));
    },
    find: async (body, known) => newSaleIn(await fetchPendingInvoices(undefined, kind), body, known),
    outdates: OUTDATED_BY.saleSum,
    waitsForScreens: false,
  });
}
