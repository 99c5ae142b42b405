/*
 * Checks the payment rules as plain functions, without a screen or a server: what is open of a
 * share, what blocks a confirmation, which changes are reported, which days and cheque codes pass,
 * and how receipts lock a plan. Small builders make plans with little more than the fields a rule
 * reads. Many expectations are whole Persian messages, so rewording one, or changing which reason
 * comes first, shows up here.
 */
import { changesIn } from '@/core/writes/facts';
import type { PaymentDetail, PaymentPlan, PaymentShare } from '../../orders/payments';
import { CONFIRMED_RECEIPT_STATE } from '../../orders/payments';
import { chequeErrors, EMPTY_CHEQUE } from './cheque';
import { orderReceiptLockOf, receiptLockNotice, UNLOCKED } from './receiptLock';
import {
  attachmentFields,
  buyerConfirmBlockReason,
  canAddRow,
  cashRemainOf,
  confirmBlockReason,
  creditRemainOf,
  dayText,
  GATE_CHECKING_TEXT,
  GATE_FAILED_TEXT,
  invalidIdField,
  isNesiehDayAllowed,
  MISSING_IMAGE_MESSAGE,
  nesiehDayRange,
  paymentBlockReason,
  planFacts,
} from './rules';

const OFFSET = { appliedCredit: 300_000, netPayable: 200_000 };
const DEFERRED = { dueDate: '2024-03-23T00:00:00' };
/**
 * The cash share has nothing open, so what blocks a confirmation can only come from the payments.
 */
const paidBy = (...paymentDetailList: PaymentDetail[]): PaymentPlan => ({
  cash: { remain: 0, list: [{ orderPaymentId: 'row', paymentDetailList }] },
});

test('a cash share is open for what the customer still has to pay of it', () => {
  expect(cashRemainOf({ remain: 500_000 }, null)).toBe(500_000);
  // With an offset, its `netPayable` counts in place of the share's own 500,000.
  expect(cashRemainOf({ remain: 500_000 }, OFFSET)).toBe(200_000);
  // A due day closes the share, even though the offset still names 200,000 to pay.
  expect(cashRemainOf({ remain: 500_000, ...DEFERRED }, OFFSET)).toBe(0);
  expect(cashRemainOf(null, OFFSET)).toBe(0);
});

test('periods settled without a cheque are closed for the seller, but not for the buyer', () => {
  const period = (orderPaymentId: string) => ({ orderPaymentId, remain: 300_000 });
  const open = { remain: 900_000, list: [{ ...period('1'), ...DEFERRED }, period('2'), period('3')] };
  // Periods 2 and 3 are open with 300,000 each. The first has a due day and is left out, and the
  // share's own 900,000 isn't what is returned.
  expect(creditRemainOf(open)).toBe(600_000);
  const settled = { credit: { remain: 300_000, list: [{ ...period('1'), ...DEFERRED }] } };
  expect(confirmBlockReason(settled, null)).toBeNull();
  expect(buyerConfirmBlockReason(settled, null)).toBe('ماندهٔ پرداخت اعتباری هنوز صفر نشده است.');
});

test('the balance of the receipt counts once both shares are settled', () => {
  // Starts from a gate that is idle and has no status yet; a case names just what differs.
  const reasonOf = (plan: PaymentPlan, gate: Partial<Parameters<typeof paymentBlockReason>[1]>) =>
    paymentBlockReason(plan, { status: null, fetching: false, failed: false, ...gate }, null);
  const refusal = { applies: true, message: 'پرداخت بیش از فاکتور است.' };
  // A plan without shares asks for a payment method first, whatever the gate is doing.
  expect(reasonOf({}, { fetching: true })).toBe('ابتدا روش پرداخت را انتخاب کنید.');
  expect(reasonOf({ cash: { remain: 1 } }, { status: refusal })).toBe('ماندهٔ پرداخت نقدی هنوز صفر نشده است.');
  // A negative remainder counts as settled, so the gate's turn comes. While it is being fetched,
  // the refusal it gave before isn't repeated.
  expect(reasonOf({ cash: { remain: -1 } }, { status: refusal, fetching: true })).toBe(GATE_CHECKING_TEXT);
  expect(reasonOf({ cash: { remain: 0 } }, { failed: true })).toBe(GATE_FAILED_TEXT);
  expect(reasonOf({ cash: { remain: 0 } }, { status: refusal })).toBe(refusal.message);
  // The same refusal is ignored when the check doesn't concern this order.
  expect(reasonOf({ cash: { remain: 0 } }, { status: { ...refusal, applies: false } })).toBeNull();
});

test('whoever registers a sale is asked about its sum and payments, and about nothing else', () => {
  // 400 and '500' make up the share of 900; amounts may be numbers or text.
  const card = { paymentId: 'p', paymentType: 'pos', amount: 400 };
  const cheque = { paymentId: 'q', paymentType: 'cheque', amount: '500' };
  // `list` comes after the spread, so a case can alter the sum, the remainder or the due day
  // without losing the payments.
  const planOf = (details: PaymentDetail[], cash: PaymentShare = {}): PaymentPlan => ({
    cash: { amount: 900, remain: 0, ...cash, list: [{ orderPaymentId: 'row', paymentDetailList: details }] },
  });
  const seen = planFacts(planOf([card, cheque], { dueDate: '2124-03-23' }));
  // An empty text means that nothing to report has changed. In the first case the payments also
  // swap places and the cheque gains a picture, and neither counts.
  const changes = (plan: PaymentPlan) => changesIn(planFacts(plan), seen);
  // What was paid in full isn't deferred any more.
  expect(changes(planOf([{ ...cheque, imageName: 'a.jpg' }, card]))).toBe('');
  expect(changes(planOf([card, cheque], { amount: 950 }))).toBe('«مبلغ» به «۹۵۰ ریال»');
  // Without the cheque, 500 of the 900 are open again, and with a due day they appear as deferred.
  expect(changes(planOf([card], { remain: 500, dueDate: '2124-03-23' }))).toBe(
    '«پرداخت چک» به «—» و «نسیه» به «۵۰۰ ریال تا ۱۵۰۳/۰۱/۰۳»',
  );
});

test('the buyer confirms with a picture of every payment that can have one', () => {
  const reasonOf = (detail: Partial<PaymentDetail>) =>
    buyerConfirmBlockReason(paidBy({ paymentId: 'p', ...detail }), null);
  // One picture isn't enough for a cheque here, while a voucher passes with its single
  // `imageName`.
  expect(reasonOf({ paymentType: 'cheque', imageNames: ['front.jpg'] })).toBe(MISSING_IMAGE_MESSAGE);
  expect(reasonOf({ paymentType: 'voucher', imageName: 'slip.jpg' })).toBeNull();
  expect(reasonOf({ paymentType: 'online' })).toBeNull();
  // The seller took it, and has its slip.
  expect(reasonOf({ paymentType: 'pos' })).toBeNull();
  expect(buyerConfirmBlockReason(paidBy(), null)).toBeNull();
});

test('a further payment waits for the picture of the last one', () => {
  const row = (detail: Partial<PaymentDetail>) => [{ paymentId: 'p', ...detail }];
  expect(canAddRow(false, [], true)).toBe(true);
  expect(canAddRow(false, row({}), true)).toBe(false);
  // More lenient than the buyer's confirmation: one picture of the two places lets the next
  // payment be added.
  expect(canAddRow(false, row({ imageNames: ['front.jpg', null] }), true)).toBe(true);
  expect(canAddRow(false, row({}), false)).toBe(true);
  // The first argument blocks by itself, even with no rows and no pictures asked for.
  expect(canAddRow(true, [], false)).toBe(false);
});

test.each([
  ['2024-03-20', 3, true],
  ['2024-03-23', null, true],
  ['2024-03-23T23:59:59', 3, true],
  ['2024-03-24', 3, false],
  ['2024-03-19', 3, false],
  ['2024-03-20', 0, true],
  ['2024-03-21', 0, false],
  ['', 3, false],
])('nesieh until %s with a limit of %s days: %s', (day, maxDays, isAllowed) => {
  // Today is 20 March, as months count from 0, so a limit of 3 days ends on the 23rd. Calendar
  // days count, not hours: at 23:30 today is still allowed with a limit of 0, and 23:59:59 on the
  // last day is within the limit.
  expect(isNesiehDayAllowed(day, maxDays, new Date(2024, 2, 20, 23, 30))).toBe(isAllowed);
  // 30 December and 3 days cross into the next year.
  expect(nesiehDayRange(3, new Date(2024, 11, 30))).toEqual({ min: '2024-12-30', max: '2025-01-02' });
});

test('names what a cheque lacks', () => {
  const fields = ['amount', 'chequeSeries', 'chequeSerial', 'chequeSayadi', 'bankNameId', 'branchCode'];
  // The order of the keys is compared too. No due date is demanded unless the second argument is
  // true, as in the next case.
  expect(Object.keys(chequeErrors(EMPTY_CHEQUE, false))).toEqual([...fields, 'branchName']);
  expect(chequeErrors(EMPTY_CHEQUE, true).paymentDate).toBe('تاریخ سررسید الزامی است.');
  const seriesError = (chequeSeries: string) =>
    chequeErrors({ ...EMPTY_CHEQUE, chequeSeries }, false).chequeSeries;
  // A slash is accepted and a hyphen isn't; the last series has 11 characters, one more than
  // allowed.
  expect(['AB/12', 'AB-12', '12345678901'].map(seriesError)).toEqual([
    undefined,
    'سری چک نامعتبر است.',
    'سری چک حداکثر ۱۰ کاراکتر است.',
  ]);
});

test('sends pictures only for payments that the server knows', () => {
  // Upper and lower case are mixed on purpose: both must pass as an id.
  const guid = '85A0E0F3-6c58-4bd2-9625-1debdbc3f477';
  expect(invalidIdField(attachmentFields(guid, guid, 2))).toBeUndefined();
  expect(invalidIdField(attachmentFields('order', guid))).toBe('orderHeaderId');
  expect(invalidIdField(attachmentFields(guid, ''))).toBe('id');
});

test('a confirmed receipt closes the plan, but for its open difference', () => {
  const main = { isSystemCreated: true, receiptState: CONFIRMED_RECEIPT_STATE };
  // The zero-width character within the word is one of the spellings that the pattern's optional
  // character lets through.
  const difference = { isSystemCreated: true, receiptDesc: 'سند مابه\u200cالتفاوت ۱۲', receiptState: 'open' };
  const locked = orderReceiptLockOf([main, difference]);
  expect(locked).toEqual({ mainConfirmed: true, hasOpenDifference: true, canAdd: true, canDelete: false });
  expect(receiptLockNotice(locked)).toMatch(/مشاهده‌اند\. پرداخت تکمیلی/);
  // Spreading `main` last confirms the difference but keeps its description, so nothing is left
  // open to pay on.
  expect(orderReceiptLockOf([main, { ...difference, ...main }])).toMatchObject({ canAdd: false });
  // `toBe` asks for the very `UNLOCKED` object. A receipt that the server didn't make locks
  // nothing, and neither does a confirmed difference without a confirmed main receipt.
  expect(orderReceiptLockOf([{ ...main, isSystemCreated: false }])).toBe(UNLOCKED);
  expect(orderReceiptLockOf([{ ...difference, receiptState: CONFIRMED_RECEIPT_STATE }])).toBe(UNLOCKED);
});

// A Gregorian day is converted, while a text that is already in the Jalali year 1405 keeps its
// separators and just gets Persian digits.
test.each([
  ['2026-10-14T00:00:00', '۱۴۰۵/۰۷/۲۲'],
  ['1405/07/22', '۱۴۰۵/۰۷/۲۲'],
  ['1405-07-22', '۱۴۰۵-۰۷-۲۲'],
  [null, '—'],
])('shows the due day %s in the Jalali calendar', (day, shown) => {
  expect(dayText(day)).toBe(shown);
});
