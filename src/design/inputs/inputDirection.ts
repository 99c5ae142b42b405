/**
 * The browser knows the direction of an element by its `dir` attribute alone; the phone ignores it.
 * React Native's types don't have the attribute, hence a record to spread.
 */
export const DIRECTION = {
  rtl: { dir: 'rtl' },
  ltr: { dir: 'ltr' },
} as const satisfies Record<string, object>;
