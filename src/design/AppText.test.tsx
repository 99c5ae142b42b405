/*
 * Renders `AppText` and compares the drawn string, with its invisible direction marks, to the
 * expected one. The tables cover the mark in front of a whole text and the isolates around single
 * codes; the last test covers text that runs left to right.
 */
import { render, screen } from '@testing-library/react-native';
import { DIRECTION } from '@/platform/direction';
import { AppText } from './AppText';
import { ThemeProvider } from './theme';

const show = (text: React.ReactElement) => render(<ThemeProvider brand="tejorix">{text}</ThemeProvider>);

// A mark is added only where a Latin letter comes before the first Persian one. Persian digits are
// not letters, so "A-12 ۳۴" stays as it is.
test.each([
  ['LED لامپ', '\u200fLED لامپ'],
  ['(NGK) شمع', '\u200f(NGK) شمع'],
  ['لامپ LED', 'لامپ LED'],
  ['A-12 ۳۴', 'A-12 ۳۴'],
])('the phone reads "%s" from the right', async (text, drawn) => {
  await show(<AppText testID="text">{text}</AppText>);
  expect(screen.getByTestId('text')).toHaveTextContent(drawn);
});

// Without Persian letters only a signed code is isolated: "(+۱۲٪)" is, a bare "۲۰٪" isn't. Among
// words the percentage is isolated as well, while dates and times made of digits with slashes or
// colons are left alone.
test.each([
  ['مانده: -۱٬۲۰۰ ریال', 'مانده: \u2066-۱٬۲۰۰\u2069 ریال'],
  ['(+۱۲٪)', '(\u2066+۱۲٪\u2069)'],
  ['سند ۱۴۰۳-۰۵ - ۱۲', 'سند \u2066۱۴۰۳-۰۵\u2069 - ۱۲'],
  ['گروه خونی AB-، ۲۰٪ سود', 'گروه خونی \u2066AB-\u2069، \u2066۲۰٪\u2069 سود'],
  ['تا ۱۴۰۳/۰۵/۱۲ ساعت ۱۲:۳۰', 'تا ۱۴۰۳/۰۵/۱۲ ساعت ۱۲:۳۰'],
  ['شعبه ۱۰۱/B', 'شعبه \u2066۱۰۱/B\u2069'],
  ['به ali.rezaei@example.com بنویسید', 'به \u2066ali.rezaei@example.com\u2069 بنویسید'],
  ['نشانی: https://a-b.ir/help?id=12', 'نشانی: \u2066https://a-b.ir/help?id=12\u2069'],
  ['سایت https://tejorix.ir/ باز نمی‌شود', 'سایت \u2066https://tejorix.ir/\u2069 باز نمی‌شود'],
  ['۲۰٪', '۲۰٪'],
])('the parts of the codes in "%s" keep their places', async (text, drawn) => {
  await show(<AppText testID="text">{text}</AppText>);
  expect(screen.getByTestId('text')).toHaveTextContent(drawn);
});

test('a text that runs left to right does so on the phone too', async () => {
  await show(
    <AppText testID="text" {...DIRECTION.ltr}>
      Error: خطا
    </AppText>,
  );
  // The exact match also shows that no right-to-left mark was put before the Latin word.
  expect(screen.getByText('Error: خطا')).toHaveStyle({ direction: 'ltr' });
});
