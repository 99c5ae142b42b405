import { parseServerDate, type ServerDate, toServerDate, toServerDayStart } from '@/design/format/dates';
import { periodOf } from '@/design/format/periods';
import type { ChipOption } from '@/design/inputs/ChipGroup';

/** "fiscal" is the current fiscal year, which the server takes when no dates are sent. */
export type CardRangePreset = 'fiscal' | 'last30' | 'thisMonth' | 'custom';

/** The range as it is chosen: local days at midnight. */
export type CardDates = { fromDate: Date | null; toDate: Date | null };

/** The range as it is sent: both ends or neither. */
export type CardRange = { fromDate: string | null; toDate: string | null };

export const RANGE_OPTIONS: readonly ChipOption<CardRangePreset>[] = [
  { value: 'fiscal', label: 'سال مالی جاری' },
  { value: 'last30', label: '۳۰ روز اخیر' },
  { value: 'thisMonth', label: 'این ماه' },
];

export type ChosenRange = { preset: CardRangePreset; dates: CardDates };

const NO_DATES: CardDates = { fromDate: null, toDate: null };
export const FISCAL_YEAR: ChosenRange = { preset: 'fiscal', dates: NO_DATES };

export const REVERSED_RANGE = 'تاریخ پایان نباید پیش از شروع باشد.';
const HALF_RANGE = 'هر دو تاریخ را وارد کنید؛ تا آن زمان سال مالی جاری نمایش داده می‌شود.';

export const dayOf = (text: string | null): Date | null => parseServerDate(text?.slice(0, 10));

export const serverDayOf = (day: Date | null): ServerDate | null => day && toServerDate(day);

export function datesOf(preset: CardRangePreset, today = new Date()): CardDates {
  if (preset !== 'last30' && preset !== 'thisMonth') return NO_DATES;
  const { fromDate, toDate } = periodOf(preset, today);
  return { fromDate: dayOf(fromDate), toDate: dayOf(toDate) };
}

export function rangeProblemOf({ fromDate, toDate }: CardDates): string | undefined {
  if (fromDate && toDate) return fromDate > toDate ? REVERSED_RANGE : undefined;
  return fromDate || toDate ? HALF_RANGE : undefined;
}

/** Dates that make no range leave it to the server. */
export function rangeOfDates(dates: CardDates): CardRange {
  const { fromDate, toDate } = dates;
  if (!fromDate || !toDate || rangeProblemOf(dates)) return { fromDate: null, toDate: null };
  // The server takes the start of both days, and counts the last one in.
  return { fromDate: toServerDayStart(fromDate), toDate: toServerDayStart(toDate) };
}
