import { useState } from 'react';
import { useObservable } from '@/core/observable';
import { screenCover } from '@/core/screenCover';

/** A window of its own would lie above the app lock, so it opens only after it; one that is open stays below. */
export function useWindowMayOpen(): boolean {
  const isCovered = useObservable(screenCover);
  const [mayOpen, setMayOpen] = useState(!isCovered);
  if (!mayOpen && !isCovered) setMayOpen(true);
  return mayOpen;
}
