import { createContext } from 'react';

/** How far the app's bottom bar lifts a screen above the phone's own bar; 0 for screens that cover it. */
export const BottomBarHeight = createContext(0);
