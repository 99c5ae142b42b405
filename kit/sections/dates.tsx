/*
 * Prints Jalali dates as text, for checking by eye: first strings of the forms a server may send,
 * then each preset period counted from one fixed day.
 */
import { AppText } from '@/design/AppText';
import { formatJalaliDate, formatJalaliDateTime } from '@/design/format/dates';
import { PERIOD_PRESETS, periodOf } from '@/design/format/periods';
import { Card } from '@/design/layout/Card';

/**
 * A date alone, a time without a zone, a time in UTC and an empty string. The UTC one falls on the
 * next day in Tehran: 23:30 on 19 March is 03:00 on 20 March there.
 */
const VALUES = ['2024-03-20', '2024-03-20T10:15:00', '2024-03-19T23:30:00Z', ''];
/**
 * 15 May 2024, as months count from zero. With a fixed day the periods stay the same whenever the
 * page is opened.
 */
const DAY = new Date(2024, 4, 15);

export function DatesSection() {
  return (
    <>
      <Card title="از سرور">
        {VALUES.map((value) => {
          const { date, time } = formatJalaliDateTime(value);
          return <AppText key={value}>{time ? `${date} ${time}` : date}</AppText>;
        })}
      </Card>
      <Card title="بازه‌ها" subtitle={formatJalaliDate(DAY)}>
        {PERIOD_PRESETS.map(({ preset, title }) => {
          const { fromDate, toDate } = periodOf(preset, DAY);
          return (
            <AppText key={preset} variant="label">
              {`${title}: ${formatJalaliDate(fromDate)} تا ${formatJalaliDate(toDate)}`}
            </AppText>
          );
        })}
      </Card>
    </>
  );
}
