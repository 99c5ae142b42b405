/*
 * Shows the date fields and the open calendar side by side on shared state. One day feeds both
 * single fields and the single calendar, one range feeds the range field and the range calendar,
 * so a pick in one place shows in the others.
 */
import { useState } from 'react';
import { DateField } from '@/design/calendar/DateField';
import { DateRangeField } from '@/design/calendar/DateRangeField';
import { JalaliCalendar } from '@/design/calendar/JalaliCalendar';
import { type DateRange, nextRange } from '@/design/calendar/range';
import { Card } from '@/design/layout/Card';

export function CalendarSection() {
  // Null until something is picked; the open calendar then starts at 25 June 2024, while the
  // fields get the null itself.
  const [day, setDay] = useState<Date | null>(null);
  // Months count from zero in `Date`, so this is 24 April to 6 May 2024. The range calendar
  // reports single days, and `nextRange` makes the new range from the old one and that day.
  const [range, setRange] = useState<DateRange>({ from: new Date(2024, 3, 24), to: new Date(2024, 4, 6) });
  return (
    <>
      <DateField testID="kit-date" label="تاریخ تحویل" value={day} onChange={setDay} />
      <DateField
        testID="kit-date-error"
        label="تاریخ سررسید"
        value={day}
        onChange={setDay}
        error="تاریخ را انتخاب کنید"
      />
      <DateRangeField testID="kit-range" value={range} onChange={setRange} />
      <Card title="یک روز">
        <JalaliCalendar
          testID="kit-single"
          mode="single"
          from={day ?? new Date(2024, 5, 25)}
          to={null}
          onPick={setDay}
        />
      </Card>
      <Card title="بازه">
        <JalaliCalendar
          testID="kit-days"
          mode="range"
          {...range}
          onPick={(picked) => setRange(nextRange(range, picked))}
        />
      </Card>
    </>
  );
}
