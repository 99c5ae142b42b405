/*
 * Edits one credit of a customer, or makes a new one when no line is given. The starting values
 * are kept beside the current form, so that changes can be told from them, and errors are worked
 * out again on each render. Saving sends either a body built from the whole form or the old line
 * with the changes laid over it. A line with a guarantee receipt keeps its type and amount.
 */
import { useState } from 'react';
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { useEdit } from '@/core/writes/useEdit';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { FieldError } from '@/design/inputs/FieldError';
import { MoneyField } from '@/design/inputs/MoneyField';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { QueryView } from '@/design/lists/QueryView';
import { CheckRow } from '@/design/sheets/CheckRow';
import { FormSheet, useFormSave } from '@/design/sheets/FormSheet';
import { useTheme } from '@/design/theme';
import { customerName } from './customers';
import { useAddCredit, useCreditTypes, useUpdateCredit } from './queries';
import type { CreditForm, CreditLine } from './records';
import {
  buildAddCreditBody,
  creditFormErrors,
  creditFormOf,
  emptyCreditForm,
  GUARANTEE_CHEQUE_CREDIT_TYPE,
} from './rules';

const TEXTS = {
  add: 'افزودن اعتبار',
  edit: 'ویرایش اعتبار',
  type: 'نوع اعتبار',
  typesFailed: 'دریافت انواع اعتبار انجام نشد.',
  amount: 'مقدار اعتبار (ریال)',
  locked: 'این اعتبار رسید تضمین دارد؛ نوع و مقدار آن تغییر نمی‌کند.',
  from: 'از تاریخ',
  to: 'تا تاریخ',
  description: 'شرح',
  active: 'فعال',
  failed: 'ثبت اعتبار انجام نشد؛ دوباره تلاش کنید.',
} as const;

type CreditFormSheetProps = {
  customer: CreditCustomerRow;
  /** Left out for a new credit. */
  line?: CreditLine;
  onClose: () => void;
};

export function CreditFormSheet({ customer, line, onClose }: CreditFormSheetProps) {
  const { space } = useTheme();
  // Made once by the lazy initialiser and never replaced, so `useEdit` has a fixed baseline.
  // Without it, each render would build a new object, and a form left open past midnight would get
  // another start date.
  const [seen] = useState(() => (line ? creditFormOf(line) : emptyCreditForm(toServerDate(new Date()))));
  // Starts as the same object as `seen`. `change` puts a copy in its place, so the baseline is not
  // altered.
  const [form, setForm] = useState(seen);
  const changes = useEdit(seen, form);
  // The second argument of `creditFormErrors` is true for a new credit and false for an edit.
  const saving = useFormSave(form, creditFormErrors(form, !line));
  // The guarantee cheque type is left out of the chips for a new credit. On an edit it stays, so
  // that a line of that type can still show its choice.
  const types = useCreditTypes(true);
  // Both mutations are set up whatever the mode, to keep the order of hooks; `save` fires one of
  // them.
  const add = useAddCredit(customer.ownerNetworkId);
  const update = useUpdateCredit();
  // The lock is applied in two places: the handler of the type chips and `editable` of the amount.
  // Dates, description and the active flag stay open to change.
  const isLocked = !!line?.receiptId;
  const busy = add.isPending || update.isPending;
  // Edits are dropped while a write runs, so the form stays as it was sent. The part is merged
  // into the form of this render, so fields that must change together belong in one call. A
  // cleared date is stored as ''.
  const change = (part: Partial<CreditForm>) => !busy && setForm({ ...form, ...part });

  const { errors } = saving;

  const save = () =>
    saving.save({
      // On an edit the changes are spread last, so they win, and fields of the line that the form
      // does not hold go along as they were.
      write: () =>
        line
          ? update.mutateAsync({ ...line, ...changes })
          : add.mutateAsync(buildAddCreditBody(form, customer.ownerNetworkId)),
      failed: TEXTS.failed,
      onSaved: onClose,
    });

  return (
    <FormSheet
      name="credit"
      title={`${line ? TEXTS.edit : TEXTS.add} — ${customerName(customer)}`}
      saveTitle={line ? undefined : TEXTS.add}
      saving={saving}
      busy={busy}
      onSave={save}
      onClose={onClose}
    >
      <FieldArea style={{ gap: space[1] }}>
        <AppText variant="label">{`${TEXTS.type} *`}</AppText>
        <QueryView query={types} failed={TEXTS.typesFailed} skeletons={[36]}>
          {(values) => (
            <ChipGroup
              testID="credit-form-type"
              accessibilityLabel={TEXTS.type}
              options={values
                .filter(({ id }) => line || id !== GUARANTEE_CHEQUE_CREDIT_TYPE)
                .map(({ id, meaning }) => ({ value: id, label: meaning }))}
              value={form.creditType}
              onChange={(creditType) => {
                // The chips of a locked line are still drawn, but a press on them changes nothing.
                if (!isLocked) change({ creditType });
              }}
            />
          )}
        </QueryView>
        <FieldError text={errors.creditType} />
      </FieldArea>
      <MoneyField
        testID="input-credit-amount"
        label={TEXTS.amount}
        required
        error={errors.amount}
        editable={!isLocked && !busy}
        value={form.amount}
        onChange={(amount) => change({ amount })}
      />
      {isLocked && <InlineMessage text={TEXTS.locked} />}
      <DateField
        disabled={busy}
        testID="input-credit-from"
        label={TEXTS.from}
        required
        error={errors.fromDate}
        value={parseServerDate(form.fromDate)}
        onChange={(date) => change({ fromDate: date ? toServerDate(date) : '' })}
      />
      <DateField
        disabled={busy}
        testID="input-credit-to"
        label={TEXTS.to}
        required
        error={errors.toDate}
        value={parseServerDate(form.toDate)}
        onChange={(date) => change({ toDate: date ? toServerDate(date) : '' })}
      />
      <TextField
        testID="input-credit-desc"
        label={TEXTS.description}
        multiline
        editable={!busy}
        value={form.creditDesc}
        onChangeText={(creditDesc) => change({ creditDesc })}
      />
      <CheckRow
        testID="check-credit-active"
        label={TEXTS.active}
        checked={form.isActive}
        onChange={(isActive) => change({ isActive })}
      />
    </FormSheet>
  );
}
