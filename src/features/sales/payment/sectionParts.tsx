/*
 * Renders the shared pieces of the payment sections: a registered payment with its picture and
 * deletion, the inputs for an amount and a tracking number, and the buttons that open, save or
 * discard a draft. The pieces write nothing to the server themselves; writes come in as callbacks,
 * and the lock from `ReceiptLockContext` decides whether adding and deleting are offered. The
 * value of an input stays with the caller, while a saved row keeps only whether its delete sheet
 * is open. A deletion runs from the row's trash button through the sheet to `onDelete`, whose
 * boolean result decides whether the sheet closes.
 */
import { use, useState } from 'react';
import { Pressable, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { digitsOnly, formatMoney, MISSING } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { MdiIcon } from '@/design/MdiIcon';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { useTheme } from '@/design/theme';
import type { PaymentDetail } from '../../orders/payments';
import { PaymentAttachment } from './PaymentAttachment';
import { ReceiptLockContext } from './receiptLock';
import { defaultAmountOf } from './rules';
import type { OnPlanChanged } from './sectionWrites';

const TEXTS = {
  save: 'ثبت',
  discard: 'انصراف',
  tracking: 'شماره پیگیری پرداخت *',
  delete: 'حذف',
  deleteQuestion: (label: string) => `${label} حذف شود؟`,
} as const;

type DeletePaymentSheetProps = {
  visible: boolean;
  /** What is deleted. */
  label: string;
  /** Tells whether it worked; the sheet stays open until it did. */
  onDelete: () => Promise<boolean>;
  onClose: () => void;
  testID: string;
};

/**
 * `visible` and `testID` travel in `sheet` straight to `ConfirmSheet`. Whether it is visible is
 * the caller's state, so closing happens only through `onClose`.
 */
export function DeletePaymentSheet({ label, onDelete, onClose, ...sheet }: DeletePaymentSheetProps) {
  const [busy, setBusy] = useState(false);
  // Failure has to arrive as `false`, the way `run` of `usePaymentWrite` reports a failed write.
  // That `run` also awaits the new plan before it answers, so `busy` covers the reading as well as
  // the deletion.
  async function confirm() {
    setBusy(true);
    if (await onDelete()) onClose();
    // Reached after a failure too, so that the sheet, still open, can be confirmed again.
    setBusy(false);
  }
  return (
    <ConfirmSheet
      {...sheet}
      title={`${TEXTS.delete} ${label}`}
      message={TEXTS.deleteQuestion(label)}
      confirmLabel={TEXTS.delete}
      busy={busy}
      onConfirm={confirm}
      onClose={onClose}
    />
  );
}

type SavedRowProps = {
  orderHeaderId: string;
  payment: PaymentDetail;
  /** How its test identifiers begin. */
  kind: 'pos' | 'voucher' | 'cheque';
  /**
   * The label is also the React key, so it must be unique within one payment. A value that is null
   * or empty is shown as `MISSING`.
   */
  facts: readonly (readonly [label: string, value: string | null | undefined])[];
  deleteLabel: string;
  imageLabel: string;
  onDelete: () => Promise<boolean>;
  /**
   * Handed to the attachment as `onUploaded`, so a new picture makes the plan be read again.
   */
  onChanged: OnPlanChanged;
};

/** One registered payment, with the picture that proves it. */
export function SavedRow({
  orderHeaderId,
  payment,
  kind,
  facts,
  deleteLabel,
  imageLabel,
  onDelete,
  onChanged,
}: SavedRowProps) {
  const theme = useTheme();
  // Governs the trash button alone; the facts and the attachment are rendered whatever the lock
  // says.
  const { canDelete } = use(ReceiptLockContext);
  const [deleting, setDeleting] = useState(false);
  // A cheque shows two pictures, and its front falls back to `imageName` when the first of
  // `imageNames` is empty. Other kinds use `imageName` alone.
  const { paymentId, imageName, imageNames } = payment;
  // For kind `pos` and payment `17` the row is `pos-17`, its button `pos-17-delete` and its sheet
  // `pos-17-confirm`.
  const testID = `${kind}-${paymentId}`;
  return (
    <View
      testID={testID}
      style={{
        gap: theme.space[2],
        padding: theme.space[3],
        borderRadius: theme.radius.md,
        borderWidth: 1,
        borderColor: theme.color.borderSubtle,
        backgroundColor: theme.color.bgCanvas,
      }}
    >
      <View style={{ flexDirection: 'row', gap: theme.space[2] }}>
        <View style={{ flex: 1, gap: theme.space[1] }}>
          {facts.map(([label, value]) => (
            <View key={label} style={{ flexDirection: 'row', gap: theme.space[2] }}>
              <AppText variant="caption" tone="muted">
                {`${label}:`}
              </AppText>
              <AppText variant="caption" style={{ flex: 1 }}>
                {value || MISSING}
              </AppText>
            </View>
          ))}
        </View>
        {canDelete && (
          <Pressable
            testID={`${testID}-delete`}
            accessibilityRole="button"
            accessibilityLabel={`${TEXTS.delete} ${deleteLabel}`}
            hitSlop={10}
            onPress={() => setDeleting(true)}
          >
            <MdiIcon name="trash-can-outline" size={20} color={theme.color.statusDangerText} />
          </Pressable>
        )}
      </View>
      <PaymentAttachment
        testID={testID}
        orderHeaderId={orderHeaderId}
        paymentId={paymentId}
        imageNames={kind === 'cheque' ? [imageNames?.[0] || imageName, imageNames?.[1]] : [imageName]}
        cheque={kind === 'cheque'}
        label={imageLabel}
        onUploaded={onChanged}
      />
      <DeletePaymentSheet
        testID={`${testID}-confirm`}
        visible={deleting}
        label={deleteLabel}
        onDelete={onDelete}
        onClose={() => setDeleting(false)}
      />
    </View>
  );
}

type AmountFieldProps = {
  label: string;
  /** Latin digits. */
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
      // Leaving the empty field turns the placeholder into a real value: a remain of 1500.6
      // becomes '1501', and zero or less becomes '0'. A typed amount is never overwritten, and a
      // disabled field stays empty.
      if (!value && !disabled) onChange(defaultAmountOf(remain));
    }}
  />
);

type TrackingFieldProps = { value: string; onChange: (digits: string) => void; testID: string };

/**
 * Persian digits are for display only; typed text goes through `digitsOnly` before it reaches the
 * caller's state.
 */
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
  /**
   * Blocks the press but keeps the button in view, and `hint` appears only in this state.
   */
  disabled: boolean;
  /** Why there can be no further payment yet. */
  hint?: string;
  onPress: () => void;
  testID: string;
};

export function AddRowButton({ label, disabled, hint, onPress, testID }: AddRowButtonProps) {
  const theme = useTheme();
  // `usePaymentDraft` reads the same flag and drops its draft, so the button and the form
  // disappear together. The return has to stay below the hooks.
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
  /**
   * Has no effect unless `onDiscard` is given.
   */
  discardLabel?: string;
  testID: string;
};

/**
 * While `saving`, both buttons are disabled, so a draft can be neither sent twice nor discarded
 * during its write. `canSave` holds back the save button only.
 */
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
