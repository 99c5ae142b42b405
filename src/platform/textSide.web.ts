/*
 * Maps start to right and end to left, whichever way the text runs.
 */
import type { TextSideOf } from './textSide.types';

export const textSide: TextSideOf = (side) => ({ textAlign: side === 'start' ? 'right' : 'left' });
