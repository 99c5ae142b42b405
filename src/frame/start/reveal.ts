import { useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';
import { useLockShown } from '../lock/appLock';

/** Whether the logo intro of this launch is over. */
export const introDone = createObservable(false);

/**
 * Whether the user has once seen the app itself, free of the intro and the lock. Sheets open in windows of their own, above
 * everything; those that come by themselves wait for this.
 */
export function useAppRevealed(): boolean {
  const isIntroDone = useObservable(introDone);
  const isFree = !useLockShown() && isIntroDone;
  const [revealed, setRevealed] = useState(isFree);
  if (isFree && !revealed) setRevealed(true);
  return revealed;
}
