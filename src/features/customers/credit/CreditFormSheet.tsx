import { useState } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/envelope';
import { AppText } from '@/design/AppText';
import { DateField } from '@/design/calendar/DateField';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { formatMoneyInput } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { TextField } from '@/design/inputs/TextField';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { SaveFooter } from '@/design/sheets/SaveFooter';
import { useTheme } from '@/design/theme';
import type { CreditCustomerRow } from '../../sales/payment/records';
import { customerName } from './customers';
import { useAddCredit, useCreditTypes, useUpdateCredit } from './queries';
import type { CreditForm, CreditLine } from './records';
import {
  buildAddCreditBody,
  buildUpdateCreditBody,
  creditFormOf,
  creditFormProblem,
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

function startOf(line: CreditLine | undefined): CreditForm {
  if (!line) return emptyCreditForm(toServerDate(new Date()));
  const form = creditFormOf(line);
  return { ...form, amount: formatMoneyInput(form.amount) };
}

type CreditFormSheetProps = {
  customer: CreditCustomerRow;
  /** Left out for a new credit. */
  line?: CreditLine;
  onClose: () => void;
};

export function CreditFormSheet({ customer, line, onClose }: CreditFormSheetProps) {
  const { space } = useTheme();
  const [form, setForm] = useState(() => startOf(line));
  const [problem, setProblem] = useState<string | null>(null);
  const types = useCreditTypes(true);
  const add = useAddCredit(customer.ownerNetworkId);
  const update = useUpdateCredit();
  const write = line ? update : add;
  const isLocked = !!line?.receiptId;
  const change = (part: Partial<CreditForm>) => setForm({ ...form, ...part });

  const save = () => {
    const found = creditFormProblem(form, !line);
    setProblem(found);
    if (found) return;
    const whenDone = { onSuccess: onClose };
    if (line) update.mutate(buildUpdateCreditBody(form, line), whenDone);
    else add.mutate(buildAddCreditBody(form, customer.ownerNetworkId), whenDone);
  };

  return (
    <BottomSheet
      visible
      testID="sheet-credit-form"
      title={`${line ? TEXTS.edit : TEXTS.add} — ${customerName(customer)}`}
      onClose={onClose}
      busy={write.isPending}
      footer={
        <SaveFooter
          testID="btn-credit-save"
          title={line ? undefined : TEXTS.add}
          problemTestID="credit-form-error"
          problem={problem ?? (write.isError ? failureText(write.error, TEXTS.failed) : null)}
          busy={write.isPending}
          onSave={save}
        />
      }
    >
      <View style={{ gap: space[1] }}>
        <AppText variant="label">{TEXTS.type}</AppText>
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
                if (!isLocked) change({ creditType });
              }}
            />
          )}
        </QueryView>
      </View>
      <TextField
        testID="input-credit-amount"
        label={TEXTS.amount}
        ltr
        keyboardType="number-pad"
        editable={!isLocked}
        value={form.amount}
        onChangeText={(text) => change({ amount: formatMoneyInput(text) })}
      />
      {isLocked && <InlineMessage text={TEXTS.locked} />}
      <DateField
        testID="input-credit-from"
        label={TEXTS.from}
        value={parseServerDate(form.fromDate)}
        onChange={(date) => change({ fromDate: date ? toServerDate(date) : '' })}
      />
      <DateField
        testID="input-credit-to"
        label={TEXTS.to}
        value={parseServerDate(form.toDate)}
        onChange={(date) => change({ toDate: date ? toServerDate(date) : '' })}
      />
      <TextField
        testID="input-credit-desc"
        label={TEXTS.description}
        multiline
        value={form.creditDesc}
        onChangeText={(creditDesc) => change({ creditDesc })}
      />
      <CheckRow
        testID="check-credit-active"
        label={TEXTS.active}
        checked={form.isActive}
        onChange={(isActive) => change({ isActive })}
      />
    </BottomSheet>
  );
}
