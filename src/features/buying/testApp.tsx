/*
 * Puts a signed-in buyer into the shared session store and renders an element inside the providers
 * for safe area, theme, queries and session. The store is not tied to one render, whereas each
 * call of showInApp makes its own query cache.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { SessionProvider } from '@/core/SessionProvider';
import { sessionStore } from '@/core/session';
import { ThemeProvider } from '@/design/theme';

/**
 * SafeAreaProvider holds back its children until it knows the insets, so a test must give them up
 * front.
 */
const METRICS = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 24, bottom: 0, left: 0, right: 0 },
};

/** Begins the session of a buyer, for a test. */
export const signInBuyer = (userId = 'buyer') =>
  act(async () =>
    sessionStore.set({
      status: 'signedIn',
      tokens: { accessToken: 'token', refreshToken: 'refresh', expiresAt: Infinity },
      profile: { shopId: 'shop', ownerUserInfoId: '', title: '', logoUrl: null, ownerTypeCode: 'buyer' },
      user: { userId, firstName: '', lastName: '', mobileNumber: '', profileImage: null },
    }),
  );

/** Renders a part of the app as it stands in the whole, for a test. */
export async function showInApp(element: ReactElement) {
  // Without retries a failing query shows its error at once, and an infinite gcTime starts no
  // clean-up timer that could outlast the test.
  const queryClient = new QueryClient({
    defaultOptions: { queries: { retry: false, gcTime: Infinity }, mutations: { gcTime: Infinity } },
  });
  return render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <ThemeProvider brand="tejorix">
        <QueryClientProvider client={queryClient}>
          <SessionProvider>{element}</SessionProvider>
        </QueryClientProvider>
      </ThemeProvider>
    </SafeAreaProvider>,
  );
}
