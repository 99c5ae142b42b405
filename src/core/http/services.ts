import type { AxiosInstance } from 'axios';
import { appConfig, defaultHeaders, type ServiceArea } from '../config';
import { changeStoredSession, saveTokens, sessionStore } from '../session/session';
import { reportFailure, setFailureTeller } from '../writes/failures';
import {
  type ClientOptions,
  createClient,
  createRefreshCoordinator,
  isTemporary,
  shouldRefreshSoon,
  toTokenSet,
} from './client';
import { isDevPreviewToken } from './devFixtures';
import type { ApiError, ServerMessage } from './envelope';

export const DEFAULT_TOKEN_MINUTES = 1440;

export type ApiHandlers = {
  onSessionExpired: () => void;
  onServerMessage: (message: ServerMessage) => void;
  onRequestError: (error: ApiError) => void;
  onOnboardingRequired: (message: string) => void;
};

const handlers: ApiHandlers = {
  onSessionExpired() {},
  onServerMessage() {},
  onRequestError() {},
  onOnboardingRequired() {},
};

setFailureTeller((error) => handlers.onRequestError(error));

/** Lays the given handlers over the present ones; they take effect at once. */
export function setApiHandlers(replacements: Partial<ApiHandlers>): void {
  Object.assign(handlers, replacements);
}

/** The access token as it is stored, even if it has expired; null when signed out. */
export const currentAccessToken = () => sessionStore.get().tokens?.accessToken ?? null;

const refreshClient = createClient({
  baseURL: appConfig.services.sec,
  defaultHeaders,
  getAccessToken: () => null,
});

type RefreshReply = { token?: string; refreshToken?: string; expiresInMinutes?: number } | null;

async function performRefresh(): Promise<string> {
  const sessionId = sessionStore.sessionId();
  const refreshToken = sessionStore.get().tokens?.refreshToken;
  if (!refreshToken) throw new Error('No refresh token');
  const { data } = await refreshClient.post<RefreshReply>(
    'refreshToken',
    { refreshToken },
    { skipAuth: true },
  );
  if (!data?.token) throw new Error('No access token in the refresh reply');
  const tokens = toTokenSet(
    data.token,
    data.refreshToken || refreshToken,
    data.expiresInMinutes ?? DEFAULT_TOKEN_MINUTES,
  );
  await changeStoredSession(async () => {
    if (sessionStore.sessionId() !== sessionId) throw new Error('The session ended during the refresh');
    // The old tokens are used up, so the session goes on with the new ones even where they can't be stored.
    await saveTokens(tokens).catch(() => {});
    sessionStore.set({ tokens });
  });
  return tokens.accessToken;
}

const refresher = createRefreshCoordinator(performRefresh, sessionStore.sessionId);

const sharedOptions = {
  defaultHeaders,
  onServerMessage: (message) => handlers.onServerMessage(message),
  onRequestError: reportFailure,
} satisfies Partial<ClientOptions>;

const clientOf = (area: ServiceArea) =>
  createClient({
    ...sharedOptions,
    baseURL: appConfig.services[area],
    getAccessToken: currentAccessToken,
    sessionId: sessionStore.sessionId,
    refresher,
    onSessionExpired: () => handlers.onSessionExpired(),
    onOnboardingRequired: (message) => handlers.onOnboardingRequired(message),
  });

export const api: Readonly<Record<ServiceArea, AxiosInstance>> = {
  root: clientOf('root'),
  sec: clientOf('sec'),
  user: clientOf('user'),
  public: clientOf('public'),
  sal: clientOf('sal'),
  inv: clientOf('inv'),
  fin: clientOf('fin'),
  buz: clientOf('buz'),
  shop: clientOf('shop'),
  prd: clientOf('prd'),
  cor: clientOf('cor'),
  chat: clientOf('chat'),
  support: clientOf('support'),
  hr: clientOf('hr'),
};

/** The public site, which knows no session. */
export const siteApi = createClient({
  ...sharedOptions,
  baseURL: appConfig.services.site,
  getAccessToken: () => null,
});

/** A new access token; null when the session can get none any more. Throws temporary failures. Signs nobody out. */
export async function refreshAccessTokenOrThrow(): Promise<string | null> {
  try {
    return await refresher.refresh();
  } catch (error) {
    if (isTemporary(error)) throw error;
    return null;
  }
}

/** Like `refreshAccessTokenOrThrow`, but gives null for temporary failures too. */
export const refreshAccessToken = () => refreshAccessTokenOrThrow().catch(() => null);

/**
 * An access token good for at least ten minutes, for the calls that bypass the clients. If the stored one ends sooner,
 * it is refreshed first; null if that fails.
 */
export async function freshAccessToken(): Promise<string | null> {
  const { tokens } = sessionStore.get();
  if (!tokens) return null;
  if (!shouldRefreshSoon(tokens) || isDevPreviewToken(tokens.accessToken)) return tokens.accessToken;
  return refreshAccessToken();
}

/** Waits until a refresh that is under way has ended, even if it fails. */
export async function settleRefresh(): Promise<void> {
  if (refresher.isRefreshing) await refreshAccessToken();
}
