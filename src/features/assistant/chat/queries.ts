import { useQueries, useQuery } from '@tanstack/react-query';
import { keepRowsOf, MINUTE_MS, type ShopId, useShopId } from '@/core/queries';
import { useSession } from '@/core/SessionProvider';
import { fetchCapabilities, fetchHistory, fetchWelcome } from '../protocol/api';
import { AssistantUnavailableError } from '../protocol/errors';
import { mergeSlowSections, type SectionResult } from './dashboards';
import { cardsOf, historyToMessages } from './history';
import type { AssistantBoot } from './records';
import { readStoredSession, writeStoredSession } from './storedSession';

const welcomeKey = (shop: ShopId) => ['assistant', 'welcome', shop] as const;

export const assistantKeys = {
  capabilities: (shop: ShopId) => ['assistant', 'capabilities', shop] as const,
  /** Without a period the service chooses it. */
  welcome: (shop: ShopId, period?: string | null) => [...welcomeKey(shop), period || null] as const,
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
  return {
    ...query,
    available: !!query.data?.tools.length,
    attachments: query.data?.attachments === true,
    unavailable: query.error instanceof AssistantUnavailableError,
  };
}

/** The dashboard of the welcome card; its slow sections are asked for one by one. */
export function useAssistantWelcome(enabled: boolean, period?: string | null) {
  const shop = useShopId();
  const query = useQuery({
    queryKey: assistantKeys.welcome(shop, period),
    queryFn: ({ signal }) => fetchWelcome(period, signal, { quick: true }),
    enabled,
    placeholderData: keepRowsOf(welcomeKey(shop)),
    ...FRESH,
  });
  const sections = (!query.isPlaceholderData && query.data?.sections) || [];
  const slowKeys = sections.flatMap(({ key, status }) => (status === 'slow' ? [key] : []));
  const results = useQueries({
    queries: slowKeys.map((section) => ({
      queryKey: assistantKeys.welcomeSection(shop, period, section),
      queryFn: ({ signal }: { signal: AbortSignal }) => fetchWelcome(period, signal, { section }),
      enabled,
      ...FRESH,
    })),
  });
  const resultOf = (index: number): SectionResult =>
    results[index]?.data ?? (results[index]?.isError ? 'failed' : undefined);
  const bySection = Object.fromEntries(slowKeys.map((key, index) => [key, resultOf(index)]));
  return { ...query, data: mergeSlowSections(query.data, bySection) };
}

const NEW_CONVERSATION: AssistantBoot = { sessionId: null, messages: [], cards: new Map() };

/** The conversation that was left open. Fails when its history cannot be read: it is still there. */
export async function loadAssistantBoot(
  userId: string | null,
  shopId: ShopId,
  signal?: AbortSignal,
): Promise<AssistantBoot> {
  const sessionId = userId && (await readStoredSession(userId, shopId));
  if (!userId || !sessionId) return NEW_CONVERSATION;
  const history = await fetchHistory(sessionId, signal);
  if (!history) {
    await writeStoredSession(userId, null);
    return NEW_CONVERSATION;
  }
  const cards = cardsOf(history);
  return { sessionId, messages: historyToMessages(history, cards), cards };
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
