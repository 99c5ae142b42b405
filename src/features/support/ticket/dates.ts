/*
 * Joins the date and time of one value; trimming drops the space left over when either part is
 * empty.
 */
import { formatJalaliDate, formatTime } from '@/design/format/dates';

export const dateAndTime = (date: string | null | undefined): string =>
  `${formatJalaliDate(date)} ${formatTime(date)}`.trim();
