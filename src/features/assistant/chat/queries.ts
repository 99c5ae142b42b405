/*
 * Wraps the assistant's reads in React Query hooks: what the account may use, the welcome
 * dashboard and the conversation to open with. The cache keys carry the shop, and the boot key
 * also the user and a conversation number, so a change of any of them leads to another entry. The
 * welcome is read quickly first, then its slow sections one by one, and both are merged for the
 * screen. A boot goes from the stored session id through the history to messages and cards, then
 * takes in the requests that were decided before.
 */
import { useQueries, useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { useSession } from '@/core/session/SessionProvider';
import { fetchCapabilities, fetchHistory, fetchWelcome } from '../protocol/api';
import { AssistantUnavailableError } from '../protocol/errors';
import { mergeSlowSections, type SectionResult } from './dashboards';
import { cardsOf, historyToMessages } from './history';
import type { AssistantBoot } from './records';
import { withSentRequests } from './sentRequests';
import { readStoredSession, writeStoredSession } from './storedSession';

const welcomeKey = (shop: ShopId) => ['assistant', 'welcome', shop] as const;

export const assistantKeys = {
  capabilities: (shop: ShopId) => ['assistant', 'capabilities', shop] as const,
  /** Without a period the service chooses it. */
  welcome: (shop: ShopId, period?: string | null) => [...welcomeKey(shop), period || null] as const,
  // An empty, null or absent period becomes null in the key, so all three share one entry.
  welcomeSection: (shop: ShopId, period: string | null | undefined, section: string) =>
    [...welcomeKey(shop), period || null, 'section', section] as const,
  boot: (shop: ShopId, userId: string | null, conversation: number) =>
    ['assistant', 'boot', shop, userId, conversation] as const,
};

const FRESH = { staleTime: 5 * MINUTE_MS, retry: false } as const;

export function useAssistantCapabilities() {
  const isSignedIn = useSession().status === 'signedIn';
  const query = useQuery({
    queryKey: assistantKeys.capabilities(useShopId()),
    queryFn: ({ signal }) => fetchCapabilities(signal),
    enabled: isSignedIn,
    ...FRESH,
  });
  // `available` is false while nothing has been read and when the list of tools is empty;
  // `unavailable` needs one particular error. Both can be false at once.
  return {
    ...query,
    available: !!query.data?.tools.length,
    attachments: query.data?.attachments === true,
    unavailable: query.error instanceof AssistantUnavailableError,
  };
}

const welcomeQuery = (shop: ShopId, period: string | null) => ({
  queryKey: assistantKeys.welcome(shop, period),
  queryFn: ({ signal }: { signal: AbortSignal }) => fetchWelcome(period, signal, { quick: true }),
  ...FRESH,
});

/** The dashboard of the welcome card; its slow sections are asked for one by one. */
export function useAssistantWelcome() {
  const client = useQueryClient();
  const shop = useShopId();
  const [period, setPeriod] = useState<string | null>(null);
  const asked = useRef<string | null>(null);
  const query = useQuery(welcomeQuery(shop, period));
  const sections = query.data?.sections ?? [];
  // The order matters: the results below are matched to these keys by index alone.
  const slowKeys = sections.flatMap(({ key, status }) => (status === 'slow' ? [key] : []));
  const results = useQueries({
    queries: slowKeys.map((section) => ({
      queryKey: assistantKeys.welcomeSection(shop, period, section),
      queryFn: ({ signal }: { signal: AbortSignal }) => fetchWelcome(period, signal, { section }),
      ...FRESH,
    })),
  });
  // Data wins over an error, so a section that has come stays. Undefined means that it is still on
  // its way.
  const resultOf = (index: number): SectionResult =>
    results[index]?.data ?? (results[index]?.isError ? 'failed' : undefined);
  const bySection = Object.fromEntries(slowKeys.map((key, index) => [key, resultOf(index)]));
  return {
    welcome: mergeSlowSections(query.data, bySection),
    /** The dashboard may still come, also after a failure. */
    isAwaited: !query.data && !(query.error instanceof AssistantUnavailableError),
    hasFailed: query.isError,
    retry: () => void query.refetch(),
    /** Shows another period once it has come; rejects when it does not. */
    async choosePeriod(wanted: string) {
      asked.current = wanted;
      // This fills the entry that the hook reads once the period is set, so the old dashboard
      // stays until the new one is there.
      await client.fetchQuery(welcomeQuery(shop, wanted));
      // Of two quick choices only the last may show: an earlier one that arrives late is cached
      // but not set.
      if (asked.current === wanted) setPeriod(wanted);
    },
  };
}

/**
 * One object serves all new conversations, so its list and map must not be changed in place.
 */
const NEW_CONVERSATION: AssistantBoot = { sessionId: null, messages: [], cards: new Map() };

/** One answer that the conversation is gone may come from a service that is just starting. */
const ASK_AGAIN_MS = 1000;

async function readHistory(sessionId: string, signal?: AbortSignal) {
  const history = await fetchHistory(sessionId, signal);
  if (history) return history;
  await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_MS));
  return fetchHistory(sessionId, signal);
}

/** The conversation that was left open. It goes on also when its history cannot be read. */
export async function loadAssistantBoot(
  userId: string | null,
  shopId: ShopId,
  signal?: AbortSignal,
): Promise<AssistantBoot> {
  const sessionId = userId && (await readStoredSession(userId, shopId));
  if (!userId || !sessionId) return NEW_CONVERSATION;
  try {
    const history = await readHistory(sessionId, signal);
    if (!history) {
      await writeStoredSession(userId, null);
      return NEW_CONVERSATION;
    }
    // The cards come first because the messages depend on them: a text can give way to its card.
    const cards = cardsOf(history);
    // Without the await a rejection would bypass the catch below.
    return await withSentRequests({ sessionId, messages: historyToMessages(history, cards), cards });
  } catch (failure) {
    // An aborted read tells nothing about the conversation, so it must not pass for a boot with a
    // failure.
    if (signal?.aborted) throw failure;
    return withSentRequests({ ...NEW_CONVERSATION, sessionId, failure });
  }
}

/** Read once for each conversation, and kept while its screen is hidden. */
export function useAssistantBoot(conversation: number) {
  const { status, user } = useSession();
  const shop = useShopId();
  const userId = user?.userId ?? null;
  return useQuery({
    queryKey: assistantKeys.boot(shop, userId, conversation),
    queryFn: ({ signal }) => loadAssistantBoot(userId, shop, signal),
    enabled: status === 'signedIn' && !!userId,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
}
