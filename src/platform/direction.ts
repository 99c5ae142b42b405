/**
 * The one answer to "which way does the layout run". `I18nManager` cannot give it: in the browser it
 * always says left to right, and on the phone it lags one start behind a change.
 */
export const isRightToLeft = true;
