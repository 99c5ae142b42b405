/*
 * Turns a named preset into a pair of server dates that ends on the given day, going back by days
 * or to the start of a Jalali month or quarter.
 */
import { type ServerDate, toServerDate } from './dates';
import { addDays, dateOfJalali, type JalaliDay, jalaliOf, startOfDay } from './jalali';

/**
 * A new preset must get an entry in FIRST_DAY to compile, but nothing forces one in
 * PERIOD_PRESETS.
 */
export type PeriodPreset = 'today' | 'last7' | 'last30' | 'thisMonth' | 'thisQuarter';
/** Both ends belong to the period. */
export type DatePeriod = { preset: PeriodPreset; fromDate: ServerDate; toDate: ServerDate };

/** In the order in which they are offered. */
export const PERIOD_PRESETS: readonly { preset: PeriodPreset; title: string }[] = [
  { preset: 'today', title: 'امروز' },
  { preset: 'last7', title: '۷ روز اخیر' },
  { preset: 'last30', title: '۳۰ روز اخیر' },
  { preset: 'thisMonth', title: 'این ماه' },
  { preset: 'thisQuarter', title: 'فصل جاری' },
];

export const DEFAULT_PRESET: PeriodPreset = 'last30';

/**
 * Outside the convertible years the day itself is returned, so the period shrinks to one day.
 */
function jalaliStart(day: Date, firstMonth: (jalali: JalaliDay) => number): Date {
  const jalali = jalaliOf(day);
  return jalali ? dateOfJalali({ year: jalali.year, month: firstMonth(jalali), day: 1 }) : day;
}

const FIRST_DAY: Record<PeriodPreset, (day: Date) => Date> = {
  today: (day) => day,
  // Six back, not seven, as today counts too.
  last7: (day) => addDays(day, -6),
  last30: (day) => addDays(day, -29),
  thisMonth: (day) => jalaliStart(day, ({ month }) => month),
  // Month 5 gives 5 - (4 % 3) = 4.
  thisQuarter: (day) => jalaliStart(day, ({ month }) => month - ((month - 1) % 3)),
};

export function periodOf(preset: PeriodPreset, today: Date = new Date()): DatePeriod {
  const day = startOfDay(today);
  return { preset, fromDate: toServerDate(FIRST_DAY[preset](day)), toDate: toServerDate(day) };
}
