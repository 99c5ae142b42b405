/*
 * Pins down the cheque rules: which actions a state offers, what an operation or an edit sends,
 * and how questions, history and bank lines read. The tests share one received cheque and one day,
 * and spread changes over the cheque instead of altering it. Since `toEqual` passes over undefined
 * keys, a body that leaves a field undefined matches an expectation without it.
 */
import type { Cheque, ChequeDirection } from './records';
import {
  BLANK_STATE,
  buildChequeEditBody,
  buildChequeListBody,
  buildOperationBody,
  CHEQUE_ACTIONS,
  chequeActionsFor,
  chequeBankLinesOf,
  chequeEditErrors,
  chequeEditFormOf,
  chequeHistoryEntries,
  confirmTextOf,
  DEPOSITED_TO_BANK_STATE,
  ENDORSED_STATE,
  GUARANTEE_RECEIPT_KIND,
  ISSUED_STATE,
  operationProblem,
  RECALLED_STATE,
  RECEIVED_STATE,
} from './rules';

/**
 * The fraction in the amount and the time within the due day are there to show whether an
 * untouched edit gives them back unchanged.
 */
const CHEQUE: Cheque = {
  chequeId: 'c',
  chequeSerial: '482915',
  chequeSeries: '12',
  chequeState: RECEIVED_STATE,
  chequeAmount: 1500.5,
  chequeDate: '2026-11-05T14:30:00',
  detailName: 'فروشگاه',
};
/**
 * Months count from zero, so this is 28 October; the 17 hours must be gone from what is sent.
 */
const DAY = new Date(2026, 9, 28, 17);

// The last two columns hold the actions of a plain cheque and of a guarantee. Ids are compared
// with their case, so the upper-case id in the last row matches no list and leaves only revert,
// which names no state.
test.each<[ChequeDirection, string, string, string]>([
  ['incoming', RECEIVED_STATE, 'reject handover revert', 'reject revert'],
  ['incoming', DEPOSITED_TO_BANK_STATE, 'reject accept revert', 'reject revert'],
  ['incoming', RECALLED_STATE, 'receive revert', 'revert'],
  ['outgoing', ISSUED_STATE, 'passed returned recall revert', 'revert'],
  ['outgoing', BLANK_STATE, 'removed revert', 'revert'],
  ['outgoing', ENDORSED_STATE, '', ''],
  ['incoming', RECEIVED_STATE.toUpperCase(), 'revert', 'revert'],
])('an %s cheque in state %s offers %s', (direction, chequeState, offered, ofGuarantee) => {
  const actions = (receiptKind?: string) =>
    chequeActionsFor({ chequeState, receiptKind }, direction).join(' ');
  expect(actions()).toBe(offered);
  expect(actions(GUARANTEE_RECEIPT_KIND)).toBe(ofGuarantee);
});

test('an operation says what it lacks, and sends only what it takes', () => {
  expect(operationProblem('handover', null, null)).toBe('حساب بانکی را انتخاب کنید.');
  expect(operationProblem('accept', null, null)).toBe('تاریخ وصول چک را وارد کنید.');
  // The day of this action is optional, so its lack is no problem.
  expect(operationProblem('passed', null, null)).toBeNull();
  const { operation } = CHEQUE_ACTIONS.handover;
  const body = { chequeId: 'c', operation, bankDetailId: 'bank', currentState: RECEIVED_STATE };
  expect(buildOperationBody('handover', CHEQUE, 'bank', DAY)).toEqual({
    ...body,
    passedDate: '2026-10-28T00:00:00',
  });
  // A recall takes neither bank nor day: the bank given here becomes null, and the day is not
  // sent.
  expect(buildOperationBody('recall', CHEQUE, 'bank', DAY)).toEqual({
    ...body,
    operation: 0,
    bankDetailId: null,
  });
});

test('the question names the amount where there is one', () => {
  const unpriced = { ...CHEQUE, chequeAmount: null };
  expect(confirmTextOf('accept', { ...unpriced, amount: 2000 })).toBe(
    'از وصول چک با شماره ۴۸۲۹۱۵ و مبلغ ۲٬۰۰۰ ریال اطمینان دارید؟',
  );
  // Without an amount this question drops the whole phrase, whereas the recall below still names
  // 0.
  expect(confirmTextOf('accept', unpriced)).toBe('از وصول چک با شماره ۴۸۲۹۱۵ اطمینان دارید؟');
  expect(confirmTextOf('recall', unpriced)).toContain('به مبلغ ۰ ریال از «فروشگاه»');
});

test('the same states ask the same, in whichever order they were chosen', () => {
  const states = ['a', 'b', 'c'].map((id) => ({ id, meaning: id }));
  // The unknown id falls out because the domain does not list it, and a search of blanks counts as
  // none.
  expect(buildChequeListBody('outgoing', ['c', 'a', 'gone'], states, null, '  ')).toEqual({
    isReceipt: false,
    chequeState: ['a', 'c'],
    detailId: null,
  });
});

describe('an edit', () => {
  const form = chequeEditFormOf(CHEQUE);

  test('sends back untouched fields as they came', () => {
    expect(buildChequeEditBody(form, CHEQUE)).toEqual({
      chequeId: 'c',
      chequeSerial: '482915',
      chequeSeries: '12',
      chequeSayadi: '',
      chequeDateTime: '2026-11-05T14:30:00',
      amount: 1500.5,
      chequeDescription: null,
    });
    // A negative amount comes back as well, since the unchanged text makes the body take the
    // cheque's own number.
    const taken = { ...CHEQUE, chequeAmount: -5000 };
    expect(buildChequeEditBody(chequeEditFormOf(taken), taken).amount).toBe(-5000);
  });

  test('refuses an amount that would reach the service as another', () => {
    const problemOf = (amount: string) => chequeEditErrors({ ...form, amount }, form).amount;
    // Fifteen digits still fit a number exactly; the seventeen below exceed 9007199254740991, the
    // largest safe integer.
    expect(problemOf('123456789012345')).toBeUndefined();
    expect(problemOf('12345678901234567')).toMatch(/محدودهٔ امن/);
    expect(problemOf('1250.6')).toMatch(/عدد صحیح ریال/);
    // What nobody touched is right as it is.
    expect(problemOf('1500.5')).toBeUndefined();
  });

  test('sends what was typed in Latin digits', () => {
    // The day differs from the stored one, so it goes out as the start of that day. The
    // description was emptied where the cheque had one, which sends an empty text and not null.
    const typed = { ...form, chequeSerial: ' ۴۸۲ ', amount: '1200000', chequeDate: DAY };
    expect(buildChequeEditBody(typed, { ...CHEQUE, chequeDescription: 'شرح' })).toMatchObject({
      chequeSerial: '482',
      amount: 1_200_000,
      chequeDateTime: '2026-10-28T00:00:00',
      chequeDescription: '',
    });
  });
});

// In the second row the separator occurs twice, and only the one before the bank label may split
// the reason.
test.each([
  ['بانک: آفتاب', null, 'رسید · بانک: آفتاب'],
  ['واریز · نوبت دوم · بانک: آفتاب', 'واریز · نوبت دوم', 'رسید · بانک: آفتاب'],
  ['واریز', 'واریز', 'رسید'],
])('the history reads %s', (text, reason, reference) => {
  expect(chequeHistoryEntries([{ rowNumber: 1, referenceTitle: 'رسید', reason: text }])).toMatchObject([
    { reason, reference },
  ]);
});

// A branch number without a branch name shows nothing, and the title steps in for the missing bank
// name.
test('the bank lines leave out what is missing', () => {
  expect(chequeBankLinesOf({ ...CHEQUE, bankAccountTitle: 'عنوان', bankAccountBranchNo: '101' })).toEqual({
    bank: 'عنوان',
    account: null,
  });
  expect(
    chequeBankLinesOf({
      ...CHEQUE,
      bankAccountBranchName: 'ملت',
      bankAccountBranchNo: '101',
      bankAccountNo: '7',
    }),
  ).toEqual({ bank: '', account: 'شعبه ملت (101) · حساب 7' });
});
