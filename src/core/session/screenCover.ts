import { AppState } from 'react-native';
import { createObservable } from '../observable';
import { sessionStore } from './session';

/** Whether the app lock hides the screens. Dialogs and other apps would open above it, and wait until it is gone. */
export const screenCover = createObservable(false);

/** False in the background too: only when the app comes back is it decided whether it locks. */
const isInSight = () => !screenCover.get() && AppState.currentState !== 'background';

function untilInSight(): Promise<void> {
  return new Promise((resolve) => {
    const tryAgain = () => {
      if (!isInSight()) return;
      stopWaiting();
      resolve();
    };
    const forgetCover = screenCover.subscribe(tryAgain);
    const appState = AppState.addEventListener('change', tryAgain);
    const stopWaiting = () => {
      forgetCover();
      appState.remove();
    };
  });
}

type Share = (send: () => Promise<void>) => Promise<void>;

/**
 * For a result that goes to another app, such as a print or a shared file. Call it before the work on the result
 * begins. It returns a function that takes `send`, the step that hands the result over: it runs `send` as soon as the
 * app is unlocked and in front, but not if the session has ended meanwhile.
 */
export function beginSharing(): Share {
  const sessionId = sessionStore.sessionId();
  return async (send) => {
    if (!isInSight()) await untilInSight();
    if (sessionStore.sessionId() === sessionId) await send();
  };
}
