/*
 * Pins the pure rules of an invoice: what its state allows, how typed numbers and discounts are
 * read, and the exact bodies and report parameters that go to the server. Most checks are tables
 * of input and expected result, so a new case is usually one more row. The recipient rows also
 * join the mobile helpers of the orders feature to the SMS target built on them.
 */
import { toPersianDigits } from '@/core/text/digits';
import { ORDER_STATE } from '../../orders/orderState';
import { isRecipientMobileEditable, normalizeRecipientMobile } from '../../orders/recipientMobile';
import {
  bulkAllocationBody,
  bulkRowErrors,
  canChangeCustomer,
  discountAmountOf,
  discountCounterpartText,
  finalizeBody,
  finalReportParams,
  issueProformaBody,
  minOrderOf,
  parseNumberText,
  percentText,
  proformaReportParams,
  proformaSmsTarget,
  returnToDraftBody,
  saleRules,
  typedDiscount,
} from './rules';

const { draft, proforma, purchaseRequest } = ORDER_STATE;
const pull = (pullProcurementStatus: string) => ({
  orderHeaderId: 'o',
  orderOriginType: 'Pull',
  pullProcurementStatus,
});

// Each row gives the state, the summary, the number of lines and the names of the rules that hold,
// in alphabetical order. A rule that is not named must be false. The last row shows that the state
// is compared with its case, unlike in the change of buyer below.
test.each([
  ['no header', undefined, undefined, 2, ['editable']],
  ['a draft', draft, undefined, 2, ['canIssueProforma', 'editable', 'isDraft']],
  ['a draft without lines', draft, undefined, 0, ['editable', 'isDraft']],
  ['a pull draft that waits', draft, pull('Pending'), 2, ['editable', 'isDraft', 'isPullOrder']],
  [
    'a pull draft in part procured',
    draft,
    pull('FinalizedPartial'),
    2,
    ['canIssueProforma', 'editable', 'isDraft', 'isPullOrder'],
  ],
  ['a proforma', proforma, undefined, 1, ['canPay', 'canReturnToDraft', 'isProforma', 'itemsLocked']],
  ['a proforma without lines', proforma, undefined, 0, ['canReturnToDraft', 'isProforma', 'itemsLocked']],
  ['another state', ORDER_STATE.invoice, undefined, 3, []],
  ['a draft in capitals', draft.toUpperCase(), undefined, 3, []],
] as const)('allows with %s what its state does', (_, orderState, summary, lineCount, allowed) => {
  // Without a state the header itself has to be null: a header that merely lacks its state would
  // not be editable.
  const rules = saleRules(orderState ? { orderState } : null, summary, lineCount);
  // An empty array vanishes in flatMap, so only the names of true rules remain.
  const held = Object.entries(rules).flatMap(([name, isHeld]) => (isHeld ? name : []));
  expect(held.sort()).toEqual(allowed);
});

test('changes the buyer of a face-to-face order before its proforma', () => {
  expect(canChangeCustomer(2, purchaseRequest.toUpperCase())).toBe(true);
  expect(canChangeCustomer(1, draft)).toBe(false);
  expect(canChangeCustomer(2, proforma)).toBe(false);
  // The type is compared strictly, so "2" as text is refused; the cast is there to get it past the
  // compiler.
  expect(canChangeCustomer('2' as unknown as number, draft)).toBe(false);
});

// A slash reads as a decimal sign, a minus is dropped, and a dot before three zeros groups
// thousands. Text without a digit gives null, not 0.
test.each([
  ['۱٬۲۳۴٫۵', 1234.5],
  ['12/5', 12.5],
  ['-5', 5],
  ['۱۲٫۰۰۰', 12_000],
  ['12.000', 12_000],
  ['.', null],
  ['نه', null],
  ['', null],
])('reads "%s" as %s', (text, number) => expect(parseNumberText(text)).toBe(number));

// Shares are shown with two decimals, so 10.004 becomes 10. As 0.000833 would round to 0, it gets
// five decimals instead and reads 0.00083.
test('takes a discount up to 100 for a percentage, and a larger one for an amount', () => {
  const amountOf = (value: number, base: number) => discountAmountOf(typedDiscount(value), base);
  // 10% of 1,234,567 is 123,456.7, rounded to 123,457. 100 is still a percentage and takes all of
  // the 5,000, while 150 is an amount whatever the base.
  expect([amountOf(10, 1_234_567), amountOf(100, 5000), amountOf(150, 1000)]).toEqual([123_457, 5000, 150]);

  // A base of 0 gives no text, which also avoids a division by zero for amounts.
  expect(discountCounterpartText({ percent: 10 }, 0)).toBe('');
  expect(discountCounterpartText({ percent: 100 }, 5000)).toBe('۵٬۰۰۰ ریال');
  expect(discountCounterpartText({ amount: 333 }, 1000)).toBe(`${toPersianDigits('33.3')}٪`);
  // 500,000 Rial of an invoice of 60 billion are not nothing.
  expect([12.5, 10.004, 33.333, 0, 0.000_833].map(percentText)).toEqual([
    '12.5',
    '10',
    '33.33',
    '0',
    '0.00083',
  ]);
});

test('orders at least one piece', () => {
  // Zero, negative and missing minimums all fall back to 1.
  expect([{ mrq: 5 }, { mrq: 0 }, { mrq: -1 }, {}, null].map(minOrderOf)).toEqual([5, 1, 1, 1, 1]);
});

test('checks the ranges of a bulk allocation and sends them as numbers', () => {
  const row = { fromRowNumber: '5', toRowNumber: '5', warehouseId: 'w' };
  // Equal ends are valid: they make a range of one row.
  expect(bulkRowErrors(row)).toEqual({});
  expect(bulkRowErrors({ ...row, toRowNumber: '12' })).toEqual({});
  expect(bulkRowErrors({ ...row, toRowNumber: '3' })).toEqual({
    toRowNumber: '«تا ردیف» باید بزرگ‌تر باشد.',
  });
  // The message for the end depends on the start: while that is empty too, it asks for the start
  // first.
  expect(bulkRowErrors({ fromRowNumber: '', toRowNumber: '', warehouseId: null })).toEqual({
    fromRowNumber: 'از ردیف الزامی است.',
    toRowNumber: 'ابتدا «از ردیف» را وارد کنید.',
    warehouseId: 'انبار را انتخاب کنید.',
  });
  // A null warehouse has to be left out of its row, since toEqual would fail on a null there.
  expect(bulkAllocationBody('o', [row, { ...row, warehouseId: null }]).assignmentRows).toEqual([
    { warehouseId: 'w', fromRowNumber: 5, toRowNumber: 5 },
    { fromRowNumber: 5, toRowNumber: 5 },
  ]);
});

test('moves an order with what the server expects of each step', () => {
  const common = { orderHeaderId: 'o', markAsRejected: false };
  // IsPreOrder is true for this step alone and null for the two below. Without a known state,
  // currentState is left out.
  expect(issueProformaBody('o', 24, null)).toEqual({
    ...common,
    stateForward: true,
    IsPreOrder: true,
    validTime: 24,
  });
  expect(returnToDraftBody('o', 's')).toEqual({
    ...common,
    stateForward: false,
    IsPreOrder: null,
    currentState: 's',
  });
  expect(finalizeBody('o', undefined)).toEqual({ ...common, stateForward: true, IsPreOrder: null });
});

test('sends documents by SMS on A4 with a key of their own, and prints them as chosen', () => {
  // Plain printing keeps the chosen page size and drops the VAT choice, the mobile and the key.
  expect(proformaReportParams('o', 'a5l', true, 'print', '')).toEqual({
    orderHeaderId: 'o',
    pageSize: 'a5l',
  });
  // A function, so that each call builds its parameters, and with them the key, anew.
  const params = () => proformaReportParams('o', 'a5l', false, 'printAndSms', '09120000001');
  expect(params()).toEqual({
    orderHeaderId: 'o',
    printMode: 'printAndSms',
    mobile: '09120000001',
    pageSize: 'a4p',
    withVat: false,
    idempotencyKey: expect.stringMatching(/^proforma-ui:[0-9a-z]+-[0-9a-z]{1,8}$/),
  });
  // Both calls get the same arguments, so only the key can make them differ.
  expect(params()).not.toEqual(params());
  // The final report keeps the chosen page and the VAT choice even when it is only printed.
  expect(finalReportParams('o', 'a5l', true, 'print', '')).toMatchObject({ pageSize: 'a5l', withVat: true });
});

// Columns: the typed text, its normalized number, whether it may be edited, and whether an SMS can
// go there. Both international prefixes and Persian digits lead to the same local number; numbers
// that are too short stay as they are and get no SMS.
test.each([
  ['+98 912 000 0001', '09120000001', false, true],
  ['00989120000001', '09120000001', false, true],
  ['۰۹۱۲۰۰۰۰۰۰۱', '09120000001', false, true],
  ['98912000000', '98912000000', true, false],
  ['9120000001', '9120000001', true, false],
  // The placeholder of a customer without a number.
  ['09210001234', '09210001234', true, false],
  ['', '', true, false],
])('reads the recipient "%s"', (typed, number, isEditable, isTarget) => {
  expect(normalizeRecipientMobile(typed)).toBe(number);
  expect(isRecipientMobileEditable(typed)).toBe(isEditable);
  // The target is asked with the normalized number, not with the typed text.
  expect(proformaSmsTarget(number)).toBe(isTarget ? number : '');
});
