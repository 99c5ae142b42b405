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

/** Without a refresh token, the session ends when its access token expires. */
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

/** Makes all requests of one session share the refresh that is in flight. */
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
   * Tells the sessions apart: the value changes with every sign-in, sign-out and account switch. A request that was
   * sent with the token of an earlier session fails as `canceled`.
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
  /** Hides all failures but a 401. */
  silentError?: boolean;
  /** Hides the message of a successful reply, and network and time-out failures. Other failures still show. */
  background?: boolean;
};

export type RequestOptions = AxiosRequestConfig & RequestFlags;

/** What the client notes about a request when it sends it. */
type Sent = { token?: string; sessionId?: unknown; isReplay?: boolean; at?: number };
type SentConfig = InternalAxiosRequestConfig & RequestFlags & { sent?: Sent };

declare module 'axios' {
  interface AxiosRequestConfig extends RequestFlags {
    sent?: Sent;
  }
}

const bearer = (token: string) => `Bearer ${token}`;

/** Android reports a time-out as a broken connection; only the time that has passed tells them apart. */
const isOverdue = ({ timeout, sent }: SentConfig) =>
  !!timeout && !!sent?.at && Date.now() - sent.at >= timeout - CLOCK_SLACK_MS;

const REQUEST_TIMEOUT = 408;
const TOO_MANY_REQUESTS = 429;
/** Whether the next try may succeed: a service that is slow, busy, unreachable or broken has not refused the token. */
export const isTemporary = (error: unknown): error is ApiError =>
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
    // The session travels in a header. Looking for a cookie first would delay each request while the page is busy.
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
   * Cancels a request whose session has ended: in the next session, neither its answer nor its failure may show, or
   * lead to further requests.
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

  /** Renews a refused token and sends the request once more. */
  async function replay(config: SentConfig, refusal: ApiError, shared: RefreshCoordinator) {
    const again = { ...config, sent: { ...config.sent, isReplay: true } };
    const current = await options.getAccessToken();
    endWithSession(again);
    // Another request may have renewed the token while this refusal was on its way.
    if (!current || current === again.sent.token) {
      try {
        await shared.refresh();
      } catch (error) {
        endWithSession(again);
        // Only a refusal of the token ends the session: otherwise the request has failed like any other.
        if (isTemporary(error)) throw report(error, config);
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
