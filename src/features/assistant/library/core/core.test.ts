/*
 * Tests the small shared helpers: developer warnings, numbering locales, formula detection and the
 * window of drawn rows.
 */
import { kitWarnings, resetWarnOnceCache } from '../../conversation/warnOnce';
import { computeUniformWindow, isSpreadsheetFormula, resolveNumberingLocale, warnOnce } from '.';

// The warning state belongs to the module, so it is put back even after a failed test.
afterEach(() => {
  kitWarnings.isOn = false;
  resetWarnOnceCache();
});

test('a warning shows once for each key, and never in the app', () => {
  const warn = jest.spyOn(console, 'warn').mockImplementation();
  // A call while warnings are off must not mark the key, or 'second' would not be printed below.
  warnOnce('key', 'first');
  expect(warn).not.toHaveBeenCalled();
  kitWarnings.isOn = true;
  warnOnce('key', 'second');
  warnOnce('key', 'third');
  expect(warn.mock.calls).toEqual([['[solvane] second']]);
  warn.mockRestore();
});

// A given system wins over the tag's own, other keywords stay, and what follows -x- is private and
// isn't read as a numbering system.
test.each([
  ['fa', undefined, 'fa-u-nu-latn'],
  ['fa', 'arabext', 'fa-u-nu-arabext'],
  ['fa-u-nu-arabext', undefined, 'fa-u-nu-arabext'],
  ['fa-IR-u-ca-persian-nu-arabext', 'latn', 'fa-IR-u-ca-persian-nu-latn'],
  ['en-NU-x-u-nu-thai', undefined, 'en-NU-u-nu-latn-x-u-nu-thai'],
])('%s with the digits %s is %s', (locale, system, expected) => {
  expect(resolveNumberingLocale(locale, system)).toBe(expected);
});

// A leading sign alone doesn't make a formula: signed numbers pass in Latin and Persian digits,
// but a blank inside, as in a phone number, does.
test.each([
  ['=1+1', true],
  ['  @name', true],
  ['\tname', true],
  ['+98 912', true],
  ['-5', false],
  ['-1,234.50', false],
  ['-۱۲٬۵۰۰', false],
  ['+1.5e3', false],
  ['-', false],
  ['\t42', false],
  ['name=1', false],
])('%j begins a formula: %s', (text, expected) => {
  expect(isSpreadsheetFormula(text)).toBe(expected);
});

test('draws the rows in view, and keeps the height of a list scrolled beyond its end', () => {
  // Row 10 is the first in view (210 / 20, rounded down) and five fit, so two spare rows on each
  // side give 8 to 17. Below lie 83 rows of 20, or 1660.
  const list = { itemCount: 100, itemHeight: 20, scrollTop: 210, viewportHeight: 100, overscan: 2 };
  expect(computeUniformWindow(list)).toEqual({
    startIndex: 8,
    endIndex: 17,
    paddingStart: 160,
    paddingEnd: 1660,
    totalSize: 2000,
  });
  expect(computeUniformWindow({ ...list, scrollTop: 9000 })).toMatchObject({
    startIndex: 100,
    endIndex: 100,
    paddingStart: 2000,
    paddingEnd: 0,
  });
  expect(computeUniformWindow({ ...list, itemHeight: 0 }).totalSize).toBe(0);
});
