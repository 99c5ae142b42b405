import { useState } from 'react';
import { useObservable } from '@/core/observable';
import { screenCover } from '@/core/session/screenCover';

/** A window of its own would lie above the app lock, so it opens only after it; one that is open stays below. */
export function useWindowMayOpen(isWanted = true): boolean {
  const isCovered = useObservable(screenCover);
  const [wasOpen, setWasOpen] = useState(false);
  const isOpen = isWanted && (wasOpen || !isCovered);
  if (isOpen !== wasOpen) setWasOpen(isOpen);
  return isOpen;
}
