/*
 * Checks how Rial amounts are written for display and how typed or served texts are read. The
 * writers differ in rounding and in what they refuse, so the same number can give different
 * results in formatMoney, formatRial, moneyKpi and amountViewOf. The typed-amount tables chain
 * readTypedAmount with wholeRialProblem or amountOfText: the reader never rejects a text itself,
 * but leaves one it can't resolve in a form that the later check refuses.
 */
import {
  amountOfText,
  amountViewOf,
  digitsOnly,
  formatCode,
  formatMoney,
  formatMoneyCompact,
  formatMoneyInput,
  formatRial,
  isNumberText,
  MISSING,
  moneyKpi,
  type RialAmount,
  type RialFormatOptions,
  readTypedAmount,
  signedAmount,
  wholeRialProblem,
} from './money';

// Math.round takes halves upwards, so 2.5 gives 3 but -2.5 gives -2. The sign is read after
// rounding, which is why -0.4 has no minus.
test.each([
  [999.5, '۱٬۰۰۰'],
  [2.5, '۳'],
  [-2.5, '-۲'],
  [-0.4, '۰'],
  [-1_234_567.5, '-۱٬۲۳۴٬۵۶۷'],
  [1e21, '۱٬۰۰۰٬۰۰۰٬۰۰۰٬۰۰۰٬۰۰۰٬۰۰۰٬۰۰۰'],
  [null, MISSING],
  [Number.NaN, MISSING],
])('formatMoney of %p', (n, text) => expect(formatMoney(n)).toBe(text));

test.each([
  [999_999, '۹۹۹٬۹۹۹'],
  [999_999.6, '۱٬۰۰۰٬۰۰۰'],
  [1_049_999, '۱ میلیون'],
  [1_250_000, '۱٫۳ میلیون'],
  [1_450_000, '۱٫۴ میلیون'],
  [-2_000_000, '-۲ میلیون'],
  [2_500_000_000, '۲٫۵ میلیارد'],
  [999_960_000, '۱۰۰۰ میلیون'],
  [1_500_000_000_000_000, '۱۵۰۰ هزار میلیارد'],
  [undefined, MISSING],
])('formatMoneyCompact of %p', (n, text) => expect(formatMoneyCompact(n)).toBe(text));

// Scaling starts at 100,000,000. 999,994,999 rounds to 999.99 million, while 999,995,000 would
// reach 1000.00 and so moves up to 1 billion. The largest unit has nothing above it, so there the
// figure may reach 1,000.
test.each<[RialAmount, RialFormatOptions, string, string, boolean]>([
  [99_999_999, {}, '۹۹٬۹۹۹٬۹۹۹', '', false],
  [100_000_000, {}, '۱۰۰', 'میلیون ریال', false],
  [123_456_789, {}, '۱۲۳٫۴۶', 'میلیون ریال', true],
  [123_450_000, { maximumFractionDigits: 1 }, '۱۲۳٫۵', 'میلیون ریال', true],
  [123_500_000, { maximumFractionDigits: 0 }, '۱۲۴', 'میلیون ریال', true],
  [105_000_000_000, {}, '۱۰۵', 'میلیارد ریال', false],
  [100_050_000, {}, '۱۰۰٫۰۵', 'میلیون ریال', false],
  [999_994_999, {}, '۹۹۹٫۹۹', 'میلیون ریال', true],
  [999_995_000, {}, '۱', 'میلیارد ریال', true],
  [-250_000_000, {}, '-۲۵۰', 'میلیون ریال', false],
  [999_999_999_999_999, {}, '۱٬۰۰۰', 'هزار میلیارد ریال', true],
  [123_456_789, { digits: 'en' }, '123.46', 'میلیون ریال', true],
  [123_456_789, { mode: 'full' }, '۱۲۳٬۴۵۶٬۷۸۹', '', false],
])('formatRial of %p with %p', (amount, options, value, unit, isApproximate) => {
  const format = formatRial(amount, options);
  expect(format).toMatchObject({ status: 'ok', value, unit, isApproximate });
  expect(format.text).toBe(`${isApproximate ? '≈ ' : ''}${value} ${unit || 'ریال'}`);
});

test('formatRial keeps every digit of an amount beyond the safe numbers', () => {
  const exact = { raw: '-90071992547409931234', fullText: '-۹۰٬۰۷۱٬۹۹۲٬۵۴۷٬۴۰۹٬۹۳۱٬۲۳۴ ریال' };
  // The amount must stay a big integer or a text all the way, as a plain number would lose its
  // last digits.
  expect(formatRial(-90071992547409931234n)).toMatchObject(exact);
  expect(formatRial(' \u200f-۹۰٬۰۷۱٬۹۹۲٬۵۴۷٬۴۰۹٬۹۳۱٬۲۳۴ ')).toMatchObject(exact);
});

test('formatRial tells missing from unreadable amounts and refuses bad options', () => {
  expect(formatRial('-0')).toMatchObject({ status: 'ok', text: '۰ ریال', raw: '0' });
  for (const empty of [null, undefined, '', '  ']) expect(formatRial(empty).status).toBe('empty');
  // 2 ** 53 is the first whole number past the safe range. The typographic minus of "−5" is
  // refused here, though amountViewOf accepts it.
  for (const [bad, error] of [
    [12.5, 'مبلغ باید عدد صحیح و در محدودهٔ امن باشد.'],
    [2 ** 53, 'مبلغ باید عدد صحیح و در محدودهٔ امن باشد.'],
    ['۱٫۵', 'فقط عدد صحیح ریال پذیرفته می‌شود.'],
    ['−5', 'فقط عدد صحیح ریال پذیرفته می‌شود.'],
    [true as unknown as RialAmount, 'نوع مبلغ پشتیبانی نمی‌شود.'],
  ] as const) {
    expect(formatRial(bad)).toMatchObject({
      status: 'invalid',
      value: MISSING,
      text: MISSING,
      raw: '',
      error,
    });
  }
  // The precision is checked before the amount, so even a missing amount throws.
  for (const maximumFractionDigits of [3, 1.5, -1]) {
    expect(() => formatRial(null, { maximumFractionDigits })).toThrow(RangeError);
  }
});

test('moneyKpi rounds away from zero and always has a unit', () => {
  // Rounding comes before scaling: 99,999,999.5 becomes 100,000,000, which is just enough for the
  // unit of millions.
  expect(moneyKpi(99_999_999.5)).toEqual({ value: '۱۰۰', unit: 'میلیون ریال' });
  expect(moneyKpi(-2.5)).toEqual({ value: '-۳', unit: 'ریال' });
  expect(moneyKpi(1e16)).toEqual({ value: '۱۰٬۰۰۰', unit: 'هزار میلیارد ریال' });
  expect(moneyKpi(null)).toEqual({ value: MISSING, unit: 'ریال' });
});

test('amountViewOf reads numbers and texts of the server', () => {
  expect(amountViewOf(0)).toEqual({ value: '۰', unit: 'ریال', full: '۰ ریال', compact: false });
  expect(amountViewOf('12.5')?.value).toBe('۱۳');
  expect(amountViewOf('−۱۲۳٬۴۵۶٬۷۸۹')).toEqual({
    value: '≈ -۱۲۳٫۴۶',
    unit: 'میلیون ریال',
    full: '-۱۲۳٬۴۵۶٬۷۸۹ ریال',
    compact: true,
  });
  // Only a Latin point may begin a fraction here. 1e16 is refused as an unsafe integer, whereas
  // moneyKpi accepts it.
  for (const bad of ['۱۲٫۵', '', 1e16, Number.NaN, null]) expect(amountViewOf(bad)).toBeNull();
});

// The first point or slash begins the fraction and later points stay as they are, so "1.2.3" keeps
// its second one. Leading zeros are kept and grouped too.
test.each([
  ['1234567', '۱٬۲۳۴٬۵۶۷'],
  ['۱۲۳۴/۵', '۱٬۲۳۴٫۵'],
  ['12a3', '۱۲۳'],
  ['.5', '٫۵'],
  ['1.2.3', '۱٫۲.۳'],
  ['0012', '۰٬۰۱۲'],
  ['', ''],
])('formatMoneyInput of %p, and of its own result', (typed, text) => {
  expect(formatMoneyInput(typed)).toBe(text);
  expect(formatMoneyInput(text)).toBe(text);
});

test('the small text functions', () => {
  // A minus counts at either end, and one at both ends gives a single minus. Inside the text, as
  // in "4-2", it is left alone.
  expect(['1,250-', '− 80', '-42-', '4-2', ' 7 ', '', null].map(signedAmount)).toEqual([
    '-1,250',
    '-80',
    '-42',
    '4-2',
    '7',
    '',
    '',
  ]);
  expect(['۱۲٬۰۰۰', ' 12 ', '٣٫٥'].every(isNumberText)).toBe(true);
  expect(['-5', '12a', '', undefined].some(isNumberText)).toBe(false);
  expect(digitsOnly('-۱٬۲۵۰٫٥')).toBe('12505');
  // Zero is a real code; only null, undefined and the empty text give the dash.
  expect([0, 'A-17/3', '', null].map(formatCode)).toEqual(['۰', 'A-۱۷/۳', MISSING, MISSING]);
});

// In "1.000.000,00" the last mark differs from those in the grouped part, so it begins a fraction,
// and a fraction of zeros is dropped.
test.each([
  // Thousands, with whatever mark people put between them.
  ['25/000/000', '25000000'],
  ['۲۵٫۰۰۰٫۰۰۰', '25000000'],
  ['25/000', '25000'],
  ['12.500', '12500'],
  ['12,500', '12500'],
  ['۱۲،۵۰۰', '12500'],
  ['۲۵٬۰۰۰/۰۰۰', '25000000'],
  ['2500/000', '2500000'],
  // One more digit, typed after an amount as the app writes it.
  ['۱٬۲۵۰۰', '12500'],
  // A fraction of nothing, or a mark that nothing follows yet.
  ['1250.0', '1250'],
  ['1.000.000,00', '1000000'],
  ['25/000/', '25000'],
  ['مبلغ 5000 ریال', '5000'],
  ['-5000', '5000'],
  ['.', ''],
  ['', ''],
])('reads the typed amount %s as whole Rial', (typed, amount) => {
  expect(readTypedAmount(typed)).toBe(amount);
  expect(wholeRialProblem(amount)).toBeUndefined();
});

// "0.500" is no group of thousands because its first part is zero. In "25/000/00" the last mark is
// the same as the one between the groups, so the text stays unresolved.
test.each([
  ['1250.6', '1250.6'],
  ['1,250/6', '1250.6'],
  ['۱۲٬۵۰۰٫۱۲۵', '12500.125'],
  ['0.500', '0.500'],
  ['1,25', '1.25'],
  ['25/000/00', '25/000/00'],
  ['25,000.00.000', '25/000/00/000'],
])('leaves %s for the form to refuse, however often it is read', (typed, left) => {
  expect(readTypedAmount(typed)).toBe(left);
  // A second reading must change nothing: otherwise a fraction could turn into thousands.
  expect(readTypedAmount(left)).toBe(left);
  expect(wholeRialProblem(left)).toBeDefined();
});

// With decimals on, "12.500" is 12.5 and no longer 12,500. Commas are dropped, and two remaining
// marks make the text unreadable, hence null.
test.each([
  ['125٫125', 125.125],
  ['12.500', 12.5],
  ['12٬500/5', 12500.5],
  ['1,250.00', 1250],
  ['12.500٫5', null],
  ['25/000/000', null],
])('%s is %s where there are fractions', (typed, number) => {
  expect(amountOfText(readTypedAmount(typed, { decimals: true }))).toBe(number);
});

test('tells a true fraction from whole Rial, and keeps the minus where there may be one', () => {
  expect(['', '1250', '1250.00', '-5'].map(wholeRialProblem)).toEqual([
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
  expect(wholeRialProblem('1250.6')).toBeDefined();
  // Without the signed option the minus would be dropped, as for "-5000" above.
  expect(readTypedAmount('-۵٬۰۰۰', { signed: true })).toBe('-5000');
});
