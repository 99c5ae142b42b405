import { createObservable, useObservable } from '@/core/observable';
import { useOnceTrue } from '@/core/onceTrue';
import { useLockShown } from '../lock/appLock';

/** Whether the logo intro of this launch is over. */
export const introDone = createObservable(false);

/**
 * Whether the user has once seen the app itself, free of the intro and the lock. Sheets open in windows of their own, above
 * everything; those that come by themselves wait for this.
 */
export function useAppRevealed(): boolean {
  const isIntroDone = useObservable(introDone);
  return useOnceTrue(!useLockShown() && isIntroDone);
}
