import { createContext } from 'react';

/** The height of the app's bottom bar, without the phone's navigation bar below it; 0 for screens without the bar. */
export const BottomBarHeight = createContext(0);
