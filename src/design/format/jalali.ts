import { jalaaliMonthLength, toGregorian, toJalaali } from 'jalaali-js';

/** A day of the Jalali calendar; months and days count from 1. */
export type JalaliDay = { year: number; month: number; day: number };

/** The years that the conversion knows. */
export const FIRST_JALALI_YEAR = 1;
export const LAST_JALALI_YEAR = 3177;

/** The local start of a Gregorian day; the day of the month may run past either end of the month. */
export function localDay(year: number, month: number, day: number): Date {
  const date = new Date(2000, 0, 1);
  // Not through the constructor, which reads the years 0 to 99 as 1900 to 1999.
  date.setFullYear(year, month - 1, day);
  return date;
}

export function startOfDay(date: Date): Date {
  return localDay(date.getFullYear(), date.getMonth() + 1, date.getDate());
}

export function addDays(date: Date, days: number): Date {
  const result = new Date(date);
  result.setDate(result.getDate() + days);
  return result;
}

export function isSameDay(a: Date | null, b: Date | null): boolean {
  return !!a && !!b && startOfDay(a).getTime() === startOfDay(b).getTime();
}

/** The Jalali day of the local date; null beyond the years that the conversion knows. */
export function jalaliOf(date: Date): JalaliDay | null {
  const year = date.getFullYear();
  if (!(year - 621 > FIRST_JALALI_YEAR && year - 621 < LAST_JALALI_YEAR)) return null;
  const { jy, jm, jd } = toJalaali(year, date.getMonth() + 1, date.getDate());
  return { year: jy, month: jm, day: jd };
}

/** The local start of a Jalali day. */
export function dateOfJalali({ year, month, day }: JalaliDay): Date {
  const { gy, gm, gd } = toGregorian(year, month, day);
  return localDay(gy, gm, gd);
}

/** 29, 30 or 31, leap years included; 0 for a month that does not exist. */
export function jalaliMonthLength(year: number, month: number): number {
  if (year < FIRST_JALALI_YEAR || year > LAST_JALALI_YEAR || month < 1 || month > 12) return 0;
  return jalaaliMonthLength(year, month);
}

/** The same day of a Jalali month so many months on (or back), or the last day of a month that is too short for it. */
export function addJalaliMonths(date: Date, months: number): Date {
  const jalali = jalaliOf(date);
  if (!jalali) return startOfDay(date);
  const index = jalali.year * 12 + jalali.month - 1 + months;
  const [year, month] = [Math.floor(index / 12), (index % 12) + 1];
  return dateOfJalali({ year, month, day: Math.min(jalali.day, jalaliMonthLength(year, month)) });
}
