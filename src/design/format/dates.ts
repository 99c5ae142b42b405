import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { dateOfJalali, jalaliMonthLength, jalaliOf, localDay, startOfDay } from './jalali';
import { MISSING } from './money';

/** A day as the server takes it: the Gregorian "YYYY-MM-DD" of the device's local day. */
export type ServerDate = string;
/** "yyyy/MM/dd" of the Jalali calendar in Persian digits. */
export type JalaliDateText = string;
/** A date as the server gives it: ISO 8601 text, milliseconds, or a date that was read already. */
export type ServerDateValue = Date | string | number | null | undefined;

const ISO_DATE =
  /^(\d{4})-(\d{2})-(\d{2})(?:T(\d{2}):(\d{2})(?::(\d{2})(?:\.(\d+))?)?(Z|[+-]\d{2}:\d{2})?)?$/;

const twoDigits = (n: number) => String(n).padStart(2, '0');

function offsetMinutes(zone: string): number {
  if (zone === 'Z') return 0;
  const minutes = Number(zone.slice(1, 3)) * 60 + Number(zone.slice(4));
  return zone.startsWith('-') ? -minutes : minutes;
}

function readIsoDate(text: string): Date | null {
  const match = ISO_DATE.exec(text.trim());
  if (!match) return null;
  const [year, month, day, hour, minute, second] = match.slice(1, 7).map((part) => Number(part ?? 0)) as [
    number,
    number,
    number,
    number,
    number,
    number,
  ];
  const date = localDay(year, month, day);
  // A day that the month lacks would quietly become one of the next month.
  if (month < 1 || month > 12 || date.getDate() !== day) return null;
  if (hour > 23 || minute > 59 || second > 59) return null;
  const milliseconds = Math.floor(Number(`0.${match[7] ?? 0}`) * 1000);
  const zone = match[8];
  if (zone) {
    const instant = new Date(0);
    instant.setUTCFullYear(year, month - 1, day);
    instant.setUTCHours(hour, minute - offsetMinutes(zone), second, milliseconds);
    return instant;
  }
  if (match[4]) date.setHours(hour, minute, second, milliseconds);
  return date;
}

/** A text without a zone is local time, and a date alone is the local start of that very day. */
export function parseServerDate(value: ServerDateValue): Date | null {
  if (!value) return null;
  const date = typeof value === 'string' ? readIsoDate(value) : new Date(value);
  return date && !Number.isNaN(date.getTime()) ? date : null;
}

export function jalaliInputOf(date: Date | null | undefined): JalaliDateText {
  const jalali = date && jalaliOf(date);
  if (!jalali) return '';
  const { year, month, day } = jalali;
  return toPersianDigits(`${String(year).padStart(4, '0')}/${twoDigits(month)}/${twoDigits(day)}`);
}

export function formatJalaliDate(value: ServerDateValue): JalaliDateText {
  return jalaliInputOf(parseServerDate(value)) || MISSING;
}

export function formatTime(value: ServerDateValue): string {
  const date = parseServerDate(value);
  return date ? toPersianDigits(`${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`) : '';
}

/** The time is empty at midnight, which is how the server sends a day without a time. */
export function formatJalaliDateTime(value: ServerDateValue): { date: JalaliDateText; time: string } {
  const date = parseServerDate(value);
  const text = formatJalaliDate(date);
  // Measured from the start of the day: where the clocks go forward at midnight, the day starts at 01:00.
  const hasTime = date !== null && text !== MISSING && date.getTime() - startOfDay(date).getTime() >= 60_000;
  return { date: text, time: hasTime ? formatTime(date) : '' };
}

export function toServerDate(date: Date): ServerDate {
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** The first moment of a day, without a zone: how the server takes a day where it expects a time too. */
export const toServerDayStart = (day: Date | ServerDate): string =>
  `${typeof day === 'string' ? day : toServerDate(day)}T00:00:00`;

/** The local start of a typed Jalali day; null when the text is malformed or the day does not exist. */
export function parseJalaliInput(text: string): Date | null {
  const match = /^(\d{4})\/(\d{1,2})\/(\d{1,2})$/.exec(toLatinDigits(text.trim()).replace(/-/g, '/'));
  if (!match) return null;
  const [year, month, day] = match.slice(1).map(Number) as [number, number, number];
  return day >= 1 && day <= jalaliMonthLength(year, month) ? dateOfJalali({ year, month, day }) : null;
}
