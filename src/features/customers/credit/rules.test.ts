/*
 * Checks the credit rules and the customer list functions without rendering anything. Most tests
 * start from one plain credit without a cheque and override the fields that matter.
 */
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import { findCustomers, sortCustomers, statusOf } from './customers';
import type { CreditLine } from './records';
import {
  buildAddCreditBody,
  buildUpdateCreditBody,
  CREDIT_ROLES,
  creditFormOf,
  creditFormProblem,
  creditPermissions,
  creditRowActions,
  emptyCreditForm,
  GUARANTEE_CHEQUE_CREDIT_TYPE,
  lineAmountDigits,
} from './rules';

const LINE: CreditLine = {
  creditId: 'c',
  ownerNetworkId: 'n',
  creditType: 'regular',
  amount: '1250000.00',
  fromDate: '2026-03-21T00:00:00',
  toDate: '2026-06-21T00:00:00',
  isActive: true,
};
const CONFIRMED = { receiptId: 'r', receiptState: CONFIRMED_RECEIPT_STATE };
/**
 * The amount differs from the 1250000 of the stored credit, so a test can tell whether a body took
 * the typed or the stored one.
 */
const FORM = { ...creditFormOf(LINE), amount: '1000.00' };

// Persian digits and thousands separators are accepted, and fractions are rounded: 12.500 is
// twelve and a half and gives 13. The seventeen nines lie beyond the integers a number holds
// exactly, so they would come back changed if converted. Two decimal points or no digits give an
// empty text.
test.each([
  ['۱۲٬۵۰۰٬۰۰۰', '12500000'],
  ['1250000.00', '1250000'],
  ['12.500', '13'],
  ['1,250,000٫5', '1250001'],
  ['99999999999999999', '99999999999999999'],
  ['1.250.000', ''],
  ['ریال', ''],
])('the stored amount %s counts as "%s"', (amount, digits) =>
  expect(lineAmountDigits({ ...LINE, amount })).toBe(digits),
);

test('without the right to add, no other right counts', () => {
  // Holds every role but the one to add, and still nothing is allowed. Lacking only the role to
  // end takes away just that one right.
  const others = creditPermissions((role) => role !== CREDIT_ROLES.addCredit);
  expect(others).toEqual({ canAdd: false, canEdit: false, canDelete: false, canEnd: false });
  expect(creditPermissions((role) => role !== CREDIT_ROLES.endCredit)).toMatchObject({
    canEdit: true,
    canEnd: false,
  });
});

// The two booleans are `canDelete` and `canEnd`. A confirmed cheque rules out deleting, an
// unconfirmed one rules out ending, and a credit that is no longer active cannot be ended at all.
test.each<[string, Partial<CreditLine>, boolean, boolean]>([
  ['without a cheque', {}, true, true],
  ['without a cheque, ended', { isActive: false }, true, false],
  ['with a confirmed cheque', CONFIRMED, false, true],
  ['with a confirmed cheque, ended', { ...CONFIRMED, isActive: false }, false, false],
  ['with a cheque in review', { receiptId: 'r', receiptState: 'open' }, true, false],
])('a credit %s may be deleted or ended', (_, more, canDelete, canEnd) => {
  expect(creditRowActions({ ...LINE, ...more })).toMatchObject({ canDelete, canEnd });
});

test('the form names its first problem', () => {
  // The second argument tells whether the credit is new: the cheque type is refused with true and
  // accepted with false.
  const cheque = { ...FORM, creditType: GUARANTEE_CHEQUE_CREDIT_TYPE };
  expect(creditFormProblem(emptyCreditForm('2026-03-21'), true)).toMatch(/نوع/);
  expect(creditFormProblem(cheque, true)).toMatch(/چک تضمین/);
  expect(creditFormProblem(cheque, false)).toBeNull();
  expect(creditFormProblem({ ...FORM, amount: '0' }, true)).toMatch(/مقدار/);
  // With both dates missing the start is named first. An end one day before the start is refused,
  // while the same day is allowed.
  expect(creditFormProblem({ ...FORM, fromDate: '', toDate: '' }, true)).toMatch(/^از تاریخ/);
  expect(creditFormProblem({ ...FORM, toDate: '' }, true)).toMatch(/^تا تاریخ را/);
  expect(creditFormProblem({ ...FORM, toDate: '2026-03-20' }, true)).toMatch(/پیش از/);
  expect(creditFormProblem({ ...FORM, toDate: FORM.fromDate }, true)).toBeNull();
});

test('a credit with a cheque keeps its own type and amount', () => {
  // The description has spaces around it that the body must drop, and the dates of the body are
  // bare days without the stored time.
  const changed = { ...FORM, creditType: 'other', creditDesc: ' شرح ' };
  const content = { fromDate: '2026-03-21', toDate: '2026-06-21', creditDesc: 'شرح', isActive: true };
  const typed = { ownerNetworkId: 'n', creditType: 'other', amount: '1000', ...content };
  expect(buildAddCreditBody(changed, 'n')).toEqual(typed);
  expect(buildUpdateCreditBody(changed, LINE)).toEqual({ creditId: 'c', ...typed });
  // With a cheque, the typed type and amount give way to the stored ones, here 'regular' and
  // '1250000', while dates, description and state still come from the form.
  expect(buildUpdateCreditBody(changed, { ...LINE, ...CONFIRMED })).toEqual({
    ...typed,
    creditId: 'c',
    creditType: 'regular',
    amount: '1250000',
  });
});

test('customers are found by status, name and code, and sorted', () => {
  // The first has a blank business name, so its description counts; the third has no name at all.
  // The code is once a number and once Persian digits, and one search finds both.
  const customers = [
    { ownerNetworkId: 'none', detailOwnerBusinessName: ' ', detailOwnerFullDesc: 'یاسمن' },
    { ownerNetworkId: 'spent', detailOwnerBusinessName: 'پارس', detailCode: 123, activeCredit: 5 },
    { ownerNetworkId: 'closed', detailCode: '۱۲۳', isActive: false, remainingActiveCredit: 9 },
    { ownerNetworkId: 'over', detailOwnerBusinessName: 'آرمان', activeCredit: 5, remainingActiveCredit: -1 },
  ];
  const idsOf = (rows: typeof customers) => rows.map(({ ownerNetworkId }) => ownerNetworkId);
  expect(customers.map(statusOf)).toEqual(['active', 'limited', 'inactive', 'limited']);
  expect(idsOf(findCustomers(customers, '۱۲۳', 'all') as typeof customers)).toEqual(['spent', 'closed']);
  expect(findCustomers(customers, '  ', 'all')).toHaveLength(4);
  const byName = sortCustomers(customers, 'name');
  expect(idsOf(findCustomers(byName, '', 'limited') as typeof customers)).toEqual(['over', 'spent']);
  // The balances are 9, 0, 0 and -1: the two without an amount tie at 0 and keep their order, and
  // the overdrawn customer comes last.
  expect(idsOf(sortCustomers(customers, 'balance') as typeof customers)).toEqual([
    'closed',
    'none',
    'spent',
    'over',
  ]);
});
