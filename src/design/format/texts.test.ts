/*
 * Checks the text formatters at their edges: a currency that is already there, repeated line
 * breaks, escaped entities, and numbers that are missing.
 */
import { htmlToText, percentText, withoutDiacritics, withRial } from './texts';

test('writes the currency once', () => {
  expect(withRial('1,000')).toBe('1,000 ریال');
  expect(withRial('1,000 ریال ')).toBe('1,000 ریال');
});

test.each([
  ['<p>a</p><p class="x">b</p>', 'a\nb'],
  ['<ul><li>a</li><li>b</li></ul>', '• a\n• b'],
  ['a<br><br/>< BR /><br><br>b', 'a\n\nb'],
  ['1&nbsp;&lt;&nbsp;2 &amp;lt;', '1 < 2 &lt;'],
  [null, ''],
])('turns %j into plain text', (html, text) => expect(htmlToText(html)).toBe(text));

test('takes the vowel marks out of a text and nothing else', () => {
  expect(withoutDiacritics('طَرّحٔ آ\u0653')).toBe('طرح آ\u0653');
});

test.each([
  [12.345, 1, '۱۲٫۳٪'],
  [99.95, 1, '۱۰۰٪'],
  [-2.25, 1, '-۲٫۳٪'],
  [-0.04, 1, '۰٪'],
  [1.005, 2, '۱٫۰۱٪'],
  [null, 1, '—'],
  [Number.NaN, 1, '—'],
])('percentText of %p with %i decimals', (percent, decimals, text) =>
  expect(percentText(percent, decimals)).toBe(text),
);
