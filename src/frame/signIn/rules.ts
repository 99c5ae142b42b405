import { MOBILE_LENGTH, normalizeMobile, toLatinDigits } from '@/core/text/digits';

/** Digits of a code sent by SMS. */
export const OTP_LENGTH = 4;
/** Digits of a captcha's answer. */
export const CAPTCHA_LENGTH = 4;
/** How long the user waits after a code was sent. */
export const OTP_SECONDS = 120;

/** A business title is "name - market"; the market may be missing. */
export function splitProfileTitle(title: string | null | undefined): { name: string; market: string } {
  const text = title ?? '';
  const separator = text.indexOf(' - ');
  if (separator < 0) return { name: text, market: '' };
  return { name: text.slice(0, separator), market: text.slice(separator + 3) };
}

export function formatCountdown(seconds: number): string {
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
}

/** The whole seconds that are left of the wait for a new code. */
export function secondsLeft(sentAt: number, now: number): number {
  return Math.max(0, OTP_SECONDS - Math.floor((now - sentAt) / 1000));
}

/** What was typed into a code field: at most `length` Latin digits. */
export function codeInput(text: string, length: number): string {
  return toLatinDigits(text).replace(/\D/g, '').slice(0, length);
}

/**
 * What was typed or pasted into a mobile field. Numbers copied from the contacts carry a country code and
 * invisible direction marks, so the text is normalised whole before it is cut.
 */
export function mobileInput(text: string): string {
  const number = toLatinDigits(text).replace(/[^\d+]/g, '');
  return normalizeMobile(number).replace(/\D/g, '').slice(0, MOBILE_LENGTH);
}
