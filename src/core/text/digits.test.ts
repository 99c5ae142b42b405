/*
 * Pins down which digits are converted, and which typed forms count as a mobile number.
 */
import { isValidMobile, normalizeMobile, toLatinDigits, toPersianDigits } from './digits';

it('turns digits both ways and leaves the rest', () => {
  // The decimal point stays Latin, as only 0 to 9 are replaced.
  expect(toPersianDigits(1234.5)).toBe('۱۲۳۴.۵');
  expect(toLatinDigits('کد ۱۲٣٤ از 5')).toBe('کد 1234 از 5');
});

it.each([
  ['+98 912 345 6789', '09123456789'],
  ['0098 9123456789', '09123456789'],
  ['989123456789', '09123456789'],
  ['9123456789', '09123456789'],
  ['(0912) 345-6789', '09123456789'],
  ['۰۹۱۲۳۴۵۶۷۸۹', '09123456789'],
])('brings %s to the one form of a mobile number', (typed, normal) => {
  expect(normalizeMobile(typed)).toBe(normal);
  expect(isValidMobile(typed)).toBe(true);
});

// The first has 11 digits, so its 98 isn't cut off as a prefix.
it.each(['98912345678', '912345678', '0912345678a', '0912.3456789', '02188776655'])('refuses %s', (typed) => {
  expect(isValidMobile(typed)).toBe(false);
});
