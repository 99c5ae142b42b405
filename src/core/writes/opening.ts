/**
 * What is pressed belongs to the sheet that lies in front: what its user was told there, and agreed to, ends with it,
 * wherever the write itself is mounted.
 */
import { useEffect } from 'react';

type Opening = { readonly openedAt: number };
const openings: Opening[] = [];

/** The opening of the sheet in front; none on a bare screen. */
export const openingInFront = (): Opening | undefined => openings.at(-1);

/** For the sheet itself. */
export function useLiesInFront(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    const opening = { openedAt: Date.now() };
    openings.push(opening);
    return () => void openings.splice(openings.indexOf(opening), 1);
  }, [isOpen]);
}
