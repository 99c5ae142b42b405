import {
  type InfiniteData,
  type QueryClient,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { MINUTE_MS, refreshWhileShort, type ShopId, useRefetchFromTop, useShopId } from '@/core/queries';
import type { UploadFile } from '@/core/upload';
import { arrivedIf, useWrite } from '@/core/writes';
import { isLost, markShown } from '@/core/writes/failures';
import {
  approveSupportTicket,
  changeSupportTicketStatus,
  createSupportTicket,
  deleteSupportDraft,
  fetchSupportCategories,
  fetchSupportConstants,
  fetchSupportConversation,
  fetchSupportHistory,
  fetchSupportScope,
  fetchSupportSystems,
  fetchSupportTicket,
  fetchSupportTickets,
  holdsPhotos,
  isTicketGone,
  rejectSupportTicket,
  replyToSupportTicket,
  submitSupportDraft,
  uploadSupportAttachments,
} from './api';
import { saysText } from './editorDocument';
import { supportKeys } from './keys';
import { EMPTY_FILTERS, PAGE_SIZE, type TicketFilters } from './list/request';
import type { NewTicketForm } from './newTicket/form';
import type { CreatedTicket, SupportTicket, TicketConversation, TicketListPage } from './records';
import { isDraft } from './rules';
import { SUPPORT_APPROVAL_ID, SUPPORT_CONSTANT_DOMAINS } from './states';

const HALF_AN_HOUR = 30 * MINUTE_MS;

export const useSupportScope = () =>
  useQuery({
    queryKey: supportKeys.scope(useShopId()),
    queryFn: ({ signal }) => fetchSupportScope(signal),
    staleTime: Infinity,
  });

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

export const useSupportCategories = (systemId: string) =>
  useQuery({
    queryKey: supportKeys.categories(useShopId(), systemId),
    queryFn: ({ signal }) => fetchSupportCategories(systemId, signal),
    enabled: !!systemId,
    staleTime: HALF_AN_HOUR,
  });

export function useSupportTickets(filters: TicketFilters, search: string, enabled = true) {
  const queryKey = supportKeys.tickets(useShopId(), filters, search);
  return useRefetchFromTop(
    queryKey,
    useInfiniteQuery({
      queryKey,
      queryFn: ({ pageParam, signal }) => fetchSupportTickets(filters, search, pageParam, signal),
      initialPageParam: 0,
      getNextPageParam: nextStartRowOf,
      enabled,
      ...refreshWhileShort,
    }),
  );
}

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

export const useSupportHistory = (ticketId: string) =>
  useQuery({
    queryKey: supportKeys.history(useShopId(), ticketId),
    queryFn: ({ signal }) => fetchSupportHistory(ticketId, signal),
    enabled: !!ticketId,
  });

type NewTicket = { form: NewTicketForm; photos: readonly UploadFile[] };

export type TicketCreation = {
  ticket: CreatedTicket;
  /** The ticket is there, without its photos. */
  photosFailed: boolean;
};

async function withPhotos(ticket: CreatedTicket, photos: readonly UploadFile[]): Promise<TicketCreation> {
  try {
    await uploadSupportAttachments(ticket.ticketId, photos);
    return { ticket, photosFailed: false };
  } catch (error) {
    // The ticket itself tells it, and has the photos ready for another try.
    markShown(error);
    return { ticket, photosFailed: true };
  }
}

/** The newest tickets that are known; undefined while none were read. */
function knownTickets(client: QueryClient, shop: ShopId): ReadonlySet<string> | undefined {
  const key = supportKeys.tickets(shop, EMPTY_FILTERS, '');
  const pages = client.getQueryData<InfiniteData<TicketListPage>>(key)?.pages;
  return pages && new Set(pages.flatMap(({ rows }) => rows.map(({ ticketId }) => ticketId)));
}

/** What a creation without an answer has left behind. */
async function findCreated(form: NewTicketForm, known: ReadonlySet<string> = new Set()) {
  const { rows } = await fetchSupportTickets(EMPTY_FILTERS, '', 0);
  const alike = rows.filter(
    ({ ticketId, title, systemId }) =>
      !known.has(ticketId) && title === form.title.trim() && systemId === form.systemId,
  );
  for (const { ticketId } of alike) {
    const ticket = await fetchSupportTicket(ticketId);
    if (ticket && saysText(ticket, form.body)) return ticket;
  }
  return undefined;
}

export function useCreateSupportTicket() {
  const client = useQueryClient();
  const shop = useShopId();
  // Without them nobody could tell a ticket that has arrived from an earlier one like it.
  useSupportTickets(EMPTY_FILTERS, '');
  return useWrite<NewTicket, TicketCreation, ReadonlySet<string> | undefined>({
    write: async ({ form, photos }) => withPhotos(await createSupportTicket(form), photos),
    before: () => knownTickets(client, shop),
    find: async ({ form, photos }, known) => {
      const ticket = await findCreated(form, known);
      return ticket && withPhotos(ticket, photos);
    },
    outdates: [supportKeys.all(shop)],
  });
}

type Reply = { text: string; photos: readonly UploadFile[] };

export function useReplySupportTicket(ticketId: string) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite<Reply, true, TicketConversation | undefined>({
    write: async ({ text, photos }) => {
      await replyToSupportTicket(ticketId, text, photos);
      return true;
    },
    before: () => client.getQueryData(supportKeys.conversation(shop, ticketId)),
    find: async ({ text, photos }, before) => {
      if (!before) return undefined;
      const known = new Set(before.messages.map(({ ticketMessageId }) => ticketMessageId));
      const { messages } = await fetchSupportConversation(ticketId);
      const hasArrived = messages.some(
        (message) =>
          !message.isFromSupport &&
          !known.has(message.ticketMessageId) &&
          saysText(message, text) &&
          holdsPhotos(message.attachments, photos),
      );
      return hasArrived || undefined;
    },
    outdates: [supportKeys.all(shop)],
  });
}

/** A change of the ticket's state: one whose answer was lost has arrived once the ticket shows it. */
function useTicketChange<Input>(
  ticketId: string,
  write: (input: Input) => ReturnType<typeof approveSupportTicket>,
  isDone: (ticket: SupportTicket, input: Input) => boolean,
) {
  const shop = useShopId();
  return useWrite({
    write,
    find: async (input) => {
      const ticket = await fetchSupportTicket(ticketId);
      return arrivedIf(!!ticket && isDone(ticket, input));
    },
    outdates: [supportKeys.all(shop)],
  });
}

export const useApproveSupportTicket = (ticketId: string) =>
  useTicketChange<void>(
    ticketId,
    () => approveSupportTicket(ticketId),
    ({ approvalStateId }) => approvalStateId === SUPPORT_APPROVAL_ID.approved,
  );

export const useRejectSupportTicket = (ticketId: string) =>
  useTicketChange<string>(
    ticketId,
    (reason) => rejectSupportTicket(ticketId, reason),
    ({ approvalStateId }) => approvalStateId === SUPPORT_APPROVAL_ID.rejected,
  );

export const useSubmitSupportDraft = (ticketId: string) =>
  useTicketChange<void>(
    ticketId,
    () => submitSupportDraft(ticketId),
    (ticket) => !isDraft(ticket),
  );

export const useChangeSupportTicketStatus = (ticketId: string) =>
  useTicketChange<{ statusId: string; note: string }>(
    ticketId,
    ({ statusId, note }) => changeSupportTicketStatus(ticketId, statusId, note),
    (ticket, { statusId }) => ticket.statusId === statusId,
  );

export function useDeleteSupportDraft(ticketId: string) {
  const client = useQueryClient();
  const shop = useShopId();
  return useWrite<void, unknown>({
    write: () =>
      deleteSupportDraft(ticketId).catch((error) => {
        // A refused draft is another one by now.
        if (!isLost(error)) void client.invalidateQueries({ queryKey: supportKeys.ticket(shop, ticketId) });
        throw error;
      }),
    find: async () => (await isTicketGone(ticketId)) || undefined,
    // The service no longer knows the ticket itself.
    outdates: () =>
      client.invalidateQueries({
        queryKey: supportKeys.all(shop),
        predicate: ({ queryKey }) => !queryKey.includes(ticketId),
      }),
  });
}
