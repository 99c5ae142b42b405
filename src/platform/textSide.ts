/*
 * Swaps the side for left-to-right text: start becomes end, and end start.
 */
import type { TextSideOf } from './textSide.types';

const OTHER = { start: 'end', end: 'start' } as const;

export const textSide: TextSideOf = (side, runsLeftToRight = false) => ({
  textAlign: runsLeftToRight ? OTHER[side] : side,
});
