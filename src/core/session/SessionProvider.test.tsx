/*
 * Drives the real provider, session store and HTTP services through whole sign-ins, sign-outs and
 * token renewals. The network is replaced at the axios adapter, so requests still pass through
 * everything that the services add to them. What is persisted lands in a Map that the tests read
 * and write directly. The session store, the recorded calls and the prepared replies are shared by
 * the whole module. Most cases hold one request or write open, or make it fail, and then compare
 * the state in memory with what `loadSession` would restore.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { secureStore } from '@/platform/secureStore';
import { api, freshAccessToken, refreshAccessToken, settleRefresh } from '../http/services';
import { SessionProvider, useSession } from './SessionProvider';
import { loadSession, saveTokens, sessionStore } from './session';

const store = secureStore as jest.Mocked<typeof secureStore> & { values: Map<string, string> };
const tokensOf = (name: string) => ({ accessToken: name, refreshToken: `${name}-refresh`, expiresAt: 0 });
const profile = { shopId: '1', ownerUserInfoId: '2', title: 'فروشگاه', logoUrl: null, ownerTypeCode: null };

/** Answers every call of the service that the session itself makes. */
let mockRefresh: () => Promise<unknown>;
/**
 * While this is undefined the device removal is answered at once. A test puts a pending promise
 * here to stop a sign-out midway.
 */
let mockDeviceRemoval: Promise<unknown> | undefined;
const mockCalls: string[] = [];
// Jest lifts this call above the imports, and lets the factory use outer variables only if their
// names start with `mock`. The adapter reads them at each request, so a test can change the
// replies after the services have been created.
jest.mock('axios', () => {
  const actual = jest.requireActual('axios');
  // Taken before `create` is overwritten; otherwise the replacement below would call itself
  // without end.
  const create = actual.default.create.bind(actual.default);
  actual.default.create = (config: object) =>
    create({
      ...config,
      // Set after the spread, so that it wins over an adapter in the given config.
      adapter: async (request: { url: string }) => {
        mockCalls.push(request.url);
        if (request.url === 'devices/delete') await mockDeviceRemoval;
        const data = request.url === 'refreshToken' ? await mockRefresh() : null;
        return { status: 200, statusText: 'OK', headers: {}, config: request, data: { success: true, data } };
      },
    });
  return actual;
});

// With the provider 'none' a sign-out would skip `leavePush`, and `devices/delete` would never be
// requested.
jest.mock('../config', () => {
  const actual = jest.requireActual('../config');
  return { ...actual, appConfig: { ...actual.appConfig, pushProvider: 'fcm' } };
});

let cache: QueryClient;
async function renderSession() {
  cache = new QueryClient();
  const wrapper = ({ children }: PropsWithChildren) => (
    <QueryClientProvider client={cache}>
      <SessionProvider>{children}</SessionProvider>
    </QueryClientProvider>
  );
  return (await renderHook(() => useSession(), { wrapper })).result;
}

// The session store outlives each test. It must go back to 'booting', because the provider
// restores a stored session in that status only.
beforeEach(() => {
  store.values.clear();
  mockCalls.length = 0;
  sessionStore.set({ status: 'booting', tokens: null, profile: null, user: null });
});

it('restores a stored session, and none whose refresh token is missing', async () => {
  await saveTokens(tokensOf('a'));
  // Text that cannot be parsed costs only the profile: the tokens are still good for a signed-in
  // session.
  store.values.set('tejor.auth.profile', '{broken');
  const session = await renderSession();
  expect(session.current).toMatchObject({ status: 'signedIn', tokens: tokensOf('a'), profile: null });

  await saveTokens({ ...tokensOf('a'), refreshToken: '' });
  expect(await loadSession()).toBeNull();
});

it('leaves no half-written session behind when storing a new one fails', async () => {
  const session = await renderSession();
  await act(() => session.current.signIn(tokensOf('a'), profile));
  // The first write of the new session lands and the second is rejected, so the store holds a part
  // of 'b'. The writes after these two work again, which lets `signIn` put 'a' back.
  store.set.mockImplementationOnce(async (key, value) => void store.values.set(key, value));
  store.set.mockRejectedValueOnce(new Error('full'));
  const attempt = () => session.current.signIn(tokensOf('b'), { ...profile, shopId: '9' });
  await act(() => expect(attempt()).rejects.toThrow('full'));
  expect(session.current.tokens?.accessToken).toBe('a');
  expect(await loadSession()).toMatchObject({ tokens: tokensOf('a'), profile });

  // Nor when the old one cannot be put back.
  store.set.mockImplementationOnce(async (key, value) => void store.values.set(key, value));
  // Now one write lands and the next two fail. Putting 'a' back fails as well, and `signIn` falls
  // through to clearing the store.
  for (let failure = 0; failure < 2; failure++) store.set.mockRejectedValueOnce(new Error('full'));
  await act(() => expect(attempt()).rejects.toThrow('full'));
  expect(await loadSession()).toBeNull();
});

it('signs out once for all who ask, also when the store fails', async () => {
  const session = await renderSession();
  await act(() => session.current.signIn(tokensOf('a'), profile));
  cache.setQueryData(['basket'], 1);
  // Only the first removal fails. A sign-out clears the store twice, and the second pass takes
  // away what the first one left, hence the size of 0 below.
  store.remove.mockRejectedValueOnce(new Error('broken'));
  await act(() => Promise.all([session.current.signOut(), session.current.signOut()]));
  expect(session.current).toMatchObject({ status: 'signedOut', tokens: null });
  expect(cache.getQueryData(['basket'])).toBeUndefined();
  expect(mockCalls.filter((url) => url === 'logout')).toHaveLength(1);
  expect(store.values.size).toBe(0);
});

it('restores nothing once the sign-out has begun, nor what a late refresh has stored meanwhile', async () => {
  const session = await renderSession();
  await act(() => session.current.signIn(tokensOf('a'), profile));
  let answer = (_reply: unknown) => {};
  // The executor runs at once, so `answer` is the real resolver from here on. Until it is called,
  // the sign-out waits at `devices/delete`.
  mockDeviceRemoval = new Promise((resolve) => (answer = resolve));
  const signedOut = session.current.signOut();
  // Gives the first clearing of the store time to finish. The state in memory still says
  // 'signedIn', but an app started now would find nothing to restore.
  await act(() => new Promise(setImmediate));
  expect(session.current.status).toBe('signedIn');
  expect(await loadSession()).toBeNull();

  // The session has not ended yet, so this renewal may still store its token. The second clearing,
  // after the server calls, has to remove it.
  mockRefresh = async () => ({ token: 'late' });
  await act(() => refreshAccessToken());
  answer(null);
  await act(() => signedOut);
  expect(await loadSession()).toBeNull();
  mockDeviceRemoval = undefined;
});

it('signs out although the store has stopped answering', async () => {
  const session = await renderSession();
  await act(() => session.current.signIn(tokensOf('a'), profile));
  jest.useFakeTimers();
  store.remove.mockImplementation(() => new Promise(() => {}));
  try {
    await act(async () => {
      const signedOut = session.current.signOut();
      // The clock has to move while the sign-out is pending. Awaiting `signedOut` first would
      // block for good, as nothing would advance the fake timers.
      await jest.advanceTimersByTimeAsync(30_000);
      await signedOut;
    });
  } finally {
    jest.useRealTimers();
    // `mockImplementation` stays in force beyond its test; without this, each later removal would
    // hang too.
    store.remove.mockImplementation(async (key) => void store.values.delete(key));
  }
  expect(session.current).toMatchObject({ status: 'signedOut', tokens: null });
});

describe('a token refresh', () => {
  it('keeps the old refresh token when the reply brings none, and fails without an access token', async () => {
    const session = await renderSession();
    await act(() => session.current.signIn(tokensOf('a')));
    mockRefresh = async () => ({ token: 'b' });
    expect(await act(() => freshAccessToken())).toBe('b');
    expect(session.current.tokens).toMatchObject({ accessToken: 'b', refreshToken: 'a-refresh' });
    expect((await loadSession())?.tokens.accessToken).toBe('b');

    // A reply without `token` is a failed renewal, even though it brings a refresh token: the
    // result is null and 'b' stays in use.
    mockRefresh = async () => ({ refreshToken: 'x' });
    expect(await act(() => refreshAccessToken())).toBeNull();
    expect(session.current.tokens?.accessToken).toBe('b');
  });

  it('that ends after the session stores nothing', async () => {
    const session = await renderSession();
    await act(() => session.current.signIn(tokensOf('a')));
    let reply = (_data: unknown) => {};
    mockRefresh = () => new Promise((resolve) => (reply = resolve));
    const refresh = refreshAccessToken();
    // The session ends while its renewal is still unanswered. The reply sent afterwards must
    // neither reach the store nor bring the session back.
    await act(() => session.current.signOut());
    reply({ token: 'late', refreshToken: 'late' });
    expect(await refresh).toBeNull();
    expect(store.values.size).toBe(0);
    expect(session.current.status).toBe('signedOut');
  });

  it('of an earlier session is not shared with the next one', async () => {
    const session = await renderSession();
    await act(() => session.current.signIn(tokensOf('a')));
    // The renewal for 'a' never answers. If the session of 'b' were to join it,
    // `refreshAccessToken` below would never resolve.
    mockRefresh = () => new Promise(() => {});
    refreshAccessToken();
    await act(() => session.current.signIn(tokensOf('b')));
    await settleRefresh();
    mockRefresh = async () => ({ token: 'b2' });
    expect(await act(() => refreshAccessToken())).toBe('b2');
    expect(session.current.tokens).toMatchObject({ accessToken: 'b2', refreshToken: 'b-refresh' });
  });
});

it('sends the session token to every area', async () => {
  const session = await renderSession();
  await act(() => session.current.signIn(tokensOf('a')));
  // The adapter returns the request as the `config` of its response, which makes the header that
  // was sent readable here.
  const { config } = await api.sal.get('x');
  expect(config.headers.Authorization).toBe('Bearer a');
});
