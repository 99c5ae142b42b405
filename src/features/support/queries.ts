/*
 * Connects the support screens to the service through the query cache. Apart from the constants,
 * each read puts the current shop's id into its key, so two shops do not share an answer, and each
 * passes on the abort signal of its query. The writes come from ticketWrites and name everything
 * cached under the shop's support key as outdated, since one write can change the list, the
 * ticket, its conversation and its history together. Deleting a draft is the exception: afterwards
 * the queries of that ticket are left alone.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { MINUTE_MS, usePages, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { Write } from '@/core/writes/write';
import {
  fetchSupportCategories,
  fetchSupportConstants,
  fetchSupportConversation,
  fetchSupportHistory,
  fetchSupportScope,
  fetchSupportSystems,
  fetchSupportTicket,
  fetchSupportTickets,
} from './api';
import { supportKeys } from './keys';
import { EMPTY_FILTERS, PAGE_SIZE, type TicketFilters } from './list/request';
import type { TicketListPage } from './records';
import { SUPPORT_CONSTANT_DOMAINS } from './states';
import { ticketWrites } from './writes';

const HALF_AN_HOUR = 30 * MINUTE_MS;

/**
 * With an infinite stale time the scope does not go stale by age; it takes an invalidation to have
 * it read again.
 */
export const useSupportScope = () =>
  useQuery({
    queryKey: supportKeys.scope(useShopId()),
    queryFn: ({ signal }) => fetchSupportScope(signal),
    staleTime: Infinity,
  });

/**
 * The key holds the domain but no shop, so all shops share one cached list of titles for half an
 * hour.
 */
export function useSupportConstants(name: keyof typeof SUPPORT_CONSTANT_DOMAINS) {
  const domain = SUPPORT_CONSTANT_DOMAINS[name];
  return useQuery({
    queryKey: supportKeys.constants(domain),
    queryFn: ({ signal }) => fetchSupportConstants(domain, signal),
    staleTime: HALF_AN_HOUR,
  });
}

export const useSupportSystems = () =>
  useQuery({
    queryKey: supportKeys.systems(useShopId()),
    queryFn: ({ signal }) => fetchSupportSystems(signal),
    staleTime: HALF_AN_HOUR,
  });

/**
 * An empty systemId sends no request, so a form can call this before a system is chosen.
 */
export const useSupportCategories = (systemId: string) =>
  useQuery({
    queryKey: supportKeys.categories(useShopId(), systemId),
    queryFn: ({ signal }) => fetchSupportCategories(systemId, signal),
    enabled: !!systemId,
    staleTime: HALF_AN_HOUR,
  });

export const useSupportTickets = (filters: TicketFilters, search: string, enabled = true) =>
  usePages({
    queryKey: supportKeys.tickets(useShopId(), filters, search),
    queryFn: ({ pageParam, signal }) => fetchSupportTickets(filters, search, pageParam, signal),
    initialPageParam: 0,
    getNextPageParam: nextStartRowOf,
    enabled,
  });

/**
 * The next start row is the number of rows loaded so far; undefined ends the paging. With pages of
 * 20 and a total of 45 it gives 20, then 40, then undefined, because the third page holds 5 rows.
 * The comparison with the total matters when the last page is full: at 40 of 40 no empty page is
 * asked for.
 */
export function nextStartRowOf(lastPage: TicketListPage, pages: readonly TicketListPage[]) {
  const loaded = pages.reduce((count, { rows }) => count + rows.length, 0);
  return lastPage.rows.length === PAGE_SIZE && loaded < lastPage.totalCount ? loaded : undefined;
}

export const useSupportTicket = (ticketId: string) =>
  useQuery({
    queryKey: supportKeys.ticket(useShopId(), ticketId),
    queryFn: ({ signal }) => fetchSupportTicket(ticketId, signal),
    enabled: !!ticketId,
  });

export const useSupportConversation = (ticketId: string) =>
  useQuery({
    queryKey: supportKeys.conversation(useShopId(), ticketId),
    queryFn: ({ signal }) => fetchSupportConversation(ticketId, signal),
    enabled: !!ticketId,
  });

/** Asks whether the last reading of the conversation has failed. */
export function useIsConversationOld(ticketId: string) {
  const client = useQueryClient();
  const queryKey = supportKeys.conversation(useShopId(), ticketId);
  // The state is read when the returned function is called, not when the component renders, so a
  // caller can ask right after a refetch. A failed refetch counts even if older messages are still
  // cached; a conversation that was never read gives false.
  return () => client.getQueryState(queryKey)?.status === 'error';
}

export const useSupportHistory = (ticketId: string) =>
  useQuery({
    queryKey: supportKeys.history(useShopId(), ticketId),
    queryFn: ({ signal }) => fetchSupportHistory(ticketId, signal),
    enabled: !!ticketId,
  });

/**
 * shownIn is the key that useSupportTickets builds for the list without filters and search, so the
 * two must be changed together.
 */
export function useCreateSupportTicket() {
  const shop = useShopId();
  return useWrite(ticketWrites.create, {
    outdates: [supportKeys.all(shop)],
    shownIn: supportKeys.tickets(shop, EMPTY_FILTERS, ''),
  });
}

const useTicketWrite = <Input, Result>(write: Write<Input, Result>) =>
  useWrite(write, { outdates: [supportKeys.all(useShopId())] });

export const useReplySupportTicket = () => useTicketWrite(ticketWrites.reply);
export const useApproveSupportTicket = () => useTicketWrite(ticketWrites.approve);
export const useRejectSupportTicket = () => useTicketWrite(ticketWrites.reject);
export const useSubmitSupportDraft = () => useTicketWrite(ticketWrites.submit);
export const useChangeSupportTicketStatus = () => useTicketWrite(ticketWrites.changeStatus);

export function useDeleteSupportDraft(ticketId: string) {
  const client = useQueryClient();
  const shop = useShopId();
  // A ref, because the predicate below must see the change at once, without a render in between.
  const isDeleted = useRef(false);
  const write: typeof ticketWrites.deleteDraft = async (draft, form) => {
    const result = await ticketWrites.deleteDraft(draft, form);
    // Reached only when the deletion succeeded. If it throws, the flag stays false and the ticket
    // is invalidated along with the rest.
    isDeleted.current = true;
    return result;
  };
  return useWrite(write, {
    // The service no longer knows a deleted ticket itself.
    outdates: () =>
      client.invalidateQueries({
        queryKey: supportKeys.all(shop),
        // includes compares whole elements of the key, so this spares the ticket, conversation and
        // history of the deleted draft, while the lists are still read again.
        predicate: ({ queryKey }) => !(isDeleted.current && queryKey.includes(ticketId)),
      }),
  });
}
