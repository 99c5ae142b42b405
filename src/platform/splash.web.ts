import type { SplashPlatform } from './splash.types';

/** The browser shows an empty page until the app draws. */
export const splash: SplashPlatform = { keep() {}, hide() {} };
