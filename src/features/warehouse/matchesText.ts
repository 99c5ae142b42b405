import { normalizeSearchText } from '@/design/pickers/searchOptions';

/** Whether one of the texts holds the whole search as one piece; every text holds an empty one. */
export function matchesText(texts: readonly (string | null | undefined)[], search: string): boolean {
  const wanted = normalizeSearchText(search);
  return !wanted || texts.some((text) => normalizeSearchText(text ?? '').includes(wanted));
}
