/*
 * Lists the saved cheques of one order payment and offers a form for another. The draft is held by
 * usePaymentDraft, checked by chequeErrors on saving, turned into a request by chequeBody and sent
 * through the add write; deleting has a write of its own, and both writes receive onChanged. The
 * withDate flag decides whether a due date is shown, asked for, checked and sent, so the same
 * value has to reach all of these steps.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { DateField } from '@/design/calendar/DateField';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { digitsOnly, formatCode, MISSING } from '@/design/format/money';
import { TextField, type TextFieldProps } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import type { PaymentDetail } from '../../orders/payments';
import { addCheque, deleteCheque } from './api';
import { useBanks } from './queries';
import {
  CHEQUE_SERIAL_MAX,
  CHEQUE_SERIES_MAX,
  type ChequeDraft,
  canAddRow,
  chequeBody,
  chequeErrors,
  EMPTY_CHEQUE,
  rialText,
  SAYADI_LENGTH,
} from './rules';
import { AddRowButton, AmountField, DraftActions, SavedRow } from './sectionParts';
import { type SectionProps, useAddPayment, usePaymentDraft, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  amount: 'مبلغ',
  amountField: 'مبلغ پرداخت',
  date: 'تاریخ سررسید',
  dateField: 'تاریخ سررسید چک *',
  codes: 'سری / سریال',
  sayadi: 'شماره صیادی',
  bank: 'بانک',
  chooseBank: 'انتخاب بانک',
  branch: 'شعبه',
  cheque: 'چک',
  image: 'تصویر چک',
  add: 'افزودن چک',
  imageFirst: 'ابتدا تصویر چکِ قبلی را پیوست کنید.',
} as const;

/**
 * These names index both the draft and its errors, so each has to be a text field of ChequeDraft.
 */
type TextName = 'chequeSeries' | 'chequeSerial' | 'chequeSayadi' | 'branchCode' | 'branchName';

type ChequeTextField = { name: TextName; label: string } & Pick<TextFieldProps, 'maxLength' | 'keyboardType'>;

/**
 * The keyboard type does more than choose a keyboard: ChequeForm also takes 'number-pad' as the
 * sign to convert digits. Setting it on another field would filter what is typed there as well.
 */
const CODE_FIELDS: readonly ChequeTextField[] = [
  { name: 'chequeSeries', label: 'سری چک *', maxLength: CHEQUE_SERIES_MAX },
  { name: 'chequeSerial', label: 'سریال چک *', maxLength: CHEQUE_SERIAL_MAX },
  { name: 'chequeSayadi', label: 'شماره صیادی *', maxLength: SAYADI_LENGTH, keyboardType: 'number-pad' },
];

/**
 * Kept apart from the code fields because the bank picker stands between the two groups.
 */
const BRANCH_FIELDS: readonly ChequeTextField[] = [
  { name: 'branchCode', label: 'کد شعبه *' },
  { name: 'branchName', label: 'شعبه *' },
];

type ChequeSectionProps = SectionProps & {
  /** The cheques of the cash share have due days of their own; those of a credit period fall due with it. */
  withDate: boolean;
};

export function ChequeSection({
  orderHeaderId,
  orderPaymentId,
  remain,
  payments,
  onChanged,
  withDate,
}: ChequeSectionProps) {
  const theme = useTheme();
  const banks = useBanks();
  // The flag is true while no cheque is saved. In that same case the draft gets no discard handler
  // below, so an empty section can't have its form dismissed.
  const form = usePaymentDraft(EMPTY_CHEQUE, !payments.length);
  // Errors stay hidden until the first attempt to save. After that they are worked out from the
  // draft on each render, so a message goes as soon as its field is right.
  const [showsErrors, setShowsErrors] = useState(false);
  const add = useAddPayment({ add: addCheque, paymentType: 'cheque', payments, onChanged });
  // Deleting needs the id of the order besides that of the cheque; orderPaymentId plays no part in
  // it.
  const remove = usePaymentWrite((chequeId: string) => deleteCheque(chequeId, orderHeaderId), onChanged);
  const { draft } = form;
  // Several periods have their forms on one screen.
  const prefix = withDate ? 'cheque' : `credit-cheque-${orderPaymentId}`;

  function save(cheque: ChequeDraft) {
    setShowsErrors(true);
    // The cheque is checked again here, as the state set above is only seen by the next render.
    // The number of keys decides: a single one keeps the form open and sends nothing.
    if (Object.keys(chequeErrors(cheque, withDate)).length) return;
    add.run(chequeBody(cheque, orderPaymentId, withDate), () => {
      // Without this reset the next draft would show its errors before anything was typed.
      setShowsErrors(false);
      form.close();
    });
  }

  // Save can be pressed on an incomplete draft on purpose, since pressing it is what brings up the
  // errors. The bank's name is looked up in the loaded banks and is undefined until they are
  // there.
  return (
    <View style={{ gap: theme.space[3] }}>
      {payments.map((payment) => (
        <SavedRow
          key={payment.paymentId}
          kind="cheque"
          orderHeaderId={orderHeaderId}
          payment={payment}
          facts={factsOf(
            payment,
            withDate,
            banks.data?.find(({ value }) => value === payment.bankNameId)?.label,
          )}
          deleteLabel={TEXTS.cheque}
          imageLabel={TEXTS.image}
          onDelete={() => remove.run(payment.paymentId)}
          onChanged={onChanged}
        />
      ))}
      {draft && (
        <ChequeForm
          prefix={prefix}
          draft={draft}
          withDate={withDate}
          errors={showsErrors ? chequeErrors(draft, withDate) : {}}
          remain={remain}
          banks={banks}
          onChange={form.change}
        />
      )}
      {draft && (
        <DraftActions
          testID={`${prefix}-draft`}
          canSave
          saving={add.isPending}
          onSave={() => save(draft)}
          onDiscard={payments.length ? form.close : undefined}
        />
      )}
      <AddRowButton
        testID={`btn-${prefix}-add`}
        label={TEXTS.add}
        disabled={!canAddRow(!!draft, payments, true)}
        hint={draft ? undefined : TEXTS.imageFirst}
        onPress={form.open}
      />
    </View>
  );
}

/**
 * Builds the label and value pairs of a saved cheque in display order. Series and serial fall back
 * separately: with series 12 and no serial, the text is "12 / " followed by MISSING.
 */
function factsOf(payment: PaymentDetail, withDate: boolean, bank: string | undefined) {
  const { chequeSeries, chequeSerial, branchName, branchCode } = payment;
  // `||` lets an empty paymentDate fall through to chequeDateTime too, not just a null one. The
  // pair is built in any case but only listed with withDate.
  const dueDate = [TEXTS.date, formatCode(payment.paymentDate || payment.chequeDateTime)] as const;
  return [
    [TEXTS.amount, rialText(payment.amount)] as const,
    ...(withDate ? [dueDate] : []),
    [TEXTS.codes, `${chequeSeries || MISSING} / ${chequeSerial || MISSING}`] as const,
    [TEXTS.sayadi, formatCode(payment.chequeSayadi)] as const,
    [TEXTS.bank, bank] as const,
    [TEXTS.branch, `${branchName || MISSING} (${formatCode(branchCode)})`] as const,
  ];
}

type ChequeFormProps = {
  prefix: string;
  draft: ChequeDraft;
  withDate: boolean;
  /**
   * Holds one message per draft field, and is an empty object as long as errors are hidden.
   */
  errors: ReturnType<typeof chequeErrors>;
  remain: number;
  banks: ReturnType<typeof useBanks>;
  /**
   * Takes just the changed fields; the form keeps no copy of the draft.
   */
  onChange: (part: Partial<ChequeDraft>) => void;
};

function ChequeForm({ prefix, draft, withDate, errors, remain, banks, onChange }: ChequeFormProps) {
  const textFields = (fields: readonly ChequeTextField[]) =>
    fields.map(({ name, ...field }) => {
      // Such a field shows Persian digits, but its text goes through digitsOnly before it reaches
      // the draft. The other fields are kept exactly as typed.
      const isNumber = field.keyboardType === 'number-pad';
      return (
        <TextField
          key={name}
          testID={`input-${prefix}-${name}`}
          {...field}
          ltr
          autoCapitalize="none"
          error={errors[name]}
          value={isNumber ? toPersianDigits(draft[name]) : draft[name]}
          onChangeText={(text) => onChange({ [name]: isNumber ? digitsOnly(text) : text })}
        />
      );
    });

  // The date is stored in the draft as server text: it is parsed for the picker, converted back on
  // change, and becomes '' when cleared.
  return (
    <>
      <AmountField
        testID={`input-${prefix}-amount`}
        label={TEXTS.amountField}
        value={draft.amount}
        remain={remain}
        error={errors.amount}
        onChange={(amount) => onChange({ amount })}
      />
      {withDate && (
        <DateField
          testID={`input-${prefix}-date`}
          label={TEXTS.dateField}
          value={parseServerDate(draft.paymentDate)}
          error={errors.paymentDate}
          onChange={(date) => onChange({ paymentDate: date ? toServerDate(date) : '' })}
        />
      )}
      {textFields(CODE_FIELDS)}
      <SelectField
        testID={`select-${prefix}-bank`}
        label={TEXTS.bank}
        required
        placeholder={TEXTS.chooseBank}
        options={banks.data ?? []}
        value={draft.bankNameId}
        loading={banks.isLoading}
        failed={banks.isError}
        onRetry={banks.refetch}
        error={errors.bankNameId}
        onChange={(bankNameId) => onChange({ bankNameId })}
      />
      {textFields(BRANCH_FIELDS)}
    </>
  );
}
