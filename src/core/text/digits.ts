/**
 * Converts digits between Latin and Persian, and brings mobile numbers to the form 09 plus nine
 * digits, in which they are checked.
 */
const PERSIAN_DIGITS = '۰۱۲۳۴۵۶۷۸۹';
const PERSIAN_ZERO = 0x06f0;
const ARABIC_ZERO = 0x0660;

export const MOBILE_LENGTH = 11;

export function toPersianDigits(value: string | number): string {
  return String(value).replace(/[0-9]/g, (digit) => PERSIAN_DIGITS.charAt(Number(digit)));
}

export function toLatinDigits(text: string): string {
  // Subtracting the zero of its own block gives the digit: ۴ is 0x06f4, less 0x06f0 is 4.
  return text
    .replace(/[۰-۹]/g, (digit) => String(digit.charCodeAt(0) - PERSIAN_ZERO))
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - ARABIC_ZERO));
}

export function normalizeMobile(text: string): string {
  const number = toLatinDigits(text).replace(/[\s\-()]/g, '');
  if (number.startsWith('+98')) return `0${number.slice(3)}`;
  if (number.startsWith('0098')) return `0${number.slice(4)}`;
  // The length matters: 9891234567 has ten digits, so its 98 stays and it becomes 09891234567.
  if (number.startsWith('98') && number.length === 12) return `0${number.slice(2)}`;
  if (number.startsWith('9') && number.length === 10) return `0${number}`;
  // Anything else is returned unchecked, for `isValidMobile` to refuse.
  return number;
}

export function isValidMobile(text: string): boolean {
  return /^09[0-9]{9}$/.test(normalizeMobile(text));
}

/** The rule of a mobile number in a form. */
export const mobileNumberRules = {
  required: 'شماره موبایل را وارد کنید',
  validate: (text: string) => isValidMobile(text) || 'شماره موبایل معتبر نیست',
} as const;
