/** Turns the page of the browser right to left; the phone takes its direction from the build. */
export function turnDocument(): void {
  if (typeof document !== 'undefined') document.documentElement.dir = 'rtl';
}
