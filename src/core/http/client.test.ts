import axios, { AxiosError, AxiosHeaders, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import {
  type ClientOptions,
  createClient,
  createRefreshCoordinator,
  shouldRefreshSoon,
  toTokenSet,
} from './client';
import { ApiError, type ServerMessage } from './envelope';

type Reply = { status?: number; body?: unknown; never?: boolean; breaks?: boolean };

let seen: { url: string; authorization?: string }[];
let answer: (path: string, authorization?: string) => Reply;

/** The network, as far as the client can tell. */
axios.defaults.adapter = async (config: InternalAxiosRequestConfig) => {
  const url = axios.getUri(config);
  const authorization = config.headers.get('Authorization')?.toString();
  seen.push({ url, authorization });
  await new Promise((resolve) => setTimeout(resolve, 5));
  const { status = 200, body, never, breaks } = answer(url, authorization);
  if (breaks) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
  }
  if (never) {
    await new Promise((resolve) => setTimeout(resolve, 40));
    if (config.signal?.aborted) throw new CanceledError(undefined, config);
    throw new AxiosError('timeout', AxiosError.ECONNABORTED, config);
  }
  const response = {
    status,
    statusText: '',
    data: JSON.stringify(body),
    headers: new AxiosHeaders(),
    config,
  };
  if (status < 300) return response;
  throw new AxiosError('refused', AxiosError.ERR_BAD_REQUEST, config, null, response);
};

beforeEach(() => {
  seen = [];
});

function setUp(overrides: Partial<ClientOptions> = {}) {
  const session = { token: 'old', id: 1 };
  const events = {
    errors: [] as ApiError[],
    messages: [] as ServerMessage[],
    expired: jest.fn(),
    onboarding: jest.fn(),
  };
  const performRefresh = jest.fn(async () => {
    session.token = 'new';
    return session.token;
  });
  const client = createClient({
    baseURL: 'https://own.example/api/',
    defaultHeaders: {},
    getAccessToken: () => session.token,
    sessionId: () => session.id,
    refresher: createRefreshCoordinator(() => performRefresh()),
    onSessionExpired: events.expired,
    onServerMessage: (message) => events.messages.push(message),
    onRequestError: (error) => events.errors.push(error),
    onOnboardingRequired: events.onboarding,
    ...overrides,
  });
  return { client, session, events, performRefresh };
}

const ok = (data: unknown, description?: string) => ({
  body: { Success: true, Data: data, Message: description ? { Description: description } : null },
});
const onlyNewToken = (_path: string, authorization?: string): Reply =>
  authorization === 'Bearer new' ? ok('fine') : { status: 401, body: {} };

describe('a refused token', () => {
  it('is refreshed once for all requests that fail together, and each is sent once more', async () => {
    const { client, performRefresh, events } = setUp();
    answer = onlyNewToken;
    const replies = await Promise.all(Array.from({ length: 10 }, (_, index) => client.get(`item/${index}`)));
    expect(replies.map((reply) => reply.data)).toEqual(Array(10).fill('fine'));
    expect(performRefresh).toHaveBeenCalledTimes(1);
    expect(seen).toHaveLength(20);
    expect(events.errors).toEqual([]);
  });

  it('ends the session when the refresh fails, and is not refreshed again after a replay', async () => {
    const broken = setUp({ refresher: createRefreshCoordinator(() => Promise.reject(new Error('no'))) });
    answer = () => ({ status: 401, body: {} });
    await expect(broken.client.get('x')).rejects.toMatchObject({ kind: 'unauthorized' });
    expect(broken.events.expired).toHaveBeenCalledTimes(1);
    expect(broken.events.errors).toEqual([]);

    const stubborn = setUp();
    await expect(stubborn.client.get('x', { silentError: true })).rejects.toMatchObject({ status: 401 });
    expect(stubborn.performRefresh).toHaveBeenCalledTimes(1);
    expect(stubborn.events.expired).not.toHaveBeenCalled();
    expect(stubborn.events.errors).toHaveLength(1);
  });

  it.each([
    [new ApiError('network', 'no network'), 0],
    [new ApiError('business', 'timed out', { status: 408 }), 0],
    [new ApiError('business', 'too many requests', { status: 429 }), 0],
    [new ApiError('server', 'out of order', { status: 502 }), 0],
    [new ApiError('validation', 'no such token', { status: 400 }), 1],
    [new ApiError('business', 'used up', { status: 410 }), 1],
  ])('ends the session only when the refresh refuses the token: %s', async (failure, ended) => {
    const { client, events } = setUp({ refresher: createRefreshCoordinator(() => Promise.reject(failure)) });
    answer = () => ({ status: 401, body: {} });
    await expect(client.post('pay', {})).rejects.toMatchObject(ended ? { status: 401 } : failure);
    expect(events.expired).toHaveBeenCalledTimes(ended);
    expect(events.errors).toEqual(ended ? [] : [failure]);
  });

  it('never goes out again with the token of another account, whenever the account changes', async () => {
    answer = () => ({ status: 401, body: {} });
    for (let delay = 0; delay < 15; delay++) {
      const { client, session } = setUp({
        refresher: createRefreshCoordinator(async () => {
          const later = async () => {
            for (let tick = 0; tick < delay; tick++) await null;
            Object.assign(session, { id: 2, token: 'other account' });
          };
          later();
          return 'new';
        }),
      });
      await expect(client.post('pay', {})).rejects.toMatchObject({ kind: 'canceled' });
    }
    expect(seen.map(({ authorization }) => authorization)).not.toContain('Bearer other account');
  });

  it('starts no refresh for a request without the session token', async () => {
    const { client, performRefresh, events } = setUp();
    answer = () => ({ status: 401, body: {} });
    await expect(client.get('x', { skipAuth: true })).rejects.toMatchObject({ kind: 'unauthorized' });
    expect(seen[0]?.authorization).toBeUndefined();
    expect(performRefresh).not.toHaveBeenCalled();
    expect(events.errors).toHaveLength(1);
  });
});

it.each([{ status: 401, body: {} }, { status: 500, body: {} }, { never: true }, ok('fine', 'done')])(
  'a request ends with its session, whatever comes back: %j',
  async (reply) => {
    const { client, session, events, performRefresh } = setUp();
    answer = () => {
      Object.assign(session, { id: 2, token: 'other account' });
      return reply;
    };
    await expect(client.post('pay', {})).rejects.toMatchObject({ kind: 'canceled' });
    expect(seen).toHaveLength(1);
    expect(performRefresh).not.toHaveBeenCalled();
    expect(events.expired).not.toHaveBeenCalled();
    expect([events.errors, events.messages]).toEqual([[], []]);
  },
);

describe('what the user is told', () => {
  const refusal = { body: { success: false, message: { description: 'نشد' } } };
  const onboarding = {
    status: 428,
    body: { data: { Title: 'OnboardingRequiredException', Detail: 'راه‌اندازی' } },
  };

  it.each([
    ['a refusal in a good reply', refusal, {}, 'business', 1],
    ['a refusal of a silent request', refusal, { silentError: true }, 'business', 0],
    ['a missing thing', { status: 404, body: {} }, {}, 'notFound', 1],
    ['a failure of a background request', { status: 500, body: {} }, { background: true }, 'server', 1],
    ['a time-out', { never: true }, { timeout: 40 }, 'timeout', 1],
    ['a time-out as Android tells it', { breaks: true }, { timeout: 100 }, 'timeout', 1],
    ['a broken connection', { breaks: true }, {}, 'network', 1],
    ['a time-out of a background request', { never: true }, { timeout: 40, background: true }, 'timeout', 0],
    ['an unfinished setup', onboarding, { silentError: true, background: true }, 'onboarding', 0],
  ])('%s', async (_name, reply, options, kind, reported) => {
    const { client, events } = setUp();
    answer = () => reply;
    await expect(client.get('x', options)).rejects.toMatchObject({ name: 'ApiError', kind });
    expect(events.errors).toHaveLength(reported);
    expect(events.onboarding).toHaveBeenCalledTimes(kind === 'onboarding' ? 1 : 0);
  });

  it('messages of the server, unless the request runs in the background', async () => {
    const { client, events } = setUp();
    answer = () => ok({ id: 1 }, 'ثبت شد');
    expect((await client.post('x', {}, { silentError: true })).data).toEqual({ id: 1 });
    await client.get('x', { background: true });
    expect(events.messages.map((message) => message.description)).toEqual(['ثبت شد']);
  });

  it('nothing when the caller cancels', async () => {
    const { client, events } = setUp();
    answer = () => ({ never: true });
    const controller = new AbortController();
    const request = client.get('x', { signal: controller.signal });
    setTimeout(() => controller.abort(), 20);
    await expect(request).rejects.toMatchObject({ kind: 'canceled' });
    expect(events.errors).toEqual([]);
  });
});

it('never sends the token to another host, whatever the path', async () => {
  const { client } = setUp();
  answer = () => ok(null);
  await client.get('http://elsewhere.example/steal');
  expect(seen[0]?.url).toMatch(/^https:\/\/own\.example\/api\//);
});

it('counts a token as due for refresh when less than ten minutes of it remain', () => {
  const tokens = toTokenSet('a', 'r', 10, 0);
  expect(shouldRefreshSoon(tokens, 0)).toBe(false);
  expect(shouldRefreshSoon(tokens, 1)).toBe(true);
});
