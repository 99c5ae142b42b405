export { AppErrorScreen as ErrorBoundary } from '@/frame/start/AppErrorScreen';
export { AppLayout as default } from '@/frame/start/AppLayout';

/** A detail screen opened by its address stands above the tabs too. */
export const unstable_settings = { anchor: '(tabs)' };
