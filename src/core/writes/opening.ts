/**
 * Which sheet lies in front. A write that is pressed there belongs to that sheet, though its hook may be mounted in the
 * screen behind: what the user was told in the sheet no longer counts once it is closed.
 */
import { useEffect } from 'react';

type Opening = { readonly openedAt: number };
const openings: Opening[] = [];

/** The opening of the sheet in front; undefined if no sheet is open. */
export const openingInFront = (): Opening | undefined => openings.at(-1);

/** Called by every sheet. */
export function useLiesInFront(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    const opening = { openedAt: Date.now() };
    openings.push(opening);
    return () => void openings.splice(openings.indexOf(opening), 1);
  }, [isOpen]);
}
