import { toLatinDigits } from '@/core/digits';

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

type SearchTexts = { textOf: unknown; texts: string[] };

/**
 * Long lists are searched at every key, so the search forms of a list are worked out once. A list
 * counts as unchanged while it is the same array of the same length: change it by making a new one.
 */
const preparedLists = new WeakMap<readonly unknown[], SearchTexts>();

/** Also worth calling ahead: then the first key in a long list costs no more than the others. */
export function searchTextsOf<T>(options: readonly T[], textOf: (option: T) => string): string[] {
  const known = preparedLists.get(options);
  if (known?.textOf === textOf && known.texts.length === options.length) return known.texts;
  const texts = options.map((option) => normalizeSearchText(textOf(option)));
  preparedLists.set(options, { textOf, texts });
  return texts;
}

/** The first `limit` options that hold every word of the query, and how many hold them in all. */
export function searchOptions<T>(
  options: readonly T[],
  query: string,
  textOf: (option: T) => string,
  limit: number,
): { items: T[]; total: number } {
  const words = normalizeSearchText(query).split(' ').filter(Boolean);
  if (words.length === 0) return { items: options.slice(0, limit), total: options.length };
  const texts = searchTextsOf(options, textOf);
  const matches = options.filter((_, index) => words.every((word) => texts[index]?.includes(word)));
  return { items: matches.slice(0, limit), total: matches.length };
}
