/**
 * Writes an amount in Persian words, ending in the currency. The rounded digits are cut into
 * groups of three, groupInWords spells each one, and its scale word follows.
 */
const ONES = ['', 'یک', 'دو', 'سه', 'چهار', 'پنج', 'شش', 'هفت', 'هشت', 'نه'] as const;
const TEENS = [
  'ده',
  'یازده',
  'دوازده',
  'سیزده',
  'چهارده',
  'پانزده',
  'شانزده',
  'هفده',
  'هجده',
  'نوزده',
] as const;
/**
 * The empty entries keep the index equal to the digit; groupInWords filters them out.
 */
const TENS = ['', '', 'بیست', 'سی', 'چهل', 'پنجاه', 'شصت', 'هفتاد', 'هشتاد', 'نود'] as const;
const HUNDREDS = ['', 'صد', 'دویست', 'سیصد', 'چهارصد', 'پانصد', 'ششصد', 'هفتصد', 'هشتصد', 'نهصد'] as const;
/** Of each group of three digits, from the right. */
const SCALES = ['', 'هزار', 'میلیون', 'میلیارد', 'هزار میلیارد', 'میلیون میلیارد'] as const;
const THOUSANDS = 1;
const AND = ' و ';

/**
 * Expects 0 to 999. For 215 the rest is 15, so the words are those for 200 and 15; for 240 the
 * empty word for 0 drops out.
 */
function groupInWords(group: number): string {
  const [hundreds, rest] = [Math.floor(group / 100), group % 100];
  const words =
    rest >= 10 && rest < 20
      ? [HUNDREDS[hundreds], TEENS[rest - 10]]
      : [HUNDREDS[hundreds], TENS[Math.floor(rest / 10)], ONES[rest % 10]];
  return words.filter(Boolean).join(AND);
}

/** Beyond the largest scale there are no words. */
export function amountInWords(amount: number | null): string {
  if (amount === null || !Number.isFinite(amount)) return '';
  // BigInt writes all digits where a large number would turn into exponent form.
  const digits = String(BigInt(Math.round(Math.abs(amount))));
  if (digits === '0') return 'صفر ریال';
  // Cuts from the right: 1234567 gives 1, 234 and 567, with scales 2, 1 and 0.
  const groups = digits.match(/\d{1,3}(?=(?:\d{3})*$)/g) ?? [];
  if (groups.length > SCALES.length) return '';
  const phrases = groups.flatMap((text, place) => {
    const [group, scale] = [Number(text), groups.length - 1 - place];
    if (group === 0) return [];
    // A single thousand is said without the word for one.
    if (group === 1 && scale === THOUSANDS) return SCALES[THOUSANDS];
    return `${groupInWords(group)} ${SCALES[scale]}`.trim();
  });
  return `${amount < 0 ? 'منفی ' : ''}${phrases.join(AND)} ریال`;
}
