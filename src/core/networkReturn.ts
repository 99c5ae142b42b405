import { createObservable } from './observable';

/** Tells that what has found no network is worth another try. */
export const networkReturn = createObservable<void>(undefined);
