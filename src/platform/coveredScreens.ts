/**
 * The browser's stack takes a covered screen out of the page's layout. Its lists would measure nothing then, and
 * start from their top when they come back. Hidden instead, they keep their place; the phone does so by itself.
 */
export function keepCoveredScreens(): void {
  if (typeof document === 'undefined') return;
  const style = document.createElement('style');
  style.textContent =
    '[inert][style*="display: none"] { display: flex !important; visibility: hidden !important; }';
  document.head.append(style);
}
