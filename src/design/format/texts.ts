import { toPersianDigits } from '@/core/text/digits';
import { MISSING } from './money';

const RIAL = 'ریال';

/** The amount text of the server without the currency that some of them carry. */
export function withoutRial(amount: string): string {
  const text = amount.trim();
  return text.endsWith(RIAL) ? text.slice(0, -RIAL.length).trim() : text;
}

export const withRial = (amount: string) => `${withoutRial(amount)} ${RIAL}`;

/** A number or code that keeps its order among Persian words: the parts of "1405-104" would change places there. */
export const isolated = (text: string) => `\u2066${text}\u2069`;

/** Vowel marks, tanween, shadda, sukun and the hamza above, which the app's font draws badly. */
export const withoutDiacritics = (text: string) => text.replace(/[\u064b-\u0652\u0654]/g, '');

export function htmlToText(html: string | null | undefined): string {
  return (html ?? '')
    .replace(/<\s*br\s*\/?\s*>/gi, '\n')
    .replace(/<\/(?:p|div|li|h[1-6])\s*>/gi, '\n')
    .replace(/<li[^>]*>/gi, '• ')
    .replace(/<[^>]*>/g, '')
    .replace(/&nbsp;/g, ' ')
    .replace(/&lt;/g, '<')
    .replace(/&gt;/g, '>')
    .replace(/&quot;/g, '"')
    .replace(/&#39;/g, "'")
    .replace(/&amp;/g, '&')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** A percentage with at most so many decimals, as "۱۲٫۵٪". Halves are rounded away from zero. */
export function percentText(percent: number | null | undefined, decimals = 1): string {
  if (typeof percent !== 'number' || !Number.isFinite(percent)) return MISSING;
  const scale = 10 ** decimals;
  // What is a half on paper may lie just below it as a number: 1.005 * 100 is 100.49999999999999.
  const rounded = Math.round(Number((Math.abs(percent) * scale).toPrecision(15))) / scale;
  const sign = percent < 0 && rounded > 0 ? '-' : '';
  return `${sign}${toPersianDigits(rounded).replace('.', '٫')}٪`;
}
