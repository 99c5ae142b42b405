/*
 * Supplies the controls that the payment forms share: an amount field with a suggestion, the pair
 * of amount and tracking number, the button that opens a further payment, and the buttons that
 * save or discard a draft. The draft itself lives with the caller: values come in as props and
 * edits go back through callbacks. The add button also reads the receipt lock from context, so a
 * section doesn't have to pass it on.
 */
import { use } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton, type AppButtonProps } from '@/design/feedback/AppButton';
import { digitsOnly, formatMoney } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { ReceiptLockContext } from '../receiptLock';
import { defaultAmountOf } from '../rules';

const TEXTS = {
  save: 'ثبت',
  discard: 'انصراف',
  amount: 'مبلغ',
  tracking: 'شماره پیگیری پرداخت',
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
    label={label}
    required
    value={value}
    placeholder={formatMoney(Math.max(remain, 0))}
    editable={!disabled}
    onChange={onChange}
    onLeave={() => {
      // The placeholder is no value, so leaving the field empty writes the default amount into the
      // draft. A disabled field is skipped: a blur that comes while the form is being saved must
      // not change it.
      if (!value && !disabled) onChange(defaultAmountOf(remain));
    }}
  />
);

type Tracked = { amount: string; trackingNumber: string };
type AmountWithTrackingProps = {
  /** The test identifiers of the fields are made of it. */
  kind: string;
  /**
   * Fits what `usePaymentDraft` returns. While `draft` is null the form is closed and neither
   * field is rendered.
   */
  form: {
    draft: Tracked | null;
    amountError: string | undefined;
    isSaving: boolean;
    /**
     * Takes a part, so one field can't overwrite the other: `{ amount: '900' }` leaves the
     * tracking number as it was.
     */
    change: (part: Partial<Tracked>) => void;
  };
  remain: number;
};

/** What both card slips and transfers have: an amount, and the number under which the bank knows it. */
export const AmountWithTracking = ({ kind, form, remain }: AmountWithTrackingProps) =>
  form.draft && (
    <>
      <AmountField
        testID={`input-${kind}-amount`}
        label={TEXTS.amount}
        value={form.draft.amount}
        remain={remain}
        disabled={form.isSaving}
        error={form.amountError}
        onChange={(amount) => form.change({ amount })}
      />
      <TextField
        testID={`input-${kind}-tracking`}
        label={TEXTS.tracking}
        required
        keyboardType="number-pad"
        ltr
        editable={!form.isSaving}
        value={toPersianDigits(form.draft.trackingNumber)}
        onChangeText={(text) => form.change({ trackingNumber: digitsOnly(text) })}
      />
    </>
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
  // A locked plan hides the button altogether, whereas `disabled` keeps it in sight and lets the
  // hint say why.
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
  /** What else the second button does than to close the form. */
  discard?: Pick<AppButtonProps, 'title' | 'variant'>;
  testID: string;
};

export function DraftActions({
  canSave,
  saving,
  onSave,
  onDiscard,
  discard = { title: TEXTS.discard },
  testID,
}: DraftActionsProps) {
  // `saving` disables the button along with `canSave`, so a second press can't register the
  // payment twice.
  const save: AppButtonProps = {
    testID: `${testID}-save`,
    title: TEXTS.save,
    loading: saving,
    disabled: saving || !canSave,
    onPress: onSave,
  };
  // Without `onDiscard` a given `discard` has no effect. Below, it is spread first, so it can't
  // replace the handler or the disabled state.
  if (!onDiscard) return <AppButton {...save} />;
  return (
    <SheetActions
      equal
      primary={save}
      secondary={{ ...discard, testID: `${testID}-discard`, disabled: saving, onPress: onDiscard }}
    />
  );
}
