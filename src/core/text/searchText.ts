import { toLatinDigits } from './digits';

/** What `fold` replaces: Persian and Arabic digits, the Arabic yeh and kaf, white space other than single blanks. */
const FOLDED = /[۰-۹٠-٩]|ي|ك|\s{2,}|[^\S ]/g;

/** A typed search as it is sent to the service: its letters keep their case. */
export const foldSearchText = (text: string): string => text.replace(FOLDED, fold).trim();

/** Some keyboards write the Arabic yeh and kaf. They look like the Persian ones, but are other characters. */
export const withPersianLetters = (text: string): string => text.replace(/[يك]/g, fold);

/** The form in which texts are compared in every searchable list. */
export const normalizeSearchText = (text: string): string => foldSearchText(text).toLowerCase();

function fold(part: string): string {
  if (part === 'ي') return 'ی';
  if (part === 'ك') return 'ک';
  return part.trim() === '' ? ' ' : toLatinDigits(part);
}
