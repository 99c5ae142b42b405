import { AppState } from 'react-native';
import { createObservable } from '../observable';
import { sessionStore } from './session';

/** Whether the app lock hides the screens. What opens in a window of its own waits until it is gone. */
export const screenCover = createObservable(false);

/** In the background too the lock may be due; that is decided when the app comes back. */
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

type HandOut = (give: () => Promise<void>) => Promise<void>;

/**
 * For what ends in another app: a print, a file. Called when the making begins; what it gives hands the result out
 * as soon as the app is open, and drops it when the session for which it was made has ended.
 */
export function beginHandOut(): HandOut {
  const sessionId = sessionStore.sessionId();
  return async (give) => {
    if (!isInSight()) await untilInSight();
    if (sessionStore.sessionId() === sessionId) await give();
  };
}
