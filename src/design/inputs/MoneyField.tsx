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
  /** What `readTypedAmount` gives: most often the plain text of a number; '' for none. */
  value: string;
  /**
   * Gives what `readTypedAmount` makes of the text, a fraction too: a form of whole Rial refuses that with
   * `wholeRialProblem` when it is saved.
   */
  onChange: (amount: string) => void;
  /** Keeps a minus. */
  signed?: boolean;
  /** A point begins a fraction, and the keyboard has a key for it. */
  decimals?: boolean;
  /** Makes the caption that repeats the typed amount under the field; null where the owner shows its own. */
  captionOf?: ((amount: string) => string) | null;
};

const inRial = (amount: string) => `${amountText(amount)} ریال`;

export function MoneyField({
  value,
  onChange,
  signed = false,
  decimals = false,
  captionOf = inRial,
  onFocus,
  onBlur,
  ...field
}: MoneyFieldProps) {
  const { space } = useTheme();
  /** The text just as it was typed, so that the caret stays where it is; undefined while the field has no focus. */
  const [typed, setTyped] = useState<string>();
  const isAsTyped = typed !== undefined && readTypedAmount(typed, { signed, decimals }) === value;
  const caption = value && captionOf?.(value);
  // An amount that the app fills in gets no caption: it would push the content below down, under the user's finger.
  const showsCaption = useUntilPressIsOver(typed && caption) === caption;

  return (
    <FieldArea style={{ gap: space[1] }}>
      <TextField
        {...field}
        ltr
        keyboardType={signed ? 'numeric' : decimals ? 'decimal-pad' : 'number-pad'}
        value={isAsTyped ? typed : amountText(value)}
        onChangeText={(text) => {
          const amount = readTypedAmount(text, { signed, decimals });
          // The placeholder comes as text when the user takes its number: see `TextField`.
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
      {showsCaption && (
        <AppText variant="caption" tone="muted" testID={field.testID && `${field.testID}-reading`}>
          {caption}
        </AppText>
      )}
    </FieldArea>
  );
}

/** Formats the text itself, since a long amount would lose digits as a number. What is no number keeps its marks. */
function amountText(amount: string): string {
  if (amount.includes('/')) return toPersianDigits(amount);
  const shown = formatMoneyInput(amount.replace(/^-?0+(?=[0-9])/, ''));
  return amount.startsWith('-') ? `-${shown}` : shown;
}
