import type { TextStyle } from 'react-native';

/**
 * Puts a text on a side of the layout, whichever way the text itself runs: the start is the right. The words of
 * `textAlign` mean something else on the phone than in the browser, so they are used nowhere else.
 */
export type TextSideOf = (side: 'start' | 'end', runsLeftToRight?: boolean) => Pick<TextStyle, 'textAlign'>;
