import { toServerDate } from '@/design/format/dates';
import { amountOfText, digitsOnly, formatRial, wholeRialProblem } from '@/design/format/money';
import { isFormChanged } from '@/design/sheets/formChanges';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { OwnerBankAccount } from './records';

export const BANK_ACCOUNT_MENU_PATH: string = MENU_PATHS.bankAccounts;
export const BANK_ACCOUNT_TYPE_DOMAIN = 'OwnerBanks.BankAccountType';
export const CURRENCY_DOMAIN = 'Cor.Currency';

export const ACCOUNT_NO_MAX_LENGTH = 14;
export const CARD_NO_LENGTH = 16;
export const SHEBA_LENGTH = 24;

export type BankAccountForm = {
  bankNameId: string;
  bankBranchId: string;
  bankAccountType: string;
  accountNo: string;
  /** Latin digits. */
  cardNo: string;
  bankAccountOwnerName: string;
  /** The opening day as "yyyy-MM-dd". */
  initiateDay: string;
  currency: string;
  /** In Rial: the plain text of a number, which may be negative. */
  initiateAmount: string;
  /** Null until the user sets it. */
  isActive: boolean | null;
  isPayable: boolean | null;
  /** Latin digits without "IR". */
  sheba: string;
};

export const emptyBankAccountForm = (initiateDay = toServerDate(new Date())): BankAccountForm => ({
  bankNameId: '',
  bankBranchId: '',
  bankAccountType: '',
  accountNo: '',
  cardNo: '',
  bankAccountOwnerName: '',
  initiateDay,
  currency: '',
  initiateAmount: '',
  isActive: null,
  isPayable: null,
  sheba: '',
});

export const bankAccountFormOf = (account: OwnerBankAccount): BankAccountForm => ({
  bankNameId: account.bankNameId ?? '',
  bankBranchId: account.bankBranchId ?? '',
  bankAccountType: account.bankAccountType ?? '',
  accountNo: account.accountNo ?? '',
  cardNo: account.cardNo ?? '',
  bankAccountOwnerName: account.bankAccountOwnerName ?? '',
  initiateDay: (account.initiateDate ?? '').slice(0, 10),
  currency: account.currency ?? '',
  initiateAmount: String(account.initiateAmount ?? ''),
  isActive: account.isActive ?? null,
  isPayable: account.isPayable ?? null,
  sheba: account.sheba ?? '',
});

export const onlyDigits = (text: string, most: number) => digitsOnly(text).slice(0, most);

export const formatCardNo = (digits: string) => digits.replace(/\d{4}(?=\d)/g, '$&-');

/** What is wrong with the opening balance. One that nobody touched is right as it is. */
export function openingBalanceProblem(form: BankAccountForm, stored?: BankAccountForm): string | null {
  if (stored && form.initiateAmount === stored.initiateAmount && form.initiateAmount) return null;
  const amount = amountOfText(form.initiateAmount);
  if (amount === null) return 'لطفا مبلغ اولیه را وارد کنید.';
  // A longer number would lose its last digits on the way.
  const problem = wholeRialProblem(form.initiateAmount) ?? formatRial(amount).error;
  return problem ? `مبلغ اولیه: ${problem}` : null;
}

/** `stored` is the form of the account that is edited. */
export function bankAccountFormProblem(form: BankAccountForm, stored?: BankAccountForm): string | null {
  const balanceProblem = openingBalanceProblem(form, stored);
  if (!form.bankBranchId) return 'لطفا شعبه را انتخاب کنید.';
  if (!form.bankNameId) return 'لطفا بانک را انتخاب کنید.';
  if (!form.bankAccountType) return 'لطفا نوع حساب را انتخاب کنید.';
  if (!form.accountNo) return 'لطفا شماره حساب را وارد کنید.';
  if (form.accountNo.length > ACCOUNT_NO_MAX_LENGTH) {
    return `شماره حساب حداکثر ${ACCOUNT_NO_MAX_LENGTH} کاراکتر می‌باشد.`;
  }
  if (form.cardNo && form.cardNo.length !== CARD_NO_LENGTH) {
    return `طول شماره کارت باید ${CARD_NO_LENGTH} رقم باشد.`;
  }
  if (!form.bankAccountOwnerName.trim()) return 'لطفا نام دارنده حساب را وارد کنید.';
  if (!form.initiateDay) return 'لطفا تاریخ افتتاح را انتخاب کنید.';
  if (!form.currency) return 'لطفا نوع ارز را انتخاب کنید.';
  if (balanceProblem) return balanceProblem;
  if (!form.sheba) return 'لطفا شماره شبا را وارد کنید.';
  if (form.sheba.length !== SHEBA_LENGTH) return 'لطفا شماره شبا را کامل کنید';
  return null;
}

const sharedFields = (form: BankAccountForm) => ({
  bankBranchId: form.bankBranchId,
  bankAccountType: form.bankAccountType,
  accountNo: form.accountNo,
  cardNo: form.cardNo || null,
  bankAccountOwnerName: form.bankAccountOwnerName,
  currency: form.currency,
  initiateAmount: amountOfText(form.initiateAmount),
  // A switch that nobody touched is for the service to decide.
  ...(form.isActive !== null && { isActive: form.isActive }),
  ...(form.isPayable !== null && { isPayable: form.isPayable }),
  sheba: form.sheba,
  initiateDate: form.initiateDay,
});

export const buildCreateBankAccountBody = (form: BankAccountForm) => ({
  tempBankId: form.bankNameId,
  ...sharedFields(form),
});

/** An account stays with its bank. */
export function buildEditBankAccountBody(form: BankAccountForm, account: OwnerBankAccount) {
  const body = { ...account, ...sharedFields(form) };
  const isSameAmount = form.initiateAmount === bankAccountFormOf(account).initiateAmount;
  return isSameAmount ? { ...body, initiateAmount: account.initiateAmount } : body;
}

export const isBankAccountFormChanged = (form: BankAccountForm, account: OwnerBankAccount) =>
  isFormChanged(form, bankAccountFormOf(account));

export const bankAccountSearchText = (account: OwnerBankAccount): string =>
  [
    account.bankName,
    account.branchName,
    account.branchNo,
    account.detailName,
    account.accountNo,
    account.cardNo,
    account.cardNo && formatCardNo(account.cardNo),
    account.sheba,
    account.sheba && `IR${account.sheba}`,
    account.bankAccountOwnerName,
  ]
    .filter(Boolean)
    .join(' ');
