import { useState } from 'react';
import { useLasts } from '@/core/useLasts';
import { ONE_PRESS_MS } from '@/core/writes/press';

/**
 * For a line under a field that goes when the typing ends: it stays until the press that ends it is over, or what lies
 * below would move from under the finger.
 */
export function useUntilPressIsOver(text: string | null | undefined): string | null {
  const [last, setLast] = useState(text || null);
  const isOver = useLasts(!text && !!last, ONE_PRESS_MS);
  const shown = text || (isOver ? null : last);
  if (shown !== last) setLast(shown);
  return shown;
}
