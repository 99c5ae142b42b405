import { normalizeSearchText } from '@/core/text/searchText';
import { searchTextsOf } from '@/design/pickers/searchOptions';

/** Whether one of the texts holds the whole search as one piece; every text holds an empty one. */
export function matchesText(texts: readonly (string | null | undefined)[], search: string): boolean {
  const wanted = normalizeSearchText(search);
  return !wanted || texts.some((text) => normalizeSearchText(text ?? '').includes(wanted));
}

/** The values of a row as one text. Nobody types what parts them, so no search runs from one into the next. */
export const joinedText = (values: readonly (string | number | null | undefined)[]): string =>
  values.filter((value) => value !== null && value !== undefined).join('\u001f');

/** For long lists: the rows whose text holds the whole search as one piece. */
export function rowsWithText<Row>(
  rows: readonly Row[],
  textOf: (row: Row) => string,
  search: string,
): readonly Row[] {
  const wanted = normalizeSearchText(search);
  if (!wanted) return rows;
  const texts = searchTextsOf(rows, textOf);
  return rows.filter((_, index) => texts[index]?.includes(wanted));
}
