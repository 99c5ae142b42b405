import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render } from '@testing-library/react-native';
import type { PropsWithChildren, ReactElement } from 'react';
import { SafeAreaFrameContext, SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { nextTask } from '@/core/nextTask';
import { hashOfKey } from '@/core/queries';
import { SessionProvider } from '@/core/session/SessionProvider';
import { sessionStore } from '@/core/session/session';
import { ThemeProvider } from '@/design/theme';

const FRAME = { x: 0, y: 0, width: 390, height: 844 };
const INSETS = { top: 24, bottom: 0, left: 0, right: 0 };

/** What every widget finds around it: the theme and the edges of a phone. It draws nothing itself. */
export const WidgetFrame = ({ children }: PropsWithChildren) => (
  <SafeAreaFrameContext value={FRAME}>
    <SafeAreaInsetsContext value={INSETS}>
      <ThemeProvider brand="tejorix">{children}</ThemeProvider>
    </SafeAreaInsetsContext>
  </SafeAreaFrameContext>
);

export const showWidget = (element: ReactElement) => render(element, { wrapper: WidgetFrame });

/** A cache that asks once, and leaves no timer behind. */
export const createTestClient = () =>
  new QueryClient({
    defaultOptions: {
      queries: { queryKeyHashFn: hashOfKey, retry: false, gcTime: Infinity },
      mutations: { gcTime: Infinity },
    },
  });

/** Waits for the writes, and for what the screens then read again by themselves. */
export const comeToRest = (client: QueryClient) =>
  act(async () => {
    do await nextTask();
    while (client.isMutating() || client.isFetching());
    await nextTask();
  });

/** The frame of widgets and hooks that ask the server. */
export const queryFrame =
  (client: QueryClient) =>
  ({ children }: PropsWithChildren) => (
    <WidgetFrame>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </WidgetFrame>
  );

/** Renders a part of the app as it stands in the whole. */
export async function showInApp(element: ReactElement, queryClient = createTestClient()) {
  const { unmount } = await render(<SessionProvider>{element}</SessionProvider>, {
    wrapper: queryFrame(queryClient),
  });
  return { queryClient, unmount };
}

export const signInBuyer = (userId = 'buyer') =>
  act(async () =>
    sessionStore.set({
      status: 'signedIn',
      tokens: { accessToken: 'token', refreshToken: 'refresh', expiresAt: Infinity },
      profile: { shopId: 'shop', ownerUserInfoId: '', title: '', logoUrl: null, ownerTypeCode: 'buyer' },
      user: { userId, firstName: '', lastName: '', mobileNumber: '', profileImage: null },
    }),
  );
