/*
 * Checks the calendar from the inside out: first the pure month layout and range rules, then the
 * calendar on its own, then the two fields that put it in a sheet. The widget tests press elements
 * by test ID and read the results from labels, selected states and the `onChange` mocks. Dates go
 * in as Gregorian days and come back as Jalali labels or server date strings, so the conversion is
 * tested along the way.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { showWidget } from '@/testing/render';
import { toServerDate } from '../format/dates';
import { DateField } from './DateField';
import { DateRangeField } from './DateRangeField';
import { JalaliCalendar } from './JalaliCalendar';
import { weeksOf } from './month';
import { type DateRange, nextRange } from './range';

/**
 * Takes the Gregorian month counted from 1, in 2024: `day(3, 24)` is 24 March, which is 5
 * Farvardin 1403.
 */
const day = (month: number, date: number) => new Date(2024, month - 1, date);
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
/**
 * Turns a date into its server string so that expectations don't depend on the time of day; null
 * stays null.
 */
const shown = (date: Date | null) => date && toServerDate(date);

test('a month is laid out from Saturday and follows the leap years', () => {
  // Returns the number of empty cells before day 1, the number of days, and the number of weeks.
  const layout = (year: number, month: number) => {
    const cells = weeksOf({ year, month }).flat();
    return [cells.findIndex(Boolean), cells.filter(Boolean).length, cells.length / 7];
  };
  expect(layout(1403, 2)).toEqual([0, 31, 5]);
  // This month starts on a Friday, the last column: 6 empty cells and 31 days make 37, which needs
  // 6 rows.
  expect(layout(1403, 4)).toEqual([6, 31, 6]);
  expect(weeksOf({ year: 1403, month: 4 })[0]?.[6]).toMatchObject({ day: 1, isHoliday: true });
  // The last month has 30 days in 1403, a leap year, and 29 in 1404.
  expect([layout(1403, 12)[1], layout(1404, 12)[1]]).toEqual([30, 29]);
});

test('a range is completed by a later day and starts anew otherwise', () => {
  const [a, b, c] = [day(4, 3), day(4, 9), day(4, 20)] as const;
  expect(nextRange({ from: null, to: null }, b)).toEqual({ from: b, to: null });
  expect(nextRange({ from: b, to: null }, c)).toEqual({ from: b, to: c });
  // A second tap on the start isn't earlier than it, so it completes a range of one day.
  expect(nextRange({ from: b, to: null }, b)).toEqual({ from: b, to: b });
  expect(nextRange({ from: b, to: null }, a)).toEqual({ from: a, to: null });
  expect(nextRange({ from: a, to: b }, c)).toEqual({ from: c, to: null });
});

test('the calendar moves by month, and by the picker', async () => {
  const onPick = jest.fn();
  await showWidget(<JalaliCalendar testID="c" mode="single" from={day(3, 24)} to={null} onPick={onPick} />);
  // A function, because the label has to be read afresh after each press.
  const title = () => screen.getByRole('button', { name: /^انتخاب ماه و سال/ }).props.accessibilityLabel;
  expect(screen.getByTestId('c-day-1403-01-05')).toBeSelected();
  expect(screen.getByRole('button', { name: '۳ فروردین ۱۴۰۳، تعطیل' })).toBeTruthy();
  await press('c-prev-month');
  expect(title()).toContain('اسفند ۱۴۰۲');
  await press('c-next-month');
  await press('c-title');
  expect(screen.getByTestId('c-month-1')).toBeSelected();
  await press('c-year-next');
  // Only the browsed year has moved to 1404; the month in view is still in 1403.
  expect(screen.getByTestId('c-month-1')).not.toBeSelected();
  await press('c-month-12');
  expect(title()).toContain('اسفند ۱۴۰۴');
  expect(screen.queryByTestId('c-day-1404-12-30')).toBeNull();
  await press('c-day-1404-12-29');
  expect(shown(onPick.mock.calls[0][0])).toBe('2026-03-20');
});

/**
 * Plays the owner of a controlled field: it reports each change as a string, then stores the date
 * so that the field shows it.
 */
function DueDate({ onChange }: { onChange: (day: string | null) => void }) {
  const [value, setValue] = useState<Date | null>(null);
  const take = (next: Date | null) => {
    onChange(shown(next));
    setValue(next);
  };
  return <DateField testID="due" label="سررسید" value={value} onChange={take} />;
}

test('a date field hands over what is confirmed or cleared, and nothing else', async () => {
  const onChange = jest.fn();
  await showWidget(<DueDate onChange={onChange} />);
  await press('due');
  expect(screen.getByTestId('due-confirm')).toBeDisabled();
  await press('due-calendar-title');
  // The field starts without a value, so the year depends on the day the test runs. It is read
  // from the picker, each Persian digit being replaced by its index in the digit string.
  const year = Number(
    screen
      .getByTestId('due-calendar-year')
      .props.children.replace(/./g, (digit: string) => '۰۱۲۳۴۵۶۷۸۹'.indexOf(digit)),
  );
  await press('due-calendar-month-1');
  await press(`due-calendar-day-${year}-01-10`);
  // Closing the sheet must discard the picked day.
  await press('due-sheet-close');
  expect(onChange).not.toHaveBeenCalled();

  await press('due');
  // The discarded day must not come back as a pick. The next press also relies on the calendar
  // still showing month 1, since the picker isn't opened again.
  expect(screen.getByTestId('due-confirm')).toBeDisabled();
  await press(`due-calendar-day-${year}-01-10`);
  await press('due-confirm');
  // 1 Farvardin falls on 20 or 21 March, so the tenth is 29 or 30 March, depending on the year.
  expect(onChange).toHaveBeenLastCalledWith(expect.stringMatching(/-03-(29|30)$/));
  await press('due');
  await press('due-clear');
  expect(onChange).toHaveBeenLastCalledWith(null);
  expect(onChange).toHaveBeenCalledTimes(2);
});

test('a range field hands over a start without an end, and two nulls when cleared', async () => {
  // The mock returns the range as strings, so the assertions can compare return values instead of
  // `Date` objects.
  const onChange = jest.fn((range: DateRange) => [shown(range.from), shown(range.to)]);
  await showWidget(
    <DateRangeField testID="r" value={{ from: day(4, 20), to: day(4, 25) }} onChange={onChange} />,
  );
  expect(screen.getByRole('button', { name: 'از تاریخ: ۱۴۰۳/۰۲/۰۱' })).toBeTruthy();
  await press('r-to');
  // The range was already complete, so this tap starts a new one, although the sheet was opened
  // from the `to` box.
  await press('r-calendar-day-1403-02-10');
  expect(screen.getByText('از تاریخ: ۱۴۰۳/۰۲/۱۰  ·  تا تاریخ: —')).toBeTruthy();
  await press('r-confirm');
  expect(onChange).toHaveLastReturnedWith(['2024-04-29', null]);
  await press('r-from');
  await press('r-clear');
  expect(onChange).toHaveLastReturnedWith([null, null]);
});
