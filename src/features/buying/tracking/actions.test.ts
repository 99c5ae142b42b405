/*
 * Pins the rules that decide what a tracked request offers, and the texts and lines derived from
 * it. Most cases build a row from the few fields that matter and compare the plain result, so
 * neither a server nor a screen is involved. Several inputs are malformed on purpose, since the
 * rules must read them as empty instead of throwing.
 */
import { ORDER_STATE } from '../../orders/orderState';
import {
  buyerPaymentStepLabel,
  canPrintBuyerProforma,
  canPrintPurchaseInvoice,
  canPrintSalesInvoice,
  canRequestRevision,
  isRevisionCandidate,
  matchesShipCity,
  noticeLinesOf,
  payableLinesOf,
  revisionBody,
  revisionEntityLabel,
  revisionReasonError,
  shipCityEntriesOf,
  shipCitySummaryOf,
  trackingPaymentRoute,
  trackingTotalLines,
  UNASSIGNED_CITY,
} from './actions';
import type { TrackingRow } from './records';

/**
 * Only the order id is filled in, so a field that a case leaves out is really undefined, as with a
 * sparse reply.
 */
const row = (patch: Partial<TrackingRow>): TrackingRow => ({ orderHeaderId: 'order', ...patch });

test('offers the payment step that the request waits for', () => {
  // Padding and upper case show that states are compared in a normalized form, not as raw text.
  const received = { orderState: ` ${ORDER_STATE.proformaReceived.toUpperCase()} `, needsBuyerAction: true };
  expect(buyerPaymentStepLabel(row({ ...received, noticeReceiptId: 'r' }))).toBe('پرداخت');
  // The same receipt gives a label only while the buyer has to act; without needsBuyerAction the
  // answer is null.
  const reviewed = { orderState: ORDER_STATE.financialReview, noticeReceiptId: 'r' };
  expect(buyerPaymentStepLabel(row({ ...reviewed, needsBuyerAction: true }))).toBe('اعلامیه پرداخت');
  expect(buyerPaymentStepLabel(row(reviewed))).toBeNull();
  // Route parameters are texts: the number 41 becomes '41', and absent fields become empty
  // strings, not undefined.
  expect(trackingPaymentRoute(row({ poNo: 41 })).params).toEqual({
    id: 'order',
    shopGradeId: '',
    ownerNetworkId: '',
    poNo: '41',
    sellerName: '',
    state: '',
  });
});

test('lists the payments of a notice, the cash share first', () => {
  const detail = { paymentId: 'p', amount: '500' };
  // Credit is given before cash to show that the order of the result does not follow the order of
  // the keys.
  const lines = noticeLinesOf({
    credit: {
      list: [
        {
          orderPaymentId: 'o',
          paymentDate: '1404/01/02',
          paymentDetailList: [
            { ...detail, paymentType: 'voucher', voucherDesc: ' 77 ', imageNames: [null, '/i'] },
            { ...detail, paymentType: 'barter', amount: 'x' },
            detail,
          ],
        },
      ],
    },
    cash: { amount: 40_000_000, remain: 32_000_000, dueDate: '2025-01-01' },
  });
  // The first line is the deferred cash, 32,000,000 from remain and not the 40,000,000 of amount.
  // The amount 'x' counts as 0, ' 77 ' is trimmed, the unknown type 'barter' keeps its raw name,
  // and a missing type becomes a dash.
  expect(
    lines.map(({ share, kind, amount, reference, hasImage, note }) => [
      share,
      kind,
      amount,
      reference,
      hasImage,
      note,
    ]),
  ).toEqual([
    ['نقدی', 'نسیه', 32_000_000, null, true, '2025-01-01'],
    ['اعتباری', 'حواله', 500, '77', true, '1404/01/02'],
    ['اعتباری', 'barter', 0, null, false, '1404/01/02'],
    ['اعتباری', '—', 500, null, false, '1404/01/02'],
  ]);
  expect(noticeLinesOf(null)).toEqual([]);
});

test('a request can be sent back until a payment is registered', () => {
  const candidate = { orderType: 0, counterpartyOrderHeaderId: 'x', orderState: ORDER_STATE.purchaseRequest };
  expect(canRequestRevision(row(candidate))).toBe(true);
  const paid = row({ ...candidate, noticeReceiptId: 'r' });
  // A registered payment leaves the request a candidate but blocks the sending.
  expect([isRevisionCandidate(paid), canRequestRevision(paid)]).toEqual([true, false]);
  // An absent orderType is not read as 0 here.
  expect(isRevisionCandidate(row({ ...candidate, orderType: undefined }))).toBe(false);

  expect(revisionReasonError('  ')).toBe('دلیل اصلاح را وارد کنید.');
  // Exactly 255 characters pass because the blanks around them are trimmed before counting; 256 is
  // the first length refused.
  expect(revisionReasonError(` ${'x'.repeat(255)} `)).toBeNull();
  expect(revisionReasonError('x'.repeat(256))).toBe('دلیل اصلاح حداکثر می‌تواند ۲۵۵ نویسه باشد.');
  // No currentState key is expected, since the row has no orderState.
  expect(revisionBody(row({}), ' why ')).toEqual({
    orderHeaderId: 'order',
    stateForward: false,
    editStateBackDesc: 'why',
  });
});

// The separator between the two words may be a zero-width non-joiner, a space or a hyphen. The
// second word alone, or no label, falls back to the general word for a request.
test.each([
  ['پیش\u200cفاکتور صادر شد', 'پیش فاکتور'],
  ['پیش فاکتور', 'پیش فاکتور'],
  ['پیش-فاکتور', 'پیش فاکتور'],
  ['فاکتور', 'درخواست'],
  [null, 'درخواست'],
])('calls a request in the state "%s" %s', (label, entity) =>
  expect(revisionEntityLabel(label)).toBe(entity),
);

// Columns are the case name, the row's fields, then whether the purchase and the sales invoice can
// be printed. In these rows a sales invoice is never offered where the purchase invoice is
// refused.
test.each<[string, Partial<TrackingRow>, boolean, boolean]>([
  [
    'unnamed state',
    { orderState: '140999bd-8ea7-4c73-8070-2563cfa74080', orderType: 0, counterpartyOrderHeaderId: 'x' },
    true,
    true,
  ],
  [
    'rejected',
    { orderState: ORDER_STATE.invoice, orderType: 0, counterpartyOrderHeaderId: 'x', isRejected: true },
    true,
    false,
  ],
  ['outside, numbered', { orderState: ORDER_STATE.invoice, orderType: 2, invoiceNoStr: '7' }, true, true],
  [
    'outside, blank number',
    { orderState: ORDER_STATE.invoice, orderType: 2, invoiceNoStr: ' ' },
    true,
    false,
  ],
  ['not invoiced', { orderState: ORDER_STATE.proforma, orderType: 2, invoiceNoStr: '7' }, false, false],
])('invoices to print: %s', (_, patch, purchase, sales) => {
  expect([canPrintPurchaseInvoice(row(patch)), canPrintSalesInvoice(row(patch))]).toEqual([purchase, sales]);
});

// What counts is that needsBuyerAction is present: false allows the print, undefined does not.
test('prints the proforma of requests that can need the buyer', () => {
  const orderState = ORDER_STATE.financialReview;
  expect(canPrintBuyerProforma(row({ orderState, needsBuyerAction: false }))).toBe(true);
  expect(canPrintBuyerProforma(row({ orderState }))).toBe(false);
});

test('labels the totals, each currency once', () => {
  // The discount is 6,850,000 of 118,000,000, which is 5.8 percent. The leakage has a text but the
  // number 0, so it must show no percentage.
  const totals = {
    assignmentAmount: 118_000_000,
    totalDiscountStr: '6,850,000 ریال',
    totalDiscount: 6_850_000,
    leakageStr: '5',
    leakage: 0,
    totalNetAssignmentPayableAmtStr: '90 ریال',
  };
  const valuesOf = (input: Parameters<typeof trackingTotalLines>[0]) =>
    trackingTotalLines(input).map(({ label, value }) => [label, value]);
  // Both net amounts read 90 once the currency is removed, so a single line remains.
  expect(valuesOf({ ...totals, beforeTotalNetAssignmentPayableAmtStr: '90 ریال' })).toEqual([
    ['جمع تخفیف (ریال)', '6,850,000 (۵٫۸٪)'],
    ['تخفیف فاکتور (ریال)', '5'],
    ['خالص پرداختی (ریال)', '90'],
  ]);
  // A goods value of 0 must not be divided by, so the percentage disappears. With 100 before and
  // 90 after, both net lines are shown.
  expect(valuesOf({ ...totals, assignmentAmount: 0, beforeTotalNetAssignmentPayableAmtStr: '100' })).toEqual([
    ['جمع تخفیف (ریال)', '6,850,000'],
    ['تخفیف فاکتور (ریال)', '5'],
    ['خالص پرداختی (ریال)', '100'],
    ['بر مبنای روش انتخابی (ریال)', '90'],
  ]);
  expect(payableLinesOf(row({ payableAfterCreditOffset: 5 }))).toEqual([]);
  // A zero after the offset is still a value: all three lines appear, and the missing offset
  // amount is shown as 0.
  expect(
    payableLinesOf(row({ netAmount: 9, payableAfterCreditOffset: 0 })).map(({ amount }) => amount),
  ).toEqual([9, 0, 0]);
});

test('groups the items of a request by the city they go to', () => {
  expect(shipCitySummaryOf({ cities: 'x' })).toBeNull();
  // The count '2' is a text and reads as 0, while the numeric city and the null entry are dropped
  // altogether.
  const summary = shipCitySummaryOf({
    cities: [{ city: 'تهران', itemCount: '2' }, { city: 4 }, null],
    unassignedCount: 3,
  });
  expect(shipCityEntriesOf(summary).map(({ label, count }) => [label, count])).toEqual([
    ['تهران', 0],
    ['تخصیص نشده', 3],
  ]);
  const assigned = { shipCities: [{ city: 'تهران' }, 'x'] };
  expect([matchesShipCity(assigned, []), matchesShipCity(assigned, ['تهران'])]).toEqual([true, true]);
  // An item with a city does not match the unassigned choice; an item without a list of cities
  // does.
  expect([matchesShipCity(assigned, [UNASSIGNED_CITY]), matchesShipCity({}, [UNASSIGNED_CITY])]).toEqual([
    false,
    true,
  ]);
});
