import { useState } from 'react';
import { useTrueFor } from '@/core/useTrueFor';
import { ONE_PRESS_MS } from '@/core/writes/press';

/**
 * For a line under a field that is shown only while the user types. It stays until the press that ends the typing is
 * over: otherwise what lies below would move from under the finger.
 */
export function useUntilPressIsOver(text: string | null | undefined): string | null {
  const [last, setLast] = useState(text || null);
  const isOver = useTrueFor(!text && !!last, ONE_PRESS_MS);
  const shown = text || (isOver ? null : last);
  if (shown !== last) setLast(shown);
  return shown;
}
