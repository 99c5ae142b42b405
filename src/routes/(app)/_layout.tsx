import { lazy } from 'react';

export { AppErrorScreen as ErrorBoundary } from '@/frame/start/AppErrorScreen';

/** A detail screen opened by its address stands above the tabs too. */
export const unstable_settings = { anchor: '(tabs)' };

// The router reads the layouts of an address before it knows whether anybody is signed in.
const AppLayout = lazy(async () => ({ default: (await import('@/frame/start/AppLayout')).AppLayout }));

export default function AppLayoutRoute() {
  return <AppLayout />;
}
