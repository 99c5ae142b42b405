/*
 * Controls the native splash screen; a failure to keep it up is ignored.
 */
import { hide, preventAutoHideAsync } from 'expo-splash-screen';
import type { SplashPlatform } from './splash.types';

export const splash: SplashPlatform = {
  keep() {
    preventAutoHideAsync().catch(() => {});
  },
  hide,
};
