import { toLatinDigits } from './digits';

/** Separators, blanks, and the direction marks that come along with copied text. */
const WITHOUT_VALUE = /[,٬،\s\u200c\u200e\u200f\u2066-\u2069]/g;

/**
 * A typed number in the form that code reads; people also type "/" for the decimal point. Whatever else was typed
 * stays, for the caller to refuse.
 */
export const plainNumberText = (text: string): string =>
  toLatinDigits(text).replace(WITHOUT_VALUE, '').replace(/[٫/]/g, '.');
