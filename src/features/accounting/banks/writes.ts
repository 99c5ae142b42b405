import { change, creation, type Edit, removal } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import { WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import { bankAccountDetailOf, bankAccountTitleOf } from '../cheques/rules';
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
const OTHER_CHOICE = 'گزینه‌ای دیگر';

/** What is to be deleted, as its card shows it: whoever sees another one by now is asked again. */
const differsIn =
  <Row>(textOf: (row: Row) => string) =>
  (row: Row, seen: Row) =>
    textOf(row) !== textOf(seen) &&
    `در این فاصله تغییر کرده است و اکنون «${textOf(row)}» است. اگر همان را حذف می‌کنید، دوباره بزنید.`;

const isSameForm = <Form extends object>(one: Form, other: Form) =>
  (Object.keys(one) as (keyof Form)[]).every((name) => isAlike(one[name], other[name]));

/** What was defined with another bank by a try whose answer was lost stays with it. */
function requireBank(row: BankBranch | OwnerBankAccount, { bankNameId }: { bankNameId: string }) {
  if (row.bankNameId === bankNameId) return;
  throw new WriteStopped(
    'تلاش پیشین شما با بانک قبلی ثبت شده است و بانک آن تغییر نمی‌کند. این فرم را ببندید و آن را در فهرست ببینید.',
  );
}

type OneBranch = Pick<BankBranch, 'bankBranchId'>;

const branch = {
  record: ({ bankBranchId }: OneBranch) => ['bankBranch', bankBranchId],
  read: async ({ bankBranchId }: OneBranch) =>
    (await fetchAllBranches()).find((one) => one.bankBranchId === bankBranchId),
};

const changeBranch = change<
  OneBranch & Edit<BranchForm>,
  BranchForm,
  BankBranch,
  WriteResult<Partial<BankBranch>>
>({
  ...branch,
  // A branch stays with its bank.
  valuesOf: (row, { typed }) => ({ ...branchFormOf(row), bankNameId: typed.bankNameId }),
  names: { branchName: 'نام شعبه', branchNo: 'کد شعبه', address: 'آدرس شعبه', isActive: 'وضعیت شعبه' },
  textOf: (name, form) => (name === 'isActive' ? STATE[form.isActive ? 'active' : 'inactive'] : form[name]),
  send: (form, { bankBranchId }) => editBranch(buildEditBranchBody(form, bankBranchId)),
  found: (data) => ({ data, hadMessage: false }),
});

export const branchWrites = {
  create: creation<BranchForm, BankBranch>({
    record: () => ['bankBranches'],
    read: () => fetchAllBranches(),
    idOf: ({ bankBranchId }) => bankBranchId,
    isOf: (row, form) => isSameForm(branchFormOf(row), form),
    send: (form) => createBranch(buildCreateBranchBody(form)),
    async correct(row, form, sent) {
      requireBank(row, form);
      const { hadMessage } = await changeBranch({ ...row, seen: sent, typed: form });
      return { data: { ...row, ...form }, hadMessage };
    },
  }),

  edit: changeBranch,

  delete: removal<BankBranch, BankBranch>({
    ...branch,
    differs: differsIn(({ branchName, branchNo }) => [branchName, branchNo].filter(Boolean).join(' - ')),
    send: ({ bankBranchId }) => deleteBranch(bankBranchId),
  }),
};

type OneAccount = Pick<OwnerBankAccount, 'detailId'>;

const account = {
  record: ({ detailId }: OneAccount) => ['bankAccount', detailId],
  read: async ({ detailId }: OneAccount) =>
    (await fetchBankAccounts()).find((one) => one.detailId === detailId),
};

const changeAccount = change<OneAccount & Edit<BankAccountForm>, BankAccountForm, OwnerBankAccount>({
  ...account,
  // An account stays with its bank.
  valuesOf: (row, { typed }) => ({ ...bankAccountFormOf(row), bankNameId: typed.bankNameId }),
  names: {
    bankBranchId: 'نام شعبه',
    bankAccountType: 'نوع حساب',
    accountNo: 'شماره حساب',
    cardNo: 'شماره کارت',
    bankAccountOwnerName: 'نام دارنده حساب',
    initiateDay: 'تاریخ افتتاح',
    currency: 'نوع ارز',
    initiateAmount: 'مبلغ اولیه',
    isActive: 'وضعیت حساب',
    isPayable: 'قابل مشاهده توسط مشتری',
    sheba: 'شماره شبا',
  },
  textOf(name, form, row) {
    switch (name) {
      case 'bankBranchId':
        return row.branchName;
      case 'bankAccountType':
      case 'currency':
        return OTHER_CHOICE;
      case 'cardNo':
        return formatCardNo(form.cardNo);
      case 'initiateDay':
        return formatJalaliDate(form.initiateDay);
      case 'initiateAmount':
        return form.initiateAmount && formatMoney(Number(form.initiateAmount));
      case 'isActive':
        return STATE[form.isActive ? 'active' : 'inactive'];
      case 'isPayable':
        return YES[form.isPayable ? 'yes' : 'no'];
      default:
        return form[name];
    }
  },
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
    async correct(row, form, sent) {
      requireBank(row, form);
      const { hadMessage } = await changeAccount({ ...row, seen: sent, typed: form });
      return { data: row, hadMessage };
    },
  }),

  edit: changeAccount,

  delete: removal<OwnerBankAccount, OwnerBankAccount>({
    ...account,
    differs: differsIn((row) => [bankAccountTitleOf(row), bankAccountDetailOf(row)].join(' · ')),
    send: ({ detailId }) => deleteBankAccount(detailId),
  }),
};
