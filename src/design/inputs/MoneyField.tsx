import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { formatMoneyInput, readTypedAmount } from '../format/money';
import { FieldArea } from '../layout/typedField';
import { useTheme } from '../theme';
import { TextField, type TextFieldProps } from './TextField';
import { useUntilPressIsOver } from './useUntilPressIsOver';

type MoneyFieldProps = Omit<
  TextFieldProps,
  'value' | 'onChange' | 'onChangeText' | 'keyboardType' | 'ltr'
> & {
  /** The plain text of a number, '' for none. */
  value: string;
  /**
   * Gives what `readTypedAmount` makes of the text, a fraction too: a form of whole Rial refuses that with
   * `wholeRialProblem` when it is saved.
   */
  onChange: (amount: string) => void;
  /** Keeps a minus. */
  signed?: boolean;
  /** A point begins a fraction, and the keyboard has one. */
  decimals?: boolean;
  /** What the amount means, under the field while it is typed; null where the owner says it. */
  readingOf?: ((amount: string) => string) | null;
};

const inRial = (amount: string) => `${amountText(amount)} ریال`;

export function MoneyField({
  value,
  onChange,
  signed = false,
  decimals = false,
  readingOf = inRial,
  onFocus,
  onBlur,
  ...field
}: MoneyFieldProps) {
  const { space } = useTheme();
  /** Absent while the box has no focus. Stands as it was typed, so that the caret stays where it is. */
  const [typed, setTyped] = useState<string>();
  const isAsTyped = typed !== undefined && readTypedAmount(typed, { signed, decimals }) === value;
  const reading = value && readingOf?.(value);
  // Not of an amount that was filled in for the user, whose finger is on what lies below by then.
  const showsReading = useUntilPressIsOver(typed && reading) === reading;

  return (
    <FieldArea style={{ gap: space[1] }}>
      <TextField
        {...field}
        ltr
        keyboardType={signed ? 'numeric' : decimals ? 'decimal-pad' : 'number-pad'}
        value={isAsTyped ? typed : amountText(value)}
        onChangeText={(text) => {
          const amount = readTypedAmount(text, { signed, decimals });
          setTyped(text === field.placeholder ? amount : text);
          onChange(amount);
        }}
        onFocus={(event) => {
          setTyped(value);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setTyped(undefined);
          onBlur?.(event);
        }}
      />
      {showsReading && (
        <AppText variant="caption" tone="muted" testID={field.testID && `${field.testID}-reading`}>
          {reading}
        </AppText>
      )}
    </FieldArea>
  );
}

/** On the text, since a long amount would lose digits as a number. What is no number stays as it was typed. */
function amountText(amount: string): string {
  if (amount.includes('/')) return toPersianDigits(amount);
  const shown = formatMoneyInput(amount.replace(/^-?0+(?=[0-9])/, ''));
  return amount.startsWith('-') ? `-${shown}` : shown;
}
