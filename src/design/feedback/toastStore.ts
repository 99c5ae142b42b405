import type { Tone } from '../theme';

export type Toast = { id: number; text: string; tone: Tone };

let current: Toast | null = null;
let lastId = 0;
const listeners = new Set<() => void>();

function setCurrent(toast: Toast | null) {
  current = toast;
  for (const listener of listeners) listener();
}

/** Shows the app's one toast at once, in place of the one on screen. Callable from any code. */
export function showToast(text: string, tone: Tone = 'success'): void {
  lastId += 1;
  setCurrent({ id: lastId, text, tone });
}

/** Takes the toast away, unless a newer one has replaced it. */
export function expireToast(id: number): void {
  if (current?.id === id) setCurrent(null);
}

export const currentToast = (): Toast | null => current;

export function subscribeToToast(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}
