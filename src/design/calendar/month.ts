import {
  dateOfJalali,
  FIRST_JALALI_YEAR,
  jalaliMonthLength,
  jalaliOf,
  LAST_JALALI_YEAR,
} from '../format/jalali';

export type JalaliMonth = { year: number; month: number };
export type CalendarDay = { date: Date; day: number; isHoliday: boolean };

export const MONTH_NAMES = [
  'فروردین',
  'اردیبهشت',
  'خرداد',
  'تیر',
  'مرداد',
  'شهریور',
  'مهر',
  'آبان',
  'آذر',
  'دی',
  'بهمن',
  'اسفند',
] as const;

/** Saturday to Friday; the last is the holiday. */
export const WEEKDAY_HEADS = ['ش', 'ی', 'د', 'س', 'چ', 'پ', 'ج'] as const;
export const HOLIDAY_COLUMN = 6;

export const clampYear = (year: number): number =>
  Math.min(LAST_JALALI_YEAR, Math.max(FIRST_JALALI_YEAR, year));

/** The month of the first date that isn't null and lies in the Jalali calendar. */
export function monthOf(...dates: (Date | null)[]): JalaliMonth {
  for (const date of dates) {
    const jalali = date && jalaliOf(date);
    if (jalali) return { year: jalali.year, month: jalali.month };
  }
  throw new RangeError('None of the dates lies in the Jalali calendar.');
}

/** The next or the previous month; beyond the years that can be converted, the same month. */
export function moveMonth({ year, month }: JalaliMonth, step: 1 | -1): JalaliMonth {
  const index = year * 12 + month - 1 + step;
  const moved = { year: Math.floor(index / 12), month: (index % 12) + 1 };
  return clampYear(moved.year) === moved.year ? moved : { year, month };
}

/** The weeks of a month, Saturday first; null is a cell outside the month. */
export function weeksOf({ year, month }: JalaliMonth): (CalendarDay | null)[][] {
  const first = dateOfJalali({ year, month, day: 1 });
  const lead = (first.getDay() + 1) % 7;
  const length = jalaliMonthLength(year, month);
  return Array.from({ length: Math.ceil((lead + length) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, column) => {
      const day = week * 7 + column - lead + 1;
      if (day < 1 || day > length) return null;
      return { date: dateOfJalali({ year, month, day }), day, isHoliday: column === HOLIDAY_COLUMN };
    }),
  );
}
