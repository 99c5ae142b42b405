import { toLatinDigits } from './digits';

/** What the search form writes differently: foreign digits, the Arabic yeh and kaf, white space. */
const FOLDED = /[۰-۹٠-٩]|ي|ك|\s{2,}|[^\S ]/g;

/** A typed search as it is sent to the service: its letters keep their case. */
export const foldSearchText = (text: string): string => text.replace(FOLDED, fold).trim();

/**
 * For names that the service searches: some keyboards write the Arabic yeh and kaf, which look the same, and a search
 * for the Persian ones would not find them.
 */
export const withPersianLetters = (text: string): string => text.replace(/[يك]/g, fold);

/** The form in which texts are compared in every searchable list. */
export const normalizeSearchText = (text: string): string => foldSearchText(text).toLowerCase();

function fold(part: string): string {
  if (part === 'ي') return 'ی';
  if (part === 'ك') return 'ک';
  return part.trim() === '' ? ' ' : toLatinDigits(part);
}
