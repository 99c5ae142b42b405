import axios, {
  type AxiosError,
  type AxiosInstance,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios';
import {
  ApiError,
  errorFromResponse,
  FALLBACK_MESSAGES,
  onboardingRequiredMessageOf,
  readMessage,
  type ServerMessage,
  unwrap,
} from './envelope';
import { plainIds } from './plainIds';

const DEFAULT_TIMEOUT_MS = 20_000;
const REFRESH_MARGIN_MS = 600_000;
const MS_PER_MINUTE = 60_000;
const CLOCK_SLACK_MS = 50;
const TIMEOUT_CODES: ReadonlySet<string | undefined> = new Set(['ECONNABORTED', 'ETIMEDOUT']);

/** A service that gives no refresh token leaves a session that ends with its access token. */
export type TokenSet = { accessToken: string; refreshToken: string | null; expiresAt: number };

export function toTokenSet(
  accessToken: string,
  refreshToken: string | null,
  lifetimeMinutes: number,
  now = Date.now(),
): TokenSet {
  return { accessToken, refreshToken, expiresAt: now + lifetimeMinutes * MS_PER_MINUTE };
}

export function shouldRefreshSoon(tokens: TokenSet, now = Date.now()): boolean {
  return tokens.expiresAt - now < REFRESH_MARGIN_MS;
}

export type RefreshCoordinator = { refresh(): Promise<string>; readonly isRefreshing: boolean };

/** Lets everybody of one session who asks while a refresh is in flight share that one. */
export function createRefreshCoordinator(
  performRefresh: () => Promise<string>,
  sessionId: () => unknown = () => undefined,
): RefreshCoordinator {
  let inFlight: { token: Promise<string>; sessionId: unknown } | null = null;
  const current = () => (inFlight?.sessionId === sessionId() ? inFlight : null);
  return {
    refresh() {
      const shared = current();
      if (shared) return shared.token;
      const token = performRefresh().finally(() => {
        if (inFlight?.token === token) inFlight = null;
      });
      inFlight = { token, sessionId: sessionId() };
      return token;
    },
    get isRefreshing() {
      return current() !== null;
    },
  };
}

export type ClientOptions = {
  baseURL: string;
  timeoutMs?: number;
  withCredentials?: boolean;
  defaultHeaders: Readonly<Record<string, string>>;
  getAccessToken: () => string | null | undefined | Promise<string | null | undefined>;
  /**
   * Tells the sessions apart: the value changes with every sign-in, sign-out and account switch. What was asked in an
   * earlier one ends with it.
   */
  sessionId?: () => unknown;
  refresher?: RefreshCoordinator;
  onSessionExpired?: () => void;
  onServerMessage?: (message: ServerMessage) => void;
  onRequestError?: (error: ApiError) => void;
  onOnboardingRequired?: (message: string) => void;
};

type RequestFlags = {
  /** Sends no token of its own and treats a 401 as an ordinary failure. */
  skipAuth?: boolean;
  /** Shows no failure but a 401. */
  silentError?: boolean;
  /** Shows no server message, and no network or time-out failure. */
  background?: boolean;
};

export type RequestOptions = AxiosRequestConfig & RequestFlags;

/** How one sending of a request went out. */
type Sent = { token?: string; sessionId?: unknown; isReplay?: boolean; at?: number };
type SentConfig = InternalAxiosRequestConfig & RequestFlags & { sent?: Sent };

declare module 'axios' {
  interface AxiosRequestConfig extends RequestFlags {
    sent?: Sent;
  }
}

const bearer = (token: string) => `Bearer ${token}`;

/** Android tells of a time-out as of a broken connection. */
const isOverdue = ({ timeout, sent }: SentConfig) =>
  !!timeout && !!sent?.at && Date.now() - sent.at >= timeout - CLOCK_SLACK_MS;

const REQUEST_TIMEOUT = 408;
const TOO_MANY_REQUESTS = 429;
/** A service that is slow, busy, out of reach or out of order says nothing of the token. */
export const isPassing = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  (!error.status ||
    error.status === REQUEST_TIMEOUT ||
    error.status === TOO_MANY_REQUESTS ||
    error.status >= 500);

export function createClient(options: ClientOptions): AxiosInstance {
  const { refresher, sessionId = () => undefined } = options;
  const client = axios.create({
    baseURL: options.baseURL,
    timeout: options.timeoutMs ?? DEFAULT_TIMEOUT_MS,
    withCredentials: options.withCredentials ?? false,
    // The session travels in a header. A look for a cookie holds requests back as long as the page is busy.
    withXSRFToken: false,
    // A path can never lead a token to another host.
    allowAbsoluteUrls: false,
    headers: { Accept: 'application/json', ...options.defaultHeaders },
  });

  function report(error: ApiError, config: RequestFlags) {
    const isUnwanted =
      error.kind === 'canceled' ||
      error.kind === 'onboarding' ||
      (config.silentError && error.status !== 401) ||
      (config.background && (error.kind === 'network' || error.kind === 'timeout'));
    if (!isUnwanted) options.onRequestError?.(error);
    return error;
  }

  /**
   * Nobody who asked in a session is there after it: they learn nothing, and so neither tell nor ask anything more in the
   * next one.
   */
  function endWithSession({ sent }: SentConfig) {
    if ((sent?.token || sent?.isReplay) && sent.sessionId !== sessionId()) {
      throw new ApiError('canceled', FALLBACK_MESSAGES.canceled);
    }
  }

  client.interceptors.request.use(async (config: SentConfig) => {
    endWithSession(config);
    config.sent = { ...config.sent, sessionId: sessionId(), at: Date.now() };
    if (!config.skipAuth) {
      const token = await options.getAccessToken();
      if (token) {
        config.sent.token = token;
        config.headers.set('Authorization', bearer(token));
      }
    }
    return config;
  });

  function acceptReply(response: AxiosResponse): AxiosResponse {
    const config: SentConfig = response.config;
    endWithSession(config);
    const message = readMessage(response.data);
    try {
      response.data = plainIds(unwrap(response.data, response.status));
    } catch (error) {
      throw error instanceof ApiError ? report(error, config) : error;
    }
    if (message?.description && !config.background) options.onServerMessage?.(message);
    return response;
  }

  /** Heals a refused token and sends the request once more. */
  async function replay(config: SentConfig, refusal: ApiError, shared: RefreshCoordinator) {
    const again = { ...config, sent: { ...config.sent, isReplay: true } };
    const current = await options.getAccessToken();
    endWithSession(again);
    // Another request may have healed the token while this refusal was on its way.
    if (!current || current === again.sent.token) {
      try {
        await shared.refresh();
      } catch (error) {
        endWithSession(again);
        // Only a refusal of the token ends the session: otherwise the request has failed like any other.
        if (isPassing(error)) throw report(error, config);
        options.onSessionExpired?.();
        throw refusal;
      }
    }
    return client.request(again);
  }

  async function handleFailure(error: unknown): Promise<AxiosResponse> {
    if (error instanceof ApiError) throw error;
    if (axios.isCancel(error)) throw new ApiError('canceled', FALLBACK_MESSAGES.canceled);
    if (!axios.isAxiosError(error)) throw error;

    const { response, code } = error as AxiosError;
    const config = (error.config ?? {}) as SentConfig;
    endWithSession(config);
    if (!response) {
      const kind = TIMEOUT_CODES.has(code) || isOverdue(config) ? 'timeout' : 'network';
      throw report(new ApiError(kind, FALLBACK_MESSAGES[kind]), config);
    }

    const { status, data } = response;
    if (status === 401 && !config.skipAuth && !config.sent?.isReplay && refresher) {
      return replay(config, errorFromResponse(status, data), refresher);
    }
    const onboardingMessage = onboardingRequiredMessageOf(status, data);
    if (onboardingMessage !== undefined) {
      options.onOnboardingRequired?.(onboardingMessage);
      throw new ApiError('onboarding', onboardingMessage, { status });
    }
    throw report(errorFromResponse(status, data), config);
  }

  client.interceptors.response.use(acceptReply, handleFailure);
  return client;
}
