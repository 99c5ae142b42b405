/*
 * Holds the rules of customer credits: who may do what, what a row offers, how a stored credit
 * becomes a form, what is wrong with a form, and which body is sent. Every function here is pure
 * and gets its data as arguments. A line is turned into a form, the form is checked field by
 * field, and the update body is the add body with the credit's id and, where there is a receipt,
 * the stored type and amount. Amounts travel as digit strings and days as ten-character strings,
 * so both can be compared as text.
 */
import { plainNumberText } from '@/core/text/numberText';
import type { ServerDate } from '@/design/format/dates';
import { wholeRialProblem } from '@/design/format/money';
import { firstMistake } from '@/design/inputs/mistakes';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import type { AddCreditBody, CreditForm, CreditLine, UpdateCreditBody } from './records';

export const CREDIT_MENU_PATH: string = MENU_PATHS.creditManagement;
export const CREDIT_ROLES = {
  addCredit: 'CreditManagementAddCredit',
  editCredit: 'CreditManagementEditCredit',
  deleteCredit: 'CreditManagementDeleteCredit',
  endCredit: 'CreditManagementEndCredit',
} as const;
/**
 * The union of the role strings themselves, so a check can only be asked about a role from the
 * table above.
 */
type CreditRole = (typeof CREDIT_ROLES)[keyof typeof CREDIT_ROLES];

export const CREDIT_TYPE_DOMAIN = 'Credits.CreditType';
export const GUARANTEE_CHEQUE_CREDIT_TYPE = '3042e4f9-bd36-4c16-8299-20299cc12b72';

export type CreditPermissions = { canAdd: boolean; canEdit: boolean; canDelete: boolean; canEnd: boolean };

/** Without the right to add credit the others count for nothing. */
export function creditPermissions(hasRole: (role: CreditRole) => boolean): CreditPermissions {
  const canAdd = hasRole(CREDIT_ROLES.addCredit);
  return {
    canAdd,
    canEdit: canAdd && hasRole(CREDIT_ROLES.editCredit),
    canDelete: canAdd && hasRole(CREDIT_ROLES.deleteCredit),
    canEnd: canAdd && hasRole(CREDIT_ROLES.endCredit),
  };
}

export type CreditRowActions = { hasReceipt: boolean; canDelete: boolean; canEnd: boolean };

/** A credit whose guarantee cheque is confirmed is ended, which gives the cheque back; until then it is deleted. */
export function creditRowActions({ receiptId, receiptState, isActive }: CreditLine): CreditRowActions {
  // With an active credit: no receipt offers both delete and end, an unconfirmed receipt only
  // delete, a confirmed one only end. An inactive credit is never ended, and a missing isActive
  // counts as inactive.
  const hasReceipt = !!receiptId;
  const canDelete = !(hasReceipt && receiptState === CONFIRMED_RECEIPT_STATE);
  return { hasReceipt, canDelete, canEnd: isActive === true && !(hasReceipt && canDelete) };
}

export const emptyCreditForm = (today: ServerDate): CreditForm => ({
  creditType: null,
  amount: '',
  fromDate: today,
  toDate: '',
  creditDesc: '',
  isActive: true,
});

/**
 * Keeps the first ten characters, so 2024-05-01T00:00:00 becomes 2024-05-01. A missing date
 * becomes the empty string, which the checks below read as not chosen.
 */
export const dayOf = (date: string | null | undefined): ServerDate => (date ?? '').slice(0, 10);

export const creditFormOf = (line: CreditLine): CreditForm => ({
  creditType: line.creditType ?? null,
  amount: lineAmountDigits(line),
  fromDate: dayOf(line.fromDate),
  toDate: dayOf(line.toDate),
  creditDesc: line.creditDesc ?? '',
  isActive: line.isActive === true,
});

/** The stored amount in whole Rial, in Latin digits; empty for what is no number. It never passes through a float. */
export function lineAmountDigits({ amount }: CreditLine): string {
  // Rounds half up on the text: 1234.5 gives 1235 and 1234.49 gives 1234, because comparing '49'
  // with '5' as strings looks at the first decimal digit first. A second point, a minus sign or no
  // digits at all gives the empty string.
  const [whole = '', fraction = '', ...more] = plainNumberText(String(amount ?? '')).split('.');
  if (more.length || !/^\d+$/.test(whole + fraction)) return '';
  return String(BigInt(whole) + (fraction >= '5' ? 1n : 0n));
}

const PROBLEMS = {
  type: 'نوع اعتبار را انتخاب کنید.',
  cheque: 'اعتبار «چک تضمین» به اطلاعات چک نیاز دارد و فعلاً فقط از نسخهٔ وب ثبت می‌شود.',
  amount: 'مقدار اعتبار را وارد کنید.',
  from: 'از تاریخ را انتخاب کنید.',
  to: 'تا تاریخ را انتخاب کنید.',
  order: 'تا تاریخ نباید پیش از از تاریخ باشد.',
} as const;

function typeProblem({ creditType }: CreditForm, adding: boolean): string | null {
  if (!creditType) return PROBLEMS.type;
  // The guarantee cheque type is refused only for a new credit; an existing one of that type can
  // still be edited.
  return adding && creditType === GUARANTEE_CHEQUE_CREDIT_TYPE ? PROBLEMS.cheque : null;
}

function endProblem({ fromDate, toDate }: CreditForm): string | null {
  if (!toDate) return PROBLEMS.to;
  // Text comparison follows the calendar because the year comes first. The same day for both ends
  // is allowed, and an empty start raises no order problem since nothing sorts before it.
  return toDate < fromDate ? PROBLEMS.order : null;
}

/** What is wrong with each field, in their order. */
export function creditFormErrors(
  form: CreditForm,
  adding: boolean,
): Partial<Record<keyof CreditForm, string>> {
  // The key order is the order in which mistakes are listed. The amount check asks for whole Rial
  // first and only then for more than zero, so 0 gets the text that asks for an amount.
  const problems: Partial<Record<keyof CreditForm, string | null | undefined>> = {
    creditType: typeProblem(form, adding),
    amount: wholeRialProblem(form.amount) ?? (Number(form.amount) > 0 ? null : PROBLEMS.amount),
    fromDate: form.fromDate ? null : PROBLEMS.from,
    toDate: endProblem(form),
  };
  // Drops the fields without a problem, so a correct form gives an empty object.
  return Object.fromEntries(Object.entries(problems).filter(([, problem]) => problem));
}

export const creditFormProblem = (form: CreditForm, adding: boolean): string | null =>
  firstMistake(creditFormErrors(form, adding));

export const buildAddCreditBody = (form: CreditForm, ownerNetworkId: string): AddCreditBody => ({
  ownerNetworkId,
  creditType: form.creditType ?? '',
  // The form takes whole Rial only; zeros may stand behind the point.
  amount: form.amount.split('.')[0] ?? '',
  fromDate: form.fromDate,
  toDate: form.toDate,
  creditDesc: form.creditDesc.trim(),
  isActive: form.isActive,
});

/** Type and amount of a credit with a guarantee cheque are those of the cheque. */
export const buildUpdateCreditBody = (form: CreditForm, line: CreditLine): UpdateCreditBody => ({
  creditId: line.creditId,
  ...buildAddCreditBody(form, line.ownerNetworkId),
  ...(line.receiptId && { creditType: line.creditType ?? '', amount: lineAmountDigits(line) }),
});
