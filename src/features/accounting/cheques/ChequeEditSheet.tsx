import { useState } from 'react';
import { failureText } from '@/core/envelope';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatCode, formatMoneyInput } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import type { Tone } from '@/design/theme';
import { sayDone } from '../write';
import { useEditCheque } from './queries';
import type { Cheque, ChequeEditForm } from './records';
import {
  buildChequeEditBody,
  type ChequeEditErrors,
  chequeEditDirty,
  chequeEditErrors,
  chequeEditFormOf,
} from './rules';

const TEXTS = {
  title: (serial: string) => `ویرایش چک ${serial}`,
  cancel: 'انصراف',
  save: 'ویرایش چک',
  saved: 'تغییرات چک ثبت شد.',
  failed: 'ثبت تغییرات چک انجام نشد؛ دوباره تلاش کنید.',
  unchanged: 'تغییری در چک داده نشده است.',
} as const;

export function ChequeEditSheet({ cheque, onClose }: { cheque: Cheque; onClose: () => void }) {
  const [initial] = useState(() => chequeEditFormOf(cheque));
  const [form, setForm] = useState(initial);
  const [errors, setErrors] = useState<ChequeEditErrors>({});
  const [message, setMessage] = useState<{ tone: Tone; text: string } | null>(null);
  const edit = useEditCheque();

  function change<Field extends keyof ChequeEditForm>(field: Field, value: ChequeEditForm[Field]) {
    setForm({ ...form, [field]: value });
    setErrors({ ...errors, [field]: undefined });
  }

  function save() {
    const found = chequeEditErrors(form);
    setErrors(found);
    setMessage(null);
    if (Object.keys(found).length) return;
    if (!chequeEditDirty(form, initial)) {
      setMessage({ tone: 'info', text: TEXTS.unchanged });
      return;
    }
    edit.mutate(buildChequeEditBody(form, cheque), {
      onSuccess: (result) => {
        sayDone(result, TEXTS.saved);
        onClose();
      },
      onError: (error) => setMessage({ tone: 'danger', text: failureText(error, TEXTS.failed) }),
    });
  }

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
            onPress: save,
          }}
        >
          {message && <InlineMessage testID="cheque-edit-message" {...message} />}
        </SheetActions>
      }
    >
      <TextField
        testID="input-cheque-serial"
        label="شماره *"
        accessibilityLabel="شماره چک"
        keyboardType="number-pad"
        ltr
        value={form.chequeSerial}
        onChangeText={(text) => change('chequeSerial', text)}
        error={errors.chequeSerial}
      />
      <TextField
        testID="input-cheque-series"
        label="سری *"
        accessibilityLabel="سری چک"
        value={form.chequeSeries}
        onChangeText={(text) => change('chequeSeries', text)}
        error={errors.chequeSeries}
      />
      <TextField
        testID="input-cheque-sayadi"
        label="صیادی"
        accessibilityLabel="شناسه صیادی (فقط خواندنی)"
        editable={false}
        ltr
        value={String(cheque.chequeSayadi ?? '')}
      />
      <TextField
        testID="input-cheque-amount"
        label="مبلغ (ریال) *"
        accessibilityLabel="مبلغ چک به ریال"
        keyboardType="number-pad"
        ltr
        value={form.amount}
        onChangeText={(text) => change('amount', formatMoneyInput(text))}
        error={errors.amount}
      />
      <DateField
        testID="input-cheque-date"
        label="تاریخ *"
        accessibilityLabel="تاریخ چک"
        value={form.chequeDate}
        onChange={(day) => change('chequeDate', day)}
        error={errors.chequeDate}
      />
      <TextField
        testID="input-cheque-description"
        label="شرح"
        accessibilityLabel="شرح چک"
        multiline
        value={form.chequeDescription}
        onChangeText={(text) => change('chequeDescription', text)}
      />
    </BottomSheet>
  );
}
