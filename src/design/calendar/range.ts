export type DateRange = { from: Date | null; to: Date | null };

/** The range after a tap on a day: it is completed by a later day and starts anew otherwise. */
export function nextRange({ from, to }: DateRange, day: Date): DateRange {
  return !from || to || day < from ? { from: day, to: null } : { from, to: day };
}
