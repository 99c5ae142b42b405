/*
 * Turns optional server values into text for display.
 */
import { formatJalaliDateTime, type ServerDateValue } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';

/** The server leaves texts out, or sends them empty. */
export const textOrMissing = (text: string | null | undefined): string => text || MISSING;

/**
 * Empty parts drop out with their separator; with none left the result is '', not MISSING.
 */
export const joined = (...texts: (string | null | undefined)[]): string => texts.filter(Boolean).join(' · ');

export function momentText(value: ServerDateValue): string {
  const { date, time } = formatJalaliDateTime(value);
  return joined(date, time);
}
