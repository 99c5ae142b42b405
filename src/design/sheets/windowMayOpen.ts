import { useObservable } from '@/core/observable';
import { useOnceTrue } from '@/core/onceTrue';
import { screenCover } from '@/core/screenCover';

/** A window of its own would lie above the app lock, so it opens only after it; one that is open stays below. */
export function useWindowMayOpen(): boolean {
  return useOnceTrue(!useObservable(screenCover));
}
