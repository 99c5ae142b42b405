/*
 * Turns a bank account record into form texts, checks those texts and builds the bodies for
 * creating and editing. bankAccountFormOf supplies the starting form of an edit, and the same form
 * serves later as stored, which lets an untouched opening balance pass the checks. Nothing here
 * keeps state. The body builders do no checking, so bankAccountFormErrors or
 * bankAccountFormProblem has to be asked first.
 */
import { toServerDate } from '@/design/format/dates';
import { amountOfText, formatRial, wholeRialProblem } from '@/design/format/money';
import { firstMistake } from '@/design/inputs/mistakes';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { OwnerBankAccount } from './records';

export const BANK_ACCOUNT_MENU_PATH: string = MENU_PATHS.bankAccounts;
export const BANK_ACCOUNT_TYPE_DOMAIN = 'OwnerBanks.BankAccountType';
export const CURRENCY_DOMAIN = 'Cor.Currency';

/**
 * An upper limit for the account number, whereas the card and sheba lengths below must be met
 * exactly.
 */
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

/**
 * The default day is worked out anew on each call, not once when the module loads.
 */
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

/**
 * Missing values become empty texts, but the two switches keep null apart from false. The day is
 * the first ten characters, so "2024-03-05T00:00:00" gives "2024-03-05". An amount of 0 becomes
 * "0" and counts as filled in; a missing one becomes an empty text.
 */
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

/**
 * A dash follows a group of four only when another digit comes after it, so sixteen digits get
 * three dashes and none at the end: "1234567812345678" gives "1234-5678-1234-5678", and "12345"
 * gives "1234-5".
 */
export const formatCardNo = (digits: string) => digits.replace(/\d{4}(?=\d)/g, '$&-');

/** What is wrong with the opening balance. One that nobody touched is right as it is. */
function openingBalanceProblem(form: BankAccountForm, stored?: BankAccountForm): string | null {
  // An amount equal to the stored text passes even if the checks below would refuse it, so an old
  // record can still be edited. An empty one doesn't take this way out and is asked for.
  if (stored && form.initiateAmount === stored.initiateAmount && form.initiateAmount) return null;
  const amount = amountOfText(form.initiateAmount);
  if (!form.initiateAmount.trim()) return 'لطفا مبلغ اولیه را وارد کنید.';
  // A longer number would lose its last digits on the way.
  const problem = wholeRialProblem(form.initiateAmount) ?? formatRial(amount).error;
  return problem ? `مبلغ اولیه: ${problem}` : null;
}

type BankAccountErrors = Partial<Record<keyof BankAccountForm, string>>;

function accountNoProblem({ accountNo }: BankAccountForm): string | null {
  if (!accountNo) return 'لطفا شماره حساب را وارد کنید.';
  // Fourteen characters pass and fifteen don't.
  return accountNo.length > ACCOUNT_NO_MAX_LENGTH
    ? `شماره حساب حداکثر ${ACCOUNT_NO_MAX_LENGTH} کاراکتر می‌باشد.`
    : null;
}

function shebaProblem({ sheba }: BankAccountForm): string | null {
  if (!sheba) return 'لطفا شماره شبا را وارد کنید.';
  return sheba.length === SHEBA_LENGTH ? null : 'لطفا شماره شبا را کامل کنید';
}

/** What is wrong with each field, in their order. `stored` is the form of the account that is edited. */
export function bankAccountFormErrors(form: BankAccountForm, stored?: BankAccountForm): BankAccountErrors {
  // The order of the keys is the order of the errors handed to firstMistake, so moving a line can
  // change which mistake is named first. The card number is optional: empty is fine, but once
  // something is typed it must have the full length.
  const problems: Partial<Record<keyof BankAccountForm, string | null | false>> = {
    bankBranchId: !form.bankBranchId && 'لطفا شعبه را انتخاب کنید.',
    bankNameId: !form.bankNameId && 'لطفا بانک را انتخاب کنید.',
    bankAccountType: !form.bankAccountType && 'لطفا نوع حساب را انتخاب کنید.',
    accountNo: accountNoProblem(form),
    cardNo:
      !!form.cardNo &&
      form.cardNo.length !== CARD_NO_LENGTH &&
      `طول شماره کارت باید ${CARD_NO_LENGTH} رقم باشد.`,
    bankAccountOwnerName: !form.bankAccountOwnerName.trim() && 'لطفا نام دارنده حساب را وارد کنید.',
    initiateDay: !form.initiateDay && 'لطفا تاریخ افتتاح را انتخاب کنید.',
    currency: !form.currency && 'لطفا نوع ارز را انتخاب کنید.',
    initiateAmount: openingBalanceProblem(form, stored),
    sheba: shebaProblem(form),
  };
  // Drops the null and false entries, so a valid form gives an empty object and each remaining
  // value is a message.
  return Object.fromEntries(Object.entries(problems).filter(([, problem]) => problem));
}

export const bankAccountFormProblem = (form: BankAccountForm, stored?: BankAccountForm): string | null =>
  firstMistake(bankAccountFormErrors(form, stored));

/**
 * An empty card number goes out as null. A switch still at null adds no key, while one set to
 * false is sent as false.
 */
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

/**
 * The bank is sent only on creation, under a key of its own; the shared fields leave it out.
 */
export const buildCreateBankAccountBody = (form: BankAccountForm) => ({
  tempBankId: form.bankNameId,
  ...sharedFields(form),
});

/** An account stays with its bank. */
export function buildEditBankAccountBody(form: BankAccountForm, account: OwnerBankAccount) {
  // The account comes first and the form's fields over it, so keys the form doesn't know survive,
  // and so does the stored state of an untouched switch.
  const body = { ...account, ...sharedFields(form) };
  // Compares texts, not numbers. If the amount still reads as it was loaded, the stored value goes
  // back as it came instead of being parsed from text.
  const isSameAmount = form.initiateAmount === bankAccountFormOf(account).initiateAmount;
  return isSameAmount ? { ...body, initiateAmount: account.initiateAmount } : body;
}

/**
 * Card number and sheba go in twice, bare and as people write them, so the text holds both
 * "12345678" and "1234-5678". Missing parts are removed before joining and leave no stray spaces.
 */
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
