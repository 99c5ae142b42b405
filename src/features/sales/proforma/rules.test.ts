import {
  amountText,
  confirmedCounts,
  confirmedOf,
  correctedByOthers,
  editedPaymentsRequest,
  IMAGE_REQUIRED,
  legacyPaymentError,
} from './rules';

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

test('whoever hands payments in is told of an amount that has changed', () => {
  const seen = [{ orderPaymentId: 'a', title: 'حواله', amount: '100' }];
  expect(correctedByOthers(seen, seen, seen)).toBeNull();
  expect(correctedByOthers([{ ...seen[0]!, amount: '200' }], seen, seen)).toContain(
    'مبلغ «حواله» به «۲۰۰ ریال»',
  );
  expect(correctedByOthers([...seen, { orderPaymentId: 'b', amount: 7 }], seen, seen)).toContain('«۷ ریال»');
});
