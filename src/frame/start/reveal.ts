import { useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';

/** Whether the logo intro of this launch is over. */
export const introDone = createObservable(false);

/**
 * Whether the user has once seen the app itself, free of the intro. Sheets open in windows of their own, above
 * everything; those that come by themselves wait for this.
 */
export function useAppRevealed(): boolean {
  const isFree = useObservable(introDone);
  const [revealed, setRevealed] = useState(isFree);
  if (isFree && !revealed) setRevealed(true);
  return revealed;
}
