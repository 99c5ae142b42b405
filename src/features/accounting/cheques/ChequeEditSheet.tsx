/*
 * Edits a cheque in a bottom sheet and sends the changes. The form starts from a snapshot of the
 * cheque; what the user types is compared with that snapshot to find the changes and the errors.
 * Pressing save goes through useFormSave, which gets the change flag, the write and the messages,
 * and hands back the problem, field errors and unchanged flag that are drawn here. While the write
 * is pending, the fields and the cancel button are disabled, and the sheet closes through onSaved.
 */
import { useState } from 'react';
import { useEdit } from '@/core/writes/useEdit';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatCode } from '@/design/format/money';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useFormSave } from '@/design/sheets/FormSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useEditCheque } from './queries';
import type { Cheque, ChequeDirection, ChequeEditForm } from './records';
import { type ChequeEditErrors, chequeEditErrors, chequeEditFormOf, keptChequeForm } from './rules';

const TEXTS = {
  title: (serial: string) => `ویرایش چک ${serial}`,
  cancel: 'انصراف',
  save: 'ویرایش چک',
  saved: 'تغییرات چک ثبت شد.',
  failed: 'ثبت تغییرات چک انجام نشد؛ دوباره تلاش کنید.',
  unchanged: 'تغییری در چک داده نشده است.',
} as const;

type ChequeEditSheetProps = { cheque: Cheque; direction: ChequeDirection; onClose: () => void };

export function ChequeEditSheet({ cheque, direction, onClose }: ChequeEditSheetProps) {
  // Computed once on mount, and the setter is not even taken. If the cheque prop is replaced by a
  // newer read while the sheet is open, the comparison still runs against what the user started
  // from.
  const [initial] = useState(() => chequeEditFormOf(cheque));
  const [form, setForm] = useState(initial);
  // Both sides pass through keptChequeForm, so they are compared in the same shape. A description
  // that is typed and then emptied again therefore counts as no change.
  const changes = useEdit(keptChequeForm(initial), keptChequeForm(form));
  const edit = useEditCheque();
  // Validation is recomputed on each render from the current form, with the initial values at hand
  // for comparison. The fields show saving.errors rather than this raw result, which leaves it to
  // the hook when an error becomes visible.
  const saving = useFormSave(form, chequeEditErrors(form, initial));

  const save = () =>
    saving.save({
      isChanged: Object.keys(changes.typed).length > 0,
      // The promise form of the mutation is used so that the save can wait for the outcome and see
      // a failure. The direction goes along because the cheque record is passed without it.
      write: () => edit.mutateAsync({ cheque, direction, ...changes }),
      done: TEXTS.saved,
      failed: TEXTS.failed,
      onSaved: onClose,
    });

  return (
    <BottomSheet
      visible
      testID="sheet-cheque-edit"
      title={TEXTS.title(formatCode(cheque.chequeSerial))}
      onClose={onClose}
      busy={edit.isPending}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-cheque-edit-cancel',
            title: TEXTS.cancel,
            disabled: edit.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-cheque-edit-save',
            title: TEXTS.save,
            loading: edit.isPending,
            // save returns a promise, which the press handler has no use for; void drops it on
            // purpose.
            onPress: () => void save(),
          }}
        >
          {saving.problem ? (
            <InlineMessage testID="cheque-edit-message" tone="danger" text={saving.problem} />
          ) : (
            saving.isUnchanged && <InlineMessage testID="cheque-edit-message" text={TEXTS.unchanged} />
          )}
        </SheetActions>
      }
    >
      <ChequeFields
        cheque={cheque}
        form={form}
        errors={saving.errors}
        busy={edit.isPending}
        onChange={(field, value) => setForm({ ...form, [field]: value })}
      />
    </BottomSheet>
  );
}

/**
 * The cheque is passed beside the form because chequeSayadi is displayed from the record and is
 * not part of what is edited.
 */
type ChequeFieldsProps = {
  cheque: Cheque;
  form: ChequeEditForm;
  errors: ChequeEditErrors;
  busy: boolean;
  /**
   * The type parameter ties the value to its field, so a date cannot be handed to the amount by
   * mistake.
   */
  onChange: <Field extends keyof ChequeEditForm>(field: Field, value: ChequeEditForm[Field]) => void;
};

/**
 * Draws the inputs without state of their own: values come from the form and each change goes back
 * through onChange. The chequeSayadi input stays read-only even when nothing is pending, and turns
 * a missing value into '' so that the word undefined is not displayed.
 */
function ChequeFields({ cheque, form, errors, busy, onChange }: ChequeFieldsProps) {
  // Shared wiring for the three plain text fields. Amount and date are left out because their
  // inputs take other props, such as onChange in place of onChangeText.
  const typed = (field: 'chequeSerial' | 'chequeSeries' | 'chequeDescription') => ({
    value: form[field],
    error: errors[field],
    editable: !busy,
    onChangeText: (text: string) => onChange(field, text),
  });
  return (
    <>
      <TextField
        {...typed('chequeSerial')}
        testID="input-cheque-serial"
        label="شماره"
        required
        accessibilityLabel="شماره چک"
        keyboardType="number-pad"
        ltr
      />
      <TextField
        {...typed('chequeSeries')}
        testID="input-cheque-series"
        label="سری"
        required
        accessibilityLabel="سری چک"
      />
      <TextField
        testID="input-cheque-sayadi"
        label="صیادی"
        accessibilityLabel="شناسه صیادی (فقط خواندنی)"
        editable={false}
        ltr
        value={String(cheque.chequeSayadi ?? '')}
      />
      <MoneyField
        testID="input-cheque-amount"
        label="مبلغ (ریال)"
        required
        accessibilityLabel="مبلغ چک به ریال"
        editable={!busy}
        value={form.amount}
        onChange={(amount) => onChange('amount', amount)}
        error={errors.amount}
      />
      <DateField
        testID="input-cheque-date"
        label="تاریخ"
        required
        accessibilityLabel="تاریخ چک"
        value={form.chequeDate}
        disabled={busy}
        onChange={(day) => onChange('chequeDate', day)}
        error={errors.chequeDate}
      />
      <TextField
        {...typed('chequeDescription')}
        testID="input-cheque-description"
        label="شرح"
        accessibilityLabel="شرح چک"
        multiline
      />
    </>
  );
}
