import { MOBILE_LENGTH, normalizeMobile, toLatinDigits } from '@/core/text/digits';
import { digitsOnly } from '@/design/format/money';

/** Customers without a mobile number of their own carry one that starts so. */
const PLACEHOLDER_PREFIX = '0921000';

export const isPlaceholderMobile = (mobile: string): boolean =>
  toLatinDigits(mobile).trim().startsWith(PLACEHOLDER_PREFIX);

/** Only in its national form: whoever gets a document is written to at the number that the screen shows. */
export const isValidRecipientMobile = (mobile: string): boolean =>
  /^09[0-9]{9}$/.test(toLatinDigits(mobile).trim());

/** A number as it is typed, without its country code. */
export function normalizeRecipientMobile(text: string | null | undefined): string {
  const digits = digitsOnly(text ?? '');
  const isWhole = digits.startsWith('0098') || digits.length > MOBILE_LENGTH;
  return (isWhole ? normalizeMobile(digits) : digits).slice(0, MOBILE_LENGTH);
}

/** A customer's real number stands fixed. */
export function isRecipientMobileEditable(mobile: string | null | undefined): boolean {
  const number = normalizeRecipientMobile(mobile);
  return isPlaceholderMobile(number) || !isValidRecipientMobile(number);
}
