/**
 * Which sheet lies in front. A write that is pressed there belongs to that sheet, though its hook may be mounted in the
 * screen behind: what the user was told in the sheet no longer counts once it is closed.
 */
import { useEffect } from 'react';

type OpenSheet = { readonly openedAt: number };
const openSheets: OpenSheet[] = [];

/** The sheet in front, another object at each opening; undefined if none is open. */
export const sheetInFront = (): OpenSheet | undefined => openSheets.at(-1);

/** Called by every sheet. */
export function useLiesInFront(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    const sheet = { openedAt: Date.now() };
    openSheets.push(sheet);
    return () => void openSheets.splice(openSheets.indexOf(sheet), 1);
  }, [isOpen]);
}
