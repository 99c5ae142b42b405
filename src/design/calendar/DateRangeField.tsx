/*
 * Lets the user choose a range of dates in one bottom sheet that two boxes open, one for the start
 * and one for the end. The boxes show the owner's `value`; the calendar and the summary above it
 * show `pending`, a copy taken when a box is pressed. Each day picked goes through `nextRange` to
 * give the next copy. The owner hears of a change only through `finish`, when the user confirms or
 * clears.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { jalaliInputOf } from '../format/dates';
import { MISSING } from '../format/money';
import { FieldError } from '../inputs/FieldError';
import { BottomSheet } from '../sheets/BottomSheet';
import { useTheme } from '../theme';
import { DateActions, DateBox } from './fieldParts';
import { JalaliCalendar } from './JalaliCalendar';
import { type DateRange, nextRange } from './range';

type DateRangeFieldProps = {
  value: DateRange;
  /** May hand over a start without an end; the owner decides whether to accept that. */
  onChange: (value: DateRange) => void;
  fromLabel?: string;
  toLabel?: string;
  error?: string;
  testID: string;
};

/**
 * Both the first state of the sheet and what clearing hands to the owner.
 */
const EMPTY: DateRange = { from: null, to: null };

export function DateRangeField({
  value,
  onChange,
  fromLabel = 'از تاریخ',
  toLabel = 'تا تاریخ',
  error,
  testID,
}: DateRangeFieldProps) {
  const theme = useTheme();
  const [open, setOpen] = useState(false);
  // Closing the sheet without a button leaves the picks here, unreported, until the next opening
  // replaces them.
  const [pending, setPending] = useState(EMPTY);
  // Confirming is possible at any time, so `result` may lack its end or be wholly empty.
  const finish = (result: DateRange) => {
    setOpen(false);
    onChange(result);
  };
  // Built from `pending`, so it follows each pick before anything is confirmed. With only a start
  // chosen, the second part shows `MISSING` after its label.
  const summary = [
    `${fromLabel}: ${jalaliInputOf(pending.from) || MISSING}`,
    `${toLabel}: ${jalaliInputOf(pending.to) || MISSING}`,
  ].join('  ·  ');
  return (
    <View style={{ gap: theme.space[1] }}>
      <View style={[styles.boxes, { gap: theme.space[2] }]}>
        {(['from', 'to'] as const).map((end) => {
          // `end` serves as the key into the range, the suffix of the test ID and the choice of
          // label, so it must stay one of the two names in `DateRange`.
          const label = end === 'from' ? fromLabel : toLabel;
          // Null until the owner holds this end; the accessibility label is then the bare label,
          // without a colon and a date.
          const date = value[end];
          return (
            <View key={end} style={styles.box}>
              <DateBox
                testID={`${testID}-${end}`}
                value={date}
                caption={label}
                placeholder="انتخاب"
                accessibilityLabel={date ? `${label}: ${jalaliInputOf(date)}` : label}
                invalid={!!error}
                onPress={() => {
                  // Either box loads the whole range, and the sheet isn't told which one was
                  // pressed: what a picked day changes depends on `pending` and the day alone.
                  setPending(value);
                  setOpen(true);
                }}
              />
            </View>
          );
        })}
      </View>
      <FieldError text={error} />
      <BottomSheet
        testID={`${testID}-sheet`}
        title="بازهٔ زمانی"
        visible={open}
        onClose={() => setOpen(false)}
        footer={
          <DateActions
            testID={testID}
            canConfirm={true}
            onClear={() => finish(EMPTY)}
            onConfirm={() => finish(pending)}
          />
        }
      >
        <AppText variant="caption" tone="secondary">
          {summary}
        </AppText>
        <JalaliCalendar
          testID={`${testID}-calendar`}
          mode="range"
          from={pending.from}
          to={pending.to}
          onPick={(day) => setPending(nextRange(pending, day))}
        />
      </BottomSheet>
    </View>
  );
}

/**
 * Equal `flex` gives both boxes half of the row, whether or not they hold a date.
 */
const styles = StyleSheet.create({ boxes: { flexDirection: 'row' }, box: { flex: 1 } });
