/**
 * The one answer to "which way does the layout run". `I18nManager` cannot give it: in the browser it
 * always says left to right, and on the phone it lags one start behind a change.
 */
export const isRightToLeft = true;

/**
 * The browser knows the direction of an element by its `dir` attribute alone; the phone ignores it.
 * React Native's types don't have the attribute, hence a record to spread.
 */
export const DIRECTION = {
  rtl: { dir: 'rtl' },
  ltr: { dir: 'ltr' },
} as const satisfies Record<string, object>;
