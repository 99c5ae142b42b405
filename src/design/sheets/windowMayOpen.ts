import { useState } from 'react';
import { useObservable } from '@/core/observable';
import { screenCover } from '@/core/session/screenCover';

/** A window that opens during the app lock would lie above it, so it waits. One that was open before lies below. */
export function useWindowMayOpen(isWanted = true): boolean {
  const isCovered = useObservable(screenCover);
  const [wasOpen, setWasOpen] = useState(false);
  const isOpen = isWanted && (wasOpen || !isCovered);
  if (isOpen !== wasOpen) setWasOpen(isOpen);
  return isOpen;
}
