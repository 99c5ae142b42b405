/*
 * Forwards to React Native's global `ErrorUtils`, or does nothing where that global doesn't exist.
 */
import type { FatalErrorsPlatform } from './fatalErrors.types';

const utils = typeof ErrorUtils === 'undefined' ? undefined : ErrorUtils;

export const fatalErrors: FatalErrorsPlatform = {
  currentHandler: () => utils?.getGlobalHandler(),
  replaceHandler: (handler) => utils?.setGlobalHandler(handler),
};
