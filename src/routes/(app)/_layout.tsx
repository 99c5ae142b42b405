import { AppLayout } from '@/frame/start/AppLayout';

export { AppErrorScreen as ErrorBoundary } from '@/frame/start/AppErrorScreen';

/** A detail screen opened by its address stands above the tabs too. */
export const unstable_settings = { anchor: '(tabs)' };

export default function AppLayoutRoute() {
  return <AppLayout />;
}
