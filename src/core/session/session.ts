import { secureStore } from '@/platform/secureStore';
import type { TokenSet } from '../http/client';
import { createObservable, type Observable } from '../observable';

export type SessionStatus = 'booting' | 'signedIn' | 'signedOut';

/** The business that the user acts for. */
export type ActiveProfile = {
  shopId: string;
  ownerUserInfoId: string;
  title: string;
  logoUrl: string | null;
  /** "buyer" marks a buyer account. */
  ownerTypeCode: string | null;
};

export type SessionUser = {
  userId: string;
  firstName: string;
  lastName: string;
  mobileNumber: string;
  profileImage: string | null;
};

export type SessionState = {
  status: SessionStatus;
  tokens: TokenSet | null;
  profile: ActiveProfile | null;
  user: SessionUser | null;
};

export const SIGNED_OUT: SessionState = { status: 'signedOut', tokens: null, profile: null, user: null };

type SessionStore = Omit<Observable<SessionState>, 'set'> & {
  set(patch: Partial<SessionState>): void;
  /** Changes whenever a session begins or ends; a refreshed token belongs to the same session. */
  sessionId(): number;
};

function createSessionStore(): SessionStore {
  const state = createObservable<SessionState>({ ...SIGNED_OUT, status: 'booting' });
  let sessionId = 0;
  return {
    get: state.get,
    subscribe: state.subscribe,
    sessionId: () => sessionId,
    set(patch) {
      if (patch.status) sessionId += 1;
      state.set({ ...state.get(), ...patch });
    },
  };
}

export const sessionStore = createSessionStore();

/** A value of which each session has its own, created when it is first asked for. */
export function ofSession<Value>(create: () => Value): () => Value {
  let latest: { session: number; value: Value } | undefined;
  return () => {
    const session = sessionStore.sessionId();
    if (latest?.session !== session) latest = { session, value: create() };
    return latest.value;
  };
}

/** Resolves when the present session ends. */
export const sessionEnd = ofSession(
  () =>
    new Promise<void>((resolve) => {
      const session = sessionStore.sessionId();
      const stop = sessionStore.subscribe(() => {
        if (sessionStore.sessionId() === session) return;
        stop();
        resolve();
      });
    }),
);

const PREFIX = 'tejor.';
const STORE_TIMEOUT_MS = 10_000;
const KEYS = { tokens: 'auth.tokens', profile: 'auth.profile', user: 'auth.user' } as const;

/** A keystore can stop answering; neither the start of the app nor a sign-out may wait for it forever. */
function answerInTime<T>(answer: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('The secure store does not answer')), STORE_TIMEOUT_MS);
    answer.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

export const secureStorage = {
  get: (key: string) => answerInTime(secureStore.get(PREFIX + key)),
  set: (key: string, value: string) => answerInTime(secureStore.set(PREFIX + key, value)),
  remove: (key: string) => answerInTime(secureStore.remove(PREFIX + key)),
};

function parse<T>(text: string | null): T | null {
  if (!text) return null;
  try {
    return JSON.parse(text) as T;
  } catch {
    return null;
  }
}

export async function loadSession(): Promise<
  (Omit<SessionState, 'status' | 'tokens'> & { tokens: TokenSet }) | null
> {
  const [tokens, profile, user] = await Promise.all([
    secureStorage.get(KEYS.tokens),
    secureStorage.get(KEYS.profile),
    secureStorage.get(KEYS.user),
  ]);
  const stored = parse<TokenSet>(tokens);
  if (!stored?.refreshToken) return null;
  return { tokens: stored, profile: parse(profile), user: parse(user) };
}

const save = (key: string, value: object | null | undefined) =>
  value ? secureStorage.set(key, JSON.stringify(value)) : secureStorage.remove(key);

export const saveTokens = (tokens: TokenSet) => save(KEYS.tokens, tokens);
export const saveProfile = (profile: ActiveProfile | null | undefined) => save(KEYS.profile, profile);
export const saveUser = (user: SessionUser | null | undefined) => save(KEYS.user, user);

/** Fails when one of the changes fails, but not before all have ended: none may still run when the next begins. */
export async function finishAll(changes: Promise<void>[]): Promise<void> {
  const results = await Promise.allSettled(changes);
  for (const result of results) if (result.status === 'rejected') throw result.reason;
}

export async function clearSession(): Promise<void> {
  await finishAll(Object.values(KEYS).map(secureStorage.remove));
}

let lastChange: Promise<unknown> = Promise.resolve();

/**
 * Runs the changes of the stored session one after another. Every sign-in and sign-out is such a change, so no session
 * can begin or end while another change runs.
 */
export function changeStoredSession<T>(change: () => Promise<T>): Promise<T> {
  const result = lastChange.then(change);
  lastChange = result.catch(() => {});
  return result;
}
