/*
 * Lets the user choose one date in a bottom sheet and hands it to the owner only when it is
 * confirmed or cleared. The box shows the owner's `value`, while the calendar works on a copy held
 * here. Pressing the box copies the value and opens the sheet; a pick changes the copy alone, and
 * the buttons in the footer end the choice through `finish`.
 */
import { useState } from 'react';
import { AppText } from '../AppText';
import { FieldError } from '../inputs/FieldError';
import { FieldArea } from '../layout/typedField';
import { BottomSheet } from '../sheets/BottomSheet';
import { useTheme } from '../theme';
import { DateActions, DateBox } from './fieldParts';
import { JalaliCalendar } from './JalaliCalendar';

type DateFieldProps = {
  label: string;
  required?: boolean;
  value: Date | null;
  onChange: (value: Date | null) => void;
  error?: string;
  disabled?: boolean;
  testID: string;
  /**
   * Falls back to `label`, without the asterisk that a required field shows.
   */
  accessibilityLabel?: string;
};

export function DateField({
  label,
  required = false,
  value,
  onChange,
  error,
  disabled,
  testID,
  accessibilityLabel = label,
}: DateFieldProps) {
  const theme = useTheme();
  const [open, setOpen] = useState(false);
  // The day marked in the open sheet. Closing the sheet without a button leaves it here, but the
  // owner never gets it.
  const [picked, setPicked] = useState<Date | null>(null);
  // Clearing passes null. Confirming can't, as its button is enabled only once a day is picked.
  const finish = (result: Date | null) => {
    setOpen(false);
    onChange(result);
  };
  return (
    <FieldArea style={{ gap: theme.space[1] }}>
      {/* The button below says it too. */}
      <AppText variant="label" importantForAccessibility="no">
        {required ? `${label} *` : label}
      </AppText>
      <DateBox
        testID={testID}
        value={value}
        placeholder="انتخاب تاریخ"
        accessibilityLabel={accessibilityLabel}
        invalid={!!error}
        disabled={disabled}
        onPress={() => {
          // Each opening starts from the owner's value, so a day picked in a sheet that was closed
          // without confirming doesn't come back.
          setPicked(value);
          setOpen(true);
        }}
      />
      <FieldError text={error} />
      <BottomSheet
        testID={`${testID}-sheet`}
        title={label}
        visible={open}
        onClose={() => setOpen(false)}
        footer={
          <DateActions
            testID={testID}
            canConfirm={picked !== null}
            onClear={() => finish(null)}
            onConfirm={() => finish(picked)}
          />
        }
      >
        <JalaliCalendar
          testID={`${testID}-calendar`}
          mode="single"
          from={picked}
          to={null}
          onPick={setPicked}
        />
      </BottomSheet>
    </FieldArea>
  );
}
