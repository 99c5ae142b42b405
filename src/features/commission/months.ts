/*
 * Names the current and the previous Jalali month and turns a month into the date range sent to
 * the server.
 */
import { type JalaliMonth, monthOf, moveMonth } from '@/design/calendar/month';
import { toServerDayStart } from '@/design/format/dates';
import { dateOfJalali, jalaliMonthLength } from '@/design/format/jalali';
import type { MonthRange } from './records';

export const currentShamsiYearMonth = (date = new Date()): JalaliMonth => monthOf(date);

export const previousShamsiYearMonth = (date = new Date()): JalaliMonth => moveMonth(monthOf(date), -1);

export function shamsiMonthRange({ year, month }: JalaliMonth): MonthRange {
  const startOf = (day: number) => toServerDayStart(dateOfJalali({ year, month, day }));
  // The end is the start of the last day, not of the next month: month 12 of 1403 has 30 days and
  // gives 2025-02-19 to 2025-03-20.
  return { fromDate: startOf(1), toDate: startOf(jalaliMonthLength(year, month)) };
}

export const statementYears = (year: number): number[] => [year - 2, year - 1, year];
