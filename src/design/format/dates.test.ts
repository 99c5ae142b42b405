/*
 * Checks the way from server dates to Jalali text and back, and the periods built on those dates.
 * Tables of inputs cover the readers and writers within the test process. Where the time zone
 * matters, a script runs in a child process under a zone of its own and hands its result back as
 * JSON on standard output. The century check works that way too: it collects the days that fail,
 * so an empty list is a pass.
 */
import { execFileSync } from 'node:child_process';
import { resolve } from 'node:path';
import {
  formatJalaliDate,
  formatJalaliDateTime,
  formatTime,
  jalaliInputOf,
  parseJalaliInput,
  parseServerDate,
  toServerDate,
} from './dates';
import { PERIOD_PRESETS, periodOf } from './periods';

// A time shows from one full minute past the start of the day, so 00:00:59 still counts as a day
// without a time. Year 1 falls below the Jalali range, which gives the dash and also suppresses
// its 08:30.
test.each([
  ['2024-03-20', '۱۴۰۳/۰۱/۰۱', ''],
  ['2024-03-20T00:00:59', '۱۴۰۳/۰۱/۰۱', ''],
  ['2024-03-20T00:01:00', '۱۴۰۳/۰۱/۰۱', '۰۰:۰۱'],
  ['2024-03-20T10:15', '۱۴۰۳/۰۱/۰۱', '۱۰:۱۵'],
  ['2024-02-30', '—', ''],
  ['2024-03-20T24:10:00', '—', ''],
  ['فردا', '—', ''],
  // Placeholders of the server for "no date" lie outside the calendar.
  ['0001-01-01T00:00:00', '—', ''],
  ['0001-01-01T08:30:00', '—', ''],
  ['', '—', ''],
  [null, '—', ''],
  [new Date(Number.NaN), '—', ''],
])('formatJalaliDateTime of %p', (value, date, time) => {
  expect(formatJalaliDateTime(value)).toEqual({ date, time });
  expect(formatJalaliDate(value)).toBe(date);
});

// Unlike formatJalaliDateTime, formatTime does write midnight. A value of 0 is falsy, so it reads
// as no date and not as the epoch.
test('a time of day and a server date are those of the local day', () => {
  expect(formatTime('2024-03-20T00:00:00')).toBe('۰۰:۰۰');
  expect(formatTime('nothing')).toBe('');
  expect(toServerDate(new Date(2024, 2, 5, 23, 59))).toBe('2024-03-05');
  expect(parseServerDate(0)).toBeNull();
});

// 1403 is a leap year, so its month 12 has a day 30 that 1404 lacks. Months 0 and 13 and the year
// 9999 get a month length of 0, which no day can satisfy.
test.each([
  ['۱۴۰۳/۱/۱', '2024-03-20'],
  [' 1403-01-01 ', '2024-03-20'],
  ['1403/12/30', '2025-03-20'],
  ['1404/12/30', null],
  ['1403/07/31', null],
  ['1403/13/01', null],
  ['1403/00/10', null],
  ['1403/01/00', null],
  ['140/01/01', null],
  ['1403.01.01', null],
  ['1403/1/1/1', null],
  ['9999/01/01', null],
])('parseJalaliInput of %p', (text, expected) => {
  const date = parseJalaliInput(text);
  // A refused text stays null here, so it is compared with the null in the table.
  expect(date && toServerDate(date)).toBe(expected);
  expect(date?.getHours() ?? 0).toBe(0);
});

test('the periods of a day', () => {
  const firstDays = (day: Date) => PERIOD_PRESETS.map(({ preset }) => periodOf(preset, day).fromDate);
  const day = new Date(2024, 4, 15, 23, 30);
  // The day is 1403/02/26: six days back is May 9 and 29 back is April 16. Its month began on
  // April 20, and its quarter with month 1, on March 20.
  expect(firstDays(day)).toEqual(['2024-05-15', '2024-05-09', '2024-04-16', '2024-04-20', '2024-03-20']);
  expect(periodOf('last7', day)).toMatchObject({ preset: 'last7', toDate: '2024-05-15' });
  expect(firstDays(new Date(2024, 11, 21)).slice(3)).toEqual(['2024-12-21', '2024-12-21']);
  // The last day of month 12: the quarter goes back to month 10, since 12 - (11 % 3) = 10.
  expect(firstDays(new Date(2025, 2, 20)).slice(3)).toEqual(['2025-02-19', '2024-12-21']);
});

/** Runs a module in a process of its own, as the time zone of this one is fixed. */
function runIn(zone: string, module: string): unknown {
  // The working directory is the project root, from which the script's "./src/..." imports
  // resolve. A child that exits with an error makes this call throw, which fails the test.
  const output = execFileSync(
    process.execPath,
    ['--import', 'tsx', '--input-type=module', '--eval', module],
    { cwd: resolve(__dirname, '../../..'), env: { ...process.env, TZ: zone }, encoding: 'utf8' },
  );
  // The module must print a single JSON value and nothing else.
  return JSON.parse(output);
}

test('an instant is shown in local time', () => {
  // Tehran is 3:30 ahead of UTC here: 23:30Z becomes 03:00 of the next day, and 01:15 at -02:30 is
  // 03:45Z, shown as 07:15.
  const texts = ['2024-03-19T23:30:00Z', '2024-03-20T01:15:00.1234567-02:30', '2022-03-22T00:00:00'];
  const module = `
    import { formatJalaliDateTime } from './src/design/format/dates.ts';
    console.log(JSON.stringify(${JSON.stringify(texts)}.map(formatJalaliDateTime)));`;
  expect(runIn('Asia/Tehran', module)).toEqual([
    { date: '۱۴۰۳/۰۱/۰۱', time: '۰۳:۰۰' },
    { date: '۱۴۰۳/۰۱/۰۱', time: '۰۷:۱۵' },
    // The clocks went forward at midnight: the day began at 01:00.
    { date: '۱۴۰۱/۰۱/۰۲', time: '' },
  ]);
});

/** Every day of a century, checked against the platform's own Persian calendar. */
const CENTURY_CHECK = `
import * as dates from './src/design/format/dates.ts';
import * as month from './src/design/calendar/month.ts';
const persian = new Intl.DateTimeFormat('en-u-ca-persian-nu-latn',
  { timeZone: 'UTC', year: 'numeric', month: '2-digit', day: '2-digit' });
const faults = [];
let shownMonth = '';
let cells = [];
for (let at = Date.UTC(1950, 0, 1); at < Date.UTC(2050, 0, 1); at += 864e5) {
  const text = new Date(at).toISOString().slice(0, 10);
  const part = Object.fromEntries(persian.formatToParts(at).map(({ type, value }) => [type, value]));
  const expected = [part.year, part.month, part.day].join('/');
  const date = dates.parseServerDate(text);
  const shown = dates.formatJalaliDateTime(text);
  const typed = dates.parseJalaliInput(expected);
  if (shownMonth !== part.year + part.month) {
    shownMonth = part.year + part.month;
    cells = month.weeksOf({ year: +part.year, month: +part.month }).flat();
  }
  const cell = cells.find((cell) => cell?.day === +part.day);
  const column = (new Date(at).getUTCDay() + 1) % 7;
  if (dates.toServerDate(date) !== text || shown.time !== '' || typed?.getTime() !== date.getTime()
    || dates.parseJalaliInput(shown.date)?.getTime() !== date.getTime()
    || cell?.date.getTime() !== date.getTime() || cell.isHoliday !== (column === 6)) faults.push(text);
}
console.log(JSON.stringify([new Date(2024, 0, 1).getTimezoneOffset(), faults.slice(0, 5)]));
`;

// Offsets have the sign of getTimezoneOffset, negative east of UTC. Comparing them proves that the
// child really took the zone.
test.each([
  ['Asia/Tehran', -210],
  ['America/New_York', 300],
  ['Pacific/Auckland', -780],
  ['America/Havana', 300],
])(
  'each day is the same day in %s',
  (zone, offset) => {
    expect(runIn(zone, CENTURY_CHECK)).toEqual([offset, []]);
  },
  30_000,
);

test('a date goes through its input text and back', () => {
  expect(jalaliInputOf(null)).toBe('');
  expect(jalaliInputOf(new Date(2024, 2, 20, 12))).toBe('۱۴۰۳/۰۱/۰۱');
});
