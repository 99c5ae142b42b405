/*
 * Reads the signed-in user's messages, derives the filters, counts and order from them, and marks
 * messages as seen. The list lives in the query cache under a key that holds the shop, so each
 * business has its own. Marking one message changes that cached list first and sends the request
 * after; the list is fetched again once no mark of the same hook is still under way. Marking all
 * changes nothing ahead of the reply and just outdates the list.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { useSession } from '@/core/session/SessionProvider';
import { setting } from '@/core/writes/kinds';
import { useWrite } from '@/core/writes/useWrite';

export type UserMessage = {
  userMessageId: string;
  title?: string | null;
  message?: string | null;
  sendDateTime: string;
  isSeen?: boolean | null;
  isImportant?: boolean | null;
};

export type MessageFilter = 'all' | 'unread' | 'read' | 'important';
export type MessageCounts = Record<MessageFilter, number>;

export const notificationKeys = {
  all: ['notifications'],
  list: (shopId: string | undefined) => ['notifications', 'list', shopId],
} as const;

/**
 * Younger than this, the list is not fetched again merely because another screen starts to use it;
 * the poll below runs regardless.
 */
const FRESH_MS = 30_000;
const POLL_MS = 60_000;

export async function fetchMessages(signal?: AbortSignal): Promise<UserMessage[]> {
  // The signal lets a cancelled query abort its request.
  const { data } = await api.user.get<unknown>('message/list', { signal });
  return listOf(data);
}

export async function markMessageSeen(userMessageId: string): Promise<void> {
  // Encoded so that an id with a slash stays one path segment: a/1 becomes a%2F1.
  await api.user.put(`message/seen/${encodeURIComponent(userMessageId)}`);
}

export async function markAllMessagesSeen(): Promise<void> {
  await api.user.put('message/seenAll');
}

/**
 * Unread and read split the list without overlap: a null or absent isSeen is unread. Important
 * asks for true itself, so other truthy values do not pass.
 */
const FILTERS: Record<MessageFilter, (message: UserMessage) => boolean> = {
  all: () => true,
  unread: ({ isSeen }) => !isSeen,
  read: ({ isSeen }) => !!isSeen,
  important: ({ isImportant }) => isImportant === true,
};

export const filterMessages = (messages: readonly UserMessage[], filter: MessageFilter): UserMessage[] =>
  messages.filter(FILTERS[filter]);

export const countUnread = (messages: readonly UserMessage[]): number =>
  filterMessages(messages, 'unread').length;

export const messageCounts = (messages: readonly UserMessage[]): MessageCounts => ({
  all: messages.length,
  unread: countUnread(messages),
  read: filterMessages(messages, 'read').length,
  important: filterMessages(messages, 'important').length,
});

/** The server's date texts share one layout, so they sort as they stand. */
export function sortNewestFirst(messages: readonly UserMessage[]): UserMessage[] {
  const at = ({ sendDateTime }: UserMessage) => sendDateTime ?? '';
  // Sorts a copy, since sort works in place and the list may be the cached one. Messages without a
  // date compare as '' and come last.
  return [...messages].sort((a, b) => (at(a) === at(b) ? 0 : at(a) < at(b) ? 1 : -1));
}

function useListKey() {
  const { profile } = useSession();
  return notificationKeys.list(profile?.shopId);
}

export function useMessages() {
  const { status } = useSession();
  return useQuery({
    queryKey: useListKey(),
    queryFn: ({ signal }) => fetchMessages(signal),
    enabled: status === 'signedIn',
    staleTime: FRESH_MS,
    refetchInterval: POLL_MS,
    retry: false,
  });
}

/** Only the user marks their own messages, and may do it any number of times. */
export const messageWrites = {
  see: setting<string, unknown>({
    send: markMessageSeen,
    // Asks the server anew instead of the cache, which already shows the mark before it is sent. A
    // message absent from the list counts as not held.
    isHeld: async (id) =>
      (await fetchMessages()).some(({ userMessageId, isSeen }) => userMessageId === id && isSeen),
  }),
  seeAll: setting<void, unknown>({
    send: markAllMessagesSeen,
    // An empty list counts as held.
    isHeld: async () => countUnread(await fetchMessages()) === 0,
  }),
};

/** Marks at once and tells the server after; a refusal takes the mark off that one message again. */
export function useMarkMessageSeen() {
  const queryClient = useQueryClient();
  const listKey = useListKey();
  // Counts the marks of this hook that have not ended. A ref, so that overlapping calls share the
  // current number and no render is caused.
  const onTheirWay = useRef(0);

  async function see(userMessageId: string) {
    // Touches one message in whatever the cache holds at that moment. Putting back a copy of the
    // whole list would also undo marks made in between. Without a cached list nothing is written.
    const setSeen = (isSeen: boolean) =>
      queryClient.setQueryData<UserMessage[]>(listKey, (messages) =>
        messages?.map((message) =>
          message.userMessageId === userMessageId ? { ...message, isSeen } : message,
        ),
      );
    onTheirWay.current += 1;
    try {
      // A reply that was asked for before the change must not undo it.
      await queryClient.cancelQueries({ queryKey: listKey });
      setSeen(true);
      await messageWrites.see(userMessageId);
    } catch (error) {
      setSeen(false);
      throw error;
    } finally {
      // Counts down after a failure too; otherwise the list would not be outdated again while this
      // hook lives.
      onTheirWay.current -= 1;
    }
  }

  return useWrite(see, {
    // While others are on their way, the server's list would show them as unseen once more.
    outdates: async () => {
      // With two marks under way, the first to end finds 1 and skips this; the second finds 0 and
      // has the list fetched.
      if (!onTheirWay.current) await queryClient.invalidateQueries({ queryKey: listKey });
    },
  });
}

export const useMarkAllMessagesSeen = () => useWrite(messageWrites.seeAll, { outdates: [useListKey()] });
