import { toLatinDigits } from '../text/digits';
import { withPersianLetters } from '../text/searchText';

/**
 * Whether two values are the same. Blanks around a text don't count, and all that is empty is alike: `null`, an empty
 * text, `false`.
 */
export function isSame(one: unknown, other: unknown): boolean {
  const plain = (value: unknown) =>
    (typeof value === 'string' ? value.trim() : value) || (value === 0 ? 0 : null);
  return JSON.stringify(plain(one)) === JSON.stringify(plain(other));
}

const folded = (value: unknown) =>
  typeof value === 'string' ? toLatinDigits(withPersianLetters(value)) : value;

/** As `isSame`, for a value that the service may have stored with other digits or letter forms than were typed. */
export const isAlike = (one: unknown, other: unknown): boolean => isSame(folded(one), folded(other));
