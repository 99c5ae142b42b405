import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { nextPageOf } from '@/core/queries';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { useWrite } from '@/core/writes/useWrite';
import { fetchOwnerSources } from '../../buying/baskets/api';
import { saleKeys } from '../keys';
import { searchBuyers } from './api';
import { correctCustomer } from './customerCorrection';
import { newSaleWrites } from './writes';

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

/** Nobody waits for the lists: the order of the new customer comes next. */
export const useCreateBuyer = () =>
  useWrite(newSaleWrites.addBuyer, { outdates: OUTDATED_BY.partner, waitsForScreens: false });

export const useCorrectCustomer = () =>
  useWrite(correctCustomer, { outdates: OUTDATED_BY.partner, waitsForScreens: false });

export const useCreateInvoice = () =>
  useWrite(newSaleWrites.addSale, {
    outdates: OUTDATED_BY.saleSum,
    waitsForScreens: false,
    shownIn: saleKeys.allPending,
  });
