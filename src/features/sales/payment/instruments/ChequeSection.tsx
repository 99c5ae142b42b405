/*
 * Shows the cheques of one share of the plan and adds new ones. The draft lives in the hook
 * `usePaymentDraft`; the form below only reports changed fields to it, and `save` checks the
 * draft, builds the body and sends it. `PaymentSection` draws the saved cheques from the facts
 * prepared here. The flag `withDate` runs through the form, the check, the body and the facts, and
 * must be the same in all of them.
 */
import { useBanks } from '@/core/lookups/banks';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { DateField } from '@/design/calendar/DateField';
import { parseServerDate, toServerDate } from '@/design/format/dates';
import { digitsUpTo, formatCode, MISSING } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import type { PaymentDetail } from '@/features/orders/payments';
import { usePaidOrder } from '../channel';
import {
  CHEQUE_SERIAL_MAX,
  CHEQUE_SERIES_MAX,
  type ChequeDraft,
  chequeBody,
  chequeErrors,
  EMPTY_CHEQUE,
  SAYADI_LENGTH,
} from '../cheque';
import { dayText, rialText } from '../rules';
import { paymentWrites } from '../writes';
import { PaymentSection } from './PaymentSection';
import { AmountField } from './sectionParts';
import { type SectionProps, usePaymentDraft, usePaymentWrite } from './sectionWrites';

const TEXTS = {
  amount: 'مبلغ',
  amountField: 'مبلغ پرداخت',
  date: 'تاریخ سررسید',
  dateField: 'تاریخ سررسید چک',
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

type TextName = 'chequeSeries' | 'chequeSerial' | 'chequeSayadi' | 'branchCode' | 'branchName';

/**
 * A field has a `maxLength`, a count of `digits`, or neither, as the branch fields do.
 */
type ChequeTextField = {
  name: TextName;
  label: string;
  maxLength?: number;
  /** A number of so many digits. */
  digits?: number;
};

/**
 * The form also tells code fields by this very array, so it has to be passed on itself and not as
 * a copy.
 */
const CODE_FIELDS: readonly ChequeTextField[] = [
  { name: 'chequeSeries', label: 'سری چک', maxLength: CHEQUE_SERIES_MAX },
  { name: 'chequeSerial', label: 'سریال چک', maxLength: CHEQUE_SERIAL_MAX },
  { name: 'chequeSayadi', label: 'شماره صیادی', digits: SAYADI_LENGTH },
];

const BRANCH_FIELDS: readonly ChequeTextField[] = [
  { name: 'branchCode', label: 'کد شعبه' },
  { name: 'branchName', label: 'شعبه' },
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
  const banks = useBanks();
  const order = usePaidOrder(orderHeaderId);
  const add = usePaymentWrite(paymentWrites.addCheque, onChanged);
  const form = usePaymentDraft(EMPTY_CHEQUE, !payments.length, add.isPending);
  // Without a draft there is no form, and only the saved cheques and the buttons of the section
  // are drawn.
  const { draft } = form;
  // Several periods have their forms on one screen.
  const prefix = withDate ? 'cheque' : `credit-cheque-${orderPaymentId}`;

  function save(cheque: ChequeDraft) {
    // Checked anew at each save, whether or not the messages are on the screen yet.
    const isValid = Object.keys(chequeErrors(cheque, withDate)).length === 0;
    // The hook is told the result even when it is bad, and nothing is sent unless it agrees.
    if (!form.check(isValid)) return;
    const body = chequeBody(cheque, orderPaymentId, withDate);
    // The cheques on the screen go along as `seen`, beside the new one. The form closes on success
    // only, so a failed save keeps what was typed.
    add.mutate({ ...order, body, seen: payments }, { onSuccess: form.close });
  }

  // `canSave` is always set, so the button can be pressed on an unfinished cheque and the check
  // then answers with messages. The bank's name is found by its id in the loaded list, so it is
  // undefined until that list is there or when the bank is not in it.
  return (
    <PaymentSection
      kind="cheque"
      prefix={prefix}
      orderHeaderId={orderHeaderId}
      payments={payments}
      factsOf={(payment) =>
        factsOf(
          payment,
          withDate,
          banks.data?.find(({ bankNameId }) => bankNameId === payment.bankNameId)?.bankName,
        )
      }
      deleteLabel={TEXTS.cheque}
      imageLabel={TEXTS.image}
      addLabel={TEXTS.add}
      imageFirst={TEXTS.imageFirst}
      form={form}
      canSave
      onSave={() => draft && save(draft)}
      onChanged={onChanged}
    >
      {draft && (
        <ChequeForm
          prefix={prefix}
          draft={draft}
          withDate={withDate}
          errors={form.showsErrors ? chequeErrors(draft, withDate) : {}}
          remain={remain}
          banks={banks}
          disabled={form.isSaving}
          onChange={form.change}
        />
      )}
    </PaymentSection>
  );
}

/**
 * Gives pairs of a label and a text, in the order in which they are shown.
 */
function factsOf(payment: PaymentDetail, withDate: boolean, bank: string | null | undefined) {
  const { chequeSeries, chequeSerial, branchName, branchCode } = payment;
  // `||` lets an empty `paymentDate` fall through to `chequeDateTime`, not just a missing one.
  const dueDate = [TEXTS.date, dayText(payment.paymentDate || payment.chequeDateTime)] as const;
  // Six facts with a due date, five without: the empty array spreads to nothing, so no blank row
  // is left. A missing series or serial is replaced on its own, which keeps the other one
  // readable.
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
  errors: ReturnType<typeof chequeErrors>;
  remain: number;
  banks: ReturnType<typeof useBanks>;
  disabled: boolean;
  /**
   * Takes only the changed fields, so the form never has to hand back the whole draft.
   */
  onChange: (part: Partial<ChequeDraft>) => void;
};

function ChequeForm({ prefix, draft, withDate, errors, remain, banks, disabled, onChange }: ChequeFormProps) {
  // Called once for the codes and once for the branch, because the bank field stands between the
  // two groups.
  const textFields = (fields: readonly ChequeTextField[]) =>
    fields.map(({ name, digits, ...field }) => {
      // Compares the arrays by identity. The branch fields fail it and keep their text as typed,
      // so a branch name may hold Persian digits.
      const isCode = fields === CODE_FIELDS;
      // What is read here is what the check sees. The code patterns accept Latin digits only, so a
      // code that was stored as typed on a Persian keyboard would be refused.
      const read = (text: string) => {
        if (digits) return digitsUpTo(digits, text);
        // Codes have Latin digits only, which look the same here as those of a Persian keyboard.
        return isCode ? toLatinDigits(text) : text;
      };
      // `name` and `digits` are taken out before the spread and do not reach `TextField` as props.
      // A field with `digits` is shown in Persian digits while the draft keeps the form that is
      // checked and sent.
      return (
        <TextField
          key={name}
          testID={`input-${prefix}-${name}`}
          {...field}
          keyboardType={digits ? 'number-pad' : undefined}
          required
          ltr
          autoCapitalize="none"
          editable={!disabled}
          error={errors[name]}
          value={digits ? toPersianDigits(draft[name]) : draft[name]}
          onChangeText={(text) => onChange({ [name]: read(text) })}
        />
      );
    });

  // The day is kept as text: parsed for the field and written back on a change. A cleared day
  // becomes the empty text, which `chequeErrors` reports as missing. The list of banks is empty
  // until it has loaded.
  return (
    <>
      <AmountField
        testID={`input-${prefix}-amount`}
        label={TEXTS.amountField}
        value={draft.amount}
        remain={remain}
        disabled={disabled}
        error={errors.amount}
        onChange={(amount) => onChange({ amount })}
      />
      {withDate && (
        <DateField
          testID={`input-${prefix}-date`}
          label={TEXTS.dateField}
          required
          value={parseServerDate(draft.paymentDate)}
          disabled={disabled}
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
        query={banks}
        options={(banks.data ?? []).map(({ bankNameId, bankName }) => ({
          value: bankNameId,
          label: bankName ?? '',
        }))}
        value={draft.bankNameId}
        disabled={disabled}
        error={errors.bankNameId}
        onChange={(bankNameId) => onChange({ bankNameId })}
      />
      {textFields(BRANCH_FIELDS)}
    </>
  );
}
