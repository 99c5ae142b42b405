import { use } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { digitsOnly, formatMoney } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { useTheme } from '@/design/theme';
import { ReceiptLockContext } from '../receiptLock';
import { defaultAmountOf } from '../rules';

const TEXTS = {
  save: 'ثبت',
  discard: 'انصراف',
  tracking: 'شماره پیگیری پرداخت *',
} as const;

type AmountFieldProps = {
  label: string;
  /** The plain text of a number. */
  value: string;
  /** Suggested, and taken when the field is left empty. */
  remain: number;
  onChange: (amount: string) => void;
  disabled?: boolean;
  error?: string;
  testID: string;
};

export const AmountField = ({
  label,
  value,
  remain,
  onChange,
  disabled = false,
  ...field
}: AmountFieldProps) => (
  <MoneyField
    {...field}
    label={`${label} *`}
    value={value}
    placeholder={formatMoney(Math.max(remain, 0))}
    editable={!disabled}
    onChange={onChange}
    onBlur={() => {
      if (!value && !disabled) onChange(defaultAmountOf(remain));
    }}
  />
);

type TrackingFieldProps = { value: string; onChange: (digits: string) => void; testID: string };

export const TrackingField = ({ value, onChange, testID }: TrackingFieldProps) => (
  <TextField
    testID={testID}
    label={TEXTS.tracking}
    keyboardType="number-pad"
    ltr
    value={toPersianDigits(value)}
    onChangeText={(text) => onChange(digitsOnly(text))}
  />
);

type AddRowButtonProps = {
  label: string;
  disabled: boolean;
  /** Why there can be no further payment yet. */
  hint?: string;
  onPress: () => void;
  testID: string;
};

export function AddRowButton({ label, disabled, hint, onPress, testID }: AddRowButtonProps) {
  const theme = useTheme();
  const { canAdd } = use(ReceiptLockContext);
  if (!canAdd) return null;
  return (
    <View style={{ gap: theme.space[1] }}>
      <AppButton testID={testID} variant="secondary" title={label} disabled={disabled} onPress={onPress} />
      {disabled && !!hint && (
        <AppText variant="caption" tone="muted">
          {hint}
        </AppText>
      )}
    </View>
  );
}

type DraftActionsProps = {
  canSave: boolean;
  saving: boolean;
  onSave: () => void;
  /** Without it there is nothing to discard. */
  onDiscard?: () => void;
  discardLabel?: string;
  testID: string;
};

export function DraftActions({
  canSave,
  saving,
  onSave,
  onDiscard,
  discardLabel = TEXTS.discard,
  testID,
}: DraftActionsProps) {
  const theme = useTheme();
  return (
    <View style={{ flexDirection: 'row', gap: theme.space[2] }}>
      <View style={{ flex: 1 }}>
        <AppButton
          testID={`${testID}-save`}
          title={TEXTS.save}
          loading={saving}
          disabled={saving || !canSave}
          onPress={onSave}
        />
      </View>
      {onDiscard && (
        <View style={{ flex: 1 }}>
          <AppButton
            testID={`${testID}-discard`}
            variant="secondary"
            title={discardLabel}
            disabled={saving}
            onPress={onDiscard}
          />
        </View>
      )}
    </View>
  );
}
