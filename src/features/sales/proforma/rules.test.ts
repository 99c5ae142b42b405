/*
 * Checks the rules for a proforma's items and payments with plain values, without a server or a
 * screen. The first tests cover how quantities, amounts and document numbers are read; the later
 * ones cover which rows are sent and which changes by others are told to the buyer. There, an
 * empty text from `changesIn` means that nothing has to be asked.
 */
import { changesIn } from '@/core/writes/facts';
import type { LegacyPaymentRow } from './records';
import {
  amountText,
  confirmedCounts,
  confirmedOf,
  correctedPayments,
  editedPaymentsRequest,
  holdsCorrections,
  IMAGE_REQUIRED,
  legacyFacts,
  legacyPaymentError,
} from './rules';

// Texts are compared as numbers but shown as they came: '۱٬۲۵۰' of '۲٬۰۰۰' is 1250 of 2000, so
// partial. An ordered quantity of 0 gives no measure, and an unreadable confirmed one gives null.
test.each([
  [
    { sumAssignmentStr: '1,250', orderQty: 1000 },
    { text: '1,250', state: 'full' },
  ],
  [
    { sumAssignmentStr: '۱٬۲۵۰', orderQtyStr: '۲٬۰۰۰' },
    { text: '۱٬۲۵۰', state: 'partial' },
  ],
  [
    { sumAssignment: 0, orderQty: 5 },
    { text: '0', state: 'none' },
  ],
  [
    { sumAssignment: 3, orderQty: 0 },
    { text: '3', state: 'unknown' },
  ],
  [{ sumAssignment: null, sumAssignmentStr: '', orderQty: 5 }, null],
  [{ sumAssignment: 'ندارد', orderQty: 5 }, null],
])('reads what the seller confirmed of %j', (line, confirmed) => {
  expect(confirmedOf(line)).toEqual(confirmed);
  const total = Object.values(confirmedCounts([line])).reduce((sum, count) => sum + count);
  expect(total).toBe(confirmed ? 1 : 0);
});

// Only digits, dots and minus signs are kept for reading. '1.250.000' keeps both dots and is no
// number, so just its digits are changed.
test.each([
  ['1250000 ریال', '۱٬۲۵۰٬۰۰۰ ریال'],
  ['۱٬۲۵۰٬۰۰۰ ریال', '۱٬۲۵۰٬۰۰۰ ریال'],
  [1250000, '۱٬۲۵۰٬۰۰۰ ریال'],
  ['1.250.000', '۱.۲۵۰.۰۰۰'],
  ['نامشخص', 'نامشخص'],
  ['', '—'],
])('shows the amount %j of a payment as money where it can be read', (amount, text) => {
  expect(amountText(amount)).toBe(text);
});

test('wants a document number of 1 to 20 characters, then a picture', () => {
  const errorOf = (trackingNumber: string | null, imageName: string | null = 'a.jpg') =>
    legacyPaymentError({ orderPaymentId: 'p', trackingNumber, imageName });
  expect(errorOf(`  ${'1'.repeat(20)}  `)).toBeNull();
  expect(errorOf('1'.repeat(21))).toBe('حداکثر ۲۰ کاراکتر باید باشد.');
  // With both missing, the number's error comes first.
  expect(errorOf('  ', null)).toBe('شماره مستندات پرداخت الزامی است.');
  expect(errorOf('1', null)).toBe(IMAGE_REQUIRED);
});

test('sends all payments as new ones where the order had none, else the changed ones', () => {
  const rows = [{ orderPaymentId: 'a' }, { orderPaymentId: 'b', dirty: true, other: 7 }];
  const changed = { orderPaymentId: 'b', other: 7 };
  expect(editedPaymentsRequest(rows, true)).toEqual({ method: 'put', body: [changed] });
  expect(editedPaymentsRequest(rows, false)).toEqual({
    method: 'post',
    body: [{ orderPaymentId: 'a' }, changed],
  });
});

test('whoever hands payments in agrees to all of them, and is not asked about their own corrections', () => {
  const seen = [
    { orderPaymentId: 'a', title: 'حواله', amount: '100', trackingNumber: '1' },
    { orderPaymentId: 'b', title: 'چک', amount: '50', trackingNumber: '2' },
  ];
  const [transfer, cheque] = seen as [LegacyPaymentRow, LegacyPaymentRow];
  const typed = { a: { trackingNumber: '۷' } };
  const changes = (...stored: LegacyPaymentRow[]) =>
    changesIn(legacyFacts(stored, seen, typed), legacyFacts(seen));
  // The stored 7 is the typed '۷' in other digits, so it counts as the seen '1' and nothing is
  // told. The changed order of the rows doesn't matter either.
  expect(changes(cheque, { ...transfer, trackingNumber: '7' })).toBe('');
  expect(changes({ ...transfer, amount: '200' }, cheque)).toBe('«مبلغ حواله» به «۲۰۰ ریال»');
  expect(changes({ ...transfer, trackingNumber: '8' }, cheque)).toBe('«شماره مستندات حواله» به «۸»');
  expect(changes(transfer)).toContain('«مبلغ چک» به «—»');
});

test('a number that was typed back is written over what a colleague has given it', () => {
  const seen = [{ orderPaymentId: 'a', trackingNumber: '1' }];
  const stored = [{ orderPaymentId: 'a', trackingNumber: '9', imageName: 'b.jpg' }];
  const typed = { a: { trackingNumber: '1' } };
  expect(holdsCorrections(stored, typed)).toBe(false);
  // The stored row is the base, so the colleague's picture stays. It is `dirty` because something
  // was typed for its id, even though '1' equals what was seen.
  expect(correctedPayments(stored, seen, typed)).toEqual([
    { orderPaymentId: 'a', trackingNumber: '1', imageName: 'b.jpg', dirty: true },
  ]);
});
