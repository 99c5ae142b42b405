/*
 * Checks the rules behind the forms without a screen: which problem is told first, what an
 * untouched value looks like when it is sent back, and how choices and search texts are put
 * together.
 */
import {
  type BankAccountForm,
  bankAccountFormOf,
  bankAccountFormProblem,
  bankAccountSearchText,
  buildCreateBankAccountBody,
  buildEditBankAccountBody,
  emptyBankAccountForm,
  formatCardNo,
} from './accounts';
import { branchChoices, branchFormProblem, emptyBranchForm } from './branches';
import type { OwnerBankAccount } from './records';

/**
 * Passes every check as it stands, so a case below fails only for the part it replaces.
 */
const FORM: BankAccountForm = {
  ...emptyBankAccountForm('2026-03-21'),
  bankNameId: 'bank',
  bankBranchId: 'branch',
  bankAccountType: 'type',
  accountNo: '1',
  bankAccountOwnerName: 'علی',
  currency: 'rial',
  initiateAmount: '0',
  sheba: '1'.repeat(24),
};

// Cases with two broken fields fix the order of the checks: without branch and sheba, the branch
// is told. Lengths are tried one step off, with 15 digits where 14 are allowed and 23 where 24 are
// needed.
test.each<[Partial<BankAccountForm>, RegExp | null]>([
  [{}, null],
  [{ bankBranchId: '', sheba: '' }, /شعبه/],
  [{ bankNameId: '', accountNo: '' }, /بانک/],
  [{ accountNo: '1'.repeat(15) }, /حداکثر 14/],
  [{ cardNo: '1'.repeat(15) }, /16 رقم/],
  [{ bankAccountOwnerName: ' ' }, /دارنده/],
  [{ initiateDay: '', currency: '' }, /تاریخ/],
  [{ initiateAmount: '' }, /مبلغ اولیه/],
  // It would reach the service as another amount.
  [{ initiateAmount: '123456789012345678' }, /محدودهٔ امن/],
  [{ initiateAmount: '1500.5' }, /عدد صحیح ریال/],
  [{ initiateAmount: '-5000' }, null],
  [{ sheba: '1'.repeat(23) }, /کامل کنید$/],
])('an account with %j: %s', (part, problem) => {
  const found = bankAccountFormProblem({ ...FORM, ...part });
  if (problem) expect(found).toMatch(problem);
  else expect(found).toBeNull();
});

test('a branch is refused for its first blank field', () => {
  // The name is filled and the code holds only a space, so the code is the first field that counts
  // as blank.
  const form = { ...emptyBranchForm('bank'), branchName: 'مرکزی', branchNo: ' ', address: ' ' };
  expect(branchFormProblem(form)).toBe('کد شعبه الزامی است.');
});

// 1500.5 is refused when somebody types it, but an account that already has it must remain
// editable.
test.each([-5_000_000, 1500.5, 0])(
  'an opening balance of %d that nobody touched goes back as it came',
  (initiateAmount) => {
    const account: OwnerBankAccount = {
      ...FORM,
      detailId: 'a',
      initiateAmount,
      initiateDate: '2026-03-21T00:00:00',
      isActive: true,
      isPayable: null,
    };
    const form = bankAccountFormOf(account);
    // The second argument is the form as it was opened. An amount equal to the one in there is not
    // judged again.
    expect(bankAccountFormProblem(form, form)).toBeNull();
    // `other` is a field the form does not know; it has to survive the edit. The emptied card goes
    // out as null, and the date is cut to its day.
    const body = buildEditBankAccountBody({ ...form, cardNo: '' }, {
      ...account,
      other: 1,
    } as OwnerBankAccount);
    expect(body).toMatchObject({
      initiateAmount,
      isActive: true,
      cardNo: null,
      other: 1,
      initiateDate: '2026-03-21',
    });
    expect(body).not.toHaveProperty('tempBankId');
  },
);

test('switches that nobody touched stay out of a new account', () => {
  const body = buildCreateBankAccountBody(FORM);
  expect(body).toMatchObject({ tempBankId: 'bank', cardNo: null, initiateAmount: 0 });
  expect(Object.keys(body)).not.toEqual(expect.arrayContaining(['isActive']));
  // False that was chosen differs from a switch left alone: the first is sent, the second has no
  // key at all.
  expect(buildCreateBankAccountBody({ ...FORM, isPayable: false })).toHaveProperty('isPayable', false);
});

test('active branches are offered first, by bank and name', () => {
  const branches = [
    { bankBranchId: '1', bankNameId: 'a', branchName: 'ب', branchNo: '12', isActive: false },
    { bankBranchId: '2', bankNameId: 'z', branchName: 'پ', branchNo: '', isActive: true },
    { bankBranchId: '3', bankNameId: 'a', branchName: 'چ', isActive: true },
    { bankBranchId: '4', bankNameId: 'lost', branchName: 'ج', branchNo: '7', isActive: true },
  ];
  const banks = [
    { bankNameId: 'z', bankName: 'یک' },
    { bankNameId: 'a', bankName: 'آفتاب' },
  ];
  // Branch 4 leads because its bank is unknown and has a blank name. Branch 1 comes last for being
  // inactive, although its bank sorts before that of branch 2. A blank code leaves no label
  // behind.
  expect(branchChoices(branches, banks).map(({ value, detail }) => [value, detail])).toEqual([
    ['4', 'کد ۷'],
    ['3', 'آفتاب'],
    ['2', 'یک'],
    ['1', 'آفتاب · کد ۱۲ · غیرفعال'],
  ]);
  expect(branchChoices(branches, banks, 'a').map(({ value }) => value)).toEqual(['3', '1']);
});

test('a card is found by its number as it stands and as it is shown', () => {
  expect(['1234', '12345', '1234567812345678'].map(formatCardNo)).toEqual([
    '1234',
    '1234-5',
    '1234-5678-1234-5678',
  ]);
  // Holds the card with and without dashes and the sheba with and without IR, so either way of
  // typing finds it.
  const text = bankAccountSearchText({ detailId: 'a', cardNo: '12345', sheba: '9' });
  expect(text).toBe('12345 1234-5 9 IR9');
});
