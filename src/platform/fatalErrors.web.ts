import type { FatalErrorHandler, FatalErrorsPlatform } from './fatalErrors.types';

// The browser reports an uncaught error by itself, so its own handler has nothing left to do.
let current: FatalErrorHandler = () => {};

if (typeof window !== 'undefined') {
  window.addEventListener('error', ({ error }) => {
    // Notices of the browser, such as those on late layout, come without an error.
    if (error) current(error, true);
  });
}

export const fatalErrors: FatalErrorsPlatform = {
  currentHandler: () => current,
  replaceHandler(handler) {
    current = handler;
  },
};
