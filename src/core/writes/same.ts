import { toLatinDigits } from '../text/digits';
import { withPersianLetters } from '../text/searchText';

/** The kinds of nothing and blanks around a text make no difference. */
export function isSame(one: unknown, other: unknown): boolean {
  const plain = (value: unknown) =>
    (typeof value === 'string' ? value.trim() : value) || (value === 0 ? 0 : null);
  return JSON.stringify(plain(one)) === JSON.stringify(plain(other));
}

const folded = (value: unknown) =>
  typeof value === 'string' ? toLatinDigits(withPersianLetters(value)) : value;

/** As `isSame`, whichever digits and letter forms the service has made of what was typed. */
export const isAlike = (one: unknown, other: unknown): boolean => isSame(folded(one), folded(other));
