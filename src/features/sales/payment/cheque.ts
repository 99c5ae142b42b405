/*
 * Holds the typed form of a cheque, checks it and turns it into the body that is sent. A form
 * starts from the empty draft, `chequeErrors` gives a message for each wrong field, and
 * `chequeBody` comes last, as it checks nothing itself. Both need the same `withDate`, or a
 * missing day would slip past the check.
 */
import { toPersianDigits } from '@/core/text/digits';
import { wholeRialProblem } from '@/design/format/money';
import { toServerDateTime } from './rules';

export type ChequeDraft = {
  amount: string;
  /** A day, or empty. */
  paymentDate: string;
  chequeSeries: string;
  chequeSerial: string;
  chequeSayadi: string;
  bankNameId: string | null;
  branchCode: string;
  branchName: string;
};

export const EMPTY_CHEQUE: ChequeDraft = {
  amount: '',
  paymentDate: '',
  chequeSeries: '',
  chequeSerial: '',
  chequeSayadi: '',
  bankNameId: null,
  branchCode: '',
  branchName: '',
};

export const CHEQUE_SERIES_MAX = 10;
export const CHEQUE_SERIAL_MAX = 20;
export const SAYADI_LENGTH = 16;
/**
 * Latin digits only, and exactly 16 of them: Persian digits fail, so the form must convert them
 * first.
 */
const SAYADI = new RegExp(`^[0-9]{${SAYADI_LENGTH}}$`);

/**
 * The first problem wins: empty, then a wrong character, then the length. The series "AB/12345678"
 * passes the first two and fails the last with 11 characters against 10.
 */
function codeError(code: string, name: string, longest: number): string | undefined {
  if (!code) return `${name} الزامی است.`;
  if (!/^[A-Za-z0-9/]+$/.test(code)) return `${name} نامعتبر است.`;
  return code.length > longest ? `${name} حداکثر ${toPersianDigits(longest)} کاراکتر است.` : undefined;
}

type ChequeErrors = Partial<Record<keyof ChequeDraft, string>>;

/** Empty for a cheque that can be sent. */
export function chequeErrors(draft: ChequeDraft, withDate: boolean): ChequeErrors {
  const errors = {
    amount: draft.amount ? wholeRialProblem(draft.amount) : 'مبلغ الزامی است.',
    paymentDate: withDate && !draft.paymentDate ? 'تاریخ سررسید الزامی است.' : undefined,
    chequeSeries: codeError(draft.chequeSeries, 'سری چک', CHEQUE_SERIES_MAX),
    chequeSerial: codeError(draft.chequeSerial, 'سریال چک', CHEQUE_SERIAL_MAX),
    chequeSayadi: SAYADI.test(draft.chequeSayadi)
      ? undefined
      : `شماره صیادی باید ${toPersianDigits(SAYADI_LENGTH)} رقم باشد.`,
    bankNameId: draft.bankNameId ? undefined : 'لطفا بانک را انتخاب کنید.',
    branchCode: draft.branchCode ? undefined : 'کد شعبه الزامی است.',
    branchName: draft.branchName ? undefined : 'شعبه الزامی است.',
  };
  // Fields without a message are dropped, so counting the keys tells whether the cheque is valid.
  return Object.fromEntries(Object.entries(errors).filter(([, message]) => message));
}

/**
 * `paymentDate` is taken out of the spread and goes out as `chequeDateTime`. Without a date of its
 * own that is undefined, which JSON leaves out.
 */
export const chequeBody = (
  { paymentDate, bankNameId, ...draft }: ChequeDraft,
  orderPaymentTermId: string,
  withDate: boolean,
) => ({
  ...draft,
  bankNameId: bankNameId ?? '',
  chequeDateTime: withDate ? toServerDateTime(paymentDate) : undefined,
  orderPaymentTermId,
});
