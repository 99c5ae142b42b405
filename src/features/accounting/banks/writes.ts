/*
 * Describes to the general kinds of writes how a branch or an account is read, recognised, put
 * into words and sent. A deletion and a change find their row by its identifier in a freshly
 * fetched list. A creation has no identifier yet and recognises its row by comparing forms; where
 * an earlier try turns out to have left a row, `updateRow` hands over to the change of the same
 * record. That is why the changes are defined before the groups that are exported.
 */
import { factsOfFields } from '@/core/writes/facts';
import { change, creation, type Edit, editSince, removal } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import {
  type BankAccountForm,
  bankAccountFormOf,
  buildCreateBankAccountBody,
  buildEditBankAccountBody,
  formatCardNo,
} from './accounts';
import {
  createBankAccount,
  createBranch,
  deleteBankAccount,
  deleteBranch,
  editBankAccount,
  editBranch,
  fetchAllBranches,
  fetchBankAccounts,
} from './api';
import { type BranchForm, branchFormOf, buildCreateBranchBody, buildEditBranchBody } from './branches';
import type { BankBranch, OwnerBankAccount } from './records';

const STATE = { active: 'فعال', inactive: 'غیرفعال' } as const;
const YES = { yes: 'بله', no: 'خیر' } as const;
const BANK = 'نام بانک';
const OTHER_CHOICE = 'گزینه‌ای دیگر';

/**
 * Only the fields of `one` are compared; a field that `other` alone has goes unnoticed.
 */
const isSameForm = <Form extends object>(one: Form, other: Form) =>
  (Object.keys(one) as (keyof Form)[]).every((name) => isAlike(one[name], other[name]));

/** What was defined with another bank by a try whose answer was lost stays with it. */
function requireBank(row: BankBranch | OwnerBankAccount, { bankNameId }: { bankNameId: string }) {
  // Checked before the change is sent, because an edit cannot move a row to another bank: the body
  // for a branch does not even hold the bank, and the new choice would be lost silently.
  if (row.bankNameId === bankNameId) return;
  throw new WriteStopped(
    'تلاش پیشین شما با بانک قبلی ثبت شده است و بانک آن تغییر نمی‌کند. این فرم را ببندید و آن را در فهرست ببینید.',
  );
}

type OneBranch = Pick<BankBranch, 'bankBranchId'>;

const branch = {
  record: ({ bankBranchId }: OneBranch) => ['bankBranch', bankBranchId],
  // Looks the branch up in the whole list, and gives undefined when it is no longer there.
  read: async ({ bankBranchId }: OneBranch) =>
    (await fetchAllBranches()).find((one) => one.bankBranchId === bankBranchId),
};

const branchFields = {
  valuesOf: branchFormOf,
  names: { branchName: 'نام شعبه', branchNo: 'کد شعبه', address: 'آدرس شعبه', isActive: 'وضعیت شعبه' },
  // The state is a boolean and needs a word; the other fields are texts already.
  textOf: (name: keyof BranchForm, form: BranchForm) =>
    name === 'isActive' ? STATE[form.isActive ? 'active' : 'inactive'] : form[name],
};
const shownOfBranch = factsOfFields<BranchForm, BankBranch>(branchFields);

const changeBranch = change<
  OneBranch & Edit<BranchForm>,
  BranchForm,
  BankBranch,
  WriteResult<Partial<BankBranch>>
>({
  ...branch,
  ...branchFields,
  names: { ...branchFields.names, bankNameId: BANK },
  // The identifier comes from the edit, since the form does not hold it.
  send: (form, { bankBranchId }) => editBranch(buildEditBranchBody(form, bankBranchId)),
  // Built from what was read and not from an answer of the service, so there was no message from
  // it.
  found: (data, _, isUnchanged) => ({ data, hadMessage: false, isUnchanged }),
});

export const branchWrites = {
  create: creation<BranchForm, BankBranch>({
    // No identifier exists before the branch does, so all creations of branches share this record.
    record: () => ['bankBranches'],
    // Wrapped, because `fetchAllBranches` takes a signal and would mistake any argument given to
    // `read` for one.
    read: () => fetchAllBranches(),
    idOf: ({ bankBranchId }) => bankBranchId,
    isOf: (row, form) => isSameForm(branchFormOf(row), form),
    send: (form) => createBranch(buildCreateBranchBody(form)),
    async updateRow(row, form, sent) {
      requireBank(row, form);
      // Only what the form changed since the earlier try is laid over the row found.
      const { hadMessage } = await changeBranch({ ...row, ...editSince(sent, form) });
      // The row gives the identifier and the form the values just written, so the caller gets the
      // branch as it is now.
      return { data: { ...row, ...form }, hadMessage };
    },
  }),

  edit: changeBranch,

  delete: removal<BankBranch, BankBranch>({
    ...branch,
    seen: shownOfBranch,
    facts: shownOfBranch,
    send: ({ bankBranchId }) => deleteBranch(bankBranchId),
  }),
};

type OneAccount = Pick<OwnerBankAccount, 'detailId'>;

const account = {
  record: ({ detailId }: OneAccount) => ['bankAccount', detailId],
  read: async ({ detailId }: OneAccount) =>
    (await fetchBankAccounts()).find((one) => one.detailId === detailId),
};

/** What the card of an account shows. */
const CARD_NAMES = {
  bankBranchId: 'نام شعبه',
  accountNo: 'شماره حساب',
  cardNo: 'شماره کارت',
  sheba: 'شماره شبا',
  bankAccountOwnerName: 'نام دارنده حساب',
  initiateAmount: 'مبلغ اولیه',
  isActive: 'وضعیت حساب',
  isPayable: 'قابل مشاهده توسط مشتری',
} as const;

/**
 * Gives the words for one field. The form holds only identifiers for the choices, so the branch
 * takes its name from the row.
 */
function accountText(name: keyof BankAccountForm, form: BankAccountForm, row: OwnerBankAccount) {
  switch (name) {
    case 'bankBranchId':
      return row.branchName;
    case 'bankNameId':
    case 'bankAccountType':
    case 'currency':
      // These three are identifiers that would tell a user nothing, so it is only said that
      // another option was chosen.
      return OTHER_CHOICE;
    case 'cardNo':
      return formatCardNo(form.cardNo);
    case 'initiateDay':
      return formatJalaliDate(form.initiateDay);
    case 'initiateAmount':
      // A blank amount stays blank. `Number('')` is 0 and would show as an amount of zero, while a
      // typed '0' is not empty and is formatted.
      return form.initiateAmount && formatMoney(Number(form.initiateAmount));
    case 'isActive':
      return STATE[form.isActive ? 'active' : 'inactive'];
    case 'isPayable':
      return YES[form.isPayable ? 'yes' : 'no'];
    default:
      return form[name];
  }
}

const shownOfAccount = factsOfFields<BankAccountForm, OwnerBankAccount>({
  valuesOf: bankAccountFormOf,
  names: CARD_NAMES,
  textOf: accountText,
});

/**
 * The bank that was typed replaces the one of the row, so it does not count as a difference
 * between the two. Without a typed bank the row keeps its own.
 */
const changeAccount = change<OneAccount & Edit<BankAccountForm>, BankAccountForm, OwnerBankAccount>({
  ...account,
  // An account stays with its bank, whichever branch is chosen.
  valuesOf: (row, { typed: { bankNameId } }) => ({
    ...bankAccountFormOf(row),
    ...(bankNameId !== undefined && { bankNameId }),
  }),
  names: {
    ...CARD_NAMES,
    bankNameId: BANK,
    bankAccountType: 'نوع حساب',
    initiateDay: 'تاریخ افتتاح',
    currency: 'نوع ارز',
  },
  textOf: accountText,
  // The row goes along with the form, so that fields the form does not know return to the service
  // unchanged.
  send: (form, _, row) => editBankAccount(buildEditBankAccountBody(form, row)),
});

export const bankAccountWrites = {
  create: creation<BankAccountForm, OwnerBankAccount>({
    record: () => ['bankAccounts'],
    read: () => fetchBankAccounts(),
    idOf: ({ detailId }) => detailId,
    // What the form leaves open is as the service has it.
    isOf: (row, form) =>
      row.bankNameId === form.bankNameId &&
      isSameForm(bankAccountFormOf(row), bankAccountFormOf(buildEditBankAccountBody(form, row))),
    send: (form) => createBankAccount(buildCreateBankAccountBody(form)),
    async updateRow(row, form, sent) {
      // Must come first: `changeAccount` puts the typed bank in place of the row's and would not
      // notice that they differ.
      requireBank(row, form);
      const { hadMessage } = await changeAccount({ ...row, ...editSince(sent, form) });
      return { data: row, hadMessage };
    },
  }),

  edit: changeAccount,

  delete: removal<OwnerBankAccount, OwnerBankAccount>({
    ...account,
    seen: shownOfAccount,
    facts: shownOfAccount,
    send: ({ detailId }) => deleteBankAccount(detailId),
  }),
};
