/*
 * Gives the component tree the current session together with the means to start and end it. On
 * mount it restores what was stored, and it hands `signOut` to the HTTP layer for sessions that
 * have expired. Changes run inside `changeStoredSession` and touch the storage before the state in
 * memory. A sign-out clears the storage, tells the server, then clears again and resets the state,
 * checking by the session id that no other session has begun meanwhile.
 */
import { useQueryClient } from '@tanstack/react-query';
import { createContext, type PropsWithChildren, use, useCallback, useEffect } from 'react';
import { appConfig } from '../config';
import type { TokenSet } from '../http/client';
import { isDevPreviewToken } from '../http/devFixtures';
import { api, setApiHandlers } from '../http/services';
import { useObservable } from '../observable';
import { leavePush, SIGN_OUT_TIMEOUT_MS } from './push';
import {
  type ActiveProfile,
  changeStoredSession,
  clearSession,
  finishAll,
  loadSession,
  type SessionState,
  type SessionUser,
  SIGNED_OUT,
  saveProfile,
  saveTokens,
  saveUser,
  sessionStore,
} from './session';

type Session = SessionState & {
  signIn(tokens: TokenSet, profile?: ActiveProfile | null, user?: SessionUser | null): Promise<void>;
  signOut(): Promise<void>;
};

const SessionContext = createContext<Session | null>(null);

const ignoreFailure = () => {};

const store = (tokens: TokenSet, profile: ActiveProfile | null, user: SessionUser | null) =>
  finishAll([saveTokens(tokens), saveProfile(profile), saveUser(user)]);

/**
 * The state changes only after everything is stored. On a failure the caller gets the error and
 * the previous session stays current.
 */
async function signIn(
  tokens: TokenSet,
  profile: ActiveProfile | null = null,
  user: SessionUser | null = null,
): Promise<void> {
  await changeStoredSession(async () => {
    try {
      await store(tokens, profile, user);
    } catch (error) {
      // No half of the new session may be restored at the next start.
      const current = sessionStore.get();
      // `sessionStore` still holds the previous session here, as it is set only after a successful
      // write.
      const restored = current.tokens ? store(current.tokens, current.profile, current.user) : clearSession();
      // If the old session cannot be written back, nothing at all is kept. A failure of that
      // clearing is swallowed, so that the caller gets the original error.
      await restored.catch(clearSession).catch(ignoreFailure);
      throw error;
    }
    sessionStore.set({ status: 'signedIn', tokens, profile, user });
  });
}

async function leaveServer(accessToken: string) {
  if (appConfig.pushProvider !== 'none') await leavePush(accessToken);
  // Not awaited, so a slow or failing logout does not hold up the sign-out. The token goes along
  // explicitly with `skipAuth`, because the session may have dropped it by the time the request is
  // sent.
  api.sec
    .post('logout', undefined, {
      timeout: SIGN_OUT_TIMEOUT_MS,
      skipAuth: true,
      silentError: true,
      headers: { Authorization: `Bearer ${accessToken}` },
    })
    .catch(ignoreFailure);
}

const restore = () =>
  changeStoredSession(async () => {
    // A sign-in may have finished before the restoring got its turn; its session must not be
    // replaced by the stored one.
    if (sessionStore.get().status !== 'booting') return;
    // A failed reading counts as no session. Otherwise the status would stay 'booting'.
    const session = await loadSession().catch(() => null);
    sessionStore.set(session ? { status: 'signedIn', ...session } : SIGNED_OUT);
  });

/**
 * Shared by all callers, and kept after the sign-out is done. The id keeps a later session from
 * being given the finished promise of an earlier one.
 */
let signingOut: { sessionId: number; done: Promise<void> } | null = null;

export function SessionProvider({ children }: PropsWithChildren) {
  const queryClient = useQueryClient();
  const state = useObservable(sessionStore);

  const signOut = useCallback((): Promise<void> => {
    const sessionId = sessionStore.sessionId();
    if (signingOut?.sessionId === sessionId) return signingOut.done;

    const clearStored = () =>
      changeStoredSession(async () => {
        // Compared inside the callback, not before it: a new session may have been stored by the
        // time this runs, and it must survive.
        if (sessionStore.sessionId() === sessionId) await clearSession().catch(ignoreFailure);
      });
    const end = async () => {
      // The stored session goes first: if the app is closed during the sign-out, it must start signed out.
      clearStored();
      const accessToken = sessionStore.get().tokens?.accessToken;
      if (accessToken && !isDevPreviewToken(accessToken)) await leaveServer(accessToken);
      await changeStoredSession(async () => {
        if (sessionStore.sessionId() !== sessionId) return;
        // Once more: a token that was being renewed meanwhile has been stored again.
        await clearSession().catch(ignoreFailure);
        // Emptied before the status changes, so that nothing rendered as signed out finds the
        // previous user's data.
        queryClient.clear();
        sessionStore.set(SIGNED_OUT);
      });
    };
    signingOut = { sessionId, done: end() };
    return signingOut.done;
  }, [queryClient]);

  useEffect(() => {
    restore();
  }, []);

  // `signOut` changes only with the query client, so the handler is not set anew at each render.
  // What `setApiHandlers` returns serves as the cleanup.
  useEffect(() => setApiHandlers({ onSessionExpired: signOut }), [signOut]);

  return <SessionContext value={{ ...state, signIn, signOut }}>{children}</SessionContext>;
}

export function useSession(): Session {
  const session = use(SessionContext);
  if (!session) throw new Error('useSession must be used inside <SessionProvider>');
  return session;
}
