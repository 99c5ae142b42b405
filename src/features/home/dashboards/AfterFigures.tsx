import { type PropsWithChildren, useDeferredValue } from 'react';

/** What stands below the headline figures. It is drawn after them, so that they are there at once. */
export const AfterFigures = ({ children }: PropsWithChildren) => useDeferredValue(true, false) && children;
