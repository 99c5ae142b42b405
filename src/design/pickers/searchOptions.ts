import { normalizeSearchText } from '@/core/text/searchText';

type SearchTexts = { textOf: unknown; texts: string[] };

/**
 * Long lists are searched at every key, so the search forms of a list are worked out once. A list
 * counts as unchanged while it is the same array of the same length: change it by making a new one.
 */
const preparedLists = new WeakMap<readonly unknown[], SearchTexts>();

/** The search forms of the options. Called before a search begins, it makes the first key as fast as the others. */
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
