/*
 * Checks what is derived from an order's state id, its days in that state and its origin: tones,
 * the document to print and the text for the days.
 */
import { daysInStateView, ORDER_STATE, originTone, printDocumentOf, stateTone } from './orderState';

test('reads state ids in either case, but not with blanks around them', () => {
  expect(stateTone(ORDER_STATE.proforma.toUpperCase())).toBe('accent');
  expect(printDocumentOf(ORDER_STATE.invoice.toUpperCase())).toBe('invoice');
  // Ids are lowercased but not trimmed, so a padded one counts as unknown.
  expect(stateTone(` ${ORDER_STATE.proforma}`)).toBe('neutral');
  expect(printDocumentOf(` ${ORDER_STATE.invoice}`)).toBeNull();
  expect(stateTone(null)).toBe('neutral');
});

test('prints the proforma until the order is invoiced', () => {
  expect(printDocumentOf(ORDER_STATE.goodsReceived)).toBe('proforma');
  // One of NAMELESS_STATES, which has no key in ORDER_STATE.
  expect(printDocumentOf('93ff1016-cbf0-4083-8f08-63e2853ebb75')).toBe('proforma');
  for (const state of [
    'draft',
    'purchaseRequest',
    'canceled',
    'invoiceCanceled',
    'proformaReceived',
  ] as const) {
    expect(printDocumentOf(ORDER_STATE[state])).toBeNull();
  }
});

// Missing days count as 0. Both 2 and 5 are still warnings; danger starts at 6.
test.each([
  [undefined, 'neutral'],
  [1, 'neutral'],
  [2, 'warning'],
  [5, 'warning'],
  [6, 'danger'],
])('tones %s days in one state as %s', (daysInCurrentState, tone) => {
  expect(daysInStateView({ daysInCurrentState, daysInCurrentStateStr: '6 روز' })).toEqual({
    text: '۶ روز',
    tone,
  });
});

test('shows no days for a closed order or without the text', () => {
  expect(
    daysInStateView({ isOpen: false, daysInCurrentState: 9, daysInCurrentStateStr: '9 روز' }),
  ).toBeNull();
  // A missing isOpen does not count as closed; the absent text alone gives null here.
  expect(daysInStateView({ daysInCurrentState: 9 })).toBeNull();
  expect([originTone('Mirrored'), originTone('Pull'), originTone('Direct')]).toEqual([
    'info',
    'warning',
    'neutral',
  ]);
});
