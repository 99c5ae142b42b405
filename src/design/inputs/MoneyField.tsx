import { useState } from 'react';
import { View } from 'react-native';
import { AppText } from '../AppText';
import { digitsOnly, formatMoneyInput } from '../format/money';
import { useTheme } from '../theme';
import { TextField, type TextFieldProps } from './TextField';

type MoneyFieldProps = Omit<
  TextFieldProps,
  'value' | 'onChange' | 'onChangeText' | 'keyboardType' | 'ltr'
> & {
  /** Latin digits without separators, '' for none. */
  value: string;
  onChange: (digits: string) => void;
};

export function MoneyField({ value, onChange, onFocus, onBlur, ...field }: MoneyFieldProps) {
  const { space } = useTheme();
  /** Absent while the box has no focus. */
  const [typed, setTyped] = useState<string>();
  const focused = typed !== undefined;
  const editedText = focused && digitsOnly(typed) === value ? typed : value;

  return (
    <View style={{ gap: space[1] }}>
      <TextField
        {...field}
        ltr
        keyboardType="number-pad"
        value={focused ? editedText : formatMoneyInput(value)}
        onChangeText={(text) => {
          const digits = digitsOnly(text);
          setTyped(text === field.placeholder ? digits : text);
          onChange(digits);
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
      {focused && value !== '' && (
        <AppText variant="caption" tone="muted" testID={field.testID && `${field.testID}-reading`}>
          {`${formatMoneyInput(withoutLeadingZeros(value))} ریال`}
        </AppText>
      )}
    </View>
  );
}

/** On the text, since a long amount would lose digits as a number. */
function withoutLeadingZeros(digits: string): string {
  return digits.replace(/^0+(?=[0-9])/, '');
}
