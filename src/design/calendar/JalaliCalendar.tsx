/*
 * Draws one Jalali month as a grid of tappable days, under a header that steps by month and a
 * title that swaps the grid for a year and month picker. Two pieces of state drive it: the month
 * in view, and the year being browsed in the picker, which is null while the picker is closed. The
 * selection is not state here: a tap goes out through `onPick`, and the highlight moves only when
 * the owner passes new `from` and `to` values. Month steps, year limits and the week layout come
 * from `./month`, so the components below only turn its results into views.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { isSameDay } from '../format/jalali';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { toneColors, useTheme } from '../theme';
import {
  type CalendarDay,
  clampYear,
  HOLIDAY_COLUMN,
  type JalaliMonth,
  MONTH_NAMES,
  monthOf,
  moveMonth,
  WEEKDAY_HEADS,
  weeksOf,
} from './month';

type JalaliCalendarProps = {
  testID: string;
  /**
   * In `single` mode only `from` is highlighted; `range` also highlights `to` and tints the days
   * between them.
   */
  mode: 'single' | 'range';
  /** The picked day, or the start of the range. */
  from: Date | null;
  /**
   * The end of the range, or null while it is open. `single` mode doesn't draw it, but the month
   * shown first still falls back to it when `from` is null.
   */
  to: Date | null;
  /** Called with the local start of the tapped day. */
  onPick: (day: Date) => void;
};

/**
 * Months count from 1 and the names array from 0, hence the `- 1`: year 1403, month 1 becomes
 * "فروردین ۱۴۰۳".
 */
const titleOf = ({ year, month }: JalaliMonth) => `${MONTH_NAMES[month - 1]} ${toPersianDigits(year)}`;

/** A month of days to pick from. What is selected comes from the owner alone. */
export function JalaliCalendar({ testID, mode, from, to, onPick }: JalaliCalendarProps) {
  const theme = useTheme();
  // The initializer runs on the first render only, so a later change of `from` or `to` doesn't
  // turn the page under the user. Today comes last, as the fallback for when both dates are null
  // or outside the Jalali calendar; `monthOf` throws if no date is usable.
  const [shown, setShown] = useState(() => monthOf(from, to, new Date()));
  // Null means that the picker is closed. A number is the year being browsed, which may differ
  // from `shown.year` until a month is tapped.
  const [pickerYear, setPickerYear] = useState<number | null>(null);
  const title = titleOf(shown);
  const pickerOpen = pickerYear !== null;
  const chevronIcon = pickerOpen ? 'chevron-up' : 'chevron-down';

  return (
    <View testID={testID} style={{ gap: theme.space[2] }}>
      <View style={styles.header}>
        <StepButton
          testID={`${testID}-next-month`}
          icon="chevron-right"
          label="ماه بعد"
          onPress={() => setShown(moveMonth(shown, 1))}
        />
        <Pressable
          testID={`${testID}-title`}
          onPress={() => setPickerYear(pickerOpen ? null : shown.year)}
          accessibilityRole="button"
          accessibilityLabel={`انتخاب ماه و سال، ${title}`}
          accessibilityState={{ expanded: pickerOpen }}
          style={[styles.title, { gap: theme.space[1] }]}
        >
          <AppText variant="heading5">{title}</AppText>
          <MdiIcon name={chevronIcon} size={20} color={theme.color.textSecondary} />
        </Pressable>
        <StepButton
          testID={`${testID}-prev-month`}
          icon="chevron-left"
          label="ماه قبل"
          onPress={() => setShown(moveMonth(shown, -1))}
        />
      </View>
      {pickerOpen ? (
        <MonthPicker
          testID={testID}
          year={pickerYear}
          shown={shown}
          onYear={setPickerYear}
          onMonth={(month) => {
            // The browsed year takes effect only here, together with the month. Closing the picker
            // by its title drops that year and leaves `shown` as it was.
            setShown({ year: pickerYear, month });
            setPickerYear(null);
          }}
        />
      ) : (
        <MonthDays testID={testID} shown={shown} mode={mode} from={from} to={to} onPick={onPick} />
      )}
    </View>
  );
}

type StepButtonProps = { testID: string; icon: MdiName; label: string; onPress: () => void };

/**
 * The button holds nothing but an icon, so `label` is what a screen reader announces. With
 * `hitSlop` the 40-point circle reacts to touches in an area of 56 by 56.
 */
function StepButton({ testID, icon, label, onPress }: StepButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable
      testID={testID}
      onPress={onPress}
      hitSlop={8}
      accessibilityRole="button"
      accessibilityLabel={label}
      style={({ pressed }) => [styles.step, pressed && { backgroundColor: color.accentSubtle }]}
    >
      <MdiIcon name={icon} color={color.textSecondary} />
    </Pressable>
  );
}

type MonthPickerProps = {
  testID: string;
  /**
   * The year being browsed, not necessarily the one in `shown`.
   */
  year: number;
  shown: JalaliMonth;
  onYear: (year: number) => void;
  /**
   * Gets the month counted from 1; the year isn't passed, because the owner already holds it.
   */
  onMonth: (month: number) => void;
};

/**
 * Keeps no state: both year buttons report the wanted year to the owner, which passes it back as
 * `year`. The year is clamped first, so at either limit a press hands back the same year and
 * nothing moves.
 */
function MonthPicker({ testID, year, shown, onYear, onMonth }: MonthPickerProps) {
  const { color, space, radius } = useTheme();
  return (
    <View testID={`${testID}-picker`} style={{ gap: space[2] }}>
      <View style={styles.header}>
        <StepButton
          testID={`${testID}-year-next`}
          icon="chevron-right"
          label="سال بعد"
          onPress={() => onYear(clampYear(year + 1))}
        />
        <AppText testID={`${testID}-year`} variant="heading5">
          {toPersianDigits(year)}
        </AppText>
        <StepButton
          testID={`${testID}-year-prev`}
          icon="chevron-left"
          label="سال قبل"
          onPress={() => onYear(clampYear(year - 1))}
        />
      </View>
      <View style={styles.months}>
        {MONTH_NAMES.map((name, index) => {
          const month = index + 1;
          // The year must match too: with month 1 of 1403 in view and 1404 being browsed, no month
          // is marked.
          const selected = shown.year === year && shown.month === month;
          return (
            <Pressable
              key={name}
              testID={`${testID}-month-${month}`}
              onPress={() => onMonth(month)}
              accessibilityRole="button"
              accessibilityLabel={titleOf({ year, month })}
              accessibilityState={{ selected }}
              style={({ pressed }) => [
                styles.month,
                { borderRadius: radius.md },
                pressed && { backgroundColor: color.accentSubtle },
              ]}
            >
              <AppText variant="label" style={{ color: selected ? color.accentDefault : color.textPrimary }}>
                {name}
              </AppText>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

type MonthDaysProps = JalaliCalendarProps & { shown: JalaliMonth };

/**
 * Lays out the rows of `weeksOf` under the weekday heads. Both use seven equal columns with
 * Saturday first, so a cell's column is also its weekday.
 */
function MonthDays({ testID, shown, mode, from, to, onPick }: MonthDaysProps) {
  const theme = useTheme();
  const { color } = theme;
  const danger = toneColors(theme, 'danger');
  const isSelected = ({ date }: CalendarDay) =>
    isSameDay(date, from) || (mode === 'range' && isSameDay(date, to));
  // Both comparisons are strict and both ends must be set: a range from day 1 to day 10 tints days
  // 2 to 9, and a range without an end tints nothing.
  const isBetween = ({ date }: CalendarDay) => mode === 'range' && !!from && !!to && date > from && date < to;
  // Builds the ID from the Jalali date in Latin digits with zero padding: day 5 of month 1 in
  // 1403, under the test ID `c`, gives `c-day-1403-01-05`. Tests find days by this form.
  const dayId = (day: number) =>
    `${testID}-day-${[String(shown.year).padStart(4, '0'), ...[shown.month, day].map((n) => String(n).padStart(2, '0'))].join('-')}`;

  return (
    <View>
      <View style={styles.week}>
        {WEEKDAY_HEADS.map((head, column) => (
          <AppText
            key={head}
            variant="caption"
            tone="muted"
            style={[styles.head, column === HOLIDAY_COLUMN && { color: danger.fg }]}
          >
            {head}
          </AppText>
        ))}
      </View>
      {weeksOf(shown).map((week, row) => (
        <View key={row} style={styles.week}>
          {week.map((cell, column) => {
            // A cell outside the month still takes up its column; without it, the days of a
            // partial week would slide under the wrong heads.
            if (!cell) return <View key={column} style={styles.cell} />;
            const selected = isSelected(cell);
            const number = toPersianDigits(cell.day);
            // Selection wins over the holiday colours, so a picked Friday looks like any other
            // picked day. An undefined fill leaves the circle transparent, and the range tint of
            // the cell shows through.
            const [fill, ink] = selected
              ? [color.accentDefault, color.textOnAccent]
              : cell.isHoliday
                ? [danger.bg, danger.fg]
                : [undefined, color.textPrimary];
            // The tint belongs to the cell rather than the circle, so neighbouring days join into
            // one band. `!selected` keeps it off the ends even if `to` carries a time later than
            // the start of its day.
            return (
              <View
                key={column}
                style={[styles.cell, !selected && isBetween(cell) && { backgroundColor: color.accentSubtle }]}
              >
                <Pressable
                  testID={dayId(cell.day)}
                  onPress={() => onPick(cell.date)}
                  accessibilityRole="button"
                  accessibilityLabel={`${number} ${titleOf(shown)}${cell.isHoliday ? '، تعطیل' : ''}`}
                  accessibilityState={{ selected }}
                  style={[styles.day, { backgroundColor: fill }]}
                >
                  <AppText variant="label" style={{ color: ink }}>
                    {number}
                  </AppText>
                </Pressable>
              </View>
            );
          })}
        </View>
      ))}
    </View>
  );
}

/**
 * Each circle has a radius of half its side. Three months of 33.33% stay just under the full
 * width, so they wrap into four rows of three.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { flexDirection: 'row', alignItems: 'center', minHeight: 40 },
  step: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  months: { flexDirection: 'row', flexWrap: 'wrap' },
  month: { width: '33.33%', height: 48, alignItems: 'center', justifyContent: 'center' },
  week: { flexDirection: 'row', height: 40, alignItems: 'center' },
  head: { flex: 1, textAlign: 'center' },
  cell: { flex: 1, height: 40, alignItems: 'center', justifyContent: 'center' },
  day: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
});
