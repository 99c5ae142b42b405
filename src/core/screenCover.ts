import { createObservable } from './observable';

/** Whether the app lock hides the screens. What opens in a window of its own waits until it is gone. */
export const screenCover = createObservable(false);
